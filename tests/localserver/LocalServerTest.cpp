// Whoever speaks to the server: players, strangers, and those who say next to nothing.
#include "localserver/LocalServer.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/net/HttpClient.h"
#include "engine/net/SocketIO.h"
#include "engine/storage/PlayerFolder.h"
#include <deque>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

using engine::Value, engine::World;

TEST(LocalServer, RefusesWhoeverItDoesNotKnow)
{
    World world;
    LocalServer server(
        {.folder = engine::PlayerFolder(), .content = "content", .builtContent = engine::BuiltContentFolder(), .secret = "lanes"});
    // Each question gets its own client. The path is joined to Url() without a slash, so Url() has
    // to end with one. The loop has no time limit and relies on the server to answer or to close.
    const auto ask = [&](const std::string& target, const std::string& body) {
        engine::HttpClient client;
        const auto exchange = client.Send({.url = server.Url() + target, .method = "POST", .body = body});
        while (!exchange->IsDone()) client.Step(), client.Wait(0.01);
        return exchange;
    };
    EXPECT_EQ(ask("ping", "{}")->Status(), 200);
    EXPECT_EQ(ask("api/createAccount", "{}")->Status(), 400) << "without a signature";
    EXPECT_EQ(ask("nothing", "")->Status(), 404);
    EXPECT_NE(ask("terms", "")->Body().find("<body"), std::string::npos);
}

// Any program of this machine can open a line and say next to nothing, or what makes no sense.
class Stranger {
public:
    // A bare TCP line to this machine's own address, without any HTTP client, so that a test
    // decides about each byte. The socket is opened by the member's initializer, before this body
    // runs.
    explicit Stranger(const LocalServer& server)
    {
        const sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(server.Port()), .sin_addr = {htonl(INADDR_LOOPBACK)}};
        EXPECT_EQ(connect(m_line, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
    }
    ~Stranger() { close(m_line); }
    // MSG_NOSIGNAL turns writing to a closed line into a plain false; otherwise the signal SIGPIPE
    // would end the whole test program. A partly sent text counts as false too.
    bool Say(std::string_view bytes) const { return send(m_line, bytes.data(), bytes.size(), MSG_NOSIGNAL) == ssize_t(bytes.size()); }
    // Waits until something comes and gives at most 4096 bytes of it. An error gives -1, which is
    // raised to 0 and so looks like the end.
    std::string Hear() const // empty once the line has ended
    {
        char heard[4096];
        return {heard, size_t(std::max<ssize_t>(recv(m_line, heard, sizeof heard, 0), 0))};
    }

private:
    // The destructor closes this number, so a Stranger must not be copied: the copy's end would
    // close the line of the other.
    const int m_line = socket(AF_INET, SOCK_STREAM, 0);
};

TEST(LocalServer, AnswersWhileOthersAreSlow)
{
    World world;
    LocalServer server({.folder = engine::PlayerFolder(), .content = "content", .builtContent = engine::BuiltContentFolder()});
    // A deque builds each stranger in place and doesn't move the earlier ones when it grows, as a
    // vector would.
    std::deque<Stranger> slow;
    for (int i = 0; i < 100; ++i) EXPECT_TRUE(slow.emplace_back(server).Say("POST /"));
    engine::HttpClient client;
    const auto exchange = client.Send({.url = server.Url() + "ping", .method = "POST", .body = "{}"});
    // A hundred rounds with waits of 0.02 seconds allow about two seconds for the answer.
    for (int i = 0; i < 100 && !exchange->IsDone(); ++i) {
        // One more letter for each unfinished request line keeps them all busy and none complete.
        // The result is ignored, because the server may hang up on them.
        for (const Stranger& line : slow) line.Say("p");
        client.Step(), client.Wait(0.02);
    }
    EXPECT_EQ(exchange->Status(), 200);
}

TEST(LocalServer, LetsPlayersListen)
{
    World world({.isClockVirtual = false});
    LocalServer server({.folder = engine::PlayerFolder(), .content = "content", .builtContent = engine::BuiltContentFolder()});
    const auto ask = [&](const char* handler, const Value& body) {
        // The nonce is set in the caller's own object, which is why those who need their body
        // again pass a Copy().
        body.Set("nonce", handler);
        engine::HttpClient client;
        const auto exchange = client.Send({.url = server.Url() + "api/" + handler, .method = "POST", .body = engine::WriteJson(body)});
        while (!exchange->IsDone()) client.Step(), client.Wait(0.01);
        const Value pushed = Value::NewObject(), items = engine::ReadJson(exchange->Body());
        // The answer is a list whose items carry their data as JSON inside a text, so it is read a
        // second time and then filed under the item's ID.
        for (const Value& item : items.Items()) pushed.Set(item["ID"].AsText(), engine::ReadJson(item["data"].ToText()));
        return pushed;
    };
    const Value known = ask("createAccount", Value::NewObject())["setAuthToken"];
    // More parameters are appended with "&" below, so this address must already have its question
    // mark.
    const std::string address = ask("findSocketServerLogic", known.Copy())["findSocketServerLogic"]["urls"][size_t(0)].ToText();
    // Events are polled until one comes. After 30 seconds the made-up name "silence" stands in for
    // it, so the caller's check fails instead of hanging.
    const auto hear = [](engine::SocketIO& socket) {
        std::optional<engine::SocketIOEvent> event;
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30); // only a test that fails takes it
        while (!(event = socket.Next()) && std::chrono::steady_clock::now() < end)
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return event.value_or(engine::SocketIOEvent{"silence", {}});
    };
    engine::SocketIO socket, stranger;
    stranger.Connect(address + "&player_id=1&authtoken=guessed&lang=en");
    EXPECT_NE(hear(stranger).name, "open");
    socket.Connect(fmt::format("{}&player_id=1&authtoken={}&lang=en", address, known["authtoken"].ToText()));
    ASSERT_EQ(hear(socket).name, "open");
    socket.Emit("chat/join_room", Value::NewObject({{"room_id", "global"}}));
    const engine::SocketIOEvent joined = hear(socket);
    EXPECT_EQ(joined.name, "chat/joined_room");
    EXPECT_GT(joined.data["messages"].Size(), 0u) << "people talk there";

