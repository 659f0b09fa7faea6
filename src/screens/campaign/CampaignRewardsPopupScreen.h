#pragma once
// Shows what the mission that is played now gives.
#include "engine/core/Component.h"

class CampaignRewardsPopupScreen : public engine::Component {
private:
    void OnTransitionInStarted();
    static const bool g_described;
};
