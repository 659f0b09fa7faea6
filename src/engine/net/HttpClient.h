#pragma once
// Talks HTTP without ever making a frame wait:
//     const auto exchange = HttpClient::Current().Send({.url = address, .timeout = 5});
//     co_await Until([&] { return exchange->IsDone(); });
#include "engine/net/HttpHeaders.h"
#include <atomic>
#include <cstdint>
#include <memory>
#include <mutex>
#include <optional>

namespace engine {

struct HttpMessage {
    std::string url; // only http and https
    std::string method = "GET";
    HttpHeaders headers;
    std::optional<std::string> body; // sent as it is, without a type of its own
    double timeout = 10;             // seconds for the whole exchange, 0 for no limit
    int64_t largestAnswer = 1 << 28; // bytes of its body; a longer one counts as failed
};

// A sent message and what came back. Whoever waits for it keeps it: one that nobody keeps is given up. All are done when their client ends.
class HttpExchange {
public:
    explicit HttpExchange(HttpMessage message) : m_message(std::move(message)) {}
    const HttpMessage& Message() const { return m_message; }
    void Abort() { m_isAborted = true; } // it will be done soon, with an error

    int64_t Received() const { return m_received; } // bytes of the body so far
    int64_t Expected() const { return m_expected; } // all of them, 0 while not known
    bool IsDone() const { return m_isDone.load(std::memory_order_acquire); }

    // Once it is done. Without a complete answer there are only an error and the status 0; a status from 400 on is an error too.
    int Status() const { return m_status; }
    const std::string& Error() const { return m_error; } // empty when there was none
    const HttpHeaders& Headers() const { return m_headers; }
    const std::string& Body() const { return m_body; } // as it came, packed or not
    std::string TakeBody() { return std::move(m_body); }

private:
    friend class HttpClient;
    friend class HttpTransfer;
    const HttpMessage m_message;
    std::atomic<bool> m_isAborted = false, m_isDone = false;
    std::atomic<int64_t> m_received = 0, m_expected = 0;
    int m_status = 0;
    std::string m_error;
    HttpHeaders m_headers;
    std::string m_body;
};

class HttpClient {
public:
    static HttpClient& Current(); // the world's, stepped by its frames; for the world's own thread

    HttpClient();
    ~HttpClient();

    [[nodiscard]] std::shared_ptr<HttpExchange> Send(HttpMessage message); // from any thread
    void Step();
    void Wait(double seconds); // until a running exchange has news; not for frames that somebody watches

private:
    void Start(std::shared_ptr<HttpExchange> exchange);
    static void Refuse(HttpExchange& exchange, std::string_view error);
    void FinishAnswered();
    void GiveUpUnwanted();

    void* const m_multi; // of the library
    std::vector<std::unique_ptr<class HttpTransfer>> m_transfers;
    std::mutex m_lock;
    std::vector<std::shared_ptr<HttpExchange>> m_sent; // not yet started
};

}
