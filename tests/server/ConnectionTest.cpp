#include "../engine/net/LoopbackServer.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/net/HttpClient.h"
#include "engine/storage/Credentials.h"
#include "engine/storage/Preferences.h"
#include "engine/storage/Settings.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "platform/social/SocialController.h"
#include "server/http/NTP.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"
#include <gtest/gtest.h>
#include <mutex>

using engine::LoopbackServer, engine::ServerAnswer, engine::ServerAsked, engine::Value, engine::World;

static constexpr double NOW = 1'800'000'000;

// Answers pings with what stands next in a list, the last one for ever.
class Pings {
public:
    explicit Pings(std::vector<std::string> replies) : m_replies(std::move(replies)) {}
    std::string Url() const { return m_server.Url("http"); }
    std::vector<std::string> Asked()
    {
        std::lock_guard lock(m_lock);
        return m_asked;
    }

private:
    ServerAnswer Answer(const ServerAsked& asked)
    {
        std::lock_guard lock(m_lock);
        m_asked.push_back(asked.target + " " + asked.body);
        const std::string& reply = m_replies[std::min(m_asked.size(), m_replies.size()) - 1];
        return reply == "500" ? ServerAnswer{.status = 500} : ServerAnswer{.body = reply};
    }
    std::mutex m_lock;
    std::vector<std::string> m_replies, m_asked;
    LoopbackServer m_server{[this](const ServerAsked& asked) { return Answer(asked); }};
};

static ServerController& Connection() { return *ServerController::Instance(); }

static void PlayUntil(World& world, const std::function<bool()>& isReached, double seconds = 100)
{
    constexpr double FRAME = 0.1;
    const double end = world.Time() + seconds;
    while (!isReached() && world.Time() < end) {
        world.Step(FRAME);
        engine::HttpClient::Current().Wait(FRAME);
    }
}

static bool IsDecided()
{
    using enum ServerController::eConnectivityState;
    return ServerController::Instance() && (Connection().GetState() == CONNECTED || Connection().GetState() == NEEDS_UPDATE);
}

TEST(Connection, StatesFollowTheServersAnswers)
{
    const std::string good = R"({"status":"OK","api":1,"sts":1800000000})";
    const struct {
        std::vector<std::string> replies;
        std::string states;
        double seconds; // of waiting, at least
    } cases[] = {
        {{good}, "TESTING CONNECTED", 0},
        {{R"({"status":"OK","api":0,"sts":1800000000})"}, "TESTING CONNECTED", 0},
        {{R"({"status":"OK","api":2,"sts":1800000000})"}, "TESTING NEEDS_UPDATE", 0},
        {{R"({"status":"OK","sts":1800000000})"}, "TESTING NEEDS_UPDATE", 0},
        {{R"({"status":"NEEDS_UPDATE","api":1,"sts":1800000000})"}, "TESTING NEEDS_UPDATE", 0},
        {{R"({"status":"SERVER_DOWN"})", good}, "TESTING FAILED_TO_CONNECT_TO_SERVER TESTING CONNECTED", 30},
        {{"500", good}, "TESTING CONNECTED", 10},
        {{"500", "", good}, "TESTING FAILED_TO_CONNECT_TO_SERVER TESTING CONNECTED", 20},
        {{R"({"api":1,"sts":1800000000})", R"({"status":"OK","api":"one"})", good},
         "TESTING FAILED_TO_CONNECT_TO_SERVER TESTING CONNECTED",
         20},
        {{R"({"status":"OK","api":1,"sts":4900000001})", R"({"status":"OK","api":1,"sts":5})", good}, "TESTING CONNECTED", 20},
    };
    for (const auto& one : cases) {
        Pings server(one.replies);
        World world({.content = "tests/server/content"});
        engine::Settings::Current().Set("server_host", server.Url());
        world.Instantiate("ImpatientServer");
        world.Step(0);
        std::string states = "TESTING"; // since the start
        Connection().RegisterStateChangedCallback([&](ServerController::eConnectivityState state, const Value& response) {
            EXPECT_NE(Connection().GetState(), state) << "it still tells the old one";
            EXPECT_EQ(response.IsObject(), state >= ServerController::eConnectivityState::NEEDS_UPDATE);
            states += " " + engine::EnumText(state);
        });
        PlayUntil(world, IsDecided);
        EXPECT_EQ(states, one.states) << one.replies.front();
        EXPECT_EQ(server.Asked().size(), one.replies.size()) << one.replies.front();
        EXPECT_GE(world.Time(), one.seconds) << one.replies.front();
        EXPECT_LT(world.Time(), one.seconds + 5) << one.replies.front();
        EXPECT_TRUE(ServerTime::Instance()->IsSynced());
    }
}

