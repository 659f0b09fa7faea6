#include "Probe.h"
#include <gtest/gtest.h>

namespace engine {

class Worker : public Component {
public:
    int m_at = 0;
    TaskHandle m_task;
    std::shared_ptr<int> m_shared = std::make_shared<int>(0);

    Task Quick() // ends at once and starts its successor
    {
        m_at = 1;
        StartTask(m_task, Slow());
        co_return;
    }
    Task Slow()
    {
        co_await Seconds(0.25);
        m_at = 2;
    }
    Task Inner(int frames, std::shared_ptr<int> held)
    {
        m_at += 10;
        for (int i = 0; i < frames; ++i) co_await NextFrame();
        m_at += *held;
    }
    Task Outer()
    {
        m_at = 0;
        co_await Inner(2, std::make_shared<int>(100));
        co_await Inner(0, m_shared);
        m_at += 1000;
    }
    Task Refresh() // stops itself and goes on to the next wait
    {
        co_await Seconds(0.1);
        StopTasks();
        ++m_at;
        StartTask(m_task, Refresh());
        ++m_at;
        co_await NextFrame();
        m_at = -1;
    }
    Task Joins(TaskHandle other)
    {
        co_await other;
        m_at += 5;
    }
    Task Fails()
    {
        co_await NextFrame();
        throw std::runtime_error("expected");
    }
    Task Catches()
    {
        try {
            co_await Fails();
        } catch (const std::runtime_error&) {
            m_at = 77;
        }
        co_await Fails();
        m_at = -1;
    }
    Task Dies()
    {
        co_await NextFrame();
        World::Current().DestroyNow(Owner());
        m_at = *m_shared = 4;
        co_await NextFrame();
        *m_shared = -1;
    }
    Task Waits()
    {
        int tries = 0;
        const auto held = m_shared;
        co_await Until([&] { return ++tries + *held > 3; });
        m_at = tries;
    }
    Task WaitsFor(std::function<bool()> condition)
    {
        const auto held = m_shared;
        co_await Until(std::move(condition));
        ++*held;
    }
    Task Leans(Worker* other, std::function<bool()> condition) { co_await other->WaitsFor(std::move(condition)); }
    Task StopsInside()
    {
        co_await StopAll();
        m_at = 6;
        co_await NextFrame();
        m_at = -1;
    }
    Task StopAll()
    {
        StopTasks();
        co_return;
    }
    Task Hurries() // waits that no clock can tell from none
    {
        for (;; ++m_at) co_await Seconds(1e-300);
    }
    Task Phases()
    {
        co_await EndOfFrame();
        Note("end");
        co_await FixedStep();
        Note("fixed");
        co_await Seconds(0);
        Note("next");
        co_await RealSeconds(0);
        co_await Frames(2);
        Note("two");
    }
};

class TasksTest : public testing::Test {
protected:
    World m_world;
    SceneObject& m_object = m_world.Create("worker");
    Worker& m_worker = m_object.Add<Worker>();
    size_t Running() { return m_world.GetTasks().Count(); }
};

TEST_F(TasksTest, FirstPartRunsInsideTheStartAndMayReplaceItsHandle)
{
    m_worker.StartTask(m_worker.m_task, m_worker.Quick());
    EXPECT_EQ(m_worker.m_at, 1);
    EXPECT_TRUE(m_worker.m_task) << "the successor's handle, not the dead one";
    m_world.Step(0.2);
    EXPECT_EQ(m_worker.m_at, 1);
    m_world.Step(0.2);
    EXPECT_EQ(m_worker.m_at, 2);
    EXPECT_FALSE(m_worker.m_task);
}

TEST_F(TasksTest, NestedTasksAreAPartOfTheWaitingOne)
{
    const TaskHandle outer = m_worker.StartTask(m_worker.Outer());
    EXPECT_EQ(m_worker.m_at, 10);
    m_world.Step(0.1);
    EXPECT_EQ(m_worker.m_at, 10);
    m_world.Step(0.1);
    EXPECT_EQ(m_worker.m_at, 1120);
    EXPECT_FALSE(outer);
}

TEST_F(TasksTest, ATaskThatStopsItselfRunsOnToItsNextWait)
{
    m_worker.StartTask(m_worker.m_task, m_worker.Refresh());
    for (int i = 0; i < 5; ++i) m_world.Step(0.11);
    EXPECT_EQ(m_worker.m_at, 10);
    EXPECT_EQ(Running(), 1u);
    m_worker.StopTasks();
    EXPECT_FALSE(m_worker.m_task);
}

TEST_F(TasksTest, AStoppedTaskCountsAsFinishedForThoseWhoWait)
{
    TaskHandle slow = m_worker.StartTask(m_worker.Slow());
    m_worker.StartTask(m_worker.Joins(slow));
    m_worker.Stop(slow);
    EXPECT_EQ(m_worker.m_at, 0);
    m_world.Step(0.01);
    EXPECT_EQ(m_worker.m_at, 5);
}

TEST_F(TasksTest, ErrorsArriveAtTheWaitingTaskOrAreLogged)
{
    m_worker.StartTask(m_worker.Catches());
    for (int i = 0; i < 3; ++i) m_world.Step(0.01);
    EXPECT_EQ(m_worker.m_at, 77);
    EXPECT_EQ(m_world.Errors(), 1);
    EXPECT_EQ(Running(), 0u);
}

TEST_F(TasksTest, WaitsForConditionsAndPhasesOfTheFrame)
{
    m_worker.StartTask(m_worker.Waits());
    for (int i = 0; i < 5; ++i) m_world.Step(0.01);
    EXPECT_EQ(m_worker.m_at, 4);
    EXPECT_EQ(m_worker.m_shared.use_count(), 1);
    m_worker.StartTask(m_worker.Phases());
    for (int i = 0; i < 6; ++i) {
        Note(std::to_string(i));
        m_world.Step(0.032);
    }
    EXPECT_EQ(TakeNotes(), "0 end 1 fixed 2 next 3 4 two 5");
}

TEST_F(TasksTest, AConditionMayEndTheTaskThatWaitsForIt)
{
    for (const auto& end : std::initializer_list<std::function<void(Worker&)>>{
             [](Worker& worker) { worker.StopTasks(); },
             [](Worker& worker) { worker.Owner().SetActive(false); },
             [](Worker& worker) { World::Current().DestroyNow(worker); },
             [](Worker&) { throw std::runtime_error("expected"); },
         }) {
        Worker& worker = m_world.Create("o").Add<Worker>();
        const auto shared = worker.m_shared;
        worker.StartTask(worker.WaitsFor([&, tries = 0, held = shared]() mutable {
            if (++tries > 1) end(worker);
            return *held < 0;
        }));
        m_world.Step(0.01);
        EXPECT_EQ(*shared, 0);
        EXPECT_EQ(Running(), 0u);
    }
    EXPECT_EQ(m_world.Errors(), 1);
}

TEST_F(TasksTest, NoConditionIsAskedOnceItsComponentHasEnded)
{
    Worker& other = m_object.Add<Worker>();
    int asked = 0;
    m_worker.StartTask(m_worker.Leans(&other, [&] { return ++asked < 0; }));
    m_worker.StartTask(other.WaitsFor([&] { return ++asked < 0; }));
    m_world.DestroyNow(other);
    for (int i = 0; i < 2; ++i) m_world.Step(0.01);
    EXPECT_EQ(asked, 2);
    EXPECT_EQ(Running(), 0u);
}

TEST_F(TasksTest, AStoppedTaskReturnsFromInnerOnesThatDontWait)
{
    m_worker.StartTask(m_worker.StopsInside());
    m_world.Step(0.01);
    EXPECT_EQ(m_worker.m_at, 6);
}

TEST_F(TasksTest, TheShortestWaitTakesAFrame)
{
    m_world.Step(1);
    m_worker.StartTask(m_worker.Hurries());
    for (int i = 0; i < 3; ++i) m_world.Step(0.01);
    EXPECT_EQ(m_worker.m_at, 3);
}

TEST_F(TasksTest, EndWithTheirObject)
{
    m_worker.StartTask(m_worker.Slow());
    m_object.SetActive(false);
    m_object.SetActive(true);
    EXPECT_EQ(Running(), 0u);
    const auto shared = m_worker.m_shared;
    m_worker.StartTask(m_worker.Dies());
    for (int i = 0; i < 3; ++i) m_world.Step(0.01);
    EXPECT_EQ(*shared, 4);
    EXPECT_EQ(shared.use_count(), 1);
    EXPECT_EQ(Running(), 0u);
}

TEST_F(TasksTest, EndWithTheComponentWhoseCodeTheyRun)
{
    Worker& other = m_world.Create("other").Add<Worker>();
    const auto shared = m_worker.m_shared;
    const TaskHandle lent = other.StartTask(m_worker.Inner(5, shared));
    m_world.Step(0.01);
    m_world.DestroyNow(m_object);
    EXPECT_FALSE(lent);
    m_world.Step(0.01);
    EXPECT_EQ(shared.use_count(), 1);
    other.StartTask(other.Slow());
    other.Owner().SetActive(false);
    other.StartTask(other.Slow());
    EXPECT_EQ(m_world.Errors(), 1) << "none starts on an inactive object";
}

}
