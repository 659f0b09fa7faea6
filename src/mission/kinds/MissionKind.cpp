#include "mission/kinds/MissionKind.h"
#include "battle/actors/BattleActorData.h"
#include "battle/actors/M3StageControl.h"
#include "mission/MissionController.h"
#include "requests/BattleReport.h"

using engine::Value;

MissionKind::MissionKind(MissionController& controller) : m_controller(controller), m_played(controller.m_played) {}

const MissionStage& MissionKind::Stage() const { return m_played.m_mission.m_stages.at(size_t(m_played.m_stageIndex)); }
std::string MissionKind::StageName() const { return fmt::format("Wave {}", m_played.m_stageIndex); }
void MissionKind::RequestAssets() const { m_played.m_mission.LoadRequiredAssetBundles(m_played.m_stageIndex); }

MissionKind::EnemyRecords MissionKind::GetEnemyData(const std::vector<MissionEnemy>& enemies)
{
    const auto control = M3StageControl::Instance();
    EnemyRecords records;
    for (const MissionEnemy& enemy : enemies)
        records.push_back(std::make_shared<BattleEnemyData>(enemy, !control || control->m_spawnEnemiesInCar));
    return records;
}

void MissionKind::GoToNextStage()
{
    ++m_played.m_stageIndex;
    if (const auto stage = M3StageControl::Instance()) stage->StageFinished();
}

BattleReport MissionKind::EndMission(eMissionState state)
{
    m_played.m_state = state;
    BattleReport report = m_controller.TakeReport();
    m_controller.OnMissionFinished();
    return report;
}

Value MissionKind::Describe(const BattleReport& report) const
{
    const Value dict = Value::NewObject();
    dict.Set("state", engine::EnumText(report.m_state));
    report.LogColours(dict);
    dict.Set("enemies_killed", report.m_enemiesKilled);
    dict.Set("team_id", report.m_teamId);
    report.SetTurns(dict);
    report.SetMoves(dict);
    report.LogGems(dict);
    report.LogAttackStats(dict);
    report.LogFramerate(dict);
    dict.Set("health_percent", report.m_health);
    dict.Set("heroes_alive", report.m_heroesAlive);
    return dict;
}
