// The services around sign-in, support and notices: with the desktop's clients, and with clients that answer late.
#include "engine/core/Json.h"
#include "engine/net/HttpClient.h"
#include "engine/storage/Preferences.h"
#include "platform/analytics/CloudSuiteDependencyCheck.h"
#include "platform/analytics/OrvaneAnalytics.h"
#include "platform/clients/IHelpDesk.h"
#include "platform/clients/ILocalNotifications.h"
#include "platform/clients/INativeDialogs.h"
#include "platform/clients/ISocialNetwork.h"
#include "platform/core/OrvaneCore.h"
#include "platform/prefs/OrvanePlayerPrefs.h"
#include "platform/privacy/CCPAConsent.h"
#include "platform/social/OrvaneSocial.h"
#include "platform/social/SocialNetworkBasic.h"
#include "platform/support/OrvaneNotifications.h"
#include "platform/support/OrvanePushRegistration.h"
#include "platform/support/OrvaneSupport.h"
#include <deque>
#include <fmt/format.h>
#include <gtest/gtest.h>

using engine::Value, engine::World;

namespace {

// Answers that are on their way.
class Post {
public:
    // Even with a delay of 0 an answer waits for the next Deliver, so nothing is heard inside the
    // call that asked.
    explicit Post(double delay) : m_delay(delay) {}
    // The delay is the same for all answers, so as long as the world's time doesn't go back, the
    // front of the queue is the one due first.
    void Send(std::function<void()> answer) { m_answers.push_back({World::Current().Time() + m_delay, std::move(answer)}); }
    void Deliver()
    {
        while (!m_answers.empty() && m_answers.front().first <= World::Current().Time()) {
            // Copied and taken out before it is called, because an answer may call Send again and
            // change the queue. With a delay of 0 such a new answer is due already and goes out in
            // the same Deliver.
            const auto answer = m_answers.front().second;
            m_answers.pop_front();
            answer();
        }
    }

private:
    double m_delay;
    // The world time at which an answer is due, and what to call then.
    std::deque<std::pair<double, std::function<void()>>> m_answers;
};

// Plays a games service whose sign-in and user lists arrive through Post. It holds the test's Post
// by reference, so that one has to live for as long as requests are made.
struct LateGames : IGamesService {
    Post& m_post;
    std::shared_ptr<Profile> m_known, m_user; // who will sign in; who has
    explicit LateGames(Post& post) : m_post(post) {}
    void Activate(const Configuration&) override {}
    void Authenticate(bool, engine::Action<bool> onAnswer) override
    {
        // The user changes when the answer is delivered and not when it is asked for, so
        // IsAuthenticated stays false on the way. Without an m_known the answer is false, which
        // plays a failed sign-in.
        m_post.Send([this, onAnswer] {
            m_user = m_known;
            onAnswer(bool(m_user));
        });
    }
    bool IsAuthenticated() const override { return bool(m_user); }
    std::shared_ptr<Profile> LocalUser() const override { return m_user; }
    std::string ServerAuthCode() const override { return "code"; }
    void SignOut() override { m_user = nullptr; }
    void LoadUsers(const std::vector<std::string>& ids, engine::Action<const std::optional<Profiles>&> onAnswer) override
    {
        // The profiles are made right away and only their delivery is late. The name is derived
        // from the id, "name of 7" for 7, so a test can look the user up by it.
        Profiles profiles;
        for (const std::string& id : ids) profiles.push_back(std::make_shared<Profile>(Profile{"name of " + id, id, "", nullptr}));
        m_post.Send([onAnswer, profiles] { onAnswer(profiles); });
    }
    void RequestImage(Profile&) override {}
    void ReportScore(int64_t, const std::string&) override {}
    void ReportProgress(const std::string&, double) override {}
    void ShowLeaderboards(const std::string&) override {}
    void ShowAchievements() override {}
};

// Writes down in m_events what it is told, in the order of the calls. Initialising, logging in and
// reading answer through Post, while writing, sharing and asking friends answer inside the call.
struct LateNetwork : ISocialNetwork {
    Post& m_post;
    bool m_isInitialised = false, m_isLoggedIn = false;
    std::string m_events;
    std::map<std::string, std::string> m_graph; // what it tells, by the beginning of the path; without any nobody can log in
    explicit LateNetwork(Post& post) : m_post(post) {}
    void Initialise(engine::Action<> onComplete, engine::Action<bool>) override
    {
        m_post.Send([this, onComplete] {
            m_isInitialised = true;
            onComplete();
        });
    }
    bool IsInitialised() const override { return m_isInitialised; }
    bool IsLoggedIn() const override { return m_isLoggedIn; }
    void LogIn(const std::vector<std::string>&, engine::Action<const std::string&> onAnswer) override
    {
        m_post.Send([this, onAnswer] {
            m_isLoggedIn = !m_graph.empty();
            // An empty text means success; any other is the reason for the failure.
            onAnswer(m_isLoggedIn ? "" : "refused");
        });
    }
    void LogInToPublish(const std::vector<std::string>&, engine::Action<const std::string&> onAnswer) override { onAnswer("refused"); }
    void LogOut() override { m_isLoggedIn = false; }
    std::optional<std::string> AccessToken() const override { return {}; }
    std::vector<std::string> TokenPermissions() const override { return {"user_friends"}; }
    std::optional<Profile> CurrentProfile() const override { return {}; }
    void Read(const std::string& path, Answer onAnswer) override
    {
        // The first entry whose key begins the path gives the answer, in the map's sorted order.
        // If none fits, the error "unknown" is sent, just as late.
        for (const auto& [beginning, answer] : m_graph)
            if (path.starts_with(beginning)) return m_post.Send([onAnswer, answer] { onAnswer("", answer); });
        m_post.Send([onAnswer] { onAnswer("unknown", ""); });
    }
    void Write(const std::string& path, const Value& fields, Answer onAnswer) override
    {
        m_events += path + engine::WriteJson(fields) + " ";
        onAnswer("", "true");
    }
    void ShareToFeed(const std::string&, const std::string& caption, Answer onAnswer) override
    {
        m_events += "feed " + caption + " ";
        onAnswer("", "{}");
    }
    void AskFriends(const std::string&, const std::string&, const std::vector<std::string>& filters, Answer onAnswer) override
    {
        m_events += fmt::format("ask{} ", filters.size());
        // The two ids in "to" are what a test later hears as "asked 2".
        onAnswer("", R"({"request":"into","to":["1","2"]})");
    }
    void SetAdvertiserTracking(bool) override {}
    void ActivateApp() override {}
    void LogAppEvent(const std::string& name, const Value&) override { m_events += name + " "; }
    void LogPurchase(float, const std::string&, const Value&) override {}
    void SetDataProcessingOptions(const std::vector<std::string>& options) override
    {
        m_events += fmt::format("options{} ", options.size());
    }
};

// Plays the cloud suite: the dependency check, the configuration and the push token come through
// Post. The token has no callback of its own and is announced by TokenReceived, as a real client
// would do at any time.
struct LateSuite : ICloudSuite {
    Post& m_post;
    explicit LateSuite(Post& post) : m_post(post) {}
    void CheckDependencies(engine::Action<DependencyStatus> onAnswer) override
    {
        m_post.Send([onAnswer] { onAnswer(DependencyStatus::Available); });
    }
    void SetVerbose(bool) override {}
    void LogEvent(const std::string&, const Value&) override {}
    void SetUserProperty(const std::string&, const std::string&) override {}
    void SetUserId(const std::string&) override {}
    void SetCurrentScreen(const std::string&) override {}
    void FetchConfig(double, engine::Action<> onEnd) override
    {
        m_post.Send([onEnd] { onEnd(); });
    }
    void ActivateConfig() override {}
    Data Config() const override { return {}; }
    void RegisterForToken() override
    {
        m_post.Send([this] { TokenReceived("token"); });
    }
};

// Presses the second button in the player's place. ShowSystemDialog puts the text for yes there,
// so the answer heard is yes.
struct LateDialogs : INativeDialogs {
    Post& m_post;
    explicit LateDialogs(Post& post) : m_post(post) {}
    void ShowAlert(const std::string&, const std::string&, const std::optional<std::string>&,
                   const std::optional<std::string>& second) override
    {
        m_post.Send([this, second] { AlertButtonClicked(second); });
    }
    void ShowWebView(const std::string&) override {}
    void SaveImageToGallery(const std::string&, const std::string&) override {}
    void OpenReviewPage() override {}
    void Share(const std::string&, const std::string&) override {}
};

}

