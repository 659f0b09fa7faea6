#include "engine/net/WebSocket.h"
#include "engine/net/FindHost.h"
#include <atomic>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>
#include <curl/curl.h>
#include <deque>
#include <fmt/format.h>
#include <mutex>
#include <stdexcept>
#include <thread>

namespace engine {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = boost::beast::websocket;
using boost::system::error_code;
using Endpoints = std::vector<asio::ip::tcp::endpoint>;
using PlainStream = beast::tcp_stream;
using SecureStream = beast::ssl_stream<beast::tcp_stream>;

static constexpr std::chrono::seconds TIME_TO_OPEN(10), LONGEST_SILENCE(60);

namespace {

struct Address {
    explicit Address(const std::string& url)
    {
        const std::unique_ptr<CURLU, void (*)(CURLU*)> parsed(curl_url(), curl_url_cleanup);
        if (curl_url_set(parsed.get(), CURLUPART_URL, url.c_str(), CURLU_NON_SUPPORT_SCHEME)) throw std::invalid_argument("no address");
        const std::string scheme = Part(*parsed, CURLUPART_SCHEME), query = Part(*parsed, CURLUPART_QUERY);
        if (scheme != "ws" && scheme != "wss") throw std::invalid_argument("neither ws nor wss");
        m_isSecure = scheme == "wss";
        const std::string host = Part(*parsed, CURLUPART_HOST), port = Part(*parsed, CURLUPART_PORT);
        m_port = uint16_t(port.empty() ? (m_isSecure ? 443 : 80) : std::stoi(port));
        m_hostHeader = port.empty() ? host : host + ":" + port;
        m_host = host.starts_with('[') ? host.substr(1, host.size() - 2) : host;
        m_target = Part(*parsed, CURLUPART_PATH) + (query.empty() ? "" : "?" + query);
    }
    bool m_isSecure = false;
    uint16_t m_port = 0;
    std::string m_host, m_hostHeader, m_target;

private:
    static std::string Part(CURLU& url, CURLUPart part)
    {
        char* text = nullptr;
        curl_url_get(&url, part, &text, 0);
        const std::string result = text ? text : "";
        curl_free(text);
        return result;
    }
};

}

// What a connection does on its thread.
class WebSocketSession {
public:
    virtual ~WebSocketSession() = default;
    virtual void Open(const Endpoints& endpoints) = 0;
    virtual void Send(std::string text) = 0;
    virtual void Close() = 0;
};

class WebSocketLink {
public:
    explicit WebSocketLink(std::string url) : m_thread([this, url = std::move(url)](std::stop_token stop) { Run(url, stop); }) {}

    void Send(std::string text)
    {
        asio::post(m_context, [this, text = std::move(text)]() mutable { m_session->Send(std::move(text)); });
    }
    void Close()
    {
        asio::post(m_context, [this] { m_session->Close(); });
    }
    bool IsOpen() const { return m_isOpen; }
    void Tell(WebSocketEvent event)
    {
        std::lock_guard lock(m_lock);
        if (event.what != WebSocketEvent::Message) m_isOpen = event.what == WebSocketEvent::Open;
        m_events.push_back(std::move(event));
    }
    std::optional<WebSocketEvent> Next()
    {
        std::lock_guard lock(m_lock);
        if (m_events.empty()) return {};
        WebSocketEvent event = std::move(m_events.front());
        m_events.pop_front();
        return event;
    }

private:
    void Run(const std::string& url, std::stop_token stop);

