#include "engine/core/World.h"
#include "engine/core/Scratch.h"
#include <atomic>

namespace engine {

constinit thread_local World* t_world = nullptr;
constinit thread_local WorldLocals* t_locals = nullptr;

LifeId Lives::Take(void* target)
{
    World& world = World::Current();
    if (world.m_freeLives.empty()) {
        const uint32_t chunk = TakeChunk();
        world.m_lifeChunks.push_back(chunk);
        for (uint32_t i = CHUNK; i-- > 0;) world.m_freeLives.push_back(chunk * CHUNK + i);
    }
    const uint32_t index = world.m_freeLives.back();
    world.m_freeLives.pop_back();
    Life& life = At(index);
    life.m_target = target;
    return {index, life.m_generation};
}

void Lives::End(LifeId id)
{
    Life& life = At(id.m_index);
    life.m_target = nullptr;
    ++life.m_generation;
    World::Current().m_freeLives.push_back(id.m_index);
}

WorldLocals::~WorldLocals()
{
    while (!m_created.empty()) {
        const Slot slot = std::exchange(m_slots[m_created.back()], {});
        m_created.pop_back();
        slot.m_destroy(slot.m_value);
    }
}

void WorldLocals::Add(uint32_t index, Slot slot)
{
    if (m_slots.size() <= index) m_slots.resize(index + 1);
    m_slots[index] = slot;
    m_created.push_back(index);
}

uint32_t NextWorldLocal()
{
    static std::atomic<uint32_t> g_next;
    return g_next++;
}

World::World(WorldOptions options)
    : m_outer(t_world), m_options(std::move(options)), m_random(m_options.seed), m_clock(m_options.isClockVirtual)
{
    UseWorld::Set(this);
    Type::Seal();
    m_lasting = std::make_unique<Scene>("");
    m_activeScene = m_scenes.emplace_back(std::make_unique<Scene>("")).get();
}

template <class F> void World::TellRunning(uint32_t call, F tell)
{
    std::vector<Ref<Component>> told;
    for (const SceneObject::Found& found : FindAll(typeid(Component), false)) told.push_back(found.m_owner);
    for (const Ref<Component>& entry : told) {
        Component* component = entry;
        if (component && component->m_running && component->GetType().m_calls & call) Guard(*component, [&] { tell(*component); });
    }
}

World::~World()
{
    TellRunning(CALL_QUIT, [](Component& component) { component.OnApplicationQuit(); });
    for (std::jthread& thread : m_threads) thread.request_stop();
    m_threads.clear();
    for (int round = 0; round < 3; ++round) { // an OnDestroy may make objects, and two may do so for ever
        for (size_t i = 0; i < m_scenes.size(); ++i) EndRoots(*m_scenes[i]);
        EndRoots(*m_lasting);
    }
    FreeEnded();
    m_locals.~WorldLocals();
    new (&m_locals) WorldLocals;
    FreeEnded();
    std::exchange(m_posted, {}).clear();
    for (auto& phase : m_phases) phase.clear();
    m_scenes.clear();
    m_lasting.reset();
    for (const uint32_t chunk : m_lifeChunks) Lives::GiveBackChunk(chunk);
    UseWorld::Set(m_outer);
}

void World::Report(std::string_view where, std::exception_ptr error)
{
    ++m_errors;
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        LogError("{}: {}", where, exception.what());
    } catch (...) {
        LogError("{}: unknown error", where);
    }
}

void World::Report(const Component& component, std::exception_ptr error)
{
    Report(fmt::format("{} on {}", component.GetType().Name(), component.Owner().Path()), error);
}

void World::Post(std::function<void()> action)
{
    std::lock_guard lock(m_postLock);
    m_posted.push_back(std::move(action));
}

void World::StartThread(std::function<void(std::stop_token)> work)
{
    m_threads.emplace_back([this, work = std::move(work)](std::stop_token stop) {
        const UseWorld use(this);
        try {
            work(stop);
        } catch (...) {
            Post([error = std::current_exception()] { std::rethrow_exception(error); });
        }
        Post([this, id = std::this_thread::get_id()] { std::erase_if(m_threads, [id](auto& thread) { return thread.get_id() == id; }); });
    });
}

void World::RunPosted()
{
    std::vector<std::function<void()>> actions;
    {
        std::lock_guard lock(m_postLock);
        actions.swap(m_posted);
    }
    for (auto& action : actions) {
        try {
            action();
        } catch (...) {
            Report("posted action", std::current_exception());
        }
    }
}

void World::RunPhase(ePhase phase)
{
    auto& works = m_phases[size_t(phase)];
    for (size_t i = 0; i < works.size(); ++i) { // by number: work may add more
        try {
            const auto work = works[i];
            work();
        } catch (...) {
            Report("frame", std::current_exception());
        }
    }
}

template <auto CALL> void World::Run(CallList& list)
{
    for (Component* component : list.m_items) {
        if (!component->m_running) continue;
        try {
            (component->*CALL)();
        } catch (...) {
            Report(*component, std::current_exception());
        }
    }
}

void World::Step(double seconds)
{
    const UseWorld use(this);
    m_clock.Advance(seconds);
    m_tasks.BeginFrame(m_clock.Frame(), m_clock.Time(), m_clock.RealTime());
    RunPosted();
    RunSceneChanges();
    RunPhase(ePhase::Begin);
    RunPhase(ePhase::Input);
    RunStarts();
    while (m_clock.TakeFixedStep()) {
        Run<&Component::FixedUpdate>(m_fixed);
        m_tasks.StepFixed();
    }
    RunStarts();
    Run<&Component::Update>(m_updates);
    m_tasks.Step();
    RunPhase(ePhase::Graphs);
    RunPhase(ePhase::Motion);
    RunStarts(); // nothing is drawn before its start
    Run<&Component::LateUpdate>(m_late);
    RunPhase(ePhase::Layout);
    RunPhase(ePhase::Draw);
    m_tasks.StepEndOfFrame();
    DestroyTimed();
    Sweep();
}

void World::SetPaused(bool paused)
{
    if (std::exchange(m_isPaused, paused) == paused) return;
    TellRunning(CALL_PAUSE, [paused](Component& component) { component.OnApplicationPause(paused); });
}

// Runs until none is pending: what a start creates starts too. Only then does a component get updates of any kind.
void World::RunStarts()
{
    auto byPlace = [](const Component* a, const Component* b) { return a->m_place < b->m_place; };
    Scratch<Ref<Component>> waiting;
    while (!m_starts.empty()) {
        waiting.assign(m_starts.begin(), m_starts.end());
        m_starts.clear();
        std::erase(waiting, nullptr);
        std::ranges::sort(waiting, byPlace, &Ref<Component>::Get);
        for (const Ref<Component>& entry : waiting) {
            Component* component = entry;
            if (!component) continue;
            if (!component->m_running) { // listed again when it runs again
                component->m_listed = false;
                continue;
            }
            const uint32_t calls = component->GetType().m_calls;
            if (!std::exchange(component->m_started, true) && calls & CALL_START) Guard(*component, [&] { component->Start(); });
            for (CallList* list : {&m_fixed, &m_updates, &m_late})
                if (calls & list->m_call) list->m_joining.push_back(component);
        }
    }
    for (CallList* list : {&m_fixed, &m_updates, &m_late}) {
        std::vector<Component*>&items = list->m_items, &joining = list->m_joining;
        if (joining.empty()) continue;
        const Scratch<Component*> present(items);
        items.resize(present.size() + joining.size());
        std::ranges::sort(joining, byPlace);
        std::ranges::merge(present, joining, items.begin(), byPlace);
        joining.clear();
    }
}

}
