/*
 * Lets WebSockets talk to the echoing LoopbackServer and checks the order of their events from
 * opening to the end. Await polls the socket and turns each event into a short text to compare.
 * The server's special messages bring about the different endings.
 */
#include "engine/net/WebSocket.h"
#include "LoopbackServer.h"
#include <gtest/gtest.h>
#include <thread>

namespace engine {

// The echo ignores this answer, so a plain 404 will do.
static ServerAnswer Nothing(const ServerAsked&) { return {.status = 404}; }

static std::string Await(WebSocket& socket)
{
    // Indexed by the event's kind, so the order must match that of the enum.
    static constexpr std::string_view NAMES[] = {"open", "message ", "error", "close"};
    // 30000 rounds of at least 1 ms give up after some 30 s.
    for (int i = 0; i < 30000; ++i) {
        if (const auto event = socket.Next())
            return std::string(NAMES[event->what]) + (event->what == WebSocketEvent::Message ? event->text : "");
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return "nothing";
}

TEST(WebSocket, TalksAndEnds)
{
    World world;
    for (const auto trust : {LoopbackServer::eTrust::Plain, LoopbackServer::eTrust::Known}) {
        LoopbackServer server(Nothing, trust);
        WebSocket socket;
        // The same socket connects again after each way to end.
        for (const char* end : {"leave", "vanish", "own"}) {
            socket.Connect(server.Url("ws", "/room?token=a"));
            EXPECT_EQ(Await(socket), "open");
            EXPECT_TRUE(socket.IsOpen());
            for (const char* text : {"target", "one", "two"}) socket.Send(text);
            EXPECT_EQ(Await(socket), "message /room?token=a");
            EXPECT_EQ(Await(socket), "message one");
            EXPECT_EQ(Await(socket), "message two");
            // 126 is the first length that needs the two-byte form, and 100000 is too long for it.
            for (const size_t length : {126, 100'000}) { // the server sends it in parts
                socket.Send(std::string(length, 'x'));
                EXPECT_EQ(Await(socket), "message " + std::string(length, 'x'));
            }
            std::string_view(end) == "own" ? socket.Close() : socket.Send(end);
            EXPECT_EQ(Await(socket), "close") << end;
            EXPECT_FALSE(socket.IsOpen());
            // The close must be reported once, with nothing after it.
            EXPECT_FALSE(socket.Next());
        }
        socket.Connect(server.Url("ws"));
        EXPECT_EQ(Await(socket), "open"); // and ends while open
    }
}

TEST(WebSocket, SendsWhatWaitsBeforeItCloses)
{
    World world;
    // Atomic because the handler runs on a server thread, and declared first so that it outlives
    // the server.
    std::atomic<int> heard = 0;
    LoopbackServer server([&](const ServerAsked&) -> ServerAnswer {
        ++heard;
        return {};
    });
    WebSocket socket;
    socket.Connect(server.Url("ws"));
    EXPECT_EQ(Await(socket), "open");
    for (int i = 0; i < 5; ++i) socket.Send("text");
    socket.Close();
    // Passes over the echoes and stops at the first other event.
    while (Await(socket) == "message text") {
    }
    EXPECT_EQ(heard, 5);
}

TEST(WebSocket, TellsWhenItCannotOpen)
{
    World world;
    LoopbackServer stranger(Nothing, LoopbackServer::eTrust::Stranger);
    uint16_t closedPort = 0;
    {
        closedPort = LoopbackServer(Nothing).Port();
    }
    // In turn: a certificate that isn't trusted, a port without a listener, a scheme that isn't
    // WebSocket, and no address at all.
    for (const std::string& url :
         {stranger.Url("ws"), "ws://127.0.0.1:" + std::to_string(closedPort), stranger.Url("http"), std::string()}) {
        WebSocket socket;
        socket.Connect(url);
        EXPECT_EQ(Await(socket), "error") << url;
    }
}

}
