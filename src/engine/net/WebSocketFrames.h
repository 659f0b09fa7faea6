#pragma once
// How the two ends of a WebSocket agree to it, and the frames in which they talk from then on (RFC 6455): for a client and for a server.
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace engine {

std::string NewWebSocketKey();                        // a client sends it with its request
std::string AnswerWebSocketKey(std::string_view key); // a server shows with it that it has understood

struct WebSocketFrame {
    enum eKind : uint8_t { Rest, Text, Binary, Close = 8, Ping, Pong }; // Rest: of a message that came in parts
    eKind kind;
    std::string content;
};

class WebSocketFrames {
public:
    enum class eEnd : uint8_t { Client, Server };
    WebSocketFrames(eEnd ours, size_t longestMessage) : m_isServer(ours == eEnd::Server), m_longestMessage(longestMessage) {}

    std::string Write(WebSocketFrame::eKind kind, std::string_view content) const;
    void Add(std::string_view received) { m_received += received; }
    std::optional<WebSocketFrame> Next(); // a message is whole; throws std::runtime_error when the other end breaks the rules

private:
    bool ReadFrame();
    void Join();

    const bool m_isServer;
    const size_t m_longestMessage; // bytes
    std::string m_received;
    WebSocketFrame m_frame{};   // the last one read
    bool m_isLast = false;      // of its message
    WebSocketFrame m_message{}; // Rest while none has begun
};

}
