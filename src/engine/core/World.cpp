#include "engine/core/Describe.h"
#include <algorithm>
#include <atomic>
#include <cstdio>

namespace engine {

constinit thread_local World* t_world = nullptr;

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

// Components

Component::~Component() { StopTasks(); }

void Component::SetEnabled(bool enabled)
{
    m_enabled = enabled;
    if (!m_awake || !m_object->IsActive()) return;
    if (enabled)
        World::Current().Wake(*this);
    else
        World::Current().Halt(*this);
}

void Component::StartTask(TaskHandle& handle, Task task)
{
    if (!m_object->IsActive()) {
        std::fprintf(stderr, "%s: no task on an inactive object\n", m_object->Name().c_str());
        return;
    }
    World::Current().m_tasks.Start(handle, this, m_firstTask, std::move(task));
}
void Component::Stop(TaskHandle& handle)
{
    if (TaskRun* run = handle.Run()) World::Current().m_tasks.Stop(*run);
}
void Component::StopTasks()
{
    while (m_firstTask) World::Current().m_tasks.Stop(*m_firstTask);
}

// Objects

SceneObject* SceneObject::Find(std::string_view path)
{
    const size_t end = std::min(path.find('/'), path.size());
    for (auto& child : m_children)
        if (child->m_name == path.substr(0, end)) return end == path.size() ? child.get() : child->Find(path.substr(end + 1));
    return nullptr;
}

SceneObject::Found SceneObject::Get(const std::type_info& type) const
{
    for (auto& component : m_components)
        if (void* target = component->m_type->Cast(component.get(), type)) return {target, component.get()};
    return {};
}

SceneObject::Found SceneObject::GetBelow(const std::type_info& type) const
{
    if (Found found = Get(type); found.m_target) return found;
    for (auto& child : m_children)
        if (Found found = child->m_active ? child->GetBelow(type) : Found(); found.m_target) return found;
    return {};
}

Component& SceneObject::Add(const Type& type)
{
    World& world = World::Current();
    Component& component = *m_components.emplace_back(type.Make());
    component.m_type = &type;
    component.m_object = this;
    component.m_place = uint64_t(type.m_order + 32768) << 48 | ++world.m_created;
    if (m_active) world.Wake(component);
    return component;
}

void SceneObject::SetActive(bool active)
{
    if (m_self == active) return;
    m_self = active;
    if (active && (!m_parent || m_parent->m_active) && !m_template)
        World::Current().Activate(*this);
    else if (!active && m_active)
        World::Current().Deactivate(*this);
}

void SceneObject::Send(std::string_view name, const Value& argument)
{
    for (size_t i = 0; i < m_components.size(); ++i) // by number: a handler may add one
        for (const Message& message : m_components[i]->m_type->m_messages)
            if (message.m_name == name) World::Current().Guard(m_name.c_str(), [&] { message.m_call(*m_components[i], argument); });
}

void SceneObject::Broadcast(std::string_view message, const Value& argument)
{
    if (!m_active) return;
    Send(message, argument);
    for (size_t i = 0; i < m_children.size(); ++i) m_children[i]->Broadcast(message, argument);
}

// The world

World::World(std::string content) : m_outer(std::exchange(t_world, this)), m_content(std::move(content)) { Type::Seal(); }

World::~World()
{
    while (!m_roots.empty()) DestroyNow(*m_roots.back());
    m_ended.clear();
    m_templates.clear();
    m_locals.~WorldLocals();
    new (&m_locals) WorldLocals;
    m_ended.clear();
    for (uint32_t chunk : m_lifeChunks) Lives::GiveBackChunk(chunk);
    t_world = m_outer;
}

void World::Report(const char* where, std::exception_ptr error)
{
    ++m_errors;
    try {
        std::rethrow_exception(error);
    } catch (const std::exception& exception) {
        std::fprintf(stderr, "error in %s: %s\n", where, exception.what());
    } catch (...) {
        std::fprintf(stderr, "error in %s\n", where);
    }
}

SceneObject& World::Create(std::string name, SceneObject* parent, bool active)
{
    auto& object = *(parent ? parent->m_children : m_roots).emplace_back(std::make_unique<SceneObject>());
    object.m_name = std::move(name);
    object.m_parent = parent;
    object.m_self = active;
    object.m_active = active && (!parent || parent->m_active);
    return object;
}

void World::Wake(Component& component)
{
    if (component.m_running || component.m_doomed) return;
    const uint32_t calls = component.m_type->m_calls;
    const char* name = component.m_object->m_name.c_str();
    if (!component.m_awake) {
        component.m_awake = true;
        if (calls & CALL_AWAKE) Guard(name, [&] { component.Awake(); });
        if (!component.m_object->m_active || component.m_running) return;
    }
    if (!component.m_enabled) return;
    component.m_running = true;
    if (calls & CALL_ENABLE) Guard(name, [&] { component.OnEnable(); });
    if (calls & (CALL_START | CALL_UPDATE | CALL_LATE | CALL_FIXED) && !component.m_listed) {
        component.m_listed = true;
        m_starts.push_back(&component);
    }
}

void World::Halt(Component& component)
{
    if (!component.m_running) return;
    component.m_running = false;
    m_halted = true;
    if (component.m_type->m_calls & CALL_DISABLE) Guard(component.m_object->m_name.c_str(), [&] { component.OnDisable(); });
}

// First the whole branch counts as active, then it wakes, parents first. Handlers may change the branch: memory stays until the frame's
// end.
void World::Activate(SceneObject& object)
{
    std::vector<Component*> order;
    auto mark = [&](auto& self, SceneObject& branch) -> void {
        branch.m_active = true;
        for (auto& component : branch.m_components) order.push_back(component.get());
        for (auto& child : branch.m_children)
            if (child->m_self) self(self, *child);
    };
    mark(mark, object);
    for (Component* component : order)
        if (component->m_object->m_active) Wake(*component);
}

void World::Deactivate(SceneObject& object)
{
    object.m_active = false;
    for (size_t i = 0; i < object.m_components.size(); ++i) {
        Halt(*object.m_components[i]);
        object.m_components[i]->StopTasks();
    }
    for (size_t i = 0; i < object.m_children.size(); ++i)
        if (object.m_children[i]->m_active) Deactivate(*object.m_children[i]);
}

void World::Destroy(SceneObject& object)
{
    if (!std::exchange(object.m_doomed, true)) m_doomed.push_back(&object);
}

void World::DestroyNow(SceneObject& object)
{
    if (object.HasEnded()) return;
    if (object.m_active) Deactivate(object);
    End(object);
    m_ended.push_back(Detach(object));
}

void World::End(SceneObject& object)
{
    object.m_doomed = true;
    for (size_t i = 0; i < object.m_components.size(); ++i) {
        Component& component = *object.m_components[i];
        component.m_doomed = true;
        if (component.m_awake && component.m_type->m_calls & CALL_DESTROY) Guard(object.m_name.c_str(), [&] { component.OnDestroy(); });
    }
    for (size_t i = 0; i < object.m_children.size(); ++i) End(*object.m_children[i]);
    for (auto& component : object.m_components) component->End();
    object.Object::End();
}

std::unique_ptr<SceneObject> World::Detach(SceneObject& object)
{
    auto& siblings = object.m_parent ? object.m_parent->m_children : m_roots;
    auto place = std::ranges::find(siblings, &object, &std::unique_ptr<SceneObject>::get);
    std::unique_ptr<SceneObject> held = std::move(*place);
    siblings.erase(place);
    return held;
}

void World::Sweep()
{
    std::vector<SceneObject*> ended;
    for (size_t i = 0; i < m_doomed.size(); ++i) { // OnDestroy may add to them
        SceneObject* object = m_doomed[i];
        if (!object) continue;
        if (object->m_active) Deactivate(*object);
        End(*object);
        ended.push_back(object);
    }
    m_doomed.clear();
    for (SceneObject* object : ended) { // a thousand siblings leave in one pass
        if (std::exchange(object->m_detached, true)) continue;
        std::erase_if(object->m_parent ? object->m_parent->m_children : m_roots, [&](std::unique_ptr<SceneObject>& sibling) {
            if (!sibling->HasEnded()) return false;
            sibling->m_detached = true;
            m_ended.push_back(std::move(sibling));
            return true;
        });
    }
    if (std::exchange(m_halted, false))
        for (CallList* list : {&m_fixed, &m_updates, &m_late})
            for (auto* components : {&list->m_items, &list->m_joining})
                std::erase_if(*components, [](Component* component) {
                    if (!component->m_running) component->m_listed = false;
                    return !component->m_running;
                });
    m_ended.clear();
}

// Runs until none is pending: what a start creates starts too. Only then does a component get updates of any kind.
void World::RunStarts()
{
    auto byPlace = [](const Component* a, const Component* b) { return a->m_place < b->m_place; };
    std::vector<Ref<Component>> waiting;
    while (!m_starts.empty()) {
        waiting.clear();
        waiting.swap(m_starts);
        std::erase(waiting, nullptr);
        if (!std::ranges::is_sorted(waiting, byPlace, &Ref<Component>::Get))
            std::ranges::stable_sort(waiting, byPlace, &Ref<Component>::Get);
        for (Ref<Component> entry : waiting) {
            Component* component = entry;
            if (!component) continue;
            if (!component->m_running) {
                component->m_listed = false;
                continue;
            } // listed again when it runs again
            const uint32_t calls = component->m_type->m_calls;
            if (!std::exchange(component->m_started, true) && calls & CALL_START)
                Guard(component->m_object->m_name.c_str(), [&] { component->Start(); });
            for (CallList* list : {&m_fixed, &m_updates, &m_late})
                if (calls & list->m_call) list->m_joining.push_back(component);
        }
    }
    for (CallList* list : {&m_fixed, &m_updates, &m_late}) {
        if (list->m_joining.empty()) continue;
        const auto middle = list->m_items.insert(list->m_items.end(), list->m_joining.begin(), list->m_joining.end());
        list->m_joining.clear();
        if (middle != list->m_items.begin() && byPlace(*middle, middle[-1]))
            std::inplace_merge(list->m_items.begin(), middle, list->m_items.end(), byPlace);
    }
}

template <auto CALL> void World::Run(CallList& list)
{
    for (Component* component : list.m_items) {
        if (!component->m_running) continue;
        try {
            (component->*CALL)();
        } catch (...) {
            Report(component->m_object->m_name.c_str(), std::current_exception());
        }
    }
}

void World::Step(double seconds)
{
    constexpr double FIXED_STEP = 0.032;
    World* outer = std::exchange(t_world, this);
    ++m_frame;
    m_delta = seconds;
    m_time += seconds;
    m_tasks.BeginFrame(m_frame, m_time, m_time);
    for (m_fixedTime += seconds; m_fixedTime >= FIXED_STEP; m_fixedTime -= FIXED_STEP) {
        Run<&Component::FixedUpdate>(m_fixed);
        m_tasks.StepFixed();
    }
    RunStarts();
    Run<&Component::Update>(m_updates);
    m_tasks.Step();
    RunStarts(); // nothing is drawn before its start
    Run<&Component::LateUpdate>(m_late);
    m_tasks.StepEndOfFrame();
    Sweep();
    t_world = outer;
}

// A copy: first all objects and components, then the fields, then it wakes.
SceneObject& World::Instantiate(const SceneObject& original, SceneObject* parent)
{
    CopyMap map;
    auto copy = [&](auto& self, const SceneObject& from, SceneObject* to) -> SceneObject& {
        SceneObject& object = Create(from.m_name, to, from.m_self);
        object.m_active = false;
        map.Add(from, object, nullptr);
        object.m_components.reserve(from.m_components.size());
        for (auto& component : from.m_components) map.Add(*component, object.Add(*component->m_type), component->m_type);
        object.m_children.reserve(from.m_children.size());
        for (auto& child : from.m_children) self(self, *child, &object);
        return object;
    };
    SceneObject& object = copy(copy, original, parent);
    for (const CopyMap::Pair& pair : map.m_pairs) {
        if (!pair.m_type) continue;
        auto& to = static_cast<Component&>(*pair.m_to);
        auto& from = static_cast<const Component&>(*pair.m_from);
        to.m_enabled = from.m_enabled;
        for (const Field& field : pair.m_type->m_fields) field.m_copy(to, from, map);
    }
    if (object.m_self && (!parent || parent->m_active)) Activate(object);
    return object;
}

}