    // Nobody else is heard: not without the token, and not from a page that a browser shows.
    const std::string listen = "Upgrade: websocket\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n",
                      player = "/?player_id=1&authtoken=" + known["authtoken"].ToText(), origin = "Origin: http://elsewhere\r\n";
    // A masked WebSocket text frame with one character. The length is given because the zero bytes
    // would otherwise end the string, and the last zero is written with three digits so that the 2
    // after it stays a character.
    const std::string ping("\x81\x81\0\0\0\0002", 7);
    // In turn: no player named, a player without a token, the right token but sent from a page,
    // and an ordinary request from a page.
    for (const std::string& request : {"GET / HTTP/1.1\r\n" + listen, "GET /?player_id=7&authtoken= HTTP/1.1\r\n" + listen,
                                       "GET " + player + " HTTP/1.1\r\n" + origin + listen, "POST /ping HTTP/1.1\r\n" + origin}) {
        const Stranger line(server);
        // The frame follows at once, without waiting for the answer; it must not be taken up, so
        // after the refusal the second Hear() finds the line ended.
        line.Say(request + "\r\n" + ping);
        EXPECT_TRUE(line.Hear().starts_with("HTTP/1.1 403")) << request;
        EXPECT_EQ(line.Hear(), "") << request;
    }
    // Who asks without end and doesn't listen is cut off.
    const Stranger deaf(server);
    // This request is a good one, with the token and without an origin, so the line is opened and
    // it is the flood that ends it.
    deaf.Say("GET " + player + " HTTP/1.1\r\n" + listen + "\r\n");
    std::string many;
    while (many.size() < 1 << 16) many += "\x89\xFD" + std::string(4 + 125, 'x');
    // Each ping frame has 2 + 4 + 125 = 131 bytes, so 501 of them fill one text. The server wants
    // to answer each, nobody reads the answers, and it has to hang up before 1000 texts, some 65
    // million bytes, are through.
    int sent = 0;
    while (sent < 1000 && deaf.Say(many)) ++sent;
    EXPECT_LT(sent, 1000);
    ASSERT_TRUE(ask("fetchMail", known.Copy())["fetchMail"].IsObject()) << "and the player plays on";
}

// A game that ends while a request is on its way doesn't say any more, and waits for its server.
TEST(LocalServer, EndsWhileAClientIsSilent)
{
    World world;
    // Held by a pointer so that the server can be ended while the stranger's line is still open.
    auto server = std::make_unique<LocalServer>(
        LocalServerOptions{.folder = engine::PlayerFolder(), .content = "content", .builtContent = engine::BuiltContentFolder()});
    const Stranger line(*server);
    engine::HttpClient().Wait(0.02); // until it listens
    // This has to return although the client neither speaks nor hangs up; a server that waited for
    // it would hang the test here.
    server.reset();
    EXPECT_EQ(line.Hear(), "") << "it ends, or is refused when a busy machine hadn't taken it up yet";
}
