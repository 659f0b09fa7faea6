#pragma once
// The devices that a player uses: mouse, fingers, keyboard. What happens is fed in by the window, or by a test, and shows with the next
// frame. When the same button goes down and up between two frames, each shows in a frame of its own.
// Positions are screen pixels from the bottom left.
#include "engine/core/Enum.h"
#include "engine/core/Vectors.h"
#include <cstdint>
#include <deque>
#include <set>
#include <string>
#include <vector>

namespace engine {

enum class eKey : uint8_t {
    None,
    Escape, // also the back key of a phone
    Enter,
    Tab,
    Space,
    Backspace,
    Delete,
    Left,
    Right,
    Up,
    Down,
    Home,
    End,
    PageUp,
    PageDown,
    Shift,
    Control,
    Alt,
    F1,
    F2,
    F3,
    F4,
    F5,
    F6,
    F7,
    F8,
    F9,
    F10,
    F11,
    F12,
    A,
    C,
    V,
    X,
    NUM
};
ENUM_NAMES(eKey, None, Escape, Enter, Tab, Space, Backspace, Delete, Left, Right, Up, Down, Home, End, PageUp, PageDown, Shift, Control,
           Alt, F1, F2, F3, F4, F5, F6, F7, F8, F9, F10, F11, F12, A, C, V, X);

enum class eMouse : uint8_t { Left, Right, Middle, NUM };

struct Touch {
    enum class ePhase : uint8_t { Began, Moved, Still, Ended, Cancelled };
    int m_finger = 0;
    Vector2 m_position, m_delta; // the way since the last frame
    ePhase m_phase = ePhase::Began;
};

struct InputEvent {
    // FrameEnd: what follows waits for another frame.
    enum class eKind : uint8_t {
        FrameEnd,
        MouseMove,
        MouseDown,
        MouseUp,
        Wheel,
        TouchDown,
        TouchMove,
        TouchUp,
        TouchCancel,
        KeyDown,
        KeyUp,
        Text,
        Turn
    };
    eKind m_kind;
    Vector2 m_position{}; // or how far the wheel turned, up and right; or how fast the device turns
    int m_number = 0;     // the button, finger or key
    std::string m_text{};
};

class Input {
public:
    static Input& Instance(); // of the current world
    void Feed(InputEvent event) { m_waiting.push_back(std::move(event)); }

    // The first finger on the screen counts as the left button too: code that knows one pointer needs to ask no further.
    Vector2 MousePosition() const { return m_mouse; }
    bool IsDown(eMouse button) const { return m_buttons[size_t(button)]; }
    bool WentDown(eMouse button) const { return m_changed.contains({MOUSE, int(button)}) && IsDown(button); } // in this frame
    bool WentUp(eMouse button) const { return m_changed.contains({MOUSE, int(button)}) && !IsDown(button); }
    Vector2 Wheel() const { return m_wheel; }
    const std::vector<Touch>& Touches() const { return m_touches; }
    // Of the device about its x and y axes, in radians a second; none where nothing feels it.
    Vector2 TurnRate() const { return m_turnRate; }

    bool IsDown(eKey key) const { return m_keys[size_t(key)]; }
    bool WentDown(eKey key) const { return m_pressed[size_t(key)]; } // also each time that a held key repeats
    void Take(eKey key) { m_pressed[size_t(key)] = false; }          // whoever asks later in this frame doesn't see it go down
    const std::string& TypedText() const { return m_text; }

private:
    friend struct InputHolder;
    enum eDevice { MOUSE, FINGER, KEY };
    void BeginFrame();
    bool Take(const InputEvent& event); // false when it has to wait for the next frame
    bool TakeTouch(const InputEvent& event);
    void ActAsMouse(const Touch& touch);
    bool Change(eDevice device, int number) { return m_changed.insert({device, number}).second; }

    std::deque<InputEvent> m_waiting;
    std::set<std::pair<eDevice, int>> m_changed; // in this frame
    Vector2 m_mouse, m_wheel, m_turnRate;
    bool m_buttons[size_t(eMouse::NUM)] = {}, m_keys[size_t(eKey::NUM)] = {}, m_pressed[size_t(eKey::NUM)] = {};
    std::vector<Touch> m_touches;
    int m_mouseFinger = -1; // the one that acts as the mouse
    std::string m_text;
};

}
