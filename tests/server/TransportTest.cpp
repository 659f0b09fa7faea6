#include "engine/core/Json.h"
#include "foundation/codecs/hmac.h"
#include "GameServer.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

using engine::Value;

static bool IsIdle() { return ServerController::Instance() && !ServerTransactionController::Instance()->IsBusy(true); }

static ServerTransactionController& Transport() { return *ServerTransactionController::Instance(); }

static std::string Reply(std::initializer_list<std::string> items) { return fmt::format("[{}]", fmt::join(items, ",")); }

TEST(Transport, RequestsAreSignedCountedAndTellTheSession)
{
    GameServer server({Fault::Refuses, "add", 1, 1, 500});
    GameClient client(server);
    client.LogIn();
    ASSERT_TRUE(client.PlayUntil([&] { return client.IsQuiet(); }));
    int gems = 5;
    Transport().m_addGlobalTransactionData.Add([&](const Value& body) { body.Set("d_gems", gems); });
    client.Add(1);
    gems = 3;
    ASSERT_TRUE(client.PlayUntil([&] { return client.IsQuiet(); }));

    const Value login = server.Requests("login").front();
    EXPECT_EQ(login["send_count"], Value(1));
    EXPECT_FALSE(login.Contains("authtoken"));
    EXPECT_FALSE(login.Contains("player_id"));
    const std::vector<Value> attempts = server.Requests("add");
    ASSERT_EQ(attempts.size(), 2u);
    std::string keys;
    for (const auto [key, value] : attempts[0].Entries()) keys += fmt::format("{} ", key);
    EXPECT_EQ(keys,
              "amount nonce submit_ts sys_submit_ts send_count api rt session_ts player_id authtoken d_gems ts tsDelta local_ts headers ");
    EXPECT_EQ(attempts[0]["d_gems"], Value(3)) << "what is true when it is sent";
    EXPECT_EQ(attempts[0]["send_count"], Value(2));
    EXPECT_EQ(attempts[1]["send_count"], Value(3));
    EXPECT_EQ(attempts[0]["nonce"], attempts[1]["nonce"]) << "so the server knows it again";
    EXPECT_LT(attempts[0]["ts"].AsDouble(), attempts[1]["ts"].AsDouble());

    const Value& first = attempts[0]["headers"];
    const Value& second = attempts[1]["headers"];
    EXPECT_NE(first["x-zt-nonce"], second["x-zt-nonce"]);
    Value body = attempts[0].Copy();
    body.Remove("headers");
    EXPECT_EQ(first["x-zt-sig"].ToText(), ZT::hmac::MD5("lanes", engine::WriteJson(body) + first["x-zt-nonce"].ToText()));
    EXPECT_EQ(first["content-type"].ToText(), "application/json");
}

class NotingLogic : public TransactionLogic {
public:
    NotingLogic(std::string name, std::vector<std::string>& notes, int properties = ORDER_DEPENDENT)
        : TransactionLogic(properties), m_name(std::move(name)), m_notes(notes)
    {
    }
    std::string_view GetHandlerID() const override { return m_name; }

protected:
    void Apply() override { m_notes.push_back("apply " + m_name); }
    bool HandleResponse(const std::string& json) override
    {
        m_notes.push_back(m_name + json);
        return json != "{}";
    }

private:
    const std::string m_name;
    std::vector<std::string>& m_notes;
};

TEST(Transport, RepliesAreHandledInOrderOnceNothingIsOnItsWay)
{
    GameServer server;
    server.m_replies["first"] =
        Reply({ReplyItem("SETPLAYERRESOURCES"), ReplyItem("first", Value::NewObject({{"a", 1}})), ReplyItem("FIRST")});
    server.m_replies["second"] = Reply({ReplyItem("second")});
    GameClient client(server);
    client.LogIn();
    ASSERT_TRUE(client.PlayUntil([&] { return client.IsQuiet(); }));

    std::vector<std::string> notes;
    for (const char* name : {"setPlayerResources", "first", "second"})
        ServerTransactionController::RegisterResponse(name, [&notes, name](const std::string&, TransactionLogic* logic) {
            notes.push_back(fmt::format("push {} of {}", name, logic->GetHandlerID()));
        });
    const auto done = [&](TransactionLogic& logic) {
        notes.push_back(fmt::format("{} done {}", logic.GetHandlerID(), logic.HasSucceded()));
    };
    std::make_shared<NotingLogic>("first", notes)->Submit(done);
    std::make_shared<NotingLogic>("second", notes)->Submit(done);
    EXPECT_FALSE(Transport().IsWaitingForResponse<NotingLogic>()) << "it leaves with a frame";
    client.m_world.Step(0.1);
    EXPECT_TRUE(Transport().IsWaitingForResponse<NotingLogic>());
    EXPECT_TRUE(Transport().IsWaitingForResponse("first"));
    EXPECT_FALSE(Transport().IsWaitingForResponse("second"));
    EXPECT_TRUE(Transport().IsBusy(false));
    ASSERT_TRUE(client.PlayUntil(IsIdle));
    const std::vector<std::string> expected{"apply first",           "apply second", "push setPlayerResources of first", "first{\"a\":1}",
                                            "push first of first", // other letters: a pushed command
                                            "first done true",       "second{}",
                                            "push second of second", // not taken by the request
                                            "second done true"};
    EXPECT_EQ(notes, expected);
}

