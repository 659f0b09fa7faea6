// What the server keeps on this side: data buckets, requests for later, mail.
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "foundation/scene/SigslotController.h"
#include "gamedata/TableHooks.h"
#include "player/Mailbox.h"
#include "server/buckets/ServerDataBucketController.h"
#include "server/ServerController.h"
#include "server/ServerScheduledTransactions.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include <gtest/gtest.h>

using engine::Value, engine::World;

static constexpr double NOW = 1'800'000'000;

class BucketReceiver : public engine::Component {
public:
    void OnBucketUpdated(std::shared_ptr<ServerDataBucket> bucket) { m_ids += bucket->GetId() + " "; }
    std::string m_ids;
    static const bool g_described;
};
const bool BucketReceiver::g_described =
    engine::Describe<BucketReceiver>("BucketReceiver").On<&BucketReceiver::OnBucketUpdated>("OnBucketUpdated");

// A client without a server: commands are pushed by hand, and requests stay in the queue.
class ServerState : public testing::Test {
protected:
    ServerState()
    {
        m_world.Create("Signals").Add<ZT::SigslotController>();
        m_world.Instantiate("ImpatientServer");
        m_world.Step(0);
        SetTime(NOW);
    }
    static void SetTime(double now)
    {
        const double device = ServerTime::GetSystemClockCurrentUtcTime();
        ServerTime::Instance()->SetServerTimestamp(now, device, device, "ping");
    }
    static void Push(std::string_view command, const std::string& json)
    {
        ServerTransactionController::Instance()->ProcessClientCommand(command, json, nullptr);
    }
    World m_world{{.content = "tests/server/content"}};
};

TEST_F(ServerState, BucketsHoldWhatIsPushedUntilTheyExpire)
{
    ServerDataBucketController& buckets = *ServerDataBucketController::Instance();
    const struct {
        double timeout;
        bool isValid;
    } cases[] = {{-1, true}, {-0.95, true}, {-0.5, false}, {NOW, false}, {NOW + 1, true}};
    for (const auto& one : cases) {
        Push("setDataBucket", fmt::format(R"({{"id":"a","data":{{"x":1}},"tout":{}}})", one.timeout));
        EXPECT_EQ(buckets.GetBucket("a")->IsDataValid(), one.isValid) << one.timeout;
    }

    Push("setDataBucket", R"({"id":"a","data":{"a":1,"c":"3","list":[1,2.5]},"tout":7})");
    Push("updateDataBucket", R"({"id":"a","data":{"a":2.5,"b":true}})");
    const auto bucket = buckets.GetBucket("a");
    EXPECT_EQ(bucket->GetData(), engine::ReadJson(R"({"a":2.5,"c":"3","list":[1,2.5],"b":true})"));
    EXPECT_EQ(bucket->GetExpireTime(), 7);
    EXPECT_EQ(bucket->GetInt("a"), 2) << "halves go to the even neighbour";
    EXPECT_EQ(bucket->GetIntList("list"), (std::vector{1, 2}));
    EXPECT_EQ(bucket->GetString("b", "none"), "") << "no text";
    EXPECT_EQ(bucket->GetString("z", "none"), "none");
    EXPECT_THROW(bucket->GetInt("z"), engine::ValueError);

    Push("setDataBucketTimout", R"({"id":"a","tout":-1})");
    EXPECT_TRUE(bucket->IsDataValid());
    EXPECT_THROW(Push("setDataBucket", R"({"id":"a","data":{}})"), engine::ValueError) << "nobody knows for how long";
    Push("setDataBucket", R"({"id":"a","data":[],"tout":1})"); // logged
    EXPECT_EQ(bucket->GetInt("a"), 2);
    Push("clearDataBucket", R"({"id":"a"})");
    EXPECT_EQ(buckets.GetBucket("a"), nullptr);
    EXPECT_EQ(buckets.GetOrCreateBucket("a"), bucket);
    TableHooks::Current().m_fillDataBucket("gamedata.hero", engine::ReadJson(R"({"v":1})"));
    EXPECT_TRUE(buckets.GetBucket("gamedata.hero")->IsDataValid());
    Push("clearAllDataBuckets", "{}");
    EXPECT_EQ(buckets.GetBucket("gamedata.hero"), nullptr);
}

TEST_F(ServerState, BucketsTellWhoWantsToKnow)
{
    ServerDataBucketController& buckets = *ServerDataBucketController::Instance();
    BucketReceiver& receiver = m_world.Create("Receiver").Add<BucketReceiver>();
    ZT::SigslotController::RegisterSlot(receiver, "OnBucketUpdated");
    int calls = 0;
    const ServerDataBucket::OnBucketUpdatedDelegate callback = [&](ServerDataBucket& bucket) {
        ++calls;
        buckets.UnregisterBucketUpdatedCallback(bucket.GetId(), callback);
    };
    buckets.RegisterBucketUpdatedCallback("a", callback); // there is no such bucket yet
    buckets.RegisterBucketUpdatedCallback("a", callback);
    buckets.CreateDuplicateReferenceToBucket("b", "a");
    Push("updateDataBucket", R"({"id":"b","data":{"x":1}})");
    Push("updateDataBucket", R"({"id":"a","data":{"y":1}})");
    EXPECT_EQ(buckets.GetBucket("b")->GetData().Size(), 2u);
    EXPECT_EQ(receiver.m_ids, "a a ");
    EXPECT_EQ(calls, 1);
}

