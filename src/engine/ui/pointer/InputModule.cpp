#include "engine/ui/pointer/InputModule.h"
#include "engine/ui/pointer/EventSystem.h"

namespace engine {

void InputModule::MovePointerTo(PointerEventData& data, SceneObject* object)
{
    if (object && data.m_entered == object) return;
    std::vector<Ref<SceneObject>> entered;
    for (SceneObject* above = object; above; above = above->Parent()) entered.push_back(above);
    const std::vector<Ref<SceneObject>> left = std::exchange(data.m_hovered, entered);
    data.m_entered = object;
    auto contains = [](const auto& list, const Ref<SceneObject>& one) { return std::ranges::find(list, one) != list.end(); };
    for (const Ref<SceneObject>& one : left)
        if (one && !contains(entered, one)) Events::Send(one, &IPointerExitHandler::OnPointerExit, data);
    for (const Ref<SceneObject>& one : entered)
        if (one && !contains(left, one)) Events::Send(one, &IPointerEnterHandler::OnPointerEnter, data);
}

void InputModule::ClearSelectionUnless(SceneObject* pressed, PointerEventData& data)
{
    EventSystem* system = Get<EventSystem>();
    if (system && Events::FindHandler<ISelectHandler>(pressed) != system->Selected()) system->Select(nullptr, data);
}

void InputModule::SendUpdateSelected()
{
    EventData data;
    if (EventSystem* system = Get<EventSystem>()) Events::Send(system->Selected(), &IUpdateSelectedHandler::OnUpdateSelected, data);
}

}