TEST(Transport, AFaultyItemStopsNothingElse)
{
    GameServer server;
    server.m_replies["mixed"] = Reply({ReplyItem("throws"), "7", "{\"ID\":\"setTotal\",\"data\":{\"total\":1}}", "{\"ID\":\"setTotal\"}",
                                       ReplyItem("nobodyKnowsThis"), ReplyItem("setTotal", Value::NewObject({{"total", 9}}))});
    GameClient client(server);
    client.LogIn();
    ASSERT_TRUE(client.PlayUntil([&] { return client.IsQuiet(); }));
    ServerTransactionController::RegisterResponse("throws",
                                                  [](const std::string&, TransactionLogic*) { throw std::runtime_error("oops"); });
    const int errors = client.m_world.GetLog().Count(engine::eLog::Error);
    bool isAnswered = false;
    std::make_shared<GenericServerTransactionLogic>("mixed")->Submit([&](TransactionLogic& logic) {
        isAnswered = true;
        EXPECT_EQ(Transport().GetCurrentTransaction(), &logic);
        EXPECT_FALSE(logic.HasSucceded()) << "its own item is missing";
        EXPECT_EQ(client.m_total, 9);
    });
    ASSERT_TRUE(client.PlayUntil(IsIdle));
    EXPECT_EQ(client.m_failures, 1) << "the session starts anew";
    EXPECT_TRUE(isAnswered);
    EXPECT_EQ(client.m_world.GetLog().Count(engine::eLog::Error), errors + 4);
    EXPECT_EQ(Transport().GetCurrentTransaction(), nullptr);
}

TEST(Transport, ARequestThatCannotBeWrittenBlocksNoOther)
{
    GameServer server;
    GameClient client(server);
    client.LogIn();
    ASSERT_TRUE(client.PlayUntil([&] { return client.IsQuiet(); }));
    bool isFaulty = true;
    Transport().m_addGlobalTransactionData.Add([&](const Value&) {
        if (std::exchange(isFaulty, false)) throw std::runtime_error("oops");
    });
    client.Add(1);
    ASSERT_TRUE(client.PlayUntil(IsIdle));
    EXPECT_EQ(client.m_failures, 1);
    client.Add(2);
    ASSERT_TRUE(client.PlayUntil(IsIdle));
    EXPECT_EQ(client.m_total, 2);
}

struct Screen : engine::Object {
    void OnDone(TransactionLogic&) { ++m_calls; }
    void OnPush(const std::string&, TransactionLogic*) { ++m_calls; }
    static inline int m_calls = 0;
};

TEST(Transport, WhoeverHasEndedIsNotCalled)
{
    Screen::m_calls = 0;
    GameServer server;
    GameClient client(server);
    client.LogIn();
    ASSERT_TRUE(client.PlayUntil([&] { return client.IsQuiet(); }));
    {
        Screen older, newer;
        ServerTransactionController::RegisterResponse("push", {&older, &Screen::OnPush});
        ServerTransactionController::RegisterResponse("Push", {&newer, &Screen::OnPush});
        ServerTransactionController::UnregisterResponse("push", {&older, &Screen::OnPush});
        EXPECT_TRUE(Transport().HasHandler("PUSH")) << "the older one may not take away what isn't its own";
        std::make_shared<GenericServerTransactionLogic>("push")->Submit({&newer, &Screen::OnDone});
    }
    EXPECT_FALSE(Transport().HasHandler("push"));
    ASSERT_TRUE(client.PlayUntil(IsIdle));
    EXPECT_EQ(Screen::m_calls, 0);
    EXPECT_EQ(server.Requests("push").size(), 1u);
}

TEST(Transport, AStallingRequestHoldsBackAllOthers)
{
    GameServer server;
    GameClient client(server);
    client.LogIn();
    ASSERT_TRUE(client.PlayUntil([&] { return client.IsQuiet(); }));
    std::vector<std::string> notes;
    std::make_shared<NotingLogic>("stall", notes, TransactionLogic::STALL_QUEUE)->Submit();
    EXPECT_TRUE(Transport().IsQueueStalled()) << "it is sent at once";
    client.Add(1);
    client.m_world.Step(0.1);
    EXPECT_FALSE(Transport().IsWaitingForResponse("add"));
    ASSERT_TRUE(client.PlayUntil(IsIdle));
    EXPECT_EQ(client.m_total, 1);
    EXPECT_FALSE(server.Requests("stall").front().Contains("send_count"));
}

TEST(Transport, SecretsAreKeptFromTheLog)
{
    GameServer server;
    server.m_replies["secrets"] = Reply({ReplyItem("setSecretKey", Value::NewObject({{"secretkey", "7:key"}})),
                                         "{\"ID\" : \"x\", \"data\" : \"{\\\"authtoken\\\" : \\\"7:token\\\"}\"}"});
    GameClient client(server);
    std::string log;
    ServerTransactionController::SetLogMethod(
        [&](std::string_view label, std::string_view text) { log += fmt::format("{}: {}\n", label, text); });
    client.m_world.GetLog().AddSink([&](engine::eLog, std::string_view line) { log += line; });
    client.LogIn();
    ASSERT_TRUE(client.PlayUntil([&] { return client.IsQuiet(); }));
    const auto request = std::make_shared<GenericServerTransactionLogic>("secrets");
    request->AddData("secretkey", "7:key");
    request->Submit();
    ASSERT_TRUE(client.PlayUntil(IsIdle));
    EXPECT_EQ(ServerController::Instance()->GetSecretKey(), "7:key");
    EXPECT_NE(log.find("create request: {\"secretkey\":\"***\",\"nonce\":"), log.npos) << log;
    for (const char* secret : {"7:key", "7:token", "token-of-ann", "lanes"}) EXPECT_EQ(log.find(secret), log.npos) << log;
}
