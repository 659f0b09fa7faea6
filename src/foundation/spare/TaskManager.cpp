/*
 * Runs functions and tasks on the world's own thread. Calls from that thread act at once, while
 * others go through the world's Post, after which tasks also wait in m_pendingCoroutines for
 * Update. The state lies outside the component, so it still knows after OnDestroy that no new
 * manager is to be made.
 */
#include "foundation/spare/TaskManager.h"

using engine::World;

namespace {
struct State {
    engine::Ref<TaskManager> m_instance;
    bool m_isActive = true, m_hasWoken = false;
};
const engine::WorldLocal<State> g_state;
}

engine::Ref<TaskManager> TaskManager::Instance()
{
    if (!g_state->m_instance && g_state->m_isActive) {
        World& world = World::Current();
        engine::SceneObject& object = world.Create("TaskManager");
        world.KeepThroughLoads(object);
        g_state->m_instance = &object.Add<TaskManager>();
    }
    return g_state->m_instance;
}

bool TaskManager::IsMainThread() { return World::Exists() && World::Current().IsOwnThread() && g_state->m_hasWoken; }

void TaskManager::RunOnMainThread(std::function<void()> method)
{
    if (World::Current().IsOwnThread()) {
        if (Instance()) method();
        return;
    }
    World::Current().Post([method = std::move(method)] {
        if (Instance()) method();
    });
}

void TaskManager::RunOnMainThread(engine::Task task)
{
    if (World::Current().IsOwnThread()) {
        if (const auto manager = Instance()) manager->StartTask(std::move(task));
        return;
    }
    // A task captured directly would be const in this closure and could not be moved out. Through
    // the shared pointer it can.
    World::Current().Post([held = std::make_shared<engine::Task>(std::move(task))] {
        if (const auto manager = Instance()) manager->m_pendingCoroutines.push_back(std::move(*held));
    });
}

void TaskManager::RunDelayed(std::function<void()> method, float delay) { StartTask(Delayed(std::move(method), delay)); }

// The method is taken by value because the coroutine outlives the call, and a reference could
// dangle.
engine::Task TaskManager::Delayed(std::function<void()> method, float delay)
{
    co_await engine::Seconds(delay);
    method();
}

void TaskManager::Awake()
{
    g_state->m_isActive = true;
    g_state->m_hasWoken = true;
}

void TaskManager::Update()
{
    // The list is emptied before the first task starts, so an addition meanwhile can't disturb the
    // loop.
    for (engine::Task& task : std::exchange(m_pendingCoroutines, {})) StartTask(std::move(task));
}

void TaskManager::OnDestroy() { g_state->m_isActive = false; }

const bool TaskManager::g_described = engine::Describe<TaskManager>("TaskManager");
