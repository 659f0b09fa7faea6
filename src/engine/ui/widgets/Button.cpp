#include "engine/ui/widgets/Button.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/FlowEvents.h"

namespace engine {

struct LastClick {
    const Button* m_button = nullptr; // only compared
    Vector2 m_position;
    double m_time = -1;
};
static const WorldLocal<LastClick> g_last;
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

// The second tap of a double tap is meant for what the first one met, not for what has just come to the same place.
static bool IsMeantForAnother(const Button& button, Vector2 position)
{
    constexpr double DOUBLE_TAP = 0.35; // seconds
    constexpr float NEAR = 20;         // pixels
    const double now = World::Current().GetClock().UnscaledTime();
    const LastClick before = *g_last;
    if (before.m_button != &button && now < before.m_time + DOUBLE_TAP && (position - before.m_position).Length() < NEAR) return true;
    *g_last = {&button, position, now};
    return false;
}

void Button::OnPointerClick(PointerEventData& data)
{
    if (!IsMeantForAnother(*this, data.m_position)) Click();
}

void Button::OnSubmit(EventData& data)
{
    data.m_isUsed = true;
    Click();
}

const bool Button::g_described =
    Describe<Button>("Button").Set<&Button::m_event>("event").Set<&Button::m_sound>("sound").Set<&Button::m_calls>("click");

}
