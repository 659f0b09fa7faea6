#include "mission/screens/WavePopupScreen.h"
#include "engine/core/Describe.h"
#include "mission/MissionController.h"
#include "ui/dd/UIDataDictionary.h"

void WavePopupScreen::OnTransitionInStarted()
{
    const MissionController& mission = *MissionController::Instance();
    const eMissionType type = mission.GetMissionType();
    ZT::UIDataDictionary& values = *Get<ZT::UIDataDictionary>();
    values.SetVariable("wave_number", mission.GetCurrentStageIndex() + 1);
    values.SetVariable("num_waves", mission.GetStageCount());
    values.SetVariable("is_raid", type == eMissionType::War || type == eMissionType::Raid);
    values.SetVariable("is_boss", mission.IsFinalStage());
}

const bool WavePopupScreen::g_described =
    engine::Describe<WavePopupScreen>("WavePopupScreen").On<&WavePopupScreen::OnTransitionInStarted>("OnTransitionInStarted");
