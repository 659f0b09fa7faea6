#include "mission/kinds/Lesson.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/rules/M3Game.h"
#include "mission/MissionController.h"
#include "player/Lessons.h"

namespace Kinds {

Lesson::Lesson(MissionController& controller, int index)
    : MissionKind(controller), m_definition(MissionParams::Instance()->m_tutorialMissions.at(size_t(index)))
{
    m_played.m_missionIndex = index;
    m_played.m_mission = {.m_stages = m_definition->m_stages};
    controller.MissionPresentationType = m_definition->m_presentationType;
    controller.DealOnlyTeamColours();
}

void Lesson::SetupStage()
{
    M3Game::Instance()->InitTutorial(m_played.m_stageIndex, GetEnemyData(), Stage().m_layout, m_definition->m_enemyMoves);
}

void Lesson::StageFinished(eMissionState state)
{
    if (m_controller.IsFinalStage() || state == eMissionState::Lost)
        m_played.m_state = state;
    else
        GoToNextStage();
    Lessons::Current().WaveFinished();
    M3PlayerTeam::Instance()->ClearEnemies();
}

}
