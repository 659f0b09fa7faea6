// Records of what players do: each gets there once, in its turn, also when the host or the game was away.
#include "../engine/net/LoopbackServer.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/net/HttpClient.h"
#include "server/bi/BIWorker.h"
#include <gtest/gtest.h>
#include <mutex>

using engine::Value, engine::World;

// Runs a BIWorker against a small HTTP host and checks what arrives there and in which order.
// Answer notes the type of each record in m_order and replies with the next status in m_statuses,
// while Reaches steps the world until that order is the expected one. Both take m_lock, as
// requests are answered while the test goes on. Begin can be called again after the worker is
// destroyed, which plays a new start of the game.
class BI : public testing::Test {
protected:
    BI()
    {
        m_world.Instantiate("ImpatientServer");
        Begin();
    }
    void Begin()
    {
        m_worker = &m_world.Create("Analytics").Add<BIWorker>();
        // Init takes the host without its scheme, so what stands up to and including the two
        // slashes is cut off.
        const std::string url = m_host.Url("http", "");
        m_worker->Init("developer", "app", url.substr(url.find("//") + 2), false);
    }
    engine::ServerAnswer Answer(const engine::ServerAsked& asked)
    {
        std::lock_guard lock(m_lock);
        const Value record = engine::ReadJson(asked.body);
        m_order += record["type"].ToText() + " ";
        m_last = record;
        EXPECT_EQ(asked.target, "/v2/track/");
        EXPECT_EQ(asked.headers.at("x-r2-developer"), "developer");
        const int status = m_statuses.empty() ? 200 : m_statuses.front();
        if (!m_statuses.empty()) m_statuses.erase(m_statuses.begin());
        return {.status = status};
    }
    void Step()
    {
        m_world.Step(0.1);
        engine::HttpClient::Current().Wait(1);
    }
    // The whole order has to match, so a record too many or out of turn fails as well, after 200
    // frames.
    bool Reaches(const std::string& order)
    {
        bool isReached = false;
        for (int frame = 0; frame < 200 && !isReached; ++frame) {
            Step();
            std::lock_guard lock(m_lock);
            isReached = m_order == order;
        }
        for (int frame = 0; frame < 3; ++frame) Step(); // the answer arrives too
        return isReached;
    }

    std::mutex m_lock;
    std::string m_order;
    Value m_last;
    std::vector<int> m_statuses; // 200 for all others
    // Declared after the lock and the records that Answer uses, so it is destroyed before them.
    engine::LoopbackServer m_host{[this](const engine::ServerAsked& asked) { return Answer(asked); }};
    World m_world{{.content = "tests/server/content"}};
    engine::Ref<BIWorker> m_worker;
};

TEST_F(BI, RecordsTellWhoWhenAndWhat)
{
    m_worker->AddBaseParam("cohort", "a");
    m_worker->track("first", Value::NewObject({{"cohort", "b"}, {"fact", 1}}));
    m_worker->session("Stopped", 1, {}); // no such action
    m_worker->session("Started", 1, {});
    ASSERT_TRUE(Reaches("first Session "));
    // The first record had nonce 1 and the session has 2, so the refused action used up no number.
    // The session brings no cohort of its own and gets the base one.
    for (const auto& [key, value] : {std::pair<const char*, Value>{"app_token", "app"},
                                     {"prev_nonce", 1},
                                     {"nonce", 2},
                                     {"cohort", "a"},
                                     {"user_action", "Started"},
                                     {"p_id", 1}})
        EXPECT_EQ(m_last[key], value) << key;
    m_worker->track("second", Value::NewObject({{"cohort", "b"}}));
    ASSERT_TRUE(Reaches("first Session second "));
    EXPECT_EQ(m_last["cohort"], Value("b")) << "the facts of a record come last";
    EXPECT_EQ(m_last["user_action"], Value("second"));
}

TEST_F(BI, EveryRecordGetsThereOnce)
{
    // Set before anything is sent: a gets 500, b gets 400, then c and the second a get 200.
    m_statuses = {500, 400};
    for (const char* type : {"a", "b", "c"}) m_worker->track(type, {});
    ASSERT_TRUE(Reaches("a b c a ")) << "what failed waits behind the others, and what is refused is gone";

    m_worker->PauseService(true);
    m_worker->track("d", {});
    m_world.SetPaused(true);
    m_world.SetPaused(false);
    m_worker->PauseService(false);
    ASSERT_TRUE(Reaches("a b c a d "));
    // While the service is paused e can't go out, so it has to outlive the worker: it is kept when
    // the world pauses, and the worker that Begin makes sends it.
    m_worker->PauseService(true);
    m_worker->track("e", {});
    m_world.SetPaused(true); // and the game ends
    m_world.DestroyNow(m_worker->Owner());
    m_world.SetPaused(false);
    Begin();
    ASSERT_TRUE(Reaches("a b c a d e "));
    // The order is no longer empty, so this can't match and merely lets 200 frames pass in which a
    // second copy would arrive.
    EXPECT_FALSE(Reaches("")) << "nothing comes twice";
    EXPECT_EQ(m_order, "a b c a d e ");
}
