#include "localserver/SocketLine.h"
#include "engine/core/Json.h"
#include "engine/net/WebSocketFrames.h"
#include "localserver/GameHost.h"
#include "localserver/Listener.h"
#include <boost/asio/write.hpp>
#include <deque>
#include <fmt/format.h>

namespace beast = boost::beast;
using Tcp = boost::asio::ip::tcp;
using engine::Value, engine::WebSocketFrame, engine::WebSocketFrames;

// What a message begins with
static constexpr std::string_view HELLO = "0", FAREWELL = "1", PING = "2", PONG = "3", GREETING = "40", LEAVING = "41", EVENT = "42";

static constexpr size_t LONGEST_MESSAGE = 1 << 20;        // bytes
static constexpr size_t MOST_WAITING = 1 << 22;           // bytes, for who doesn't listen
static constexpr std::chrono::minutes LONGEST_SILENCE(5); // the game asks every half minute whether somebody listens

namespace {

class SocketLine : public Listener, public std::enable_shared_from_this<SocketLine> {
public:
    SocketLine(beast::tcp_stream stream, GameHost& host) : m_stream(std::move(stream)), m_host(host) {}

    void Open(int player, std::string_view key)
    {
        Write(
            fmt::format("HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: {}\r\n\r\n",
                        engine::AnswerWebSocketKey(key)));
        Send(std::string(HELLO) + R"({"sid":"1","upgrades":[],"pingInterval":30000,"pingTimeout":60000})");
        Send(GREETING);
        m_host.LetListen(*this, player);
        Read();
    }
    void Tell(std::string_view event, const Value& data) override
    {
        Send(std::string(EVENT) + engine::WriteJson(Value::NewList({event, data})));
    }
    void Close() override { SayGoodbye({}); }

private:
    void Read()
    {
        m_stream.expires_after(LONGEST_SILENCE);
        m_stream.async_read_some(boost::asio::buffer(m_received), [self = shared_from_this()](beast::error_code error, size_t size) {
            if (!error && self->HearAll({self->m_received.data(), size})) return self->Read();
            self->m_host.Forget(*self);
        });
    }
    bool HearAll(std::string_view received) // false when that was the last
    {
        try {
            m_frames.Add(received);
            while (const auto frame = m_isClosing ? std::nullopt : m_frames.Next()) {
                if (frame->kind == WebSocketFrame::Close) SayGoodbye(frame->content);
                if (frame->kind == WebSocketFrame::Ping) Write(m_frames.Write(WebSocketFrame::Pong, frame->content));
                if (frame->kind <= WebSocketFrame::Binary) Hear(frame->content);
            }
            return !m_isClosing;
        } catch (const std::exception&) { // it breaks the rules
            m_stream.close();
            return false;
        }
    }
    void Hear(const std::string& message)
    {
        if (message.starts_with(PING)) {
            Send(std::string(PONG) + message.substr(PING.size()));
            m_host.Hear(*this, "ping", Value::NewObject());
        } else if (message.starts_with(EVENT)) {
            const Value event = engine::ReadJson(message.substr(EVENT.size()));
            if (event.Size() > 0 && event[size_t(0)].IsText())
                m_host.Hear(*this, event[size_t(0)].ToText(), event.Size() > 1 ? event[size_t(1)] : Value::NewObject());
        } else if (message.starts_with(LEAVING) || message.starts_with(FAREWELL))
            Close();
    }

    void Send(std::string_view message) { Write(m_frames.Write(WebSocketFrame::Text, message)); }
    void SayGoodbye(std::string_view reason) // after which nothing is said or heard
    {
        Write(m_frames.Write(WebSocketFrame::Close, reason));
        m_isClosing = true;
    }
    void Write(std::string bytes)
    {
        if (m_isClosing) return;
        m_waitingBytes += bytes.size();
        m_waiting.push_back(std::move(bytes));
        if (m_waitingBytes > MOST_WAITING) {
            m_isClosing = true;
            m_stream.close(); // its reader and writer hear of that
        } else if (m_waiting.size() == 1)
            WriteNext();
    }
    void WriteNext()
    {
        m_stream.expires_after(LONGEST_SILENCE);
        boost::asio::async_write(m_stream, boost::asio::buffer(m_waiting.front()),
                                 [self = shared_from_this()](beast::error_code error, size_t) {
                                     self->m_waitingBytes -= self->m_waiting.front().size();
                                     self->m_waiting.pop_front();
                                     if (error) return; // of which the reader hears too
                                     if (!self->m_waiting.empty())
                                         self->WriteNext();
                                     else if (self->m_isClosing)
                                         self->m_stream.socket().shutdown(Tcp::socket::shutdown_both, error);
                                 });
    }

    beast::tcp_stream m_stream;
    GameHost& m_host;
    std::array<char, 4096> m_received;
    WebSocketFrames m_frames{WebSocketFrames::eEnd::Server, LONGEST_MESSAGE};
    std::deque<std::string> m_waiting; // the first is on its way
    size_t m_waitingBytes = 0;
    bool m_isClosing = false;
};

}

void OpenSocketLine(beast::tcp_stream stream, int player, std::string_view key, GameHost& host)
{
    std::make_shared<SocketLine>(std::move(stream), host)->Open(player, key);
}
