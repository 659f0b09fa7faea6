#pragma once
// The switches of a stage, and its graph, which hears how the stage ends.
#include "foundation/scene/SceneSingleton.h"

namespace engine {
class Graph;
}

class M3StageControl : public ZT::SceneSingleton<M3StageControl> {
public:
    bool m_handleMusic = false;      // it plays its own
    bool m_spawnEnemiesInCar = true; // else they are on foot
    bool m_spawnPlayerVehicles = true;

    void StageFinished();
    void MissionWon();
    void MissionLost();
    void SetStageCameraPosition() {}

    void Awake() override;

private:
    engine::Ref<engine::Graph> m_fsm;
    static const bool g_described;
};
