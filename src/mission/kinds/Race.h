#pragma once
// A race against nine others, who are shot out of the way.
#include "mission/kinds/Street.h"

namespace Kinds {

class Race : public Street {
public:
    explicit Race(MissionController& controller);
    eMissionType Type() const override { return eMissionType::Race; }

    void RequestAssets() const override;
    void SetupStage() override;
    void StageFinished(eMissionState state) override;
};

}