TEST(Connection, OneRedirectIsFollowed)
{
    Pings third({R"({"status":"OK","api":1})"});
    Pings second({fmt::format(R"({{"status":"OK","api":1,"redirect":"{}"}})", third.Url())});
    Pings first({fmt::format(R"({{"status":"OK","api":1,"redirect":"{}"}})", second.Url())});
    World world({.content = "tests/server/content"});
    engine::Settings::Current().Set("server_host", first.Url());
    world.Instantiate("ImpatientServer");
    PlayUntil(world, IsDecided);
    EXPECT_TRUE(Connection().IsConnected());
    EXPECT_EQ(Connection().GetServerURL(), second.Url());
    EXPECT_TRUE(third.Asked().empty());
    EXPECT_TRUE(first.Asked().front().starts_with("/ping {\"api\":1,\"rt\":"));
}

TEST(Connection, AMissingInternetIsToldFromADeadServer)
{
    Pings server({"500", R"({"status":"OK","api":1,"sts":1800000000})"});
    Pings page({"500", "500", "<html>"});
    World world({.content = "tests/server/content"});
    engine::Settings::Current().Set("server_host", server.Url());
    engine::Settings::Current().Set("internet_check", page.Url());
    world.Instantiate("ImpatientServer");
    world.Step(0);
    std::string states;
    Connection().RegisterStateChangedCallback(
        [&](ServerController::eConnectivityState state, const Value&) { states += engine::EnumText(state) + " "; });
    PlayUntil(world, IsDecided);
    EXPECT_EQ(states, "NO_INTERNET_CONNECTION TESTING NO_INTERNET_CONNECTION TESTING CONNECTED ");
    EXPECT_EQ(page.Asked().size(), 3u);
    EXPECT_EQ(server.Asked().size(), 2u) << "nobody asks it while there is no internet";
    EXPECT_GE(world.Time(), 20) << "two pauses of 5 seconds and one of 10";
}

