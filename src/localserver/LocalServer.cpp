#include "localserver/LocalServer.h"
#include "engine/core/Log.h"
#include "engine/storage/Files.h"
#include "localserver/GameHost.h"
#include <atomic>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <filesystem>
#include <fmt/format.h>
#include <future>
#include <mutex>
#include <poll.h>
#include <sys/socket.h>
#include <thread>

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = boost::beast::http;
using Tcp = asio::ip::tcp;

static constexpr uint64_t LARGEST_REQUEST = 1 << 24; // bytes
static constexpr int PATIENCE = 2000;                // milliseconds with a client that says nothing
static constexpr int NOBODY = -1;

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
            while (!m_isEnding) Serve(*host);
        });
        start.get();
    }
    ~Inner()
    {
        m_isEnding = true;
        ::shutdown(m_acceptor.native_handle(), SHUT_RDWR);
        const std::lock_guard lock(m_lineMutex);
        if (m_line != NOBODY) ::shutdown(m_line, SHUT_RDWR); // the client may be the thread that waits here
    }
    std::string Url() const { return fmt::format("http://127.0.0.1:{}/", m_port); }
    uint16_t Port() const { return m_port; }

private:
    void Serve(GameHost& host)
    {
        Tcp::socket line(m_context);
        beast::error_code error;
        m_acceptor.accept(line, error);
        if (error) return;
        SetLine(line.native_handle());
        if (!m_isEnding) Answer(line, host);
        SetLine(NOBODY);
    }
    void SetLine(int line)
    {
        const std::lock_guard lock(m_lineMutex);
        m_line = line;
    }

    // One request for each connection: on one machine a new one costs nothing, and nobody has to wait for an idle one.
    void Answer(Tcp::socket& line, GameHost& host)
    {
        beast::error_code error;
        line.set_option(Tcp::no_delay(true), error);
        beast::flat_buffer buffer;
        http::request_parser<http::string_body> parser;
        parser.body_limit(LARGEST_REQUEST);
        parser.eager(true); // all that has come
        while (!parser.is_done()) {
            pollfd more{line.native_handle(), POLLIN, 0};
            if (::poll(&more, 1, PATIENCE) <= 0) return;
            http::read_some(line, buffer, parser, error);
            if (error) return; // the client left
        }
        const auto& request = parser.get();
        const std::string path(request.target());
        const eMishap mishap = m_mishap ? m_mishap(path) : eMishap::None;
        if (mishap == eMishap::RequestIsLost) return;
        const auto header = [&](const char* name) { return std::string(request[name]); };
        const GameHost::Answer answer = mishap == eMishap::IsRefused
                                            ? GameHost::Answer{.status = int(http::status::bad_request), .body = "no", .type = "text/plain"}
                                            : host.Handle({path, request.body(), header("x-zt-nonce"), header("x-zt-sig")});
        if (mishap == eMishap::AnswerIsLost) return;
        http::response<http::string_body> response(http::status(answer.status), 11);
        response.set(http::field::content_type, answer.type);
        for (const auto& [name, value] : answer.headers) response.set(name, value);
        response.body() = answer.body;
        response.keep_alive(false);
        response.prepare_payload();
        http::write(line, response, error);
        line.shutdown(Tcp::socket::shutdown_send, error);
    }

    asio::io_context m_context;
    Tcp::acceptor m_acceptor;
    const uint16_t m_port = m_acceptor.local_endpoint().port();
    const std::function<eMishap(std::string_view)> m_mishap;
    std::atomic<bool> m_isEnding = false;
    std::mutex m_lineMutex;
    int m_line = NOBODY;   // of the client that is served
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
