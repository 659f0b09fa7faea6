#pragma once
// A stage of the titan that the player's clan fights: the titan itself, or minions that lend it armour. What is left of them is the same
// for all members.
#include "mission/kinds/MissionKind.h"

namespace Kinds {

class Titan : public MissionKind {
public:
    Titan(MissionController& controller, const std::string& titanId, int stageIndex, double finishTime);
    eMissionType Type() const override { return eMissionType::Titan; }
    MissionScreens GetScreens() const override { return {.m_autoplay = true, .m_hudAutoplay = true}; }
    bool UpdateHealth(); // takes over what others have done to it; false when there is nobody left to fight

    TeamRules GetTeamRules() const override;
    bool AllowsItems() const override { return true; }
    void Begin(const RosterData::Team& team, engine::Action<> hasBegun) override;

    std::string StageName() const override { return "Titan"; }
    void SetupStage() override;
    void StageFinished(eMissionState state) override;
    void Quit(bool submitResults) override;

private:
    void ArmTitan(const EnemyRecords& enemies) const;
    engine::Value DescribeTitan(const BattleReport& report) const;

    std::shared_ptr<const TitanDefinition> m_titan;
    double m_startTime = 0, m_finishTime = 0; // server time: of this battle, and when the titan leaves
};

}
