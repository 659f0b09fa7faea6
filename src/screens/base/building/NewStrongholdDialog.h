#pragma once
// The stronghold has grown: what may be built now. Each level is told once, when the player next sees the base.
#include "engine/core/Component.h"

class NewStrongholdDialog : public engine::Component {
public:
    static bool HasNews();
    void OnBuildClicked(); // leads to the first plot that is free

private:
    void OnTransitionInStarted();
    static const bool g_described;
};
