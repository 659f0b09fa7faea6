// How battles against other players and titans end, and what the analytics hear of them once the server has answered.
#include "app/GameManager.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Utf8.h"
#include "gamedata/missions/EnemyParams.h"
#include "mission/MissionController.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerData.h"
#include "player/versus/PlayerRaidData.h"
#include "report/AeoEvents.h"
#include "report/Analytics.h"
#include "report/FramerateTracker.h"
#include "requests/BattleNumbers.h"
#include "requests/VersusRequests.h"
#include <numeric>

using engine::EnumText, engine::Value;

static void CountMission(bool won, const std::string& id)
{
    if (const auto events = AeoEvents::Instance()) events->OnFinishLevel(GameplayTracker::Instance()->NumMatch5(), won, id);
}

static void AddMoves(const Value& dict)
{
    dict.Set("moves_made", Match3Controller::Instance()->NumTileSwaps());
    dict.Set("auto_moves_made", M3Autoplay::Instance()->NumAutoMovesMade());
}

static void AddGems(const Value& dict)
{
    dict.Set("total_gems", GameplayTracker::Instance()->GemsTriggered());
    dict.Set("max_combo", GameplayTracker::Instance()->MaxCombo());
}

static void AddFramerate(const Value& dict)
{
    const auto framerate = FramerateTracker::Instance();
    if (!framerate) return;
    dict.Set("average_fps", framerate->GetAverageFPS());
    dict.Set("min_fps", framerate->GetMinFPS());
    dict.Set("time_elapsed", framerate->m_totalTime);
}

Value MissionController::DescribeBattle(eState state) const
{
    const Value dict = Value::NewObject();
    dict.Set("state", EnumText(state));
    for (size_t colour = 0; colour < COLOURS; ++colour)
        dict.Set("colors_killed_" + engine::LowerCase(std::string(EnumText(eElement(colour)))), m_enemiesKilledByColour[colour]);
    dict.Set("enemies_killed", m_enemiesKilled);
    dict.Set("team_id", m_currentTeamId);
    BattleNumbers::SetTurns(dict);
    AddMoves(dict);
    AddGems(dict);
    GameplayTracker::Instance()->AddAnalyticsAttackStats(dict);
    AddFramerate(dict);
    const BattleCrew crew;
    dict.Set("health_percent", crew.m_health);
    dict.Set("heroes_alive", crew.m_alive);
    return dict;
}

// Raids

void MissionController::FinishRaid(eState state)
{
    using eResult = FinishRaidLogic::eResult;
    const eResult result = state == eState::Won ? eResult::WON : state == eState::TimeUp ? eResult::TIMED_OUT : eResult::LOST;
    const auto request = std::make_shared<FinishRaidLogic>(result, m_currentTeamId, m_enemiesKilled, m_enemiesKilledByColour);
    request->Submit([dict = DescribeRaid(state)](TransactionLogic&) {
        Analytics::Log("finish_raid", dict);
        Analytics::UpdateMissionBuckets(true);
    });
    CountMission(state == eState::Won, "raid");
}

Value MissionController::DescribeRaid(eState state) const
{
    const Value dict = DescribeBattle(state);
    const RosterData& roster = *PlayerData::GetRoster();
    const PlayerRaidData& raids = *PlayerData::GetRaidData();
    roster.AddTeamAnalytics(dict, m_currentTeamId, "attack_team");
    if (const auto& opponent = raids.Opponent()) {
        const int trophies = state == eState::Won ? opponent->m_winPoints : opponent->m_losePoints;
        RosterData::AddTeamAnalytics(dict, opponent->m_team, opponent->m_cars, "defence_team");
        dict.Set("team_power_delta", roster.GetTeamPower(m_currentTeamId) - RosterData::GetTeamPower(opponent->m_team, opponent->m_cars));
        dict.Set("defender_id", opponent->m_playerId);
        dict.Set("trophy_change", trophies);
        dict.Set("attack_trophies", trophies + raids.Score());
        dict.Set("defence_trophies", opponent->m_score - trophies);
    }
    dict.Set("mission_load_time", GameManager::GetLastLoadTime());
    return dict;
}

// Titans

void MissionController::FinishTitan(eState state)
{
    const TitanBattle battle{.m_titanId = GetTitanId(),
                             .m_stageIndex = m_currentStageIndex,
                             .m_enemyDamage = M3Game::Instance()->GetEnemyDamage(),
                             .m_teamId = m_currentTeamId,
                             .m_timeRemaining = M3Game::Instance()->TimeRemaining(),
                             .m_state = state,
                             .m_startTime = m_battleStartTime,
                             .m_titanFinishTime = m_titanFinishTime};
    std::make_shared<FinishTitanBattleLogic>(battle)->Submit([dict = DescribeTitanBattle(battle)](TransactionLogic&) {
        Analytics::Log("finish_titan", dict);
        Analytics::UpdateMissionBuckets(true);
    });
    CountMission(state == eState::Won, battle.m_titanId);
}

