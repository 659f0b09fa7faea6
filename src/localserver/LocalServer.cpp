#include "localserver/LocalServer.h"
#include "engine/net/HttpHeaders.h"
#include "localserver/GameHost.h"
#include "localserver/SocketLine.h"
#include <boost/asio/io_context.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>
#include <deque>
#include <fmt/format.h>
#include <future>
#include <thread>

namespace asio = boost::asio;
namespace beast = boost::beast;
using Tcp = asio::ip::tcp;
using Mishap = std::function<eMishap(std::string_view)>;

static constexpr size_t LARGEST_REQUEST = 1 << 22, MOST_HEADERS = 1 << 16; // bytes
static constexpr int FORBIDDEN = 403;
static constexpr std::chrono::seconds PATIENCE(10);    // with one request, until all of it is there, and likewise with its answer
static constexpr size_t MOST_STRANGERS = 64;           // at once; the rest of the files that may be open are the game's
static constexpr std::chrono::milliseconds PAUSE(100); // that everybody has to say something before he makes room for others

namespace {

// One request for each connection: on one machine a new one costs nothing.
class HttpLine : public std::enable_shared_from_this<HttpLine> {
public:
    HttpLine(Tcp::socket socket, GameHost& host, const Mishap& mishap) : m_stream(std::move(socket)), m_host(host), m_mishap(mishap) {}

    void Read()
    {
        beast::error_code error;
        m_stream.socket().set_option(Tcp::no_delay(true), error);
        m_stream.expires_after(PATIENCE);
        ReadMore();
    }
    void Close() { m_stream.close(); }
    bool IsStranger() const { return m_isStranger; } // until a player's request has come through it
    bool IsNew() const { return std::chrono::steady_clock::now() < m_since + PAUSE; }

private:
    void ReadMore()
    {
        m_stream.async_read_some(asio::buffer(m_piece), [self = shared_from_this()](beast::error_code error, size_t size) {
            if (error) return;
            self->m_received.append(self->m_piece.data(), size);
            try {
                self->Take(self->m_received);
            } catch (const std::exception&) {
                self->Close();
            }
        });
    }
    // What makes no sense ends the line.
    void Take(std::string_view received)
    {
        const size_t head = received.find("\r\n\r\n");
        if (head == received.npos) return received.size() < MOST_HEADERS ? ReadMore() : Close();
        const std::string_view line = received.substr(0, received.find("\r\n")); // GET /target HTTP/1.1
        const size_t target = line.find(' ') + 1, body = head + 4;
        const auto headers = engine::HttpHeaders::Read(received.substr(line.size() + 2, head - line.size()));
        const auto header = [&](const char* name) { return headers.Find(name) ? *headers.Find(name) : std::string(); };
        const std::string length = header("Content-Length");
        size_t size = 0;
        const auto [end, error] = std::from_chars(length.data(), length.data() + length.size(), size);
        if (!length.empty() && (error != std::errc() || *end || size > LARGEST_REQUEST)) return Close();
        if (received.size() - body < size) return ReadMore();
        const std::string path(line.substr(target, line.find(' ', target) - target));
        // Browsers tell which page sends them, and the game sends none: a page from elsewhere has no business here.
        if (const std::string* page = headers.Find("Origin"); page && *page + "/" != m_host.GetUrl()) return Write({.status = FORBIDDEN});
        Answer({path, std::string(received.substr(body, size)), header("x-zt-nonce"), header("x-zt-sig")}, header("Sec-WebSocket-Key"));
    }
    void Answer(const GameHost::Asked& asked, const std::string& socketKey)
    {
        const eMishap mishap = m_mishap ? m_mishap(asked.target) : eMishap::None;
        if (mishap == eMishap::RequestIsLost) return;
        if (!socketKey.empty()) {
            const int player = m_host.WhoWantsToListen(asked.target);
            return player ? OpenSocketLine(std::move(m_stream), player, socketKey, m_host) : Write({.status = FORBIDDEN});
        }
        if (mishap == eMishap::IsRefused) return Write({.status = 400, .body = "no", .type = "text/plain"});
        if (mishap == eMishap::ComesTwice) m_host.Handle(asked);
        GameHost::Answer answer = m_host.Handle(asked);
        if (mishap == eMishap::AnswerLacksItsItem) answer.body = R"([{"ID":"another","data":"{}"}])";
        m_isStranger = !answer.isForPlayer;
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
        m_answer = fmt::format("HTTP/1.1 {} \r\nContent-Type: {}\r\nContent-Length: {}\r\nConnection: close\r\n", answer.status,
                               answer.type, answer.body.size());
        for (const auto& [name, value] : answer.headers) m_answer += fmt::format("{}: {}\r\n", name, value);
        m_answer += "\r\n" + answer.body;
        m_stream.expires_after(PATIENCE);
        asio::async_write(m_stream, asio::buffer(m_answer), [self = shared_from_this()](beast::error_code error, size_t) {
            self->m_stream.socket().shutdown(Tcp::socket::shutdown_send, error);
        });
    }

    beast::tcp_stream m_stream;
    asio::steady_timer m_delay{m_stream.get_executor()}; // of a mishap
    GameHost& m_host;
    const Mishap& m_mishap;
    std::array<char, 1 << 14> m_piece;
    std::string m_received, m_answer;
    bool m_isStranger = true;
    const std::chrono::steady_clock::time_point m_since = std::chrono::steady_clock::now();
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
        std::erase_if(m_strangers, [](const auto& one) { return one.expired() || !one.lock()->IsStranger(); });
        if (m_strangers.size() == MOST_STRANGERS && m_strangers.front().lock()->IsNew()) return AcceptLater(host);
        m_acceptor.async_accept([&](beast::error_code error, Tcp::socket socket) {
            if (error) return AcceptLater(host);
            const auto line = std::make_shared<HttpLine>(std::move(socket), host, m_mishap);
            if (m_strangers.size() == MOST_STRANGERS) {
                if (const auto oldest = m_strangers.front().lock()) oldest->Close();
                m_strangers.pop_front();
            }
            m_strangers.push_back(line);
            line->Read();
            Accept(host);
        });
    }
    void AcceptLater(GameHost& host) // many come at once, or there are no files left
    {
        m_pause.expires_after(PAUSE);
        m_pause.async_wait([&](beast::error_code) { Accept(host); });
    }

    asio::io_context m_context{1};
    Tcp::acceptor m_acceptor;
    asio::steady_timer m_pause{m_context};
    const uint16_t m_port = m_acceptor.local_endpoint().port();
    const Mishap m_mishap;
    std::deque<std::weak_ptr<HttpLine>> m_strangers;
    std::jthread m_thread; // ends before all that it uses
};

LocalServer::LocalServer(LocalServerOptions options) : m_inner(std::make_unique<Inner>(std::move(options))) {}
LocalServer::~LocalServer() = default;
std::string LocalServer::Url() const { return m_inner->Url(); }
uint16_t LocalServer::Port() const { return m_inner->Port(); }

std::string LocalServer::KeyOfLastPlayer(const std::string& folder)
{
    const auto accounts = Documents::ReadAll(folder, "account-");
    const auto last = std::ranges::max_element(accounts, {}, [](const auto& one) { return one.second["last_active"].AsDouble(); });
    return last != accounts.end() ? last->second["key"].ToText() : "";
}
