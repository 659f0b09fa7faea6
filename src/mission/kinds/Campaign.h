#pragma once
// A mission of the campaign, or one beside it. Won, it opens the next; lost or left, the player comes back to the map.
#include "mission/kinds/Waves.h"

namespace Kinds {

class Campaign : public Waves {
public:
    explicit Campaign(MissionController& controller) : Waves(controller) {} // before any mission is named
    Campaign(MissionController& controller, const std::string& missionId, int initialStage);
    eMissionType Type() const override { return eMissionType::Campaign; }
    MissionScreens GetScreens() const override
    {
        return {.m_results = MissionScreens::eResults::CAMPAIGN, .m_countsResources = true, .m_autoplay = true, .m_hudAutoplay = true};
    }

    TeamRules GetTeamRules() const override;
    bool AllowsItems() const override;
    void Begin(const RosterData::Team& team, engine::Action<> hasBegun) override;
    void Quit(bool submitResults) override;

private:
    bool IsWonBefore() const;
};

}