TEST_F(ServerState, ScheduledRequestsLeaveWhenTheyAreDue)
{
    std::string sent;
    ServerTransactionController::SetLogMethod([&](std::string_view label, std::string_view name) {
        if (label.ends_with("SendTransaction")) sent += fmt::format("{} ", name);
    });
    const auto schedule = [&](const char* id, double time, const char* action) {
        Push("setScheduledTransaction", fmt::format(R"({{"id":"{}","action_ts":{},"action":"{}","more":1}})", id, time, action));
    };
    schedule("x:100", NOW + 100, "hundred");
    schedule("x:50", NOW + 50, "fifty");
    schedule("x:75", NOW + 75, "seventyFive");
    schedule("x", NOW + 60, "deleted");
    schedule("y:1", NOW + 61, "deletedToo");
    schedule("y:2", NOW + 62, "deletedToo");
    Push("deleteScheduledTransaction", R"({"id":"x"})");
    Push("deleteAllScheduledTransactionsStartingWith", R"({"id":"y:"})");
    SetTime(NOW + 80);
    m_world.Step(0);
    EXPECT_EQ(sent, "") << "nobody is logged in";
    Push("setAuthToken", R"({"player_id":1,"authtoken":"t"})");
    m_world.Step(0);
    EXPECT_EQ(sent, "fifty ") << "one a frame";
    schedule("x:75", NOW + 200, "later");
    SetTime(NOW + 100);
    m_world.Step(0);
    EXPECT_EQ(sent, "fifty ") << "at its time is not past it";
    SetTime(NOW + 300);
    for (int frame = 0; frame < 3; ++frame) m_world.Step(0);
    EXPECT_EQ(sent, "fifty hundred later ");
}

static std::string Mail(const char* tag, double expire = NOW + 100, bool isRead = false)
{
    return fmt::format(R"({{"tag":"{}","ts":7,"expire":{},"read":{},"locations":["inbox","war"],"_screen":"S","rewards":{{"cash":1}}}})",
                       tag, expire, isRead);
}

TEST_F(ServerState, MailStaysReadAcrossRefreshes)
{
    Mailbox mailbox;
    EXPECT_EQ(mailbox.GetTimeLastUpdated(), -1);
    const std::string all = fmt::format(R"({{"mail":[{},{},{}]}})", Mail("a"), Mail("b"), Mail("old", NOW - 1));
    Push("SetMail", all);
    EXPECT_EQ(mailbox.GetTimeLastUpdated(), NOW);
    EXPECT_EQ(mailbox.GetMail("inbox", true).size(), 2u) << "without the expired one";
    EXPECT_EQ(mailbox.GetNumMail(Mailbox::Locations{"inbox", "war"}, false), 6);
    EXPECT_EQ(mailbox.GetMail(Mailbox::Locations{"inbox", "war"}).size(), 6u);
    EXPECT_FALSE(mailbox.HasMail("inb"));
    const auto first = mailbox.GetMail("inbox", false).front();
    EXPECT_EQ(first->UID(), "a:7");
    EXPECT_TRUE(first->HasRewards());
    EXPECT_EQ(first->GetScreenData().m_screenName, "S");

    mailbox.SetMailRead(*first);
    Push("setmail", all); // the server hasn't heard of it yet
    EXPECT_EQ(mailbox.GetNumMail("inbox", true), 2);
    const auto open = mailbox.GetMail("inbox", true).front();
    Push("SetMail", all); // while a screen shows it
    mailbox.SetMailRead(*open);
    EXPECT_EQ(mailbox.GetNumMail("inbox", true), 1) << "or its gift could be taken twice";
    Push("SetMailRead", R"({"tags":["b"],"index":9})");
    EXPECT_EQ(mailbox.GetNumMail("inbox", true), 1);
    Push("SetMailRead", R"({"tags":[],"index":2})");
    EXPECT_FALSE(mailbox.HasUnreadMail("inbox"));

    Push("DeleteMail", R"({"tags":["a"]})");
    EXPECT_FALSE(mailbox.HasMailWithTagPrefix("a", false));
    Push("SetMail", all);
    EXPECT_TRUE(mailbox.HasMailWithTagPrefix("a", true)) << "the server deleted it and sends it anew";
    EXPECT_FALSE(mailbox.HasMailWithTagPrefix("b", true)) << "the others are still read";
    mailbox.DeleteMail(mailbox.GetMail("war", false));
    EXPECT_EQ(mailbox.GetNumMail("war", false), 1);
}
