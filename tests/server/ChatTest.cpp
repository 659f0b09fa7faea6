// The lasting connection and the chat over it: it comes back by itself, and while it is away messages go by requests.
#include "engine/content/ProjectFolders.h"
#include "engine/core/Json.h"
#include "GameServer.h"
#include "player/PlayerData.h"
#include "requests/chat/ChatController.h"
#include "requests/chat/KibChatController.h"
#include "server/ServerTransactionController.h"
#include "server/socket/ClientSocketController.h"
#include <gtest/gtest.h>
#include <thread>

using engine::Value;

// Runs a game client against a GameServer over a real socket and over requests. Connect sets which
// addresses the client is told, builds the scene and logs in. Since the server sends back what it
// gets, a test plays the other side by emitting through the client's own socket. Await plays short
// frames until the socket has done its part, while Rest moves the game's clock in one step past
// the waits between attempts.
static constexpr int PLAYER = 7; // as the server calls him

class Chat : public testing::Test {
protected:
    // What is sent over the connection comes back from there.
    void Connect(std::vector<std::string> addresses)
    {
        const Value urls = Value::NewList();
        for (const std::string& address : addresses) urls.Add("ws" + m_server.Url().substr(4) + address);
        m_server.m_replies["findSocketServerLogic"] =
            fmt::format("[{}]", ReplyItem("findSocketServerLogic", Value::NewObject({{"urls", urls}})));
        m_client.m_world.GetLog().RemoveSinks();
        m_client.m_world.Instantiate("GameParams");
        m_client.m_world.Create("player").Add<PlayerDataRoot>();
        engine::SceneObject& chat = m_client.m_world.Create("chat");
        m_socket = &chat.Add<ClientSocketController>();
        chat.Add<ChatController>();
        m_client.LogIn();
        m_client.PlayUntil([this] { return m_client.IsQuiet(); });
    }
    // The connection runs in real time.
    bool Await(const std::function<bool()>& isReached)
    {
        // A frame is 2 ms of game time and sleeps for at least 1 ms, so a wait in vain ends after
        // 20 seconds of game time and no less than 10 real ones. The server is stepped with the
        // client's clock, which keeps the two together.
        constexpr double FRAME = 0.002;
        for (int frame = 0; frame < 10'000 && !isReached(); ++frame) {
            m_server.Step(m_client.m_world.GetClock().UtcSeconds());
            m_client.m_world.Step(FRAME);
            std::this_thread::sleep_for(std::chrono::duration<double>(FRAME / 2));
        }
        return isReached();
    }
    void Rest(double seconds) { m_client.m_world.Step(seconds); }
    bool IsConnected() const { return m_socket->State() == ClientSocketController::eState::CONNECTED; }
    static Value Line(int player, int time, std::string_view text, std::string_view room = "clan:12")
    {
        return Value::NewObject({{"room_id", room}, {"type", "msg"}, {"player_id", player}, {"ts", time}, {"n", 0}, {"message", text}});
    }

    // The server dies at the first "add", which a test sets off by m_client.Add. It is declared
    // before the client that refers to it.
    GameServer m_server{{Fault::DiesBefore, "add", 1}};
    GameClient m_client{m_server, {.content = "content", .builtContent = engine::BuiltContentFolder()}, "Server"};
    engine::Ref<ClientSocketController> m_socket;
};

TEST_F(Chat, TheConnectionBringsCommandsAndComesBack)
{
    Connect({"?nobody=here", "?greeting=40"});
    m_socket->Connect(false);
    ASSERT_TRUE(Await([&] { return !m_socket->Url().empty(); }));
    // An attempt comes only after a pause, which the 6 seconds cover.
    const auto connect = [&] {
        Rest(6);
        return Await([&] { return m_socket->State() == ClientSocketController::eState::CONNECTING; });
    };
    ASSERT_TRUE(connect());
    Rest(11); // nobody greets there
    ASSERT_TRUE(Await([&] { return m_socket->State() == ClientSocketController::eState::DISCONNECTED; }));
    ASSERT_TRUE(connect());
    ASSERT_TRUE(Await([&] { return IsConnected(); })) << "the second address is right";
    // The action comes back as a command from the server and sets the total. Its data is JSON
    // inside a string, not an object.
    m_socket->Emit("action", Value::NewObject({{"action_id", "SETTOTAL"}, {"data", R"({"total":5})"}}));
    ASSERT_TRUE(Await([&] { return m_client.m_total == 5; }));
    m_client.Add(1); // which ends the server for a while
    ASSERT_TRUE(Await([&] { return !IsConnected(); }));
    ASSERT_TRUE(m_client.PlayUntil([&] { return m_client.IsQuiet(); }));
    EXPECT_TRUE(m_socket->IsMaintainConnection) << "it is tried again";
}

