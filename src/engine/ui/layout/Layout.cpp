#include "engine/ui/layout/Layout.h"
#include "engine/core/SceneObject.h"
#include "engine/core/World.h"

namespace engine {

// Which layouts wait for the frame's pass, and the sizes that each controller was last placed for.
struct LayoutQueue {
    struct Controller {
        Ref<Component> m_component;
        Vector2 m_size, m_parentSize;
    };
    LayoutQueue()
    {
        World::Current().AddToFrame(ePhase::Layout, [] { g_queue->Run(); });
    }
    void Run();
    std::vector<Ref<SceneObject>> m_waiting;
    std::vector<Controller> m_controllers;
    bool m_isPlacing = false; // its own changes ask for nothing
    static constexpr int MOST_ROUNDS = 8;
    static const WorldLocal<LayoutQueue> g_queue;
};
const WorldLocal<LayoutQueue> LayoutQueue::g_queue;

template <class T> static T* As(Component& component) { return static_cast<T*>(component.GetType().Cast(&component, typeid(T))); }

template <class T, class F> static void ForEach(const SceneObject& object, F visit)
{
    for (const auto& component : object.Components())
        if (T* part = component->IsRunning() ? As<T>(*component) : nullptr) visit(*part);
}

template <class T> static bool Has(const SceneObject& object)
{
    bool found = false;
    ForEach<T>(object, [&](const T&) { found = true; });
    return found;
}

void Layout::Add(Component& controller)
{
    LayoutQueue::g_queue->m_controllers.push_back({&controller});
    NoteChange(controller.Owner());
}

void Layout::Remove(Component& controller)
{
    std::erase_if(LayoutQueue::g_queue->m_controllers, [&](const auto& held) { return held.m_component == &controller; });
    NoteChange(controller.Owner());
}

void Layout::NoteChange(const SceneObject& object)
{
    LayoutQueue& queue = *LayoutQueue::g_queue;
    if (queue.m_isPlacing) return;
    const SceneObject* top = &object;
    for (const SceneObject* parent = object.Parent(); parent && Has<ILayoutController>(*parent); parent = parent->Parent()) top = parent;
    if (top == &object && !Has<ILayoutController>(object)) return;
    if (std::ranges::find(queue.m_waiting, top, &Ref<SceneObject>::Get) == queue.m_waiting.end())
        queue.m_waiting.push_back(const_cast<SceneObject*>(top));
}

void Layout::NoteResized(const RectTransform& rect)
{
    const SceneObject* parent = rect.Owner().Parent();
    if (parent && rect.Owner().IsActive() && !LayoutQueue::g_queue->m_isPlacing && Has<ILayoutController>(*parent)) NoteChange(*parent);
}

void LayoutQueue::Run()
{
    for (int round = 0; round < MOST_ROUNDS; ++round) {
        for (Controller& controller : m_controllers) {
            const RectTransform& rect = RectTransform::Of(*controller.m_component);
            const Vector2 size = rect.Size(), parentSize = rect.ParentRect() ? rect.ParentRect()->Size() : Vector2();
            if (size == controller.m_size && parentSize == controller.m_parentSize) continue;
            controller.m_size = size;
            controller.m_parentSize = parentSize;
            Layout::NoteChange(controller.m_component->Owner());
        }
        if (m_waiting.empty()) return;
        const Scratch<Ref<SceneObject>> waiting(m_waiting);
        m_waiting.clear();
        for (const Ref<SceneObject>& object : waiting)
            if (object && object->IsActive()) Layout::Rebuild(RectTransform::Of(*object));
    }
}

// Children before their parents.
static void Measure(const SceneObject& object, eAxis axis)
{
    if (!Has<ILayoutElement>(object) && !Has<ILayoutController>(object)) return;
    for (const auto& child : object.Children())
        if (child->IsActive()) Measure(*child, axis);
    ForEach<ILayoutElement>(object, [&](ILayoutElement& element) { element.Measure(axis); });
}

// Parents before their children.
static void Place(const SceneObject& object, eAxis axis)
{
    if (!Has<ILayoutController>(object)) return;
    for (const bool isItself : {true, false})
        ForEach<ILayoutController>(object, [&](ILayoutController& controller) {
            if (controller.PlacesItself() == isItself) controller.Place(axis);
        });
    for (const auto& child : object.Children())
        if (child->IsActive()) Place(*child, axis);
}

void Layout::Rebuild(RectTransform& rect)
{
    bool& isPlacing = LayoutQueue::g_queue->m_isPlacing;
    const bool wasPlacing = std::exchange(isPlacing, true);
    for (const eAxis axis : {eAxis::Horizontal, eAxis::Vertical}) {
        Measure(rect.Owner(), axis);
        Place(rect.Owner(), axis);
    }
    isPlacing = wasPlacing;
}

LayoutSizes Layout::SizesOf(const SceneObject& object, eAxis axis)
{
    LayoutSizes best;
    int minPriority = INT32_MIN, preferredPriority = INT32_MIN, flexiblePriority = INT32_MIN;
    auto take = [](float& best, int& bestPriority, float size, int priority) {
        if (size < 0 || priority < bestPriority) return;
        best = priority > bestPriority ? size : std::max(best, size);
        bestPriority = priority;
    };
    ForEach<ILayoutElement>(object, [&](const ILayoutElement& element) {
        const LayoutSizes sizes = element.Sizes(axis);
        const int priority = element.LayoutPriority();
        take(best.m_min, minPriority, sizes.m_min, priority);
        take(best.m_preferred, preferredPriority, sizes.m_preferred, priority);
        take(best.m_flexible, flexiblePriority, sizes.m_flexible, priority);
    });
    return best;
}

}
