#pragma once
// The stronghold has grown: what may be built now. Each level is told once, when the player next sees the base.
#include "engine/core/Component.h"
#include "gamedata/GameEnums.h"
#include <vector>

class NewStrongholdDialog : public engine::Component {
public:
    static bool HasNews();
    static std::vector<eBuildingType> NewBuildings(int before, int level); // of which the higher level allows more
    void OnBuildClicked();                                                 // leads to the first plot that is free

private:
    void OnTransitionInStarted();
    static const bool g_described;
};