TEST_F(Chat, RoomsShowEachMessageOnce)
{
    Connect({"?greeting=40"});
    ChatRoom room("clan:12");
    room.Join();
    ASSERT_TRUE(Await([&] { return !m_socket->Url().empty(); }));
    Rest(6);
    ASSERT_TRUE(Await([&] { return room.State == ChatRoom::eState::JOINING; }));
    const int now = int(m_server.Clock());
    // The server only echoes and knows no rooms, so the test itself sends the answer that takes
    // the room from JOINING to JOINED.
    m_socket->Emit("chat/joined_room",
                   Value::NewObject({{"room_id", room.Id}, {"messages", Value::NewList({Line(8, now - 99, "before")})}}));
    ASSERT_TRUE(Await([&] { return room.State == ChatRoom::eState::JOINED; }));
    EXPECT_EQ(room.GetNumUnseenMessages(), 0) << "it was said before the player first came";
    room.SendMessageToRoom("hello", "msg");
    // It comes over the same connection but names another room, so it must not show up here.
    m_socket->Emit("chat/msg", Line(8, now + 50, "another clan's", "clan:1"));
    const Value strange = Line(8, 0, "strange");
    // 5e9 is more than the 2,147,483,647 that a 32-bit int holds. Such a line must neither break
    // the room nor get lost.
    for (const char* number : {"ts", "n", "level"}) strange.Set(number, 5e9);
    m_socket->Emit("chat/msg", strange);
    // Both "hi" are alike in player, time and text and count as one message. The comparison adds a
    // second for "bye", which makes it the newest.
    for (const char* text : {"hi", "hi", "bye"}) m_socket->Emit("chat/msg", Line(8, now + 99 + (*text == 'b'), text));
    ASSERT_TRUE(Await([&] { return room.GetMessages().back()->GetText() == "bye"; }));
    std::string said;
    for (const auto& message : room.GetMessages()) said += message->GetText() + " ";
    EXPECT_EQ(said, "before hello strange hi bye ");
    // strange, hi and bye; the player's own hello doesn't count.
    EXPECT_EQ(room.GetNumUnseenMessages(), 3);
}

TEST_F(Chat, RequestsCarryItWhileTheConnectionIsAway)
{
    const int now = int(m_client.m_world.GetClock().UtcSeconds());
    const Value history = Value::NewObject({{"clan:12", Value::NewList({Line(8, now, "hi")})}});
    m_server.m_replies["pollChatHistory"] = fmt::format("[{}]", ReplyItem("pollChatHistory", Value::NewObject({{"history", history}})));
    // Nobody greets at this one address, so the room never gets a connection and has to live by
    // requests.
    Connect({"?nobody=here"});
    ChatRoom room("clan:12");
    room.Join();
    ASSERT_TRUE(m_client.PlayUntil([&] { return room.GetMessages().size() == 1; }));
    room.SendMessageToRoom("hello", "msg");
    ASSERT_TRUE(m_client.PlayUntil([&] { return !m_server.Requests("emitChatMessage").empty(); }));
    const Value sent = m_server.Requests("emitChatMessage")[0];
    EXPECT_EQ(sent["route"], Value("chat/msg"));
    EXPECT_EQ(sent["data"]["message"], Value("hello"));
    EXPECT_EQ(sent["data"]["player_id"], Value(PLAYER));
    // More than two polls, so that the last one can show what the client asks for once it has both
    // messages.
    ASSERT_TRUE(m_client.PlayUntil([&] { return m_server.Requests("pollChatHistory").size() > 2; }));
    EXPECT_EQ(m_server.Requests("pollChatHistory").back()["rooms"]["clan:12"], Value(now)) << "the newest that others said";
    // Each poll brings the same "hi" again, and it must not be added twice.
    EXPECT_EQ(room.GetMessages().size(), 2u);
}

TEST_F(Chat, AClanSeesOneListOfWhatMatters)
{
    Connect({"?greeting=40"});
    KibChatController& chat = m_client.m_world.Create("clan chat").Add<KibChatController>();
    const auto push = [](std::string_view command, const std::string& json) {
        ServerTransactionController::Instance()->ProcessClientCommand(command, json, nullptr);
    };
    const int now = int(m_server.Clock());
    push("setClanData", R"({"clan_id":12,"members":[{"player_id":7}]})");
    // The one help that is open has the uid "open". A build_help line with another uid belongs to
    // a help that is over and isn't shown.
    push("setClanHelp", fmt::format(R"({{"uid":"open","player_id":8,"expire":{}}})", now + 1000));
    push("setClanMemberData", R"({"clan_id":12,"player_id":7})");
    ASSERT_TRUE(Await([&] { return !m_socket->Url().empty(); }));
    Rest(6);
    ASSERT_TRUE(Await([&] { return IsConnected(); }));
    // The text serves as help_uid too, so the line "over" asks for a help that was never told.
    // time counts in seconds from now and decides the order.
    const auto say = [&](const char* room, const char* type, int time, std::string_view text) {
        const Value line = Line(8, now + time, text);
        line.Set("type", type);
        line.Set("room_id", room);
        line.Set("help_uid", text);
        return line;
    };
    const auto join = [&](const char* room, std::initializer_list<Value> lines) {
        m_socket->Emit("chat/joined_room", Value::NewObject({{"room_id", room}, {"messages", Value::NewList(lines)}}));
    };
    join("clan:12", {say("clan:12", "msg", 20, "second"), say("clan:12", "msg", 40, "third")});
    // Of these three the two from the leader remain, which is what the wait below looks for.
    join("clan_notif:12", {say("clan_notif:12", "leader", 10, "first"), say("clan_notif:12", "build_help", 30, "over"),
                           say("clan_notif:12", "leader", 30, "notice")});
    ASSERT_TRUE(Await([&] { return chat.LeaderMessages().size() == 2; }));
    std::string said;
    for (const auto& message : chat.ChatMessages()) said += message->GetText() + " ";
    EXPECT_EQ(said, "second third first notice ") << "unseen notices stand at the end";
    // Two of the four lines count without the flag and all four with it.
    EXPECT_EQ(chat.GetNumUnseenMessages(false), 2);
    EXPECT_EQ(chat.GetNumUnseenMessages(true), 4);
    // Once seen, the notices go to their place in time, so "first" with 10 comes before "second"
    // with 20. The list has to be rebuilt for that.
    chat.RecordAllMessagesSeen();
    chat.RebuildMessages();
    EXPECT_EQ(chat.ChatMessages().front()->GetText(), "first");
    EXPECT_EQ(chat.GetNumUnseenMessages(true), 0);
}
