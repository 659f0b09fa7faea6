#include "engine/ui/pointer/EventSystem.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "engine/picture/Camera.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/Graphic.h"
#include "engine/ui/pointer/PointerInputModule.h"

namespace engine {

struct EventSystems {
    EventSystems()
    {
        Input::Instance();
        World::Current().AddToFrame(ePhase::Input, [this] {
            if (!m_running.empty()) m_running.front()->Process();
        });
    }
    std::vector<Ref<EventSystem>> m_running;
};
static const WorldLocal<EventSystems> g_systems;

Camera* PointerEventData::PressCamera() const { return m_pressRaycast.m_canvas ? m_pressRaycast.m_canvas->GetCamera() : nullptr; }

EventSystem* EventSystem::Current() { return g_systems->m_running.empty() ? nullptr : g_systems->m_running.front().Get(); }

void EventSystem::Awake()
{
    constexpr float INCHES = 0.05f;
    if (m_dragThreshold == 0) m_dragThreshold = int(std::nearbyint(Picture::Instance().Density() * INCHES));
}

void EventSystem::OnEnable() { g_systems->m_running.push_back(this); }

void EventSystem::OnDisable()
{
    std::erase(g_systems->m_running, Ref<EventSystem>(this));
    if (InputModule* module = std::exchange(m_module, nullptr)) module->DeactivateModule();
}

void EventSystem::Process()
{
    Ref<InputModule> module;
    for (const auto& component : Owner().Components())
        if (auto* one = dynamic_cast<InputModule*>(component.get()); one && one->IsRunning()) module = one;
    if (!module && !Get<InputModule>()) module = &Owner().Add<PointerInputModule>();
    if (module != m_module) {
        if (InputModule* before = std::exchange(m_module, module)) before->DeactivateModule();
        if (module) module->ActivateModule();
    }
    if (module) module->Process();
}

void EventSystem::TakePresses(const Canvas& own)
{
    if (m_module) m_module->TakePresses(own);
}

void EventSystem::Select(SceneObject* object)
{
    EventData data;
    Select(object, data);
}

void EventSystem::Select(SceneObject* object, EventData& data)
{
    if (m_isSelecting || m_selected == object) return; // a handler of the change may not change it again
    m_isSelecting = true;
    const Ref<SceneObject> before = std::exchange(m_selected, object);
    Events::Send(before, &IDeselectHandler::OnDeselect, data);
    Events::Send(m_selected, &ISelectHandler::OnSelect, data);
    m_isSelecting = false;
}

Scratch<RaycastHit> EventSystem::Raycast(Vector2 screenPoint, double since)
{
    Scratch<RaycastHit> result;
    for (Canvas* canvas : Canvas::FromTheTop()) {
        const Camera* camera = canvas->GetCamera();
        Scratch<Ref<Graphic>> hits;
        canvas->Content().FindHits(screenPoint, camera, hits, since);
        for (const Ref<Graphic>& graphic : hits) {
            const Vector3 place = graphic->GetRect().ScreenToWorld(screenPoint, camera).value_or(Vector3());
            const float distance = camera ? (place - camera->GetTransform().Position()).Length() : 0;
            result.push_back({&graphic->Owner(), graphic, canvas, distance, place});
        }
    }
    return result;
}

const bool EventSystem::g_described = Describe<EventSystem>("EventSystem").Set<&EventSystem::m_dragThreshold>("drag_threshold");

}
