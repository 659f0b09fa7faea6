#include "engine/ui/widgets/Button.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/FlowEvents.h"

namespace engine {

static const WorldLocal<std::function<void(const std::string&)>> g_soundPlayer;
void Button::SetSoundPlayer(std::function<void(const std::string&)> player) { *g_soundPlayer = std::move(player); }

void Button::Click()
{
    if (!IsRunning() || !IsInteractable()) return;
    const Ref<Button> self = this; // what it starts may end it
    if (*g_soundPlayer && !m_sound.empty()) (*g_soundPlayer)(m_sound);
    CallAll(m_calls);
    if (self) m_onClick();
    if (self) FlowEvents::Send(Owner(), m_event);
}

void Button::OnPointerClick(PointerEventData&) { Click(); }

void Button::OnSubmit(EventData& data)
{
    data.m_isUsed = true;
    Click();
}

const bool Button::g_described =
    Describe<Button>("Button").Set<&Button::m_event>("event").Set<&Button::m_sound>("sound").Set<&Button::m_calls>("click");

}
