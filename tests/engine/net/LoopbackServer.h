#pragma once
// An HTTP and WebSocket server for tests, on a free port of this machine. WebSockets get their messages back, after the text that an address
// with "greeting=" asks for; "leave" makes it close and "vanish" cut the line; the handler hears of each as the method "message".
#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>

namespace engine {

struct ServerAsked {
    std::string method, target, body;
    std::map<std::string, std::string> headers; // names in lower case
};

struct ServerAnswer {
    enum eManner : uint8_t { Whole, Never, CutOff, Bare }; // Bare: the body is all that is sent
    int status = 200;
    std::string body;
    std::multimap<std::string, std::string> headers;
    eManner manner = Whole;
};

class LoopbackServer {
public:
    enum class eTrust : uint8_t { Plain, Stranger, Known }; // without TLS, or with a certificate that this process doesn't trust, or does
    using Handler = std::function<ServerAnswer(const ServerAsked&)>; // called on threads of the server

    explicit LoopbackServer(Handler handler, eTrust trust = eTrust::Plain, uint16_t port = 0); // 0: a free one
    ~LoopbackServer();
    uint16_t Port() const;
    std::string Url(const std::string& scheme, const std::string& target = "/") const; // of "localhost"

private:
    class Inner;
    std::unique_ptr<Inner> m_inner;
};

}
