// Whoever speaks to the server: players, strangers, and those who say next to nothing.
#include "localserver/LocalServer.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/net/HttpClient.h"
#include "engine/net/SocketIO.h"
#include "engine/storage/PlayerFolder.h"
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

// Any program of this machine can open a line and say next to nothing.
TEST(LocalServer, AnswersWhileOthersAreSlow)
{
    World world;
    LocalServer server({.folder = engine::PlayerFolder(), .content = "content", .builtContent = engine::BuiltContentFolder()});
    const sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(server.Port()), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    int slow[100];
    for (int& line : slow) {
        line = socket(AF_INET, SOCK_STREAM, 0);
        ASSERT_EQ(connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address), 0);
        ASSERT_EQ(send(line, "POST /", 6, 0), 6);
    }
    engine::HttpClient client;
    const auto exchange = client.Send({.url = server.Url() + "ping", .method = "POST", .body = "{}"});
    for (int i = 0; i < 100 && !exchange->IsDone(); ++i) {
        for (const int line : slow) send(line, "p", 1, MSG_NOSIGNAL);
        client.Step(), client.Wait(0.02);
    }
    EXPECT_EQ(exchange->Status(), 200);
    for (const int line : slow) close(line);
}

TEST(LocalServer, LetsPlayersListen)
{
    World world({.isClockVirtual = false});
    LocalServer server({.folder = engine::PlayerFolder(), .content = "content", .builtContent = engine::BuiltContentFolder()});
    const auto ask = [&](const char* handler, const Value& body) {
        body.Set("nonce", handler);
        engine::HttpClient client;
        const auto exchange = client.Send({.url = server.Url() + "api/" + handler, .method = "POST", .body = engine::WriteJson(body)});
        while (!exchange->IsDone()) client.Step(), client.Wait(0.01);
        const Value pushed = Value::NewObject(), items = engine::ReadJson(exchange->Body());
        for (const Value& item : items.Items()) pushed.Set(item["ID"].AsText(), engine::ReadJson(item["data"].ToText()));
        return pushed;
    };
    const Value known = ask("createAccount", Value::NewObject())["setAuthToken"];
    const std::string address = ask("findSocketServerLogic", known.Copy())["findSocketServerLogic"]["urls"][size_t(0)].ToText();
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
}

// A game that ends while a request is on its way doesn't say any more, and waits for its server.
TEST(LocalServer, EndsWhileAClientIsSilent)
{
    World world;
    auto server = std::make_unique<LocalServer>(
        LocalServerOptions{.folder = engine::PlayerFolder(), .content = "content", .builtContent = engine::BuiltContentFolder()});
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(server->Port()), .sin_addr = {htonl(INADDR_LOOPBACK)}};
    const int line = socket(AF_INET, SOCK_STREAM, 0);
    ASSERT_EQ(connect(line, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    engine::HttpClient().Wait(0.02); // until it listens
    server.reset();
    char end = 0;
    EXPECT_LE(recv(line, &end, 1, 0), 0) << "it ends, or is refused when a busy machine hadn't taken it up yet";
    close(line);
}