TEST(OutsideServices, AreHeardHoweverLateTheyAnswer)
{
    // The same expectations hold for both delays; only the time at which things are heard moves
    // from 0 to 10 seconds.
    for (const double delay : {0., 10.}) {
        World world({.content = "tests/platform/content"});
        Post post(delay);
        // The clients are put in place before the services are created, so these meet the late
        // ones from the start.
        IGamesService::Use(std::make_shared<LateGames>(post));
        ISocialNetwork::Use(std::make_shared<LateNetwork>(post));
        ICloudSuite::Use(std::make_shared<LateSuite>(post));
        INativeDialogs::Use(std::make_shared<LateDialogs>(post));

        std::map<std::string, double> heard;
        // emplace keeps the first time for each text, so what is noted again in every later frame,
        // like the token, still shows when it first came.
        const auto hear = [&](std::string what) { heard.emplace(std::move(what), world.Time()); };
        // Both log-ins are bound to fail, since LateGames has no m_known and LateNetwork has an
        // empty m_graph. The failure has to be heard all the same.
        OrvaneSocial::NetworkLogInFail->Add([&](int provider) { hear(fmt::format("login {}", provider)); });
        OrvaneSocial::NewUserData->Add([&](int) { hear("users"); });
        OrvaneAnalytics::SessionStarted->Add([&](int provider) {
            if (provider == OrvaneAnalytics::k_eSocialNetwork) hear("social session");
        });
        OrvaneSocial* social = OrvaneSocial::Create();
        OrvaneAnalytics::Create();
        OrvaneAnalytics::StartSession();
        social->LogIn(OrvaneSocial::k_eGamesService, true);
        social->LogIn(OrvaneSocial::k_eSocialNetwork);
        social->RequestUserData({"7"});
        OrvaneSupport::Get()->RegisterForNotifications();
        CloudSuiteDependencyCheck::StartDependencyCheck([&](bool ok) { hear(ok ? "suite" : "no suite"); });
        OrvaneCore::ShowSystemDialog("", "", "Yes", "No", [&](bool answer) { hear(answer ? "yes" : "no"); });
        // Not even with a delay of 0 may an answer come inside the call that asks for it.
        EXPECT_TRUE(heard.empty());

        // 130 frames of 0.1 make 13 seconds, which leaves room after the longer delay of 10.
        for (int frame = 0; frame < 130; ++frame) {
            world.Step(0.1);
            post.Deliver();
            // The token and the cloud session are polled after each frame, as the test has no
            // handler that would tell of them.
            if (OrvaneSupport::Get()->NotificationToken() == "token") hear("token");
            if (OrvaneAnalytics::IsSessionStarted(OrvaneAnalytics::k_eCloudSuite)) hear("cloud session");
        }
        // 32 is the games service and 2 the social network.
        for (const char* what : {"login 32", "login 2", "users", "suite", "yes", "token", "social session", "cloud session"}) {
            ASSERT_TRUE(heard.contains(what)) << what << " with " << delay;
            // Half a second, or five frames, is left for answers that need more than one step to
            // get through.
            EXPECT_NEAR(heard[what], delay, 0.5) << what;
        }
        EXPECT_TRUE(social->GetUser("name of 7"));
        // A refused log-in is an ordinary answer and must not be logged as an error.
        EXPECT_EQ(world.GetLog().Count(engine::eLog::Error), 0);
    }
}

