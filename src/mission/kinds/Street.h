#pragma once
// A single battle in a street that the player has reached, drawn by lot. Raids, wars and races take place there.
#include "mission/kinds/MissionKind.h"

namespace Kinds {

class Street : public MissionKind {
public:
    const MissionStage& Stage() const override { return m_place; } // who is met there is known elsewhere
    void RequestAssets() const override {}

protected:
    explicit Street(MissionController& controller, const std::string& overrideScene = {}); // usually empty

private:
    MissionStage m_place;
};

}
