#include "engine/input/ScreenKeyboard.h"
#include <SDL2/SDL.h>

namespace engine {

std::shared_ptr<ScreenKeyboard> ScreenKeyboard::Open(Settings settings)
{
    if (SDL_HasScreenKeyboardSupport()) SDL_StartTextInput();
    return std::shared_ptr<ScreenKeyboard>(new ScreenKeyboard(std::move(settings)));
}

void ScreenKeyboard::Close()
{
    if (std::exchange(m_isShowing, false) && SDL_HasScreenKeyboardSupport()) SDL_StopTextInput();
}

}
