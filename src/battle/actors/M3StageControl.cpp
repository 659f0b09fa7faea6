#include "battle/actors/M3StageControl.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "foundation/debug/DebugPanel.h"

void M3StageControl::Awake()
{
    SceneSingleton::Awake();
    m_fsm = Get<engine::Graph>();
}

void M3StageControl::Start() { DebugPanel::RegisterSection("Stage", 10, {this, &M3StageControl::OnRenderDebugGUI}); }
void M3StageControl::OnDestroy() { DebugPanel::UnregisterSection("Stage"); }

void M3StageControl::Tell(std::string_view event)
{
    if (m_fsm) m_fsm->SendEvent(event);
}

const bool M3StageControl::g_described = engine::Describe<M3StageControl>("M3StageControl")
                                             .Set<&M3StageControl::m_handleMusic>("handles_music")
                                             .Set<&M3StageControl::m_spawnEnemiesInCar>("enemies_in_cars")
                                             .Set<&M3StageControl::m_spawnPlayerVehicles>("hero_cars");
