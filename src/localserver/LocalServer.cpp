#include "localserver/LocalServer.h"
#include "localserver/GameHost.h"
#include "localserver/SocketLine.h"
#include <boost/asio/io_context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <deque>
#include <fmt/format.h>
#include <future>
#include <thread>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = boost::beast::http;
using Tcp = asio::ip::tcp;
using Mishap = std::function<eMishap(std::string_view)>;

static constexpr uint64_t LARGEST_REQUEST = 1 << 24; // bytes
static constexpr std::chrono::seconds PATIENCE(10);  // with one request, until all of it is there, and likewise with its answer
static constexpr size_t MOST_LINES = 64;             // at once; the rest of the files that may be open are the game's

namespace {

// One request for each connection: on one machine a new one costs nothing.
class HttpLine : public std::enable_shared_from_this<HttpLine> {
public:
    HttpLine(Tcp::socket socket, GameHost& host, const Mishap& mishap) : m_stream(std::move(socket)), m_host(host), m_mishap(mishap) {}

    void Read()
    {
        beast::error_code error;
        m_stream.socket().set_option(Tcp::no_delay(true), error);
        m_parser.body_limit(LARGEST_REQUEST);
        m_stream.expires_after(PATIENCE);
        http::async_read(m_stream, m_buffer, m_parser, [self = shared_from_this()](beast::error_code error, size_t) {
            if (!error) self->Answer();
        });
    }
    void Close() { m_stream.close(); }

private:
    void Answer()
    {
        const auto& request = m_parser.get();
        const std::string path(request.target());
        const eMishap mishap = m_mishap ? m_mishap(path) : eMishap::None;
        if (mishap == eMishap::RequestIsLost) return;
        const auto header = [&](const char* name) { return std::string(request[name]); };
        if (const std::string key = header("Sec-WebSocket-Key"); !key.empty())
            return OpenSocketLine(std::move(m_stream), path, key, m_host);
        const GameHost::Asked asked{path, request.body(), header("x-zt-nonce"), header("x-zt-sig")};
        if (mishap == eMishap::IsRefused) return Write({.status = int(http::status::bad_request), .body = "no", .type = "text/plain"});
        if (mishap == eMishap::ComesTwice) m_host.Handle(asked);
        const GameHost::Answer answer = m_host.Handle(asked);
        if (mishap == eMishap::ComesAgainLater) Later([this, asked] { m_host.Handle(asked); });
        if (mishap == eMishap::AnswerIsLate) return Later([this, answer] { Write(answer); });
        if (mishap != eMishap::AnswerIsLost) Write(answer);
    }
    template <class F> void Later(F action)
    {
        constexpr std::chrono::milliseconds DELAY(30);
        m_delay.expires_after(DELAY);
        m_delay.async_wait([self = shared_from_this(), action](beast::error_code) { action(); });
    }
    void Write(const GameHost::Answer& answer)
    {
        m_response.result(unsigned(answer.status));
        m_response.set(http::field::content_type, answer.type);
        for (const auto& [name, value] : answer.headers) m_response.set(name, value);
        m_response.body() = answer.body;
        m_response.keep_alive(false);
        m_response.prepare_payload();
        m_stream.expires_after(PATIENCE);
        http::async_write(m_stream, m_response, [self = shared_from_this()](beast::error_code error, size_t) {
            self->m_stream.socket().shutdown(Tcp::socket::shutdown_send, error);
        });
    }

    beast::tcp_stream m_stream;
    asio::steady_timer m_delay{m_stream.get_executor()}; // of a mishap
    GameHost& m_host;
    const Mishap& m_mishap;
    beast::flat_buffer m_buffer;
    http::request_parser<http::string_body> m_parser;
    http::response<http::string_body> m_response;
};

}

// All connections are served by turns on one thread, to which the game's tables belong.
class LocalServer::Inner {
public:
    explicit Inner(LocalServerOptions options)
        : m_acceptor(m_context, Tcp::endpoint(asio::ip::address_v4::loopback(), options.port)), m_mishap(options.mishap)
    {
        std::promise<void> started;
        std::future<void> start = started.get_future();
        m_thread = std::jthread([this, options = std::move(options), started = std::move(started)]() mutable {
            std::optional<GameHost> host;
            try {
                host.emplace(std::move(options), Url());
            } catch (...) {
                return started.set_exception(std::current_exception());
            }
            started.set_value();
            Accept(*host);
            m_context.run();
        });
        start.get();
    }
    ~Inner() { m_context.stop(); }
    std::string Url() const { return fmt::format("http://127.0.0.1:{}/", m_port); }
    uint16_t Port() const { return m_port; }

private:
    void Accept(GameHost& host)
    {
        m_acceptor.async_accept([&](beast::error_code error, Tcp::socket socket) {
            if (error) return AcceptLater(host);
            const auto line = std::make_shared<HttpLine>(std::move(socket), host, m_mishap);
            std::erase_if(m_lines, [](const auto& one) { return one.expired(); });
            if (m_lines.size() == MOST_LINES)
                if (const auto oldest = m_lines.front().lock()) oldest->Close();
            m_lines.push_back(line);
            line->Read();
            Accept(host);
        });
    }
    void AcceptLater(GameHost& host) // there are no files left
    {
        constexpr std::chrono::milliseconds PAUSE(100);
        m_pause.expires_after(PAUSE);
        m_pause.async_wait([&](beast::error_code) { Accept(host); });
    }

    asio::io_context m_context{1};
    Tcp::acceptor m_acceptor;
    asio::steady_timer m_pause{m_context};
    const uint16_t m_port = m_acceptor.local_endpoint().port();
    const Mishap m_mishap;
    std::deque<std::weak_ptr<HttpLine>> m_lines;
    std::jthread m_thread; // ends before all that it uses
};

LocalServer::LocalServer(LocalServerOptions options) : m_inner(std::make_unique<Inner>(std::move(options))) {}
LocalServer::~LocalServer() = default;
std::string LocalServer::Url() const { return m_inner->Url(); }
uint16_t LocalServer::Port() const { return m_inner->Port(); }

std::string LocalServer::KeyOfLastPlayer(const std::string& folder)
{
    const auto accounts = Documents::ReadAll(folder, "account-");
    const auto last = std::ranges::max_element(accounts, {}, [](const auto& one) { return one.second["last_active"].ToDouble(); });
    return last != accounts.end() ? last->second["key"].ToText() : "";
}
