#pragma once
// Lets the back key press the button on its object.
#include "engine/core/Component.h"

class SendClickOnBackButton : public engine::Component {
    void OnBackButton();
    static const bool g_described;
};
