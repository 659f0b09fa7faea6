// How objects wake, halt and end.
#include "engine/core/Scratch.h"
#include "engine/core/World.h"

namespace engine {

void World::Wake(Component& component)
{
    if (component.m_running || component.m_doomed) return;
    const uint32_t calls = component.GetType().m_calls;
    if (!component.m_awake) {
        component.m_awake = true;
        if (calls & CALL_AWAKE) Guard(component, [&] { component.Awake(); });
        if (!component.m_object->m_active || component.m_running || component.m_doomed) return;
    }
    if (!component.m_enabled) return;
    component.m_running = true;
    if (calls & CALL_ENABLE) Guard(component, [&] { component.OnEnable(); });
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
    if (component.GetType().m_calls & CALL_DISABLE) Guard(component, [&] { component.OnDisable(); });
}

// First the whole branches count as active, then they wake: by the order number of the class, then parents first.
// Handlers may change the branches: memory stays until the frame's end.
void World::Activate(std::span<SceneObject* const> branches)
{
    Scratch<Component*> order;
    bool isOrdered = true;
    auto mark = [&](auto& self, SceneObject& object) -> void {
        object.m_active = true;
        for (auto& component : object.m_components) {
            order.push_back(component.get());
            isOrdered &= component->GetType().m_order == 0;
        }
        for (auto& child : object.m_children)
            if (child->m_self) self(self, *child);
    };
    for (SceneObject* branch : branches) mark(mark, *branch);
    if (!isOrdered) SortInPlace(order, [](const Component* component) { return component->GetType().m_order; });
    for (Component* component : order)
        if (component->m_object->m_active) Wake(*component);
}

void World::Deactivate(SceneObject& branch) // in the same way
{
    Scratch<Component*> order;
    auto mark = [&](auto& self, SceneObject& object) -> void {
        object.m_active = false;
        for (auto& component : object.m_components) order.push_back(component.get());
        for (auto& child : object.m_children)
            if (child->m_active) self(self, *child);
    };
    mark(mark, branch);
    for (Component* component : order) {
        if (component->m_object->m_active) continue; // a handler woke it again
        Halt(*component);
        component->StopTasks();
    }
}

void World::Destroy(SceneObject& object)
{
    if (object.m_doomed) return;
    SiblingsOf(object); // the original of a template has none, and stays
    object.m_doomed = true;
    m_doomed.push_back(&object);
}

static void CheckMayEnd(const Component& component)
{
    if (&component == &component.GetTransform()) throw std::logic_error("an object can't lose its place: " + component.Name());
}

void World::Destroy(Component& component)
{
    CheckMayEnd(component);
    m_doomedComponents.push_back(&component);
}

void World::Destroy(SceneObject& object, double seconds)
{
    if (seconds <= 0) return Destroy(object);
    m_timed.push_back({Time() + seconds, &object});
}

void World::DestroyTimed()
{
    for (size_t i = 0; i < m_timed.size();) {
        SceneObject* object = m_timed[i].m_object;
        if (object && m_timed[i].m_due > Time()) {
            ++i;
            continue;
        }
        if (object) Destroy(*object);
        m_timed[i] = m_timed.back();
        m_timed.pop_back();
    }
}

void World::DestroyNow(SceneObject& object)
{
    if (object.m_isEnding) return;
    SiblingsOf(object);
    if (object.m_active) Deactivate(object);
    if (object.m_isEnding) return; // a handler was faster
    End(object);
    object.m_detached = true;
    m_ended.push_back(Detach(object));
}

void World::DestroyNow(Component& component)
{
    CheckMayEnd(component);
    if (component.m_doomed) return;
    Halt(component);
    if (component.m_doomed) return;
    End(component);
    component.StopTasks();
    m_tasks.StopCodeOf(component.Id());
    static_cast<Object&>(component).End();
    auto& components = component.m_object->m_components;
    const auto place = std::ranges::find(components, &component, &std::unique_ptr<Component>::get);
    m_endedComponents.push_back(std::move(*place));
    components.erase(place);
}

void World::End(Component& component)
{
    component.m_doomed = true;
    if (component.m_awake && component.GetType().m_calls & CALL_DESTROY) Guard(component, [&] { component.OnDestroy(); });
}

// First every OnDestroy of the branch, parents first; references to it become empty when all have run.
void World::End(SceneObject& branch)
{
    Scratch<SceneObject*> objects;
    Scratch<Component*> order;
    auto mark = [&](auto& self, SceneObject& object) -> void {
        object.m_doomed = object.m_isEnding = true;
        objects.push_back(&object);
        for (auto& component : object.m_components) order.push_back(component.get());
        for (auto& child : object.m_children) self(self, *child);
    };
    mark(mark, branch);
    for (Component* component : order)
        if (!component->m_doomed) End(*component);
    for (SceneObject* object : objects) {
        for (auto& component : object->m_components) {
            m_tasks.StopCodeOf(component->Id());
            static_cast<Object&>(*component).End();
        }
        static_cast<Object&>(*object).End();
    }
}

std::vector<std::unique_ptr<SceneObject>>& World::SiblingsOf(const SceneObject& object)
{
    if (object.m_parent) return object.m_parent->m_children;
    if (!object.m_scene) throw std::logic_error("neither in a scene nor below an object: " + object.m_name);
    return object.m_scene->m_roots;
}

std::unique_ptr<SceneObject> World::Detach(SceneObject& object)
{
    auto& siblings = SiblingsOf(object);
    const auto place = std::ranges::find(siblings, &object, &std::unique_ptr<SceneObject>::get);
    std::unique_ptr<SceneObject> held = std::move(*place);
    siblings.erase(place);
    held->m_scene = nullptr;
    if (object.m_parent && !object.m_parent->HasEnded()) object.m_parent->m_transform->OnChildrenChanged();
    return held;
}

void World::Sweep()
{
    for (size_t i = 0; i < m_doomedComponents.size(); ++i)
        if (Component* component = m_doomedComponents[i]) DestroyNow(*component);
    m_doomedComponents.clear();
    std::vector<SceneObject*> ended;
    for (size_t i = 0; i < m_doomed.size(); ++i) { // OnDestroy may add to them
        SceneObject* object = m_doomed[i];
        if (!object) continue;
        if (object->m_active) Deactivate(*object);
        if (!object->m_isEnding) End(*object);
        ended.push_back(object);
    }
    m_doomed.clear();
    for (SceneObject* object : ended) { // a thousand siblings leave in one pass
        if (object->m_detached) continue;
        std::erase_if(SiblingsOf(*object), [&](std::unique_ptr<SceneObject>& sibling) {
            if (!sibling->HasEnded()) return false;
            sibling->m_detached = true;
            m_ended.push_back(std::move(sibling));
            return true;
        });
        if (object->m_parent && !object->m_parent->HasEnded()) object->m_parent->m_transform->OnChildrenChanged();
    }
    FreeEnded();
}

void World::FreeEnded()
{
    do {
        if (std::exchange(m_halted, false))
            for (CallList* list : {&m_fixed, &m_updates, &m_late})
                for (auto* components : {&list->m_items, &list->m_joining})
                    std::erase_if(*components, [](Component* component) {
                        if (!component->m_running) component->m_listed = false;
                        return !component->m_running;
                    });
        std::exchange(m_endedComponents, {}).clear();
        std::exchange(m_ended, {}).clear();
        m_endedScenes.clear();
    } while (!m_ended.empty() || !m_endedComponents.empty()); // what a destructor ended
}

}
