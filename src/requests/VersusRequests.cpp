#include "requests/VersusRequests.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/rules/GameplayTracker.h"
#include "gamedata/clan/RaidParams.h"
#include "gamedata/heroes/CarParams.h"
#include "player/clan/PlayerClanData.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerData.h"
#include "player/versus/PlayerRaidData.h"
#include "requests/BattleNumbers.h"
#include <numeric>

FinishRaidLogic::FinishRaidLogic(eResult result, const std::string& attackTeamId, int enemiesKilled,
                                 const std::array<int, 5>& coloursKilled)
{
    const PlayerRaidData& raids = *PlayerData::GetRaidData();
    const auto& opponent = raids.Opponent();
    m_data.Serialise("won", result == eResult::WON || result == eResult::WON_EMPTY_TEAM);
    m_data.Serialise("result", result);
    m_data.Serialise("enemies_killed", enemiesKilled);
    m_data.Serialise("colors_killed", std::vector<int>(coloursKilled.begin(), coloursKilled.end()));
    m_data.Serialise("team_id", attackTeamId);
    m_data.Serialise("trophies", raids.Score());
    m_data.Serialise("bounty_tier", raids.GetBountyTier());
    m_data.Serialise("chest_tier", raids.GetChestTier());
    m_data.Serialise("opponent_id", opponent ? opponent->m_playerId : 0);
    if (result == eResult::WON_EMPTY_TEAM) return; // nobody fought

    BattleNumbers::SetTurns(m_data.GetHashtable());
    BattleNumbers::SetAttacks(m_data.GetHashtable());
    GameplayTracker::Instance()->SerialisLogicAttackStats(m_data);
    if (opponent) RosterData::AddTeamServerLogicStats("defence_team", m_data, opponent->m_team, opponent->m_cars);
    PlayerData::GetRoster()->AddTeamServerLogicStats("attack_team", attackTeamId, m_data);
    PlayerData::GetStats()->OnRaidComplete(result == eResult::WON);
}

FinishTitanBattleLogic::FinishTitanBattleLogic(const TitanBattle& battle)
{
    const RosterData& roster = *PlayerData::GetRoster();
    m_data.Serialise("titan_id", battle.m_titanId);
    m_data.Serialise("stage", battle.m_stageIndex);
    m_data.Serialise("damage", battle.m_enemyDamage);
    m_data.Serialise("team_id", battle.m_teamId);
    m_data.Serialise("total_damage", std::accumulate(battle.m_enemyDamage.begin(), battle.m_enemyDamage.end(), 0));
    m_data.Serialise("team_power", roster.GetTeamPower(battle.m_teamId));
    m_data.Serialise("time_remaining", battle.m_timeRemaining);
    m_data.Serialise("state", battle.m_state);
    m_data.Serialise("battle_start_ts", battle.m_startTime);
    m_data.Serialise("titan_finish_ts", battle.m_titanFinishTime);
    BattleNumbers::SetTurns(m_data.GetHashtable());
    m_data.Serialise("titan_buff", 0); // no clan has any yet
    BattleNumbers::SetItems(m_data.GetHashtable());
    GameplayTracker::Instance()->SerialisLogicAttackStats(m_data);
    roster.AddTeamServerLogicStats("attack_team", battle.m_teamId, m_data);
    PlayerData::GetStats()->OnKingpinAttacked();
}

QuitTitanLogic::QuitTitanLogic(const std::string& titanId)
{
    m_data.Serialise("titan_id", titanId);
    BattleNumbers::SetItems(m_data.GetHashtable());
}

FinishWarAttackLogic::FinishWarAttackLogic(const WarData::WarPlayer& opponent, const std::vector<int>& damage)
{
    const auto player = PlayerData::GetClanData()->GetWarData().GetLocalWarPlayer();
    m_data.Serialise("clan_id", player ? player->m_clanId : 0);
    m_data.Serialise("opponent_id", opponent.m_playerId);
    m_data.Serialise("opponent_clan_id", opponent.m_clanId);
    m_data.Serialise("damage", damage);
    BattleNumbers::SetTurns(m_data.GetHashtable());
    BattleNumbers::SetAttacks(m_data.GetHashtable());
    GameplayTracker::Instance()->SerialisLogicAttackStats(m_data);

    RosterData::Cars cars; // everybody defends in a common one of his colour
    for (const auto& hero : opponent.m_team) {
        const auto car = hero ? CarParams::Instance()->GetDefaultCarDef(hero->GetElement(), eRarity::Common) : nullptr;
        cars.push_back(std::make_shared<RosterCar>(car ? car->m_id : ""));
    }
    RosterData::AddTeamServerLogicStats("defence_team", m_data, {opponent.m_team.begin(), opponent.m_team.end()}, cars);
    RosterData::Heroes heroes;
    RosterData::Cars heroCars;
    for (const auto& hero : M3PlayerTeam::Instance()->Heroes) {
        heroes.push_back(hero ? hero->Hero : nullptr);
        heroCars.push_back(hero ? hero->Car : nullptr);
    }
    RosterData::AddTeamServerLogicStats("attack_team", m_data, heroes, heroCars);
}
