/*
 * Speaks socket.io over a WebSocket without a thread or timer of its own. Next does the timed
 * work, sending pings and giving up on a missing greeting, so the owner has to keep calling it.
 * Read sorts frames by their leading digits, and the first greeting sets m_isGreeted, without
 * which Emit drops its events.
 */
#include "engine/net/SocketIO.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"

namespace engine {

// What a frame begins with
static constexpr std::string_view PING = "2", PONG = "3", GREETING = "40", FAREWELL = "41", EVENT = "42", REFUSAL = "44";

static constexpr double PATIENCE = 10; // seconds until the other side has greeted

static double Now() { return World::Current().GetClock().RealTime(); }

void SocketIO::Connect(const std::string& url)
{
    m_isGreeted = false;
    // The time runs from here, so opening the socket uses up some of it.
    m_greetUntil = Now() + PATIENCE;
    m_socket.Connect(url);
}

void SocketIO::Close() { m_socket.Close(); }

void SocketIO::Emit(std::string_view name, const Value& data)
{
    if (IsConnected()) m_socket.Send(std::string(EVENT) + WriteJson(Value::NewList({name, data})));
}

std::optional<SocketIOEvent> SocketIO::Next()
{
    if (IsConnected() && Now() >= m_nextPing) {
        // Counted from now, so a long pause leads to one ping and not to a burst.
        m_nextPing = Now() + m_pingInterval;
        m_socket.Send(std::string(PING));
    }
    if (m_socket.IsOpen() && !m_isGreeted && Now() > m_greetUntil) m_socket.Close();
    while (const auto event = m_socket.Next()) {
        if (event->what == WebSocketEvent::Error) return SocketIOEvent{"error", Value(event->text)};
        if (event->what == WebSocketEvent::Close) return SocketIOEvent{"close", Value::NewObject()};
        if (event->what != WebSocketEvent::Message) continue;
        if (auto told = Read(event->text)) return told;
    }
    return {};
}

std::optional<SocketIOEvent> SocketIO::Read(const std::string& frame)
{
    if (frame == PING) m_socket.Send(std::string(PONG));
    if (frame.starts_with(FAREWELL)) Close();
    if (frame.starts_with(REFUSAL)) return SocketIOEvent{"error", Value(frame.substr(REFUSAL.size()))};
    // Only the first greeting gives an "open" event.
    if (frame.starts_with(GREETING) && !std::exchange(m_isGreeted, true)) {
        m_nextPing = Now() + m_pingInterval;
        return SocketIOEvent{"open", Value::NewObject()};
    }
    if (!frame.starts_with(EVENT)) return {};
    const Value event = ReadJson(frame.substr(EVENT.size()));
    if (event.Size() == 0 || !event[size_t(0)].IsText()) return {};
    // 42["move",{"x":1}] gives the name "move" and the object behind it.
    return SocketIOEvent{event[size_t(0)].ToText(), event.Size() > 1 ? event[size_t(1)] : Value()};
}

}
