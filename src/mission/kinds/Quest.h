#pragma once
// A mission of a quest, which is open for some days. MissionController::DistrictIndex tells of which one.
#include "mission/kinds/Waves.h"

namespace Kinds {

class Quest : public Waves {
public:
    Quest(MissionController& controller, int missionIndex, const std::string& missionId);
    eMissionType Type() const override { return eMissionType::Quest; }
    MissionScreens GetScreens() const override
    {
        return {.m_results = MissionScreens::eResults::QUEST, .m_countsResources = true, .m_autoplay = true, .m_hudAutoplay = true};
    }

    TeamRules GetTeamRules() const override;
    bool AllowsItems() const override { return true; }
    void Begin(const RosterData::Team& team, engine::Action<> hasBegun) override;
    void Quit(bool submitResults) override;
};

}
