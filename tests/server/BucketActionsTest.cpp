// Graphs that ask the server and read what it has sent.
#include "engine/graph/Graph.h"
#include "gamedata/TableHooks.h"
#include "GameServer.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include "ui/dd/Variables.h"
#include "ui/spare/VariableScratch.h"
#include <gtest/gtest.h>

using engine::Value;

// Puts the graph "Reader" into a logged-in game client, so that the tests can send it events and
// see which state it ends in. Requests go to a GameServer, whose m_replies hold the answers and
// whose Requests show what was asked. Push hands a command straight to the controller, which is
// how buckets get into the game without a request.
struct GraphClient : GameClient {
    engine::Graph& m_graph;
    explicit GraphClient(GameServer& server) : GameClient(server), m_graph(*m_world.Instantiate("Reader").Get<engine::Graph>())
    {
        LogIn();
        PlayUntil([this] { return IsQuiet(); });
    }
    void Push(std::string_view command, const std::string& json)
    {
        ServerTransactionController::Instance()->ProcessClientCommand(command, json, nullptr);
    }
    // Steps let the graph begin, PlayUntil brings the answers, and one more step lets the graph
    // act on them. An action that went well can end in "Waiting" too, so the tests also look at
    // variables and requests.
    std::string StateAfter(std::string_view event) // or the one that it can't leave within some frames
    {
        m_graph.SendEvent(event);
        for (int frame = 0; frame < 5; ++frame) m_world.Step(0.1);
        PlayUntil([this] { return IsQuiet(); });
        m_world.Step(0.1);
        return m_graph.ActiveStateName();
    }
    Value Variable(std::string_view name) { return m_graph.FindVariable(name)->Get(); }
};

TEST(BucketActions, AGraphAsksTheServer)
{
    GameServer server;
    server.m_replies["getCard"] =
        fmt::format("[{}]", ReplyItem("getCard", Value::NewObject({{"name", "Ann"}, {"level", 7}, {"other", 1}})));
    GraphClient client(server);
    client.m_graph.FindVariable("player")->Set(12);
    ZT::VariableScratch::Instance()->SetVariable("league", "gold");
    EXPECT_EQ(client.StateAfter("CARD"), "Waiting");
    const Value request = server.Requests("getCard").at(0);
    EXPECT_EQ(request["player"], Value(12));
    EXPECT_EQ(request["league"], Value("gold"));
    EXPECT_FALSE(request.Contains("nothing"));
    EXPECT_EQ(client.Variable("name"), Value("Ann"));
    EXPECT_EQ(client.Variable("level"), Value(7));
    // The answer goes into the variables beside the graph as well as into its own.
    EXPECT_EQ(client.m_graph.Get<ZT::Variables>()->GetString("name"), "Ann");

    GameServer refusing({Fault::Refuses, "getCard", 1, 1, 400});
    GraphClient refused(refusing);
    EXPECT_EQ(refused.StateAfter("CARD"), "Failed");
}

TEST(BucketActions, AGraphReadsBuckets)
{
    GameServer server;
    GraphClient client(server);
    const double now = ServerTime::GetCurrentTimeInSeconds();
    // tout is the time at which a bucket ends: this one ended a second ago, and the next has 1000
    // seconds left. The ended one is what makes CHECK ask the server.
    client.Push("setDataBucket", fmt::format(R"({{"id":"short","data":{{}},"tout":{}}})", now - 1));
    client.Push("setDataBucket", fmt::format(R"({{"id":"long","data":{{"name":"Bo","place":3,"due":{},"pictures":["a","b"]}},"tout":{}}})",
                                             now, now + 1000));
    EXPECT_EQ(client.StateAfter("CHECK"), "Waiting");
    const Value held = server.Requests("getBuckets").at(0)["buckets"];
    EXPECT_EQ(held.Size(), 2u) << "the server hears what the game holds";
    EXPECT_NEAR(held["short"].AsDouble(), now - 1, 0.01);
    // A tout of -1 means no end. With short renewed and missing now there, the next CHECK has
    // nothing to ask for, and the count of requests stays at 1.
    for (const char* id : {"short", "missing"}) client.Push("setDataBucket", fmt::format(R"({{"id":"{}","data":{{}},"tout":-1}})", id));
    EXPECT_EQ(client.StateAfter("CHECK"), "Waiting");
    EXPECT_EQ(server.Requests("getBuckets").size(), 1u) << "all are good";
    client.Push("clearDataBucket", R"({"id":"missing"})");
    EXPECT_EQ(client.StateAfter("KEEP"), "Keep");
    EXPECT_EQ(server.Requests("getBuckets").size(), 1u) << "whoever keeps them asks by himself";

    std::string pictures;
    // Notes the names instead of loading pictures; the list in the bucket must come through in its
    // order.
    TableHooks::Current().m_loadTexture = [&](const std::string& name) { pictures += name + " "; };
    client.m_graph.FindVariable("visits")->Set(5);
    EXPECT_EQ(client.StateAfter("READ"), "Waiting");
    EXPECT_EQ(client.Variable("name"), Value("Bo"));
    // The bucket calls it place, the graph rank.
    EXPECT_EQ(client.Variable("rank"), Value(3));
    EXPECT_EQ(client.Variable("visits"), Value(5)) << "without a bucket it stays as it was";
    EXPECT_EQ(pictures, "a b ");

    // The bucket long is there, its due time has come and its end is still ahead, and with that
    // all three events lead back to "Waiting".
    EXPECT_EQ(client.StateAfter("NEEDED"), "Waiting");
    EXPECT_EQ(client.StateAfter("DUE"), "Waiting");
    EXPECT_EQ(client.StateAfter("GOOD"), "Waiting");
    // Changes the end alone and leaves the data as it is.
    client.Push("setDataBucketTimout", R"({"id":"long","tout":-1})");
    EXPECT_EQ(client.StateAfter("GOOD"), "Good") << "this one has no end that could lie ahead";
    // Without the bucket NEEDED fails at once, while DUE has no time to compare with and stays in
    // its state.
    client.Push("clearDataBucket", R"({"id":"long"})");
    EXPECT_EQ(client.StateAfter("NEEDED"), "Failed");
    EXPECT_EQ(client.StateAfter("DUE"), "Due") << "it waits for the time to be told";
}

TEST(BucketActions, AScreenCopiesABucketIntoTheScratch)
{
    GameServer server;
    GraphClient client(server);
    ZT::VariableScratch& scratch = *ZT::VariableScratch::Instance();
    // The id ends in the league: once the scratch holds league 7, this is the bucket that gets
    // read.
    const std::string card = R"({"id":"card:7","tout":-1,"data":{"stats":{"wins":4,"losses":1}}})";
    client.Push("setDataBucket", card);
    EXPECT_FALSE(scratch.ContainsKey("wins")) << "nobody has chosen a league";
    scratch.SetVariable("league", 7);
    // Setting the league copies nothing by itself; the focus makes the screen look again.
    client.m_graph.Owner().Broadcast("OnFocus");
    EXPECT_EQ(scratch.GetInt("wins"), 4);
    EXPECT_FALSE(scratch.ContainsKey("losses"));
    // An update of the chosen bucket reaches the scratch without a new focus.
    client.Push("updateDataBucket", R"({"id":"card:7","data":{"stats":{"wins":5}}})");
    EXPECT_EQ(scratch.GetInt("wins"), 5);
}