TEST(OutsideServices, OfTheDesktopAllAnswer)
{
    World world;
    std::string heard;
    OrvaneSocial::NetworkLogInFail->Add([&](int provider) { heard += fmt::format("login{} ", provider); });
    // Without an argument both providers are tried, which is why two failures are heard below.
    OrvaneSocial::Create()->LogIn();
    CloudSuiteDependencyCheck::StartDependencyCheck([&](bool ok) { heard += ok ? "suite " : "no "; });
    OrvaneCore::ShowSystemDialog("", "", "Yes", "No", [&](bool answer) { heard += answer ? "yes" : "no"; });
    EXPECT_EQ(heard, "");
    for (int frame = 0; frame < 3; ++frame) world.Step(0.1);
    // The desktop's clients also wait for a Step before they answer. Here the dialog ends with no,
    // while LateDialogs gives yes.
    EXPECT_EQ(heard, "login2 login32 suite no");
    EXPECT_EQ(engine::Preferences::Current().GetInt("AuthenticatedGamesService"), -1);
}

TEST(SignIn, GivesThePlayerTheirNameUntilTheySignOut)
{
    World world;
    Post post(0);
    const auto games = std::make_shared<LateGames>(post);
    IGamesService::Use(games);
    // With a known profile the same client lets the sign-in succeed.
    games->m_known = std::make_shared<IGamesService::Profile>(IGamesService::Profile{"Pepper", "p1", "", nullptr});
    std::string heard;
    OrvaneSocial::NetworkLogInSuccess->Add([&](int provider) { heard += fmt::format("in{} ", provider); });
    OrvaneSocial::NetworkLogOut->Add([&](int provider) { heard += fmt::format("out{} ", provider); });
    OrvaneSocial& social = *OrvaneSocial::Create();
    EXPECT_FALSE(social.IsAvailable());
    EXPECT_TRUE(social.IsAvailable(OrvaneSocial::k_eGamesService));

    social.LogIn(OrvaneSocial::k_eGamesService);
    // The world isn't stepped in this test: the delay is 0, so Deliver alone brings the answer.
    post.Deliver();
    EXPECT_EQ(heard, "in32 ");
    EXPECT_TRUE(social.IsLoggedIn(OrvaneSocial::k_eGamesService));
    EXPECT_EQ(social.PlayerAlias(), "Pepper");
    EXPECT_EQ(social.GetUserSocialId(social.PlayerUser()), "p1");
    EXPECT_EQ(social.ServerAuthCode(), "code");
    // The player is signed in already, so success is told again without another Deliver.
    social.LogIn(OrvaneSocial::k_eGamesService);
    EXPECT_EQ(heard, "in32 in32 ") << "at once";

    social.RequestUserData({"friend"});
    post.Deliver();
    // The two are the player and the friend just asked for; signing out below removes the friend
    // but keeps the player's own user.
    EXPECT_EQ(social.Users().size(), 2);
    social.LogOut(OrvaneSocial::k_eGamesService);
    EXPECT_EQ(heard, "in32 in32 out32 ");
    EXPECT_EQ(social.Users(), std::vector{social.PlayerUser()}) << "who was known to that service only is gone";
    EXPECT_FALSE(social.IsLoggedIn(OrvaneSocial::k_eGamesService));
    // The games service gets whole units for a score with two decimals, so 1234, which is 12.34,
    // becomes 12. Seconds are turned into milliseconds, 2 into 2000.
    EXPECT_EQ(OrvaneSocial::ScoreForGamesService(1234, OrvaneSocial::EScoreFormatType::k_eFixedPoint2DP), 12);
    EXPECT_EQ(OrvaneSocial::ScoreForGamesService(2, OrvaneSocial::EScoreFormatType::k_eElapsedTimeSec), 2000);
}

