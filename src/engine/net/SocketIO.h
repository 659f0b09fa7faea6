#pragma once
// Named events with a JSON object each, over a WebSocket, in the frames of socket.io. Its owner asks in each frame what has happened:
//     while (const auto event = m_socket.Next()) ...
#include "engine/core/Value.h"
#include "engine/net/WebSocket.h"

namespace engine {

struct SocketIOEvent {
    std::string name; // the other side's, or "open", "error" when it couldn't be opened, and "close"
    Value data;       // an object; for an error its text
};

class SocketIO {
public:
    void SetPingInterval(double seconds) { m_pingInterval = seconds; }
    void Connect(const std::string& url); // drops an earlier connection and its events
    void Close();
    bool IsConnected() const { return m_isGreeted && m_socket.IsOpen(); }
    void Emit(std::string_view name, const Value& data); // dropped while it isn't connected
    std::optional<SocketIOEvent> Next();

private:
    std::optional<SocketIOEvent> Read(const std::string& frame);
    WebSocket m_socket;
    bool m_isGreeted = false; // the other side is ready for events
    double m_pingInterval = 30, m_nextPing = 0;
    double m_greetUntil = 0; // real time
};

}
