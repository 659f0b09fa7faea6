#pragma once
// A battle of the tutorial: its enemies do as it says, and only the team's colours fall. The lesson that began it leads on from each wave.
// The player can't leave it.
#include "mission/kinds/MissionKind.h"

namespace Kinds {

class Lesson : public MissionKind {
public:
    Lesson(MissionController& controller, int index);
    eMissionType Type() const override { return eMissionType::Tutorial; }
    MissionScreens GetScreens() const override { return {.m_results = MissionScreens::eResults::CAMPAIGN}; }

    bool IsSequential(bool includeTutorial) const override { return includeTutorial; }
    void SetupStage() override;
    void StageFinished(eMissionState state) override;
    bool CanQuit() const override { return false; }

private:
    std::shared_ptr<const TutorialMissionDefinition> m_definition;
};

}
