/*
 * Serves HTTP and WebSocket with blocking calls: one thread accepts and each connection gets a
 * thread of its own. Serve sets up the Line, with a TLS handshake if needed, and Talk reads
 * requests and passes them to the handler until an answer ends the connection or a WebSocket key
 * hands it to Echo. The lock guards the ending flag, the open handles and, while connections are
 * accepted, the list of threads. To end, the sockets are shut down first, which wakes the blocked
 * threads so that they can be joined.
 */
#include "LoopbackServer.h"
#include "engine/core/Utf8.h"
#include "engine/net/HttpHeaders.h"
#include "engine/net/WebSocketFrames.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <fmt/format.h>
#include <mutex>
#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <set>
#include <thread>

namespace engine {

namespace asio = boost::asio;
using Tcp = asio::ip::tcp;

static std::string Pem(const std::function<void(BIO*)>& write)
{
    BIO* memory = BIO_new(BIO_s_mem());
    write(memory);
    char* data = nullptr;
    const long length = BIO_get_mem_data(memory, &data);
    // Copied before BIO_free, since the data belongs to the BIO.
    std::string text(data, size_t(length));
    BIO_free(memory);
    return text;
}

// A key and a certificate for "localhost" and "files.localhost" that is its own authority.
static std::pair<std::string, std::string> MakeIdentity()
{
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    // Versions count from 0, so 2 means X.509 v3, the one that has extensions.
    X509_set_version(certificate, 2);
    // Valid from an hour ago to an hour ahead, so a new certificate is already in force.
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
    // Issuer and subject are the same, which makes it self-signed.
    X509_set_issuer_name(certificate, name);
    X509_EXTENSION* names = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost,DNS:files.localhost");
    X509_add_ext(certificate, names, -1);
    // Signed last, because the signature covers all the fields set above.
    X509_sign(certificate, key, EVP_sha256());
    std::pair identity(Pem([&](BIO* to) { PEM_write_bio_PrivateKey(to, key, nullptr, nullptr, 0, nullptr, nullptr); }),
                       Pem([&](BIO* to) { PEM_write_bio_X509(to, certificate); }));
    X509_EXTENSION_free(names);
    X509_free(certificate);
    EVP_PKEY_free(key);
    return identity;
}

// A connection, with TLS or without.
class Line {
public:
    Line(Tcp::socket& socket, asio::ssl::context* tls) : m_socket(socket)
    {
        // A failed handshake throws, and Serve then drops the connection.
        if (tls) m_secure.emplace(socket, *tls).handshake(asio::ssl::stream_base::server);
    }
    std::string_view Read() // what comes next; throws when the client has left
    {
        const auto piece = asio::buffer(m_piece);
        // The view points into m_piece and holds until the next Read, so callers have to copy or
        // use it first.
        return {m_piece, m_secure ? m_secure->read_some(piece) : m_socket.read_some(piece)};
    }
    void Write(std::string_view bytes)
    {
        // write_some may take just a part, so this goes on with the rest.
        while (!bytes.empty()) {
            const auto rest = asio::buffer(bytes);
            bytes.remove_prefix(m_secure ? m_secure->write_some(rest) : m_socket.write_some(rest));
        }
    }

private:
    Tcp::socket& m_socket;
    std::optional<asio::ssl::stream<Tcp::socket&>> m_secure;
    char m_piece[1 << 14];
};

// Owns the sockets and threads. The order of the members matters: the acceptor needs the context,
// the port is read from the bound acceptor, and the threads come last because they use all the
// others.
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
            // Known puts the server's own certificate in the file; Stranger puts one of a second,
            // unrelated identity there, so the file is valid but doesn't vouch for this server.
            WriteFile(path, trust == eTrust::Known ? certificate : MakeIdentity().second);
            // OpenSSL looks here for its default authorities. It holds for the whole process, so
            // two TLS servers at once would replace each other's choice.
            setenv("SSL_CERT_FILE", path.c_str(), true);
        }
        // Started last, when TLS is set up, as a client may connect at once.
        m_threads.emplace_back([this] { Accept(); });
    }
    ~Inner()
    {
        {
            // Under the lock, a new connection is either in m_lines already and gets shut down
            // here, or Accept sees the flag and returns. The lock is released before the joins,
            // because Serve needs it to finish.
            std::lock_guard lock(m_lock);
            m_isEnding = true;
            ::shutdown(m_acceptor.native_handle(), SHUT_RDWR);
            for (const int line : m_lines) ::shutdown(line, SHUT_RDWR);
        }
        m_threads.front().join(); // then nothing adds to them
        // Destroying a jthread joins it, so no handler runs after this.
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
            boost::system::error_code error;
            m_acceptor.accept(line, error);
            // Taken after the blocking accept, so that the destructor and finishing connections
            // aren't kept waiting for it.
            std::lock_guard lock(m_lock);
            if (m_isEnding) return;
            if (error) continue;
            line.set_option(Tcp::no_delay(true));
            m_lines.insert(line.native_handle());
            // The socket moves into the thread's own function, which keeps it alive for Serve; its
            // handle stays the same.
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
        // Forgotten before it is closed, under one lock; otherwise the destructor could shut down
        // a handle number that the system has given to something else.
        m_lines.erase(line.native_handle());
        line.close();
    }
    void Talk(Line& line)
    {
        // Kept across requests, as one read may bring the start of the next.
        std::string received;
        while (true) {
            size_t head = 0;
            while ((head = received.find("\r\n\r\n")) == received.npos) received += line.Read();
            // For "GET /a HTTP/1.1", "Host: x" and the empty line: target is 4, lines is 17, head
            // is 24 and body is 28.
            const size_t target = received.find(' ') + 1, lines = received.find("\r\n") + 2, body = head + 4; // GET /target HTTP/1.1
            const HttpHeaders headers = HttpHeaders::Read(std::string_view(received).substr(lines, body - lines));
            ServerAsked asked{received.substr(0, target - 1), received.substr(target, received.find(' ', target) - target), {}, {}};
            for (const auto& [name, value] : headers) asked.headers[LowerCase(name)] = value;
            // From here on the connection speaks WebSocket and doesn't come back to HTTP.
            if (const std::string* key = headers.Find("Sec-WebSocket-Key")) return Echo(line, asked.target, *key);
            const std::string* length = headers.Find("Content-Length");
            const size_t end = body + (length ? std::stoul(*length) : 0);
            while (received.size() < end) received += line.Read();
            asked.body = received.substr(body, end - body);
            received.erase(0, end);
            if (!Answer(line, asked.method, m_handler(asked))) return;
        }
    }
    static bool Answer(Line& line, const std::string& method, const ServerAnswer& answer) // false when that was the last
    {
        if (answer.manner == ServerAnswer::Never) {
            line.Read(); // until the client leaves
            return false;
        }
        std::string text;
        if (answer.manner != ServerAnswer::Bare) {
            // CutOff promises one byte more than it sends: "half" goes out with a length of 5,
            // then the connection closes.
            const size_t missing = answer.manner == ServerAnswer::CutOff ? 1 : 0;
            text = fmt::format("HTTP/1.1 {} \r\nContent-Length: {}\r\n", answer.status, answer.body.size() + missing);
            for (const auto& [name, value] : answer.headers) text += fmt::format("{}: {}\r\n", name, value);
            text += "\r\n";
        }
        // HEAD still gets the length of the body, but not the body.
        line.Write(method == "HEAD" ? text : text + answer.body);
        return answer.manner == ServerAnswer::Whole;
    }
    void Echo(Line& line, const std::string& target, const std::string& key)
    {
        line.Write(
            fmt::format("HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: {}\r\n\r\n",
                        AnswerWebSocketKey(key)));
        WebSocketFrames frames(WebSocketFrames::eEnd::Server, 1 << 20);
        const std::string greeting = "greeting=";
        // The greeting reaches to the next "&" or the end: "/room?greeting=hi&x=1" sends "hi".
        if (const size_t at = target.find(greeting); at != target.npos) {
            const std::string rest = target.substr(at + greeting.size());
            line.Write(frames.Write(WebSocketFrame::Text, rest.substr(0, rest.find('&'))));
        }
        while (true) {
            // Asked before reading more, since one read can hold several frames and a frame can
            // take several reads.
            auto frame = frames.Next();
            if (!frame) {
                frames.Add(line.Read());
                continue;
            }
            if (frame->kind == WebSocketFrame::Close) return line.Write(frames.Write(WebSocketFrame::Close, frame->content));
            const std::string& text = frame->content;
            // The handler just hears of the message; its answer is dropped.
            m_handler({"message", "", text, {}});
            // Returns without a Close frame, so the client sees the line cut.
            if (text == "vanish") return;
            // After its Close the loop goes on until the client's own Close arrives or the client
            // leaves.
            if (text == "leave")
                line.Write(frames.Write(WebSocketFrame::Close, {}));
            else
                WriteInParts(line, frames, text == "target" ? target : text);
        }
    }
    static void WriteInParts(Line& line, const WebSocketFrames& frames, std::string_view text)
    {
        constexpr size_t LONGEST_PART = 1 << 12;
        constexpr uint8_t IS_LAST = 0x80; // in a frame's first byte
        auto kind = WebSocketFrame::Text;
        // A text of 100000 bytes goes out as 24 parts of 4096 and a last one of 1696. The first is
        // Text and later ones are Rest; exactly 4096 bytes stay in one frame.
        for (; text.size() > LONGEST_PART; text.remove_prefix(LONGEST_PART), kind = WebSocketFrame::Rest) {
            std::string part = frames.Write(kind, text.substr(0, LONGEST_PART));
            // Write marks the frame as the last one, so the mark is taken off: 0x81 becomes 0x01.
            part[0] = char(part[0] & ~IS_LAST);
            line.Write(part);
        }
        line.Write(frames.Write(kind, text));
    }

    // Called from the threads of several connections, perhaps at once, without the lock.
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
// Defined here, where Inner is complete, as unique_ptr needs that to delete it.
LoopbackServer::~LoopbackServer() = default;
uint16_t LoopbackServer::Port() const { return m_inner->Port(); }

std::string LoopbackServer::Url(const std::string& scheme, const std::string& target) const
{
    // The "s" turns "http" into "https" and "ws" into "wss"; "localhost" is a name that the
    // certificate covers.
    return fmt::format("{}{}://localhost:{}{}", scheme, m_inner->IsSecure() ? "s" : "", Port(), target);
}

}
