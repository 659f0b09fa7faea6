#include "localserver/SocketLine.h"
#include "engine/core/Json.h"
#include "localserver/GameHost.h"
#include "localserver/Listener.h"
#include <boost/beast/core/buffers_to_string.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>
#include <deque>
#include <fmt/format.h>

namespace beast = boost::beast;
namespace websocket = boost::beast::websocket;
using engine::Value;

// What a frame begins with
static constexpr std::string_view HELLO = "0", FAREWELL = "1", PING = "2", PONG = "3", GREETING = "40", LEAVING = "41", EVENT = "42";

namespace {

class SocketLine : public Listener, public std::enable_shared_from_this<SocketLine> {
public:
    SocketLine(beast::tcp_stream stream, GameHost& host) : m_socket(std::move(stream)), m_host(host) {}

    void Open(const beast::http::request<beast::http::string_body>& request)
    {
        constexpr size_t LONGEST_FRAME = 1 << 20; // bytes
        beast::get_lowest_layer(m_socket).expires_never();
        m_socket.set_option(websocket::stream_base::timeout::suggested(beast::role_type::server)); // asks now and then who still listens
        m_socket.read_message_max(LONGEST_FRAME);
        m_socket.async_accept(request, [self = shared_from_this(), target = std::string(request.target())](beast::error_code error) {
            if (error) return;
            if (!self->m_host.LetListen(*self, target)) return self->Close();
            self->Send(std::string(HELLO) + R"({"sid":"1","upgrades":[],"pingInterval":30000,"pingTimeout":60000})");
            self->Send(std::string(GREETING));
            self->Read();
        });
    }
    void Tell(std::string_view event, const Value& data) override
    {
        Send(std::string(EVENT) + engine::WriteJson(Value::NewList({event, data})));
    }
    void Close() override
    {
        m_isClosing = true;
        if (m_frames.empty()) SayGoodbye();
    }

private:
    void Read()
    {
        m_socket.async_read(m_received, [self = shared_from_this()](beast::error_code error, size_t) {
            if (error) return self->m_host.Forget(*self);
            const std::string frame = beast::buffers_to_string(self->m_received.data());
            self->m_received.clear();
            self->Hear(frame);
            self->Read();
        });
    }
    void Hear(const std::string& frame)
    {
        if (frame.starts_with(PING)) {
            Send(std::string(PONG) + frame.substr(PING.size()));
            m_host.Hear(*this, "ping", Value::NewObject());
        } else if (frame.starts_with(EVENT)) {
            const Value event = engine::ReadJson(frame.substr(EVENT.size()));
            if (event.Size() > 0 && event[size_t(0)].IsText())
                m_host.Hear(*this, event[size_t(0)].ToText(), event.Size() > 1 ? event[size_t(1)] : Value::NewObject());
        } else if (frame.starts_with(LEAVING) || frame.starts_with(FAREWELL))
            Close();
    }

    // One frame after the other
    void Send(std::string frame)
    {
        constexpr size_t MOST_WAITING = 1000; // for who doesn't listen
        if (m_isClosing) return;
        if (m_frames.size() == MOST_WAITING) return Close();
        m_frames.push_back(std::move(frame));
        if (m_frames.size() == 1) Write();
    }
    void Write()
    {
        m_socket.async_write(boost::asio::buffer(m_frames.front()), [self = shared_from_this()](beast::error_code error, size_t) {
            self->m_frames.pop_front();
            if (error) return; // the reader hears of it too
            if (!self->m_frames.empty()) return self->Write();
            if (self->m_isClosing) self->SayGoodbye();
        });
    }
    void SayGoodbye()
    {
        m_socket.async_close(websocket::close_code::normal, [self = shared_from_this()](beast::error_code) {});
    }

    websocket::stream<beast::tcp_stream, false> m_socket;
    GameHost& m_host;
    beast::flat_buffer m_received;
    std::deque<std::string> m_frames; // the first is on its way
    bool m_isClosing = false;
};

}

void OpenSocketLine(beast::tcp_stream stream, beast::http::request<beast::http::string_body> request, GameHost& host)
{
    std::make_shared<SocketLine>(std::move(stream), host)->Open(request);
}
