#pragma once
// A mission with one stage after the other, the last with its bosses. The campaign and quests are made of them.
#include "mission/kinds/MissionKind.h"

namespace Kinds {

class Waves : public MissionKind {
public:
    bool IsSequential(bool) const override { return true; }
    void SetupStage() override;
    void StageFinished(eMissionState state) override;

protected:
    using MissionKind::MissionKind;
    void TakeDefinition(std::shared_ptr<const MissionDefinition> definition);
    void MakeStages(); // anew each time, from the structure that the definition names
    void FindCutscenes();
};

}