static std::string FirstElement(const MissionStage& stage)
{
    const auto enemy = stage.m_enemies.empty() ? nullptr : EnemyParams::Instance()->FindEnemyDefinition(stage.m_enemies.front().m_id);
    return enemy ? std::string(EnumText(enemy->m_element)) : "";
}

Value MissionController::DescribeTitanBattle(const TitanBattle& battle) const
{
    const M3Game& game = *M3Game::Instance();
    const RosterData& roster = *PlayerData::GetRoster();
    const MissionStage& stage = m_titan->m_stages.at(size_t(m_currentStageIndex));
    const int damage = std::accumulate(battle.m_enemyDamage.begin(), battle.m_enemyDamage.end(), 0);
    const int hits = game.TotalTileHits();

    const Value dict = Value::NewObject();
    dict.Set("titan_id", battle.m_titanId);
    dict.Set("titan_enemy_id", stage.m_enemies.empty() ? "" : stage.m_enemies.front().m_id);
    dict.Set("titan_finish_time", m_titanFinishTime);
    dict.Set("is_minion", m_currentStageIndex > 0);
    dict.Set("titan_element", FirstElement(m_titan->m_stages.front()));
    dict.Set("titan_minibosses_element", FirstElement(stage));
    dict.Set("difficulty", m_titan->m_difficulty);
    dict.Set("stage", m_currentStageIndex);
    const Value perEnemy = Value::NewList();
    for (const int one : battle.m_enemyDamage) perEnemy.Add(one);
    dict.Set("damage", perEnemy);
    dict.Set("team_id", m_currentTeamId);
    dict.Set("total_damage", damage);
    dict.Set("tile_hits", hits);
    dict.Set("average_tile_damage", hits ? damage / hits : 0);
    dict.Set("team_power", roster.GetTeamPower(m_currentTeamId));
    dict.Set("time_remaining", battle.m_timeRemaining);
    dict.Set("state", EnumText(battle.m_state));
    BattleNumbers::SetTurns(dict);
    BattleNumbers::SetAttacks(dict);
    dict.Set("balance_version", MissionParams::Instance()->m_balanceVersion);
    AddMoves(dict);
    dict.Set("total_stuns", GameplayTracker::Instance()->TitanStuns());
    AddGems(dict);
    roster.AddTeamAnalytics(dict, m_currentTeamId, "attack_team");
    GameplayTracker::Instance()->AddAnalyticsAttackStats(dict);
    AddFramerate(dict);
    dict.Set("mission_load_time", GameManager::GetLastLoadTime());
    return dict;
}

// Wars

void MissionController::FinishWarAttack()
{
    const auto player = PlayerData::GetClanData()->GetWarData().GetLocalWarPlayer();
    m_oldWarPoints = player ? player->m_score : 0;
    LastAttackedWarOpponent = WarOpponent;
    const auto request = std::make_shared<FinishWarAttackLogic>(*WarOpponent, M3Game::Instance()->GetEnemyDamage());
    request->Submit([this, dict = DescribeWarAttack()](TransactionLogic&) { OnFinishWarAttackFinished(dict); });
}

Value MissionController::DescribeWarAttack() const
{
    const WarData& war = PlayerData::GetClanData()->GetWarData();
    const int own = war.PlayerWarClan.m_clanId, other = war.OpponentWarClan.m_clanId;
    const Value dict = DescribeBattle(m_state);
    dict.Set("war_points_won", 0); // until the server has told
    dict.Set("target_clan_id", other);
    dict.Set("target_is_bot", other < 0);
    dict.Set("total_kill", m_state == eState::Won);
    dict.Set("war_id", fmt::format("{}_{}", std::min(own, other), std::max(own, other)));
    RosterData::AddTeamAnalytics(dict, {WarOpponent->m_team.begin(), WarOpponent->m_team.end()},
                                 {WarOpponent->m_cars.begin(), WarOpponent->m_cars.end()}, "defence_team");
    const BattleCrew crew;
    RosterData::AddTeamAnalytics(dict, crew.m_records, crew.m_cars, "attack_team");
    return dict;
}

void MissionController::OnFinishWarAttackFinished(const Value& dict)
{
    const auto player = PlayerData::GetClanData()->GetWarData().GetLocalWarPlayer();
    WarPointsScored = player ? std::max(0, player->m_score - m_oldWarPoints) : 0;
    dict.Set("war_points_won", WarPointsScored);
    Analytics::Log("war_finish_attack", dict);
    CountMission(m_state == eState::Won, "war");
}
