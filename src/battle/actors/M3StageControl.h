#pragma once
// The switches of a stage, and its graph, which leads through it and hears how it ends.
#include "foundation/scene/SceneSingleton.h"
#include <string_view>

namespace engine {
class Graph;
}

class M3StageControl : public ZT::SceneSingleton<M3StageControl> {
public:
    bool m_handleMusic = false;      // it plays its own
    bool m_spawnEnemiesInCar = true; // else they are on foot
    bool m_spawnPlayerVehicles = true;

    void StageLoaded() { Tell("ON_STAGE_LOADED"); } // the first one in this place
    void StageFinished() { Tell("ON_STAGE_FINISHED"); }
    void MissionWon() { Tell("ON_MISSION_WON"); }
    void LessonWon() { Tell("ON_LESSON_WON"); } // it goes on by itself after the cheers
    void MissionLost() { Tell("ON_MISSION_LOST"); }
    void MissionLeft() { Tell("ON_MISSION_LEFT"); } // another level comes, wherever the stage was
    void SetStageCameraPosition() {}

    void OnRenderDebugGUI() {} // for the developers' panel

    void Awake() override;
    void Start() override;
    void OnDestroy() override;

private:
    void Tell(std::string_view event);
    engine::Ref<engine::Graph> m_fsm;
    static const bool g_described;
};
