#include "player/versus/WarData.h"
#include "gamedata/clan/WarParams.h"
#include "gamedata/heroes/CarParams.h"
#include "player/PlayerData.h"
#include "server/ServerTime.h"

WarData::WarPlayerPtr WarData::FindWarPlayer(int playerId) const
{
    for (const WarClan* clan : {&PlayerWarClan, &OpponentWarClan})
        for (const WarPlayerPtr& player : clan->m_players)
            if (player->m_playerId == playerId) return player;
    return nullptr;
}

WarData::WarPlayerPtr WarData::GetLocalWarPlayer() const { return FindWarPlayer(PlayerData::GetPlayerId()); }

int WarData::WarPlayer::GetTeamPower() const
{
    int power = 0;
    for (const auto& hero : m_team)
        if (hero) power += hero->GetPower();
    for (const auto& car : m_cars)
        if (car) power += car->GetPower();
    return power;
}

bool WarData::WarPlayer::ContainsHero(std::string_view id) const
{
    return std::ranges::any_of(m_team, [id](const auto& hero) { return hero && hero->m_id == id; });
}

int WarData::WarClan::GetMaxFuel(double& refreshTime) const
{
    const double now = ServerTime::GetCurrentTimeInSeconds();
    const double refill = m_startTs + double(WarParams::Instance()->m_fuelRefillHours) * 3600;
    refreshTime = now < m_startTs ? m_startTs : now < refill ? refill : 0;
    return now < m_startTs ? 0 : now < refill ? 3 : 6;
}

// A hero without a car gets one that anybody can have.
void WarData::_SetTeam(const RosterData::Uids& heroIds, const RosterData::Uids& carIds)
{
    const RosterData& roster = *PlayerData::GetRoster();
    WarPlayerPtr player = GetLocalWarPlayer();
    if (!player) {
        player = std::make_shared<WarPlayer>();
        player->m_playerId = PlayerData::GetPlayerId();
        player->m_name = PlayerData::Instance()->GetPlayerName();
        PlayerWarClan.m_players.push_back(player);
        std::ranges::sort(PlayerWarClan.m_players, {}, &WarPlayer::m_playerId);
    }
    player->m_team.clear();
    player->m_cars.clear();
    for (size_t i = 0; i < heroIds.size(); ++i) {
        const auto hero = roster.GetHero(heroIds[i]);
        const auto car = i < carIds.size() ? roster.GetCar(carIds[i]) : nullptr;
        auto& defender = player->m_team.emplace_back();
        auto& ride = player->m_cars.emplace_back();
        if (!hero) continue;
        defender = std::make_shared<WarTeamHero>();
        static_cast<RosterHero&>(*defender) = *hero;
        if (car) {
            ride = std::make_shared<WarTeamCar>(car->m_defId);
            ride->m_id = car->m_id;
            ride->m_level = car->m_level;
        } else if (const auto common = CarParams::Instance()->GetDefaultCarDef(hero->GetElement(), eRarity::Common)) {
            ride = std::make_shared<WarTeamCar>(common->m_id);
            ride->m_id = "-1";
        }
    }
    m_warPlayerUpdatedEvents(*player);
}
