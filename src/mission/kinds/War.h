#pragma once
// An attack in the war of the player's clan, on one opponent who is reserved for him. The clan shares the fuel, and no hero attacks twice.
#include "mission/kinds/Street.h"

namespace Kinds {

class War : public Street {
public:
    War(MissionController& controller, int buffLevel);
    eMissionType Type() const override { return eMissionType::War; }
    MissionScreens GetScreens() const override { return {.m_autoplay = true, .m_hudAlwaysQuit = true}; }

    TeamRules GetTeamRules() const override { return {.m_fuelCost = 1}; }
    void Begin(const RosterData::Team& team, engine::Action<> hasBegun) override;

    std::string StageName() const override { return "War"; }
    void SetupStage() override;
    void StageFinished(eMissionState state) override;
    void Quit(bool submitResults) override;

private:
    void FinishAttack(const BattleReport& report);
    engine::Value DescribeAttack(const BattleReport& report) const;
};

}
