#pragma once
// A WebSocket connection, ws or wss. It runs on a thread of its own; its owner asks in each frame what has happened:
//     while (const auto event = m_socket.Next()) ...
#include <memory>
#include <optional>
#include <string>

namespace engine {

struct WebSocketEvent {
    enum eWhat : uint8_t {
        Open,
        Message,
        Error, // it couldn't be opened
        Close  // it was open, or was closed before, and has ended; this or Error is the last of its connection
    };
    eWhat what;
    std::string text; // of the message or the error
};

class WebSocket {
public:
    WebSocket();
    ~WebSocket();
    void Connect(const std::string& url); // drops an earlier connection and its events
    void Send(std::string text);          // once it is open; dropped at any other time
    void Close();                         // once what was sent has left, without waiting; the event tells when it is closed
    bool IsOpen() const;
    std::optional<WebSocketEvent> Next();

private:
    std::unique_ptr<class WebSocketLink> m_link;
};

}
