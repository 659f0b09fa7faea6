#include "mission/screens/WavePopupScreen.h"
#include "engine/core/Describe.h"
#include "gamedata/missions/EnemyParams.h"
#include "mission/MissionController.h"
#include "mission/screens/AutoplayScreen.h"
#include "sound/MusicManager.h"
#include "ui/dd/Variables.h"

static std::shared_ptr<const EnemyDefinition> FindBoss(const MissionController& mission)
{
    if (!mission.CurrentMission || mission.CurrentMission->m_bosses.empty()) return nullptr;
    return EnemyParams::Instance()->FindEnemyDefinition(mission.CurrentMission->m_bosses.front().m_id);
}

void WavePopupScreen::OnTransitionInStarted()
{
    const MissionController& mission = *MissionController::Instance();
    const eMissionType type = mission.GetMissionType();
    ZT::Variables& values = *Get<ZT::Variables>();
    values.SetVariable("wave_number", mission.GetCurrentStageIndex() + 1);
    values.SetVariable("num_waves", mission.GetStageCount());
    values.SetVariable("is_raid", type == eMissionType::War || type == eMissionType::Raid);
    values.SetVariable("is_boss", mission.IsFinalStage());
    const auto boss = mission.IsFinalStage() ? FindBoss(mission) : nullptr;
    values.SetVariable("shows_boss", bool(boss)); // his face, else the number of the wave
    if (!boss) return;
    values.SetVariable("boss_name", boss->GetName());
    values.SetVariable("boss_image", boss->m_image);
    if (const auto music = MusicManager::Instance()) music->TransitionMusic("boss", "at_once", true);
}

void WavePopupScreen::OnBackButton()
{
    if (const auto below = AutoplayScreen::Loaded()) below->OnBackButton();
}

const bool WavePopupScreen::g_described = engine::Describe<WavePopupScreen>("WavePopupScreen")
                                              .On<&WavePopupScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                              .On<&WavePopupScreen::OnBackButton>("OnBackButton");
