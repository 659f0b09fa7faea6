#pragma once
// On "WavesPopUpScreen": announces the next wave of a mission.
#include "engine/core/Component.h"

class WavePopupScreen : public engine::Component {
private:
    void OnTransitionInStarted();
    static const bool g_described;
};
