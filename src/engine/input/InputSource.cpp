#include "engine/input/InputSource.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "engine/picture/Picture.h"
#include <SDL2/SDL.h>

namespace engine {

static eKey KeyOf(SDL_Keycode code)
{
    static const std::unordered_map<SDL_Keycode, eKey> g_keys{{SDLK_ESCAPE, eKey::Escape}, {SDLK_AC_BACK, eKey::Escape},
                                                              {SDLK_RETURN, eKey::Enter},  {SDLK_KP_ENTER, eKey::Enter},
                                                              {SDLK_TAB, eKey::Tab},       {SDLK_SPACE, eKey::Space},
                                                              {SDLK_DELETE, eKey::Delete}, {SDLK_BACKSPACE, eKey::Backspace},
                                                              {SDLK_LEFT, eKey::Left},     {SDLK_RIGHT, eKey::Right},
                                                              {SDLK_UP, eKey::Up},         {SDLK_DOWN, eKey::Down},
                                                              {SDLK_HOME, eKey::Home},     {SDLK_END, eKey::End},
                                                              {SDLK_PAGEUP, eKey::PageUp}, {SDLK_PAGEDOWN, eKey::PageDown},
                                                              {SDLK_LSHIFT, eKey::Shift},  {SDLK_RSHIFT, eKey::Shift},
                                                              {SDLK_LCTRL, eKey::Control}, {SDLK_RCTRL, eKey::Control},
                                                              {SDLK_LALT, eKey::Alt},      {SDLK_RALT, eKey::Alt},
                                                              {SDLK_a, eKey::A},           {SDLK_c, eKey::C},
                                                              {SDLK_v, eKey::V},           {SDLK_x, eKey::X}};
    if (code >= SDLK_F1 && code <= SDLK_F12) return eKey(int(eKey::F1) + code - SDLK_F1);
    const auto found = g_keys.find(code);
    return found == g_keys.end() ? eKey::None : found->second;
}

static eMouse ButtonOf(uint8_t button)
{
    return button == SDL_BUTTON_RIGHT ? eMouse::Right : button == SDL_BUTTON_MIDDLE ? eMouse::Middle : eMouse::Left;
}

// Window points, from the top left, may be larger than pixels.
static Vector2 ToPixels(float x, float y)
{
    const Picture& picture = Picture::Instance();
    int width = picture.Width(), height = picture.Height();
    if (SDL_Window* window = picture.Window()) SDL_GetWindowSize(window, &width, &height);
    return {x / float(width) * float(picture.Width()), (1 - y / float(height)) * float(picture.Height())};
}

static void TakeWindowEvent(const SDL_WindowEvent& event)
{
    Picture::Instance().ShowAgain();
    switch (event.event) {
    case SDL_WINDOWEVENT_SIZE_CHANGED: {
        int width = event.data1, height = event.data2;
        if (SDL_Window* window = Picture::Instance().Window()) SDL_GL_GetDrawableSize(window, &width, &height);
        Picture::Instance().SetSize(width, height);
        break;
    }
    case SDL_WINDOWEVENT_MINIMIZED:
    case SDL_WINDOWEVENT_HIDDEN: World::Current().SetPaused(true); break;
    case SDL_WINDOWEVENT_RESTORED:
    case SDL_WINDOWEVENT_SHOWN: World::Current().SetPaused(false); break;
    case SDL_WINDOWEVENT_FOCUS_GAINED: World::Current().Broadcast("OnApplicationFocus", true); break;
    case SDL_WINDOWEVENT_FOCUS_LOST: World::Current().Broadcast("OnApplicationFocus", false); break;
    default: break;
    }
}

void InputSource::Poll()
{
    for (SDL_Event event; SDL_PollEvent(&event);) Take(event);
}

void InputSource::Take(const SDL_Event& event)
{
    using enum InputEvent::eKind;
    Input& input = Input::Instance();
    const Vector2 screen = Picture::Instance().Size();
    const Vector2 finger{event.tfinger.x * screen.x, (1 - event.tfinger.y) * screen.y};
    switch (event.type) {
    case SDL_QUIT: World::Current().Quit(); break;
    case SDL_WINDOWEVENT: TakeWindowEvent(event.window); break;
    case SDL_MOUSEMOTION:
        if (event.motion.which != SDL_TOUCH_MOUSEID) input.Feed({MouseMove, ToPixels(float(event.motion.x), float(event.motion.y))});
        break;
    case SDL_MOUSEBUTTONDOWN:
    case SDL_MOUSEBUTTONUP:
        if (event.button.which != SDL_TOUCH_MOUSEID)
            input.Feed({event.type == SDL_MOUSEBUTTONDOWN ? MouseDown : MouseUp, ToPixels(float(event.button.x), float(event.button.y)),
                        int(ButtonOf(event.button.button))});
        break;
    case SDL_MOUSEWHEEL: input.Feed({Wheel, {event.wheel.preciseX, event.wheel.preciseY}}); break;
    case SDL_FINGERDOWN: input.Feed({TouchDown, finger, int(event.tfinger.fingerId)}); break;
    case SDL_FINGERMOTION: input.Feed({TouchMove, finger, int(event.tfinger.fingerId)}); break;
    case SDL_FINGERUP: input.Feed({TouchUp, finger, int(event.tfinger.fingerId)}); break;
    case SDL_KEYDOWN:
    case SDL_KEYUP:
        if (const eKey key = KeyOf(event.key.keysym.sym); key != eKey::None)
            input.Feed({event.type == SDL_KEYDOWN ? KeyDown : KeyUp, {}, int(key)});
        break;
    case SDL_TEXTINPUT: input.Feed({.m_kind = Text, .m_text = event.text.text}); break;
    default: break;
    }
}

}
