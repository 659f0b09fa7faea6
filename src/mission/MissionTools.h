#pragma once
// What developers' tools do with missions. A player's game has none: nothing happens.
#include "foundation/Around.h"
#include "gamedata/missions/MissionDefinition.h"
#include <string>

// A run of battles that tries heroes, titans or the layouts of stages.
class MissionTrial : public Around<MissionTrial> {
public:
    virtual ~MissionTrial() = default;
    virtual void SetupMission(Mission&) {} // says who fights, and the stages of the next battle
    virtual void OnMissionFinished(int /*totalDamage*/) {}
    virtual void SkipLevel() {} // the player has seen enough of a layout
};

// Notes which stages there were, to tell what was seen in each.
class StageNotes : public Around<StageNotes> {
public:
    virtual ~StageNotes() = default;
    virtual void NewStage(const std::string& /*name*/, bool /*isEnvironment*/) {}
};
