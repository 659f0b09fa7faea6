/*
 * Gathers what the server is told when a battle against a raid opponent, a titan or a war opponent
 * ends. The constructors fill m_data at once from the BattleReport and, except when a titan is
 * quit, from the player's data, so both must still describe that battle when they run. The report
 * and the roster add their parts to the same table. A fought raid and a finished titan battle also
 * count in the local statistics as the request is built, before an answer comes, so one object
 * should stand for one battle.
 */
#include "requests/VersusRequests.h"
#include "gamedata/clan/RaidParams.h"
#include "gamedata/heroes/CarParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerStats.h"
#include "player/roster/RosterData.h"
#include "player/versus/PlayerRaidData.h"
#include "requests/BattleReport.h"

FinishRaidLogic::FinishRaidLogic(eResult result, const BattleReport& report)
{
    const PlayerRaidData& raids = *PlayerData::GetRaidData();
    const auto& opponent = raids.Opponent();
    // Both kinds of win are true here; "result" tells them apart.
    m_data.Serialise("won", result == eResult::WON || result == eResult::WON_EMPTY_TEAM);
    m_data.Serialise("result", result);
    m_data.Serialise("enemies_killed", report.m_enemiesKilled);
    m_data.Serialise("colors_killed", std::vector<int>(report.m_enemiesKilledByColour.begin(), report.m_enemiesKilledByColour.end()));
    m_data.Serialise("team_id", report.m_teamId);
    m_data.Serialise("trophies", raids.Score());
    m_data.Serialise("bounty_tier", raids.GetBountyTier());
    m_data.Serialise("chest_tier", raids.GetChestTier());
    m_data.Serialise("opponent_id", opponent ? opponent->m_playerId : 0);
    // Leaving here also skips OnRaidComplete, so a win over an empty team isn't reported to the
    // local statistics.
    if (result == eResult::WON_EMPTY_TEAM) return; // nobody fought

    report.SetTurns(m_data.GetHashtable());
    report.SetEnemyTurns(m_data.GetHashtable());
    report.SetAttackStats(m_data.GetHashtable());
    if (opponent) RosterData::AddTeamServerLogicStats("defence_team", m_data, opponent->m_team, opponent->m_cars);
    PlayerData::GetRoster()->AddTeamServerLogicStats("attack_team", report.m_teamId, m_data);
    // LOST, QUIT and TIMED_OUT all count as false here.
    PlayerData::GetStats()->OnRaidComplete(result == eResult::WON);
}

// How far the clan's help for its headquarters has grown.
static int GetHqBuffLevel()
{
    // Without a clan, or without an hq buff in it, the level is -1, so the titan request has a
    // number in either case.
    const auto& clan = PlayerData::GetClanData()->GetPlayerClan();
    const ClanBuff* buff = clan ? clan->GetBuff(eClanBuffCategory::hq) : nullptr;
    return buff ? buff->GetLevel() : -1;
}

FinishTitanBattleLogic::FinishTitanBattleLogic(const std::string& titanId, double startTime, double titanFinishTime,
                                               const BattleReport& report)
{
    const RosterData& roster = *PlayerData::GetRoster();
    m_data.Serialise("titan_id", titanId);
    m_data.Serialise("stage", report.m_waveIndex);
    m_data.Serialise("damage", report.m_enemyDamage);
    m_data.Serialise("team_id", report.m_teamId);
    m_data.Serialise("total_damage", report.TotalDamage());
    m_data.Serialise("team_power", roster.GetTeamPower(report.m_teamId));
    m_data.Serialise("time_remaining", report.m_timeRemaining);
    m_data.Serialise("state", report.m_state);
    m_data.Serialise("battle_start_ts", startTime);
    m_data.Serialise("titan_finish_ts", titanFinishTime);
    report.SetTurns(m_data.GetHashtable());
    m_data.Serialise("titan_buff", GetHqBuffLevel());
    report.SetItems(m_data.GetHashtable());
    report.SetAttackStats(m_data.GetHashtable());
    roster.AddTeamServerLogicStats("attack_team", report.m_teamId, m_data);
    // Called whatever report.m_state says.
    PlayerData::GetStats()->OnKingpinAttacked();
}

QuitTitanLogic::QuitTitanLogic(const std::string& titanId, const BattleReport& report)
{
    m_data.Serialise("titan_id", titanId);
    report.SetItems(m_data.GetHashtable());
}

FinishWarAttackLogic::FinishWarAttackLogic(const WarData::WarPlayer& opponent, const BattleReport& report)
{
    // There may be no local war player; the clan is then sent as 0.
    const auto player = PlayerData::GetClanData()->GetWarData().GetLocalWarPlayer();
    m_data.Serialise("clan_id", player ? player->m_clanId : 0);
    m_data.Serialise("opponent_id", opponent.m_playerId);
    m_data.Serialise("opponent_clan_id", opponent.m_clanId);
    m_data.Serialise("damage", report.m_enemyDamage);
    report.SetTurns(m_data.GetHashtable());
    report.SetEnemyTurns(m_data.GetHashtable());
    report.SetAttackStats(m_data.GetHashtable());

    // One car is added for each place, empty ones too, so that cars and m_team stay in step. A
    // team of hero, nobody, hero gives three cars, the middle one with an empty id, as does a hero
    // whose element has no default car.
    RosterData::Cars cars; // everybody defends in a common one of his colour
    for (const auto& hero : opponent.m_team) {
        const auto car = hero ? CarParams::Instance()->GetDefaultCarDef(hero->GetElement(), eRarity::Common) : nullptr;
        cars.push_back(std::make_shared<RosterCar>(car ? car->m_id : ""));
    }
    RosterData::AddTeamServerLogicStats("defence_team", m_data, {opponent.m_team.begin(), opponent.m_team.end()}, cars);
    RosterData::AddTeamServerLogicStats("attack_team", m_data, report.m_heroes, report.m_cars);
}
