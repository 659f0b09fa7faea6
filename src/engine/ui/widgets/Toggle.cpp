#include "engine/ui/widgets/Toggle.h"
#include "engine/core/Describe.h"

namespace engine {

ToggleGroup* Toggle::Group() const { return GetAbove<ToggleGroup>(); }

void Toggle::SetOn(bool isOn)
{
    if (isOn == m_isOn) return;
    SetOnSilently(isOn);
    if (const ToggleGroup* group = Group(); isOn && group)
        for (const Ref<Toggle>& other : group->Members())
            if (other && other != this) other->SetOn(false);
    const Ref<Toggle> self = this; // listeners may end it
    CallAll(m_calls, isOn);
    if (self) m_onChanged(isOn);
}

void Toggle::SetOnSilently(bool isOn)
{
    m_isOn = isOn;
    Show();
}

void Toggle::Show()
{
    if (m_onObject) m_onObject->SetActive(m_isOn);
    if (m_offObject) m_offObject->SetActive(!m_isOn);
}

void Toggle::Press()
{
    const bool stays = m_isOn && Group() && !Group()->AllowsAllOff();
    if (!IsInteractable() || stays) return;
    const Ref<Toggle> self = this; // listeners may end it
    SetOn(!m_isOn);
    if (self && m_isOn) m_onChosen();
}

void Toggle::OnPointerClick(PointerEventData&) { Press(); }

void Toggle::OnSubmit(EventData& data)
{
    data.m_isUsed = true;
    Press();
}

void Toggle::OnEnable()
{
    Selectable::OnEnable();
    Show();
}

Scratch<Ref<Toggle>> ToggleGroup::Members() const
{
    Scratch<Ref<Toggle>> members = Owner().GetAllBelow<Toggle>(true);
    std::erase_if(members, [this](const Ref<Toggle>& toggle) { return toggle->Group() != this; }); // those of a group further below
    return members;
}

Toggle* ToggleGroup::Active() const
{
    for (const Ref<Toggle>& toggle : Members())
        if (toggle->IsOn()) return toggle;
    return nullptr;
}

const bool Toggle::g_described = Describe<Toggle>("Toggle")
                                     .Property<&Toggle::IsOn, &Toggle::SetOnSilently>("on")
                                     .Set<&Toggle::m_onObject>("on_object")
                                     .Set<&Toggle::m_offObject>("off_object")
                                     .Set<&Toggle::m_calls>("changed");
const bool ToggleGroup::g_described = Describe<ToggleGroup>("ToggleGroup").Set<&ToggleGroup::m_allowsAllOff>("allow_all_off");

}
