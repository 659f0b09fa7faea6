// How a stage and a mission end, and what is reported of the battle.
#include "app/GameManager.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/M3StageControl.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "device/FramerateTracker.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictWriter.h"
#include "mission/kinds/MissionKind.h"
#include "mission/MissionController.h"
#include "player/goals/PlayerStats.h"
#include "requests/BattleReport.h"
#include "requests/MissionRequests.h"

void MissionController::StageFinished(eState state, int enemiesKilled)
{
    m_played.m_enemiesKilled += enemiesKilled;
    const std::shared_ptr<MissionKind> kind = m_kind; // where it leads, the next mission may be named
    kind->StageFinished(state);
}

void MissionController::QuitMission(bool submitResults)
{
    // It may have ended while the player was asked.
    if (m_played.m_state != eState::Active) return;
    const std::shared_ptr<MissionKind> kind = m_kind;
    if (!kind->CanQuit()) { // goes on as it was
        Debug::LogErrorCat("Can't quit mission type ", engine::EnumText(kind->Type()));
        return;
    }
    m_played.m_state = eState::Lost;
    M3PlayerTeam::Instance()->ClearEnemies();
    kind->Quit(submitResults);
}

void MissionController::WinLevel(int missionIndex, bool isSideMission, bool forceCampaign)
{
    m_played.m_state = eState::Won;
    SendCompleteLevelLogic(missionIndex, isSideMission, 1, forceCampaign);
    if (const auto stage = M3StageControl::Instance()) stage->MissionWon();
}

void MissionController::SendCompleteLevelLogic(int missionIndex, bool isSideMission, float fractionCompleted, bool forceCampaign)
{
    BattleReport report = TakeReport();
    report.m_state = fractionCompleted == 1 ? eState::Won : eState::Lost;
    if (!forceCampaign && GetMissionType() != eMissionType::Campaign) {
        std::make_shared<FinishQuestMissionLogic>(DistrictIndex, missionIndex, report)->Submit();
        return;
    }
    const MissionParams& params = *MissionParams::Instance();
    const std::string& id =
        isSideMission ? params.m_sideMissions.at(size_t(missionIndex))->m_id : params.m_missions.at(size_t(missionIndex))->m_id;
    std::make_shared<CompleteLevelLogic>(id, missionIndex, report)->Submit();
}

void MissionController::OnMissionFinished()
{
    if (const auto framerate = FramerateTracker::Instance()) {
        framerate->End();
        framerate->SendAnalytics();
    }
    int used = 0;
    for (const auto& item : M3PlayerTeam::Instance()->BattleItems)
        if (item.m_id != eResourceType::NUM) used += item.m_spent;
    if (used > 0) PlayerData::GetStats()->OnBattleItemsUsed(used);
}

// The report

static void AddCrew(BattleReport& report, const M3PlayerTeam& team)
{
    float left = 0, full = 0;
    for (const auto& hero : team.Heroes) {
        report.m_heroes.push_back(hero ? hero->Hero : nullptr);
        report.m_cars.push_back(hero ? hero->Car : nullptr);
        if (!hero) continue;
        report.m_heroesAlive += hero->Health > 0;
        left += std::max(hero->Health, 0.f);
        full += float(hero->HealthStat());
    }
    if (full > 0) report.m_health = left / full;
    for (const auto& item : team.BattleItems)
        if (item.m_id != eResourceType::NUM) report.m_items.emplace_back(item.m_id, item.m_spent);
}

static void AddTurns(BattleReport& report, const M3Game& game)
{
    report.m_totalTurns = game.TotalTurns();
    report.m_tileHits = game.TotalTileHits();
    report.m_damageBuffHits = game.TotalDamageBuffTileHits();
    report.m_manaBuffHits = game.TotalManaBuffTileHits();
    report.m_enemyHits = game.TotalEnemyAttacks();
    report.m_enemySpecials = game.TotalEnemySpecials();
    report.m_enemyDamage = game.GetEnemyDamage();
    report.m_timeRemaining = game.TimeRemaining();
}

static void AddStats(BattleReport& report, const GameplayTracker& tracker)
{
    report.m_gems = tracker.GemsTriggered();
    report.m_match5 = tracker.NumMatch5();
    report.m_maxCombo = tracker.MaxCombo();
    report.m_titanStuns = tracker.TitanStuns();
    ZT::DictWriter stats(report.m_attackStats);
    tracker.SerialisLogicAttackStats(stats);
    tracker.AddAnalyticsAttackStats(report.m_attackStatsToLog);
}

BattleReport MissionController::TakeReport() const
{
    BattleReport report{.m_state = m_played.m_state,
                        .m_waveIndex = m_played.m_stageIndex,
                        .m_numWaves = GetStageCount(),
                        .m_teamId = m_currentTeamId,
                        .m_resourceTotal = ResourceTotal,
                        .m_enemiesKilled = m_played.m_enemiesKilled,
                        .m_enemiesKilledByColour = m_played.m_enemiesKilledByColour,
                        .m_loadTime = GameManager::GetLastLoadTime()};
    if (const auto team = M3PlayerTeam::Instance()) AddCrew(report, *team);
    if (const auto game = M3Game::Instance()) AddTurns(report, *game);
    if (const auto tracker = GameplayTracker::Instance()) AddStats(report, *tracker);
    if (const auto board = Match3Controller::Instance()) report.m_moves = board->NumTileSwaps();
    if (const auto autoplay = M3Autoplay::Instance()) report.m_autoMoves = autoplay->NumAutoMovesMade();
    if (const auto framerate = FramerateTracker::Instance())
        report.m_framerate = {framerate->GetAverageFPS(), framerate->GetMinFPS(), framerate->m_totalTime};
    return report;
}