TEST(SocialNetwork, HearsOfTheInstallationOnceAndOfDecisionsAboutData)
{
    World world;
    Post post(1);
    const auto network = std::make_shared<LateNetwork>(post);
    ISocialNetwork::Use(network);
    // Starts twice in the same world. The installation is reported by the first start alone, so it
    // has to be remembered from one to the next.
    for (const char* events : {"fb_mobile_activate_app install_kib ", "fb_mobile_activate_app "}) {
        // Makes the second start wait for the initialising just as the first one did.
        network->m_isInitialised = false;
        world.Create("start").Add<SocialNetworkBasic>();
        // 20 frames of 0.1 are 2 seconds, enough for the delay of 1.
        for (int frame = 0; frame < 20; ++frame) {
            world.Step(0.1);
            post.Deliver();
        }
        EXPECT_EQ(std::exchange(network->m_events, {}), events);
    }
    // One option stands for the limit and none for lifting it. Each decision has to reach the
    // network exactly once, although OrvaneSocial is created only between the two.
    OrvanePlatform::CCPAConsent::LimitDataUse();
    OrvaneSocial::Create();
    OrvanePlatform::CCPAConsent::DontLimitDataUse();
    EXPECT_EQ(network->m_events, "options1 options0 ");
}

// Friends' scores stand beside the player's own, which is the best of the last seven days.
TEST(SocialNetwork, ShowsWhatFriendsHaveReached)
{
    World world;
    // Both are in seconds, as the clock counts them, so report can place a score by whole days
    // after START.
    constexpr double DAY = 86'400, START = 20'000 * DAY;
    Post post(0);
    const auto network = std::make_shared<LateNetwork>(post);
    ISocialNetwork::Use(network);
    // Some items are malformed on purpose: the 7 among the friends, the score "x" and the 5 among
    // the scores. They have to be passed over without costing the good ones beside them. Cy is a
    // friend without "installed", which tells friends with the game from the others.
    network->m_graph = {{"me?", R"({"id":"p","name":"Ann","gender":"other","friends":{"data":[{"id":"f1","name":"Bo","installed":"true"},
        {"id":"f2","name":"Cy"},7]}})"},
                        {"/scores", R"({"data":[{"user":{"id":"f1","name":"Bo"},"score":50},{"user":{"id":"p","name":"Ann"},"score":99},
        {"user":{"id":"f2","name":"Cy"},"score":"x"},5]})"}};
    OrvaneSocial& social = *OrvaneSocial::Create();
    const auto deliver = [&] {
        for (int i = 0; i < 5; ++i) post.Deliver();
    };
    world.GetClock().SetUtc(START);
    social.AddLeaderboard("week", OrvaneSocial::LeaderboardUserScope::FriendsOnly, OrvaneSocial::LeaderboardTimeScope::Week);
    // The clock is moved first, because the age of a score decides whether it still counts for the
    // week.
    const auto report = [&](int day, int64_t score) {
        world.GetClock().SetUtc(START + day * DAY);
        social.SyncScore("week");
        social.ReportScore("week", score);
    };
    report(0, 90);
    report(5, 70);
    report(8, 30);
    // On day 8 the 90 from day 0 is eight days old and out, while the 70 from day 5 is three days
    // old and beats the new 30.
    EXPECT_EQ(social.GetScore("week", 0), 70) << "the best one is a week old and more";

    social.LogIn(OrvaneSocial::k_eSocialNetwork);
    deliver();
    EXPECT_EQ(social.PlayerAlias(), "Ann");
    EXPECT_EQ(social.SNFriendID(0), "f1");
    EXPECT_FALSE(social.SNFriendID(1)) << "who has the game";
    // The player comes first and Bo second with 50. Cy's score isn't a number and adds no line.
    ASSERT_EQ(social.GetNumScores("week"), 2);
    EXPECT_EQ(social.GetPlayerScoreIndex("week"), 0);
    EXPECT_EQ(social.GetScoreUser("week", 1)->m_sName, "Bo");
    // The player's own 70 is sent once after the log-in, although the server's answer lists 99 for
    // her.
    EXPECT_EQ(network->m_events, R"(p/scores{"score":"70"} )") << "the server may know less";

    // On day 16 even the 30 from day 8 is too old, so the player has no score left for the week
    // and Bo's line remains.
    world.GetClock().SetUtc(START + 16 * DAY);
    social.RequestScores();
    deliver();
    EXPECT_EQ(social.GetNumScores("week"), 1) << "nobody has played lately, but who was listed stays";
    // Logging out takes the friends' scores and users away and leaves just the player among the
    // users.
    social.LogOut(OrvaneSocial::k_eSocialNetwork);
    EXPECT_EQ(social.GetNumScores("week"), 0);
    EXPECT_EQ(social.Users().size(), 1u);
}

