#pragma once
// One HTTP exchange. Whoever waits for it keeps it; one that nobody keeps is given up.
//
//     const auto request = std::make_shared<HttpRequest>(url, body); // posts; without a body it gets
//     request->Send();
//     co_await engine::Until([&] { return request->isDone(); });
//     if (request->error().empty()) Read(request->Text());
//
// It can be sent and waited for on any thread of the world; the exchange runs with the world's frames.
#include "engine/net/HttpHeaders.h"
#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

namespace engine {
class HttpExchange;
}

class HttpRequest : public std::enable_shared_from_this<HttpRequest> {
public:
    explicit HttpRequest(std::string url, std::optional<std::string> bytesData = {}, std::string_view method = {});

    void AddHeader(std::string_view key, std::string_view value) { m_headers.Set(key, value); }
    // For the whole exchange, 0 for no limit; 10 seconds without this.
    void connectTimeout(int milliseconds) { m_timeout = milliseconds / 1000.; }
    void Send();

    bool isDone() const { return m_isDone.load(std::memory_order_acquire); }

    // Once it is done
    int status() const { return m_status; }                 // 200 before, 0 when no answer came
    const std::string& error() const { return m_error; }    // empty when there was none; a status from 400 on is one
    const std::string& Text() const { return m_recvBytes; } // the body, unpacked
    const std::string& Bytes() const { return m_recvBytes; }
    const std::string* GetResponseHeader(std::string_view key) const { return m_responseHeaders.Find(key); } // null without such a one
    double SendTS() const { return m_sendTS; } // by the device's clock, Unix seconds
    double RecvTS() const { return m_recvTS; }

    // For tests: tells what happens to the requests that allow it.
    using LogMethod = std::function<void(std::string_view event, const std::string& url)>;
    static void SetLogMethod(LogMethod method);
    void EnableTestLogging(bool enable) { m_enableTestLogging = enable; }

private:
    friend struct RunningRequests;
    void Begin();
    bool TakeAnswer(); // true once there is one
    void Log(std::string_view event) const;

    const std::string m_url, m_method;
    std::optional<std::string> m_bytesData;
    engine::HttpHeaders m_headers, m_responseHeaders;
    double m_timeout = 10;
    std::shared_ptr<engine::HttpExchange> m_exchange;
    double m_sendTS = 0, m_recvTS = 0;
    std::string m_recvBytes, m_error;
    int m_status = 200;
    bool m_enableTestLogging = false;
    std::atomic<bool> m_isDone = false; // written last, when all else is in its place
};