    std::mutex m_lock;
    std::deque<WebSocketEvent> m_events;
    std::atomic<bool> m_isOpen = false;
    asio::io_context m_context{1};
    asio::ssl::context m_trust{asio::ssl::context::tls_client};
    std::unique_ptr<WebSocketSession> m_session;
    std::jthread m_thread; // ends before all that it uses
};

namespace {

template <class Stream> class SessionOver : public WebSocketSession {
public:
    template <class... A>
    SessionOver(WebSocketLink& link, const Address& address, A&... stream) : m_link(link), m_address(address), m_socket(stream...)
    {
        if constexpr (IS_SECURE) {
            m_socket.next_layer().set_verify_mode(asio::ssl::verify_peer);
            m_socket.next_layer().set_verify_callback(asio::ssl::host_name_verification(address.m_host));
            SSL_set_tlsext_host_name(m_socket.next_layer().native_handle(), address.m_host.c_str());
        }
    }

    void Open(const Endpoints& endpoints) override
    {
        Lowest().expires_after(TIME_TO_OPEN);
        Lowest().async_connect(endpoints, [this](error_code error, const auto&) { error ? End(error) : Secure(); });
    }
    void Send(std::string text) override
    {
        if (!m_isOpen || m_isClosing) return;
        m_waiting.push_back(std::move(text));
        if (m_waiting.size() == 1) Write();
    }
    void Close() override
    {
        if (std::exchange(m_isClosing, true)) return;
        if (!m_isOpen)
            Lowest().close();
        else if (m_waiting.empty())
            Leave();
    }

private:
    static constexpr bool IS_SECURE = std::same_as<Stream, SecureStream>;
    PlainStream& Lowest() { return beast::get_lowest_layer(m_socket); }

    void Secure()
    {
        if constexpr (IS_SECURE)
            m_socket.next_layer().async_handshake(asio::ssl::stream_base::client,
                                                  [this](error_code error) { error ? End(error) : Greet(); });
        else
            Greet();
    }
    void Greet()
    {
        Lowest().socket().set_option(asio::ip::tcp::no_delay(true));
        Lowest().expires_never(); // from here on the socket keeps its own times
        m_socket.set_option(websocket::stream_base::timeout{TIME_TO_OPEN, LONGEST_SILENCE, true});
        m_socket.async_handshake(m_address.m_hostHeader, m_address.m_target, [this](error_code error) {
            if (error) return End(error);
            m_isOpen = true;
            m_link.Tell({WebSocketEvent::Open, {}});
            m_socket.control_callback([this](websocket::frame_type kind, beast::string_view) {
                if (kind == websocket::frame_type::close) TellEnd("The other side has closed it"); // the line itself may take its time
            });
            Read();
        });
    }
    void Read()
    {
        m_socket.async_read(m_buffer, [this](error_code error, size_t) {
            if (error) return End(error);
            m_link.Tell({WebSocketEvent::Message, beast::buffers_to_string(m_buffer.data())});
            m_buffer.clear();
            Read();
        });
    }
    void Write()
    {
        m_socket.async_write(asio::buffer(m_waiting.front()), [this](error_code error, size_t) {
            if (error) return; // the reading side hears of it
            m_waiting.pop_front();
            if (!m_waiting.empty())
                Write();
            else if (m_isClosing)
                Leave();
        });
    }
    void Leave()
    {
        m_socket.async_close(websocket::close_code::normal, [this](error_code error) { End(error); });
    }
    void End(error_code error)
    {
        TellEnd(error.message());
        Lowest().close();
    }
    void TellEnd(std::string reason)
    {
        if (std::exchange(m_isEnded, true)) return;
        m_link.Tell({m_isOpen || m_isClosing ? WebSocketEvent::Close : WebSocketEvent::Error, std::move(reason)});
    }

    WebSocketLink& m_link;
    const Address m_address;
    websocket::stream<Stream, false> m_socket; // packs nothing
    beast::flat_buffer m_buffer;
    std::deque<std::string> m_waiting;
    bool m_isOpen = false, m_isClosing = false, m_isEnded = false;
};

}

void WebSocketLink::Run(const std::string& url, std::stop_token stop)
{
    const std::stop_callback end(stop, [this] { m_context.stop(); });
    try {
        const Address address(url);
        Endpoints endpoints;
        for (const HostAddress& found : FindHost(address.m_host, address.m_port, double(TIME_TO_OPEN.count()), stop)) {
            endpoints.emplace_back().resize(found.m_length);
            std::memcpy(endpoints.back().data(), &found.m_address, found.m_length);
        }
        if (endpoints.empty()) throw std::runtime_error("no such host");
        if (address.m_isSecure) {
            m_trust.set_default_verify_paths();
            m_session = std::make_unique<SessionOver<SecureStream>>(*this, address, m_context, m_trust);
        } else {
            m_session = std::make_unique<SessionOver<PlainStream>>(*this, address, m_context);
        }
        m_session->Open(endpoints);
        m_context.run();
    } catch (const std::exception& exception) {
        Tell({m_isOpen ? WebSocketEvent::Close : WebSocketEvent::Error, exception.what()});
    }
}

WebSocket::WebSocket() = default;
WebSocket::~WebSocket() = default;

void WebSocket::Connect(const std::string& url)
{
    m_link.reset();
    m_link = std::make_unique<WebSocketLink>(url);
}

void WebSocket::Send(std::string text)
{
    if (m_link) m_link->Send(std::move(text));
}

void WebSocket::Close()
{
    if (m_link) m_link->Close();
}

bool WebSocket::IsOpen() const { return m_link && m_link->IsOpen(); }
std::optional<WebSocketEvent> WebSocket::Next() { return m_link ? m_link->Next() : std::nullopt; }

}