TEST(SocialNetwork, TellsScoresInTheirForm)
{
    World world;
    OrvaneSocial& social = *OrvaneSocial::Create();
    using Format = OrvaneSocial::EScoreFormatType;
    // The expected text is also the board's name, so each case has its own board. 3725 seconds are
    // 1 hour, 2 minutes and 5 seconds; 366105 hundredths are 3661.05 seconds, or 1 hour, 1 minute,
    // 1 second and 5 hundredths.
    const std::tuple<Format, int64_t, const char*> cases[] = {{Format::k_eFixedPoint2DP, 1205, "12.05"},
                                                              {Format::k_eElapsedTimeSec, 3725, "1.02.05"},
                                                              {Format::k_eElapsedTimeHun, 366'105, "1.01.01.05"},
                                                              {Format::k_eMoneyWhole, 7, "7"}};
    for (const auto& [format, score, text] : cases) {
        social.AddLeaderboard(text, {}, OrvaneSocial::LeaderboardTimeScope::AllTime, 1, 1, format);
        social.ReportScore(text, score);
        // A lower score that comes later must not replace the best one, so the text still shows
        // the first.
        social.ReportScore(text, score - 1);
        EXPECT_EQ(social.GetFormattedScore(text, 0), text);
    }
}

// As after a time-out: nobody is there.
TEST(SocialNetwork, APictureThatCantBeHadIsNone)
{
    World world({.content = "tests/platform/content"});
    bool isAnswered = false;
    // Turns true only for an answer without a picture; if one came, the loop would run out and the
    // test would fail.
    OrvaneSocial::Create()->FetchSocialNetworkProfilePic("a/b", [&](const auto& picture) { isAnswered = !picture; });
    // Each round gives the request a little real time and the world a frame; 100 rounds are the
    // limit, so the test ends even if no answer comes.
    for (int i = 0; i < 100 && !isAnswered; ++i) {
        engine::HttpClient::Current().Wait(0.05);
        world.Step(0.1);
    }
    EXPECT_TRUE(isAnswered);
}

TEST(SocialNetwork, PostsAndAsksFriends)
{
    World world;
    Post post(0);
    const auto network = std::make_shared<LateNetwork>(post);
    ISocialNetwork::Use(network);
    OrvaneSocial& social = *OrvaneSocial::Create();
    std::string heard;
    social.PostSuccess.Add([&](int provider) { heard += fmt::format("posted{} ", provider); });
    social.PostFail.Add([&](int provider) { heard += fmt::format("failed{} ", provider); });
    social.PostSuccessResponse.Add([&](int, const std::string& count) { heard += "asked " + count + " "; });
    EXPECT_TRUE(social.Post("hello"));
    social.SendRequest("come", "", OrvaneSocial::EAudienceFilter::k_eAppNonUsers);
    EXPECT_EQ(network->m_events, "feed hello ask1 ");
    // No Deliver is needed, because this network answers sharing and asking inside the call.
    EXPECT_EQ(heard, "posted2 asked 2 ");
    // Whether something to share with has come up is judged by the game being paused: after six
    // seconds without a pause the provider 64 is told as failed.
    for (int i = 0; i < 60; ++i) world.Step(0.1);
    EXPECT_EQ(std::exchange(heard, {}), "posted2 asked 2 failed64 ") << "nothing to share with came up";
    social.Post("hello", "", OrvaneSocial::k_eShare);
    // The pause and the return stand for the other app covering the game and going away again,
    // which counts as posted.
    world.SetPaused(true);
    world.SetPaused(false);
    world.Step(0.1);
    EXPECT_EQ(heard, "posted64 ");
}

namespace {

// Notes the calls in m_calls and keeps the latest configuration, be it from Install or from
// ShowConversation.
struct Desk : IHelpDesk {
    std::string m_calls;
    Value m_configuration;
    void Install(const std::string&, const std::string&, const std::string&, const Value& configuration) override
    {
        m_configuration = configuration;
    }
    void Login(const std::string& identifier, const std::string& name, const std::string&) override { m_calls += identifier + name + " "; }
    void ShowFAQs(const Value&) override { m_calls += "faq "; }
    void ShowFAQSection(const std::string&, const Value&) override {}
    void ShowSingleFAQ(const std::string&, const Value&) override {}
    void ShowConversation(const Value& configuration) override { m_configuration = configuration; }
    void LeaveBreadcrumb(const std::string&) override {}
    void RegisterDeviceToken(const std::string& token) override { m_calls += token + " "; }
    void HandlePush(const Value& data) override { m_calls += engine::WriteJson(data) + " "; }
    void OnApplicationQuit() override {}
};

// Notes a scheduled notice as '+' with title and small icon, and a cancelled one as '-' with its
// id. The ids count up from 1, so the expected texts can name them.
struct Notices : ILocalNotifications {
    std::string m_calls;
    int m_last = 0;
    int Schedule(const Configuration& configuration) override
    {
        m_calls += fmt::format("+{}{} ", configuration.m_title, configuration.m_smallIcon);
        return ++m_last;
    }
    void Cancel(int id) override { m_calls += fmt::format("-{} ", id); }
    // Sends count as a number, while the listener gets texts; that is why the test can join them
    // to "fuel2".
    void ReportReceived() override { NotificationReceived(R"({"type":"fuel","count":2})"); }
};

}

TEST(Support, PassesOnWhatBelongsToTheHelpDesk)
{
    World world;
    OrvaneSupport::Get()->ShowFAQ(); // nobody is there
    // Ends the service that was made without a help desk; after the Step, Create makes one that
    // finds Desk in place.
    OrvaneSupport::Destroy();
    world.Step(0.1);

    const auto desk = std::make_shared<Desk>();
    IHelpDesk::Use(desk);
    OrvaneSupport& support = *OrvaneSupport::Create();
    // Creating the service has already called Install. The privacy entry has to be absent, not
    // merely set to no.
    EXPECT_EQ(desk->m_configuration["enableInAppNotification"].AsText(), "yes");
    EXPECT_FALSE(desk->m_configuration.Contains("enableFullPrivacy"));
    support.RegisterForNotifications();
    ICloudSuite& suite = ICloudSuite::Current();
    suite.TokenReceived("t1");
    // Of the three messages only the one with the origin "helpdesk" is passed on, neither the one
    // without an origin nor the one from elsewhere.
    suite.MessageReceived({{"text", "a"}});
    suite.MessageReceived({{"origin", "other"}});
    suite.MessageReceived({{"origin", "helpdesk"}, {"text", "b"}});
    // This token goes to the help desk too, but NotificationToken still gives the t1 that came
    // from the suite.
    OrvanePushRegistration::Create()->OnDeviceRegistered("t2", {});
    EXPECT_EQ(desk->m_calls, R"(t1 {"origin":"helpdesk","text":"b"} t2 )");
    EXPECT_EQ(support.NotificationToken(), "t1");
    support.ShowPrefilledConversation("help");
    EXPECT_EQ(desk->m_configuration["conversationPrefillText"].AsText(), "help");
}

TEST(Notifications, AreCancelledByNameAndByALaterStart)
{
    World world;
    const auto notices = std::make_shared<Notices>();
    ILocalNotifications::Use(notices);
    // Hands over the notes and empties them, so each check sees just what has come since the last
    // one.
    const auto take = [&] { return std::exchange(notices->m_calls, {}); };
    // Of the extra texts smallIcon ends up in the notice's icon, which is the S after "Fuel".
    OrvaneNotifications::AddLocalNotification("fuel", "Fuel", "", 60, OrvaneNotifications::Texts{{"smallIcon", "S"}, {"other", "O"}});
    // A name stands for one notice: using it again cancels number 1 before number 2 is scheduled.
    OrvaneNotifications::AddLocalNotification("fuel", "Fuel", "", 90);
    OrvaneNotifications::AddLocalNotification("gift", "Gift", "", 90);
    EXPECT_EQ(take(), "+FuelS -1 +Fuel +Gift ");
    OrvaneNotifications::RemoveLocalNotification("gift");
    OrvaneNotifications::RemoveLocalNotification("unknown");
    EXPECT_EQ(take(), "-3 ");
    // Three have been scheduled by now, and the stored number stays at that although two of them
    // are cancelled.
    EXPECT_EQ(OrvanePlayerPrefs::GetInt("NumLiveNotifications"), 3);

    OrvaneNotifications::Destroy(); // a later start knows no names
    world.Step(0.1);
    OrvaneNotifications::Create();
    std::string received;
    OrvaneNotifications::NotificationReceived->Add(
        [&](const OrvaneNotifications::Texts& data) { received = data.at("type") + data.at("count"); });
    OrvaneNotifications::ProcessReceivedNotifications();
    EXPECT_EQ(received, "fuel2");
    // Without the names, the new service goes by number: it cancels 1 and 2 and sets the stored
    // number back to 0.
    EXPECT_EQ(take(), "-1 -2 ");
    EXPECT_EQ(OrvanePlayerPrefs::GetInt("NumLiveNotifications"), 0);
}
