#pragma once
// An attack on the team that guards another player's base.
#include "mission/kinds/Street.h"

namespace Kinds {

class Raid : public Street {
public:
    Raid(MissionController& controller, const std::string& overrideScene) : Street(controller, overrideScene) {}
    eMissionType Type() const override { return eMissionType::Raid; }
    MissionScreens GetScreens() const override { return {.m_autoplay = true, .m_hudAutoplay = true}; }

    std::string StageName() const override { return "Raid"; }
    void SetupStage() override;
    void StageFinished(eMissionState state) override;
    void Quit(bool submitResults) override;

private:
    engine::Value DescribeRaid(const BattleReport& report) const;
};

}