TEST(Connection, TestsCanBeRepeatedAndSwitchedOff)
{
    Pings server({R"({"status":"OK","api":1,"sts":1800000000,"store_url":"https://store","forced_update_ts":7})", "500"});
    World world({.content = "tests/server/content"});
    engine::Settings::Current().Set("server_host", server.Url());
    world.Instantiate("ImpatientServer");
    PlayUntil(world, IsDecided);
    EXPECT_EQ(Connection().GetStoreUrl(), "https://store");
    EXPECT_EQ(Connection().GetForcedUpdateTS(), 7);
    const double synced = ServerTime::GetCurrentTimeInSeconds();
    PlayUntil(world, [] { return false; }, 5);
    EXPECT_NEAR(ServerTime::GetCurrentTimeInSeconds(), synced + 5, 0.5);

    Connection().SetConnectionTestsEnabled(false);
    Connection().TestConnection();
    EXPECT_TRUE(Connection().IsConnected());
    Connection().SetConnectionTestsEnabled(true);
    Connection().TestConnection();
    EXPECT_EQ(Connection().GetState(), ServerController::eConnectivityState::TESTING);
    EXPECT_FALSE(ServerTime::Instance()->IsSynced());
    const double stopped = ServerTime::GetCurrentTimeInSeconds();
    Connection().TestConnection(); // one is running
    PlayUntil(world, [] { return false; }, 5);
    EXPECT_EQ(ServerTime::GetCurrentTimeInSeconds(), stopped);
    EXPECT_GE(ServerTime::GetCurrentTimeInSecondsUnsafe(), stopped + 4);
    EXPECT_EQ(server.Asked().size(), 2u);
}

TEST(Connection, TheLoginBelongsToAPlayerAndHisKey)
{
    World world({.content = "tests/server/content"});
    engine::Preferences::Current().SetText("PRODUCTION:ServerController:m_secretKey", "7:old");
    world.Instantiate("ImpatientServer");
    world.Step(0);
    EXPECT_EQ(Connection().GetSecretKey(), "7:old");
    EXPECT_EQ(engine::Credentials::Current().Get("secret_key"), "7:old");
    EXPECT_FALSE(engine::Preferences::Current().Has("PRODUCTION:ServerController:m_secretKey"));

    Connection().SetAuthToken(R"({"player_id":0,"authtoken":"t"})", nullptr);
    const std::string code = Connection().GetPlayerIdSecure();
    EXPECT_TRUE(code.starts_with("#") && code.size() > 1);
    EXPECT_FALSE(Connection().HasAuth()) << "nobody has that id";
    EXPECT_THROW(Connection().SetAuthToken(R"({"player_id":9,"authtoken":"u","player_id":"x"})", nullptr), engine::ValueError);
    EXPECT_EQ(Connection().GetPlayerId(), 0);
    Connection().SetAuthToken(R"({"player_id":12})", nullptr);
    EXPECT_TRUE(Connection().HasAuth());
    EXPECT_NE(Connection().GetPlayerIdSecure(), code);
    EXPECT_EQ(ZT::PerPlayerPrefs::GetPlayerId(), 12);
    const Value body = Value::NewObject();
    Connection().AddServerData(body);
    EXPECT_EQ(body["authtoken"].ToText(), "t");
    Connection().ClearAuthToken();
    EXPECT_FALSE(Connection().IsLoggedIn());
    EXPECT_EQ(ZT::PerPlayerPrefs::GetPlayerId(), -1);
}

struct LinkedSignIn : ZT::SocialController {
    LinkedSignIn() { m_lastLinkedSecretKey = "mine"; }
    eState GetState() const override { return state; }
    void SignIn(SocialCallback) override {}
    void SignOut() override { state = eState::SIGNED_OUT; }
    void LinkAccount() override {}
    eState state = eState::SIGNED_IN;
};

TEST(ServerController, AnotherAccountEndsTheSignInOfTheLast)
{
    World world;
    auto& server = world.Create("Server").Add<ServerController>();
    const auto& signIn = world.Create("SignIn").Add<LinkedSignIn>();
    server.SetSecretKey("mine");
    EXPECT_EQ(signIn.GetState(), LinkedSignIn::eState::SIGNED_IN);
    server.SetSecretKey("another's");
    EXPECT_EQ(signIn.GetState(), LinkedSignIn::eState::SIGNED_OUT);
}

TEST(ServerTime, OnlySoundStampsMoveIt)
{
    World world;
    ServerTime& time = world.Create("Time").Add<ServerTime>();
    EXPECT_EQ(ServerTime::GetCurrentTimeInSeconds(), 0);
    EXPECT_EQ(ServerTime::GetSecondsDelta(), std::numeric_limits<double>::max());
    const double device = ServerTime::GetSystemClockCurrentUtcTime();
    const struct {
        double stamp, tripTime;
        bool isTaken;
        const char* why;
    } cases[] = {
        {4'900'000'001, 0, false, "beyond all time"},
        {std::numeric_limits<double>::quiet_NaN(), 0, false, "no number"},
        {0, 0, false, "the server has no clock"},
        {NOW, 31, true, "anything is better than nothing"},
        {NOW + 100, 31, false, "too slow to tell the time"},
        {NOW - 100, 1, true, "backwards too"},
    };
    for (const auto& one : cases) {
        const double before = ServerTime::GetCurrentTimeInSeconds();
        EXPECT_EQ(time.SetServerTimestamp(one.stamp, device - one.tripTime, device, "ping"), one.isTaken) << one.why;
        EXPECT_NEAR(ServerTime::GetCurrentTimeInSeconds(), one.isTaken ? one.stamp : before, 0.001) << one.why;
    }
    world.Step(10);
    EXPECT_NEAR(ServerTime::GetCurrentTimeInSeconds(), NOW - 90, 0.001);
    EXPECT_NEAR(ServerTime::GetSecondsDelta(), NOW - 100 - device, 0.001);
}

TEST(NTP, ReadsTheTimeOfTheAnswer)
{
    std::string answer(48, '\0');
    answer[44] = char(0x80);
    EXPECT_EQ(NTP::ReadTime(answer), -2208988800 + 0.5);
    answer.replace(40, 4, "\x83\xaa\x7e\x81");
    EXPECT_EQ(NTP::ReadTime(answer), 1.5);
    EXPECT_EQ(NTP::ReadTime(answer.substr(1)), std::nullopt);
}
