#pragma once
// Opens the keyboard on the screen. A new one takes the place of the last.
#include "engine/input/ScreenKeyboard.h"

namespace ZT {

class Keyboard {
public:
    static std::shared_ptr<engine::ScreenKeyboard> Open(std::string text, engine::eKeyboard keyboardType, bool autocorrection,
                                                        bool multiline, bool secure, bool alert, std::string textPlaceholder = {});
};

}
