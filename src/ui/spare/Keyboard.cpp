#include "ui/spare/Keyboard.h"
#include "engine/core/WorldLocal.h"

namespace ZT {

static const engine::WorldLocal<std::shared_ptr<engine::ScreenKeyboard>> g_lastOpenedKeyboard;

std::shared_ptr<engine::ScreenKeyboard> Keyboard::Open(std::string text, engine::eKeyboard keyboardType, bool autocorrection,
                                                       bool multiline, bool secure, bool alert, std::string textPlaceholder)
{
    if (*g_lastOpenedKeyboard && (*g_lastOpenedKeyboard)->IsShowing()) (*g_lastOpenedKeyboard)->Close();
    return *g_lastOpenedKeyboard = engine::ScreenKeyboard::Open(
               {std::move(text), keyboardType, autocorrection, multiline, secure, alert, std::move(textPlaceholder)});
}

}
