#pragma once
// Battles with which developers try heroes, titans and the layouts of stages. Whoever runs the trial says who fights, and hears how it
// went.
#include "mission/kinds/Waves.h"

namespace Kinds {

class Trial : public Waves {
public:
    Trial(MissionController& controller, eMissionType type) : Waves(controller), m_type(type) {}
    eMissionType Type() const override { return m_type; }
    MissionScreens GetScreens() const override
    {
        if (m_type != eMissionType::MissionTest) return {};
        return {.m_countsResources = true, .m_alwaysQuit = true, .m_hudAutoplay = true, .m_hudAlwaysQuit = true};
    }

    bool IsSequential(bool) const override { return m_type == eMissionType::MissionTest; }
    void StageFinished(eMissionState state) override;
    bool CanQuit() const override { return m_type != eMissionType::HeroTest; }
    void Quit(bool submitResults) override;

private:
    const eMissionType m_type;
};

}
