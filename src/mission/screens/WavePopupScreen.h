#pragma once
// On "WavesPopUpScreen": announces the next wave of a mission.
#include "engine/core/Component.h"

class WavePopupScreen : public engine::Component {
private:
    void OnTransitionInStarted();
    void OnBackButton(); // it stays above the others, unseen: the key is meant for them
    static const bool g_described;
};
