#include "LoopbackServer.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include <boost/asio/ssl.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/http.hpp>
#include <boost/beast/websocket.hpp>
#include <fmt/format.h>
#include <mutex>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <set>
#include <thread>

namespace engine {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = boost::beast::http;
using Tcp = asio::ip::tcp;

static std::string Pem(const std::function<void(BIO*)>& write)
{
    BIO* memory = BIO_new(BIO_s_mem());
    write(memory);
    char* data = nullptr;
    const long length = BIO_get_mem_data(memory, &data);
    std::string text(data, size_t(length));
    BIO_free(memory);
    return text;
}

// A key and a certificate for "localhost" and "files.localhost" that is its own authority.
static std::pair<std::string, std::string> MakeIdentity()
{
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    X509_set_version(certificate, 2);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost,DNS:files.localhost");
    X509_add_ext(certificate, names, -1);
    X509_sign(certificate, key, EVP_sha256());
    std::pair identity(Pem([&](BIO* to) { PEM_write_bio_PrivateKey(to, key, nullptr, nullptr, 0, nullptr, nullptr); }),
                       Pem([&](BIO* to) { PEM_write_bio_X509(to, certificate); }));
    X509_EXTENSION_free(names);
    X509_free(certificate);
    EVP_PKEY_free(key);
    return identity;
}

// A connection, with TLS or without: all that speaks over it is compiled once.
class Line {
public:
    using executor_type = Tcp::socket::executor_type;
    Line(Tcp::socket& socket, asio::ssl::context* tls) : m_socket(socket)
    {
        if (tls) m_secure.emplace(socket, *tls).handshake(asio::ssl::stream_base::server);
    }
    executor_type get_executor() { return m_socket.get_executor(); }
    template <class Buffers> size_t read_some(const Buffers& buffers, beast::error_code& error)
    {
        return m_secure ? m_secure->read_some(buffers, error) : m_socket.read_some(buffers, error);
    }
    template <class Buffers> size_t write_some(const Buffers& buffers, beast::error_code& error)
    {
        return m_secure ? m_secure->write_some(buffers, error) : m_socket.write_some(buffers, error);
    }
    template <class Buffers> size_t read_some(const Buffers& buffers) { return Checked(&Line::read_some<Buffers>, buffers); }
    template <class Buffers> size_t write_some(const Buffers& buffers) { return Checked(&Line::write_some<Buffers>, buffers); }
    friend void teardown(beast::role_type, Line&, beast::error_code& error) { error = {}; } // who serves it closes it

private:
    template <class Buffers> size_t Checked(size_t (Line::*action)(const Buffers&, beast::error_code&), const Buffers& buffers)
    {
        beast::error_code error;
        const size_t size = (this->*action)(buffers, error);
        if (error) throw beast::system_error(error);
        return size;
    }
    Tcp::socket& m_socket;
    std::optional<asio::ssl::stream<Tcp::socket&>> m_secure;
};

class LoopbackServer::Inner {
public:
    Inner(Handler handler, eTrust trust, uint16_t port)
        : m_handler(std::move(handler)), m_isSecure(trust != eTrust::Plain), m_acceptor(m_context, {asio::ip::address_v4::loopback(), port})
    {
        if (m_isSecure) {
            const auto [key, certificate] = MakeIdentity();
            m_tls.use_private_key(asio::buffer(key), asio::ssl::context::pem);
            m_tls.use_certificate(asio::buffer(certificate), asio::ssl::context::pem);
            const std::string path = PlayerFolder() + "/trusted";
            WriteFile(path, trust == eTrust::Known ? certificate : MakeIdentity().second);
            setenv("SSL_CERT_FILE", path.c_str(), true);
        }
        m_threads.emplace_back([this] { Accept(); });
    }
    ~Inner()
    {
        {
            std::lock_guard lock(m_lock);
            m_isEnding = true;
            ::shutdown(m_acceptor.native_handle(), SHUT_RDWR);
            for (const int line : m_lines) ::shutdown(line, SHUT_RDWR);
        }
        m_threads.front().join(); // then nothing adds to them
        m_threads.clear();
        unsetenv("SSL_CERT_FILE");
    }
    uint16_t Port() const { return m_port; }
    const bool& IsSecure() const { return m_isSecure; }

private:
    void Accept()
    {
        while (true) {
            Tcp::socket line(m_context);
            beast::error_code error;
            m_acceptor.accept(line, error);
            std::lock_guard lock(m_lock);
            if (m_isEnding) return;
            if (error) continue;
            line.set_option(Tcp::no_delay(true));
            m_lines.insert(line.native_handle());
            m_threads.emplace_back([this, line = std::move(line)]() mutable { Serve(line); });
        }
    }
    void Serve(Tcp::socket& line)
    {
        try {
            Line stream(line, m_isSecure ? &m_tls : nullptr);
            Talk(stream);
        } catch (const std::exception&) { // the client left
        }
        std::lock_guard lock(m_lock);
        m_lines.erase(line.native_handle());
        line.close();
    }
    void Talk(Line& stream)
    {
        beast::flat_buffer buffer;
        while (true) {
            http::request_parser<http::string_body> parser;
            parser.body_limit(uint64_t(1) << 30);
            http::read(stream, buffer, parser);
            const http::request<http::string_body>& request = parser.get();
            if (beast::websocket::is_upgrade(request)) return Echo(stream, request);
            ServerAsked asked{std::string(request.method_string()), std::string(request.target()), request.body(), {}};
            for (const auto& header : request) {
                std::string name(header.name_string());
                for (char& letter : name) letter = char(std::tolower(letter));
                asked.headers[name] = std::string(header.value());
            }
            const ServerAnswer answer = m_handler(asked);
            if (answer.manner == ServerAnswer::Never) {
                char byte = 0;
                stream.read_some(asio::buffer(&byte, 1)); // until the client leaves
                return;
            }
            if (answer.manner == ServerAnswer::Bare) {
                asio::write(stream, asio::buffer(answer.body));
                return;
            }
            http::response<http::string_body> response(http::status(answer.status), 11);
            for (const auto& [name, value] : answer.headers) response.insert(name, value);
            response.body() = answer.body;
            response.prepare_payload();
            if (answer.manner == ServerAnswer::CutOff) response.content_length(answer.body.size() + 1);
            http::response_serializer<http::string_body> writer(response);
            asked.method == "HEAD" ? http::write_header(stream, writer) : http::write(stream, writer);
            if (answer.manner == ServerAnswer::CutOff) return;
        }
    }
    void Echo(Line& stream, const http::request<http::string_body>& request)
    {
        beast::websocket::stream<Line&, false> socket(stream);
        socket.accept(request);
        const std::string target(request.target()), greeting = "greeting=";
        if (const size_t at = target.find(greeting); at != target.npos) {
            const std::string rest = target.substr(at + greeting.size());
            socket.write(asio::buffer(rest.substr(0, rest.find('&'))));
        }
        while (true) {
            beast::flat_buffer buffer;
            socket.read(buffer);
            const std::string text = beast::buffers_to_string(buffer.data());
            m_handler({"message", "", text, {}});
            if (text == "leave") return socket.close(beast::websocket::close_code::normal);
            if (text == "vanish") return;
            socket.write(asio::buffer(text == "target" ? std::string(request.target()) : text));
        }
    }

    const Handler m_handler;
    const bool m_isSecure;
    asio::io_context m_context;
    asio::ssl::context m_tls{asio::ssl::context::tls_server};
    Tcp::acceptor m_acceptor;
    const uint16_t m_port = m_acceptor.local_endpoint().port();
    std::mutex m_lock;
    bool m_isEnding = false;
    std::set<int> m_lines;
    std::vector<std::jthread> m_threads;
};

LoopbackServer::LoopbackServer(Handler handler, eTrust trust, uint16_t port)
    : m_inner(std::make_unique<Inner>(std::move(handler), trust, port))
{
}
LoopbackServer::~LoopbackServer() = default;
uint16_t LoopbackServer::Port() const { return m_inner->Port(); }

std::string LoopbackServer::Url(const std::string& scheme, const std::string& target) const
{
    return fmt::format("{}{}://localhost:{}{}", scheme, m_inner->IsSecure() ? "s" : "", Port(), target);
}

}
