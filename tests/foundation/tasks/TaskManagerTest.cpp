#include "foundation/spare/TaskManager.h"
#include "engine/graph/Graph.h"
#include "foundation/spare/WaitForRealtimeSeconds.h"
#include <gtest/gtest.h>

namespace {

class Worker : public engine::Component {
public:
    std::string m_notes;
    void Note(char note) { m_notes += note; }
    engine::Task Noting(char note)
    {
        Note(note);
        co_await engine::NextFrame();
        Note(note);
    }
    engine::Task Waiting()
    {
        co_await ZT::WaitForRealtimeSeconds::Run(0);
        Note('0');
        co_await ZT::WaitForRealtimeSeconds::Run(1);
        Note('1');
    }
    static const bool g_described;
};
const bool Worker::g_described = engine::Describe<Worker>("TaskManagerTest.Worker");

}

TEST(TaskManager, BringsWorkToTheMainThread)
{
    engine::World world;
    Worker& worker = world.Create("worker").Add<Worker>();
    EXPECT_FALSE(TaskManager::IsMainThread());
    TaskManager::Instance();
    EXPECT_TRUE(TaskManager::IsMainThread());
    TaskManager::RunOnMainThread([&] { worker.Note('a'); });
    TaskManager::RunOnMainThread(worker.Noting('b'));
    EXPECT_EQ(worker.m_notes, "ab");

    std::atomic<bool> isDone = false;
    world.StartThread([&](std::stop_token) {
        EXPECT_FALSE(TaskManager::IsMainThread());
        TaskManager::RunOnMainThread(worker.Noting('3'));
        TaskManager::RunOnMainThread([&] { worker.Note('1'); });
        TaskManager::RunOnMainThread([&] { worker.Note('2'); });
        isDone = true;
        isDone.notify_one();
    });
    isDone.wait(false);
    EXPECT_EQ(worker.m_notes, "ab");
    worker.m_notes.clear();
    world.Step(0.1);
    EXPECT_EQ(worker.m_notes.substr(0, 3), "123");

    world.DestroyNow(TaskManager::Instance()->Owner());
    EXPECT_FALSE(TaskManager::Instance());
    TaskManager::RunOnMainThread([] { FAIL(); });
}

TEST(TaskManager, KnowsGameTimeFromRealTime)
{
    engine::World world;
    Worker& worker = world.Create("worker").Add<Worker>();
    world.GetClock().SetTimeScale(0);
    TaskManager::Instance()->RunDelayed([&] { worker.Note('d'); }, 1);
    worker.StartTask(worker.Waiting());
    EXPECT_EQ(worker.m_notes, "0");
    for (int i = 0; i < 3; ++i) world.Step(0.6);
    EXPECT_EQ(worker.m_notes, "01");
    world.GetClock().SetTimeScale(1);
    for (int i = 0; i < 3; ++i) world.Step(0.6);
    EXPECT_EQ(worker.m_notes, "01d");
}

TEST(Waits, InTemplatesAndGraphs)
{
    engine::World world({.content = "tests/foundation/content"});
    engine::SceneObject& waiting = world.Instantiate("Waiting");
    const engine::Ref<engine::SceneObject> ends = waiting.Find("Ends"), hides = waiting.Find("Hides");
    const auto graph = waiting.Find("Steps")->Get<engine::Graph>();
    world.Step(0.4);
    EXPECT_EQ(graph->ActiveStateName(), "First");
    world.Step(0.4);
    EXPECT_EQ(graph->ActiveStateName(), "Second");
    EXPECT_TRUE(ends && hides->IsActive());
    for (int i = 0; i < 2; ++i) world.Step(0.4);
    EXPECT_FALSE(ends);
    EXPECT_FALSE(hides->IsActive());
    hides->SetActive(true);
    world.Step(0.4);
    EXPECT_TRUE(hides->IsActive()) << "waits anew";
}
