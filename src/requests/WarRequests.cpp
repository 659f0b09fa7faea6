/*
 * Builds the requests around a clan war and the answer to somebody who wants to join the clan, and
 * reads what the server replies. The results of reserving and starting end up in m_result, which
 * begins as SUCCESS and so means something only after HandleResponse has run. SetWarTeamLogic and
 * RespondClanInviteLogic change the local clan data as they are built, while StartWarAttackLogic
 * marks its heroes as used in Apply.
 */
#include "requests/WarRequests.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/serialiser/DictReader.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "player/clan/PlayerClanData.h"
#include "player/roster/RosterData.h"

// How strong the player's best teams are. Heroes are in one team each; every team has all cars to choose from.
static std::vector<int> GetTeamPowers()
{
    constexpr size_t TEAMS = 6;
    const RosterData& roster = *PlayerData::GetRoster();
    // Sorted in a local copy, so the roster keeps its own order.
    RosterData::Heroes heroes = roster.GetHeroes();
    ZT::ListExtensions::SortDescending(heroes, [](const RosterData::HeroPtr& hero) { return hero->GetPower(); });
    std::vector<int> powers;
    auto hero = heroes.begin();
    for (size_t team = 0; team < TEAMS; ++team) {
        RosterData::Cars cars = roster.GetAllCars(RosterData::eSortOrder::POWER);
        int power = 0;
        // The hero iterator isn't reset between teams: the next team begins where the last one
        // stopped, so the first team is the strongest in heroes.
        for (int place = 0; place < RosterData::MAX_TEAM_SIZE && hero != heroes.end(); ++place, ++hero) {
            power += (*hero)->GetPower();
            const auto car = std::ranges::find(cars, (*hero)->GetElement(), [](const auto& one) { return one->GetElement(); });
            // A hero without a car of his element still counts with his own power: 500 alone, or
            // 600 with a car of 100.
            if (car == cars.end()) continue;
            power += (*car)->GetPower();
            // Taken out so that two heroes of one element don't share a car within a team.
            cars.erase(car);
        }
        // Added even when the heroes have run out, so the list has six numbers; a player without
        // heroes sends six zeros.
        powers.push_back(power);
    }
    return powers;
}

SetWarTeamLogic::SetWarTeamLogic(const RosterData::Uids& heroIds, const RosterData::Uids& carIds)
{
    m_data.Serialise("clan_id", PlayerData::GetClanData()->GetClanId());
    m_data.Serialise("team", heroIds);
    m_data.Serialise("cars", carIds);
    m_data.Serialise("team_powers", GetTeamPowers());
    PlayerData::GetClanData()->GetWarData()._SetTeam(heroIds, carIds);
    ZT::PerPlayerPrefs::SetString("war_team", WarData::WriteTeam(heroIds, carIds));
}

static void AddOpponent(ZT::DictWriter& data, const WarData::WarPlayer& player, const WarData::WarPlayer& opponent)
{
    data.Serialise("clan_id", player.m_clanId);
    data.Serialise("opponent_id", opponent.m_playerId);
    data.Serialise("opponent_clan_id", opponent.m_clanId);
}

ReserveWarOpponentLogic::ReserveWarOpponentLogic(const WarData::WarPlayer& player, const WarData::WarPlayer& opponent)
{
    AddOpponent(m_data, player, opponent);
}

bool ReserveWarOpponentLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader reader(json);
    reader.Serialise("result", m_result);
    reader.Serialise("buff_level", m_buffLevel);
    return true;
}

StartWarAttackLogic::StartWarAttackLogic(const WarData::WarPlayer& player, const WarData::WarPlayer& opponent,
                                         const RosterData::Uids& attackTeam)
    : m_attackTeam(attackTeam)
{
    AddOpponent(m_data, player, opponent);
    m_data.Serialise("attack_team", attackTeam);
}

void StartWarAttackLogic::Apply()
{
    // An empty uid is an empty place in the team and marks nobody.
    for (const std::string& uid : m_attackTeam)
        if (!uid.empty()) PlayerData::GetClanData()->GetWarData().m_usedHeroes.emplace(uid, 1);
}

bool StartWarAttackLogic::HandleResponse(const std::string& json)
{
    ZT::DictReader(json).Serialise("result", m_result);
    return true;
}

RespondClanInviteLogic::RespondClanInviteLogic(int requestingPlayerId, bool accepted)
{
    m_data.Serialise("clan_id", PlayerData::GetClanData()->GetClanId());
    m_data.Serialise("requesting_player_id", requestingPlayerId);
    m_data.Serialise("accepted", accepted);
    PlayerData::GetClanData()->SetClanInviteResponse(requestingPlayerId, accepted);
}
