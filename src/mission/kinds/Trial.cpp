#include "mission/kinds/Trial.h"
#include "battle/actors/M3PlayerTeam.h"
#include "mission/MissionController.h"
#include "mission/MissionTools.h"
#include "requests/BattleReport.h"

namespace Kinds {

void Trial::StageFinished(eMissionState state)
{
    if (m_type == eMissionType::MissionTest) return Waves::StageFinished(state);
    if (m_type == eMissionType::HeroTest) {
        m_played.m_state = state;
        MissionTrial::Current().OnMissionFinished(m_controller.TakeReport().TotalDamage());
    }
    M3PlayerTeam::Instance()->ClearEnemies();
}

void Trial::Quit(bool)
{
    if (m_type != eMissionType::MissionTest) return;
    m_played.m_state = eMissionState::Active; // with the next layout
    MissionTrial::Current().SkipLevel();
}

}
