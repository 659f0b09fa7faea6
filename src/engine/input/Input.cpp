#include "engine/input/Input.h"
#include "engine/core/World.h"

namespace engine {

struct InputHolder {
    InputHolder()
    {
        World::Current().AddToFrame(ePhase::Begin, [this] { m_input.BeginFrame(); });
    }
    Input m_input;
};
static const WorldLocal<InputHolder> g_input;

Input& Input::Instance() { return g_input->m_input; }

void Input::BeginFrame()
{
    m_changed.clear();
    m_wheel = {};
    m_text.clear();
    std::ranges::fill(m_pressed, false);
    std::erase_if(m_touches, [](const Touch& touch) { return touch.m_phase >= Touch::ePhase::Ended; });
    for (Touch& touch : m_touches) {
        touch.m_phase = Touch::ePhase::Still;
        touch.m_delta = {};
    }
    while (!m_waiting.empty() && Take(m_waiting.front())) {
        const bool isEnd = m_waiting.front().m_kind == InputEvent::eKind::FrameEnd;
        m_waiting.pop_front();
        if (isEnd) break;
    }
}

bool Input::Take(const InputEvent& event)
{
    using enum InputEvent::eKind;
    switch (event.m_kind) {
    case FrameEnd: return true;
    case MouseMove:
        if (WentDown(eMouse::Left)) return false; // who is pressed is seen where that happened
        m_mouse = event.m_position;
        return true;
    case MouseDown:
    case MouseUp:
        if (!Change(MOUSE, event.m_number)) return false;
        m_mouse = event.m_position;
        m_buttons[size_t(event.m_number)] = event.m_kind == MouseDown;
        return true;
    case Wheel: m_wheel += event.m_position; return true;
    case KeyDown:
    case KeyUp:
        if (!Change(KEY, event.m_number)) return false;
        m_keys[size_t(event.m_number)] = event.m_kind == KeyDown;
        m_pressed[size_t(event.m_number)] = event.m_kind == KeyDown;
        return true;
    case Text: m_text += event.m_text; return true;
    case Turn: m_turnRate = event.m_position; return true;
    case TouchDown:
    case TouchMove:
    case TouchUp:
    case TouchCancel: return TakeTouch(event);
    }
    return true;
}

bool Input::TakeTouch(const InputEvent& event)
{
    using enum InputEvent::eKind;
    const bool isMove = event.m_kind == TouchMove;
    if (!isMove && !Change(FINGER, event.m_number)) return false;
    if (event.m_kind == TouchDown) {
        if (m_touches.empty()) m_mouseFinger = event.m_number;
        m_touches.push_back({event.m_number, event.m_position, {}, Touch::ePhase::Began});
        ActAsMouse(m_touches.back());
        return true;
    }
    const auto touch = std::ranges::find(m_touches, event.m_number, &Touch::m_finger);
    if (touch == m_touches.end()) return true;
    if (isMove && touch->m_phase == Touch::ePhase::Began) return false;
    touch->m_delta += event.m_position - touch->m_position;
    touch->m_position = event.m_position;
    if (event.m_kind == TouchUp) touch->m_phase = Touch::ePhase::Ended;
    if (event.m_kind == TouchCancel) touch->m_phase = Touch::ePhase::Cancelled;
    if (isMove && touch->m_phase == Touch::ePhase::Still) touch->m_phase = Touch::ePhase::Moved;
    ActAsMouse(*touch);
    return true;
}

void Input::ActAsMouse(const Touch& touch)
{
    if (touch.m_finger != m_mouseFinger) return;
    m_mouse = touch.m_position;
    bool& isDown = m_buttons[size_t(eMouse::Left)];
    if (std::exchange(isDown, touch.m_phase < Touch::ePhase::Ended) != isDown) Change(MOUSE, int(eMouse::Left));
}

}
