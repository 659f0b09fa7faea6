#pragma once
// The war of the player's clan: two clans attack each other's teams for some days. So far the server tells of none.
#include "engine/core/Event.h"
#include "player/roster/RosterData.h"
#include <map>

class WarData : public engine::Object {
public:
    enum class eState { INACTIVE, PREPARE, MATCHMAKE, ACTIVE, PROCESSING, FINISHED };
    struct WarTeamHero : RosterHero {
        int m_points = 0, m_maxPoints = 0; // that can still be won from it
        int m_damage = 0, m_maxHealth = 0; // by all attacks so far
        bool IsDead() const { return m_damage >= m_maxHealth; }
        int Health() const { return m_maxHealth - m_damage; }
    };
    using WarTeamCar = RosterCar;
    struct WarPlayer {
        std::string m_name;
        int m_playerId = 0, m_clanId = 0, m_avatar = 0, m_level = 0;
        int m_numAttacks = 0, m_score = 0;
        std::vector<std::shared_ptr<WarTeamHero>> m_team; // with none for an empty place
        std::vector<std::shared_ptr<WarTeamCar>> m_cars;
        int GetTeamPower() const;
        bool ContainsHero(std::string_view id) const;
    };
    struct WarClan {
        int m_clanId = 0; // 0: there is none
        std::string m_name;
        double m_startTs = 0; // by the server's clock
        std::vector<std::shared_ptr<WarPlayer>> m_players;
        int GetMaxFuel(double& refreshTime) const; // attacks that each may have made by now, and when there will be more; 0 for never
    };
    using WarPlayerPtr = std::shared_ptr<WarPlayer>;

    engine::Event<> m_warDataUpdatedEvents;
    engine::Event<const WarPlayer&> m_warPlayerUpdatedEvents;
    WarClan PlayerWarClan, OpponentWarClan;
    int m_buffIndex = 0, m_oppenentBuffLevel = 0; // of the buff that helps the defenders
    std::map<std::string, int> m_usedHeroes;      // by uid: who has fought in this war

    eState State() const { return eState::INACTIVE; }
    bool HasOpponent() const { return OpponentWarClan.m_clanId != 0; }
    WarPlayerPtr FindWarPlayer(int playerId) const; // on both sides; none when he isn't in the war
    WarPlayerPtr GetLocalWarPlayer() const;
    bool IsPlayerInWar() const { return bool(GetLocalWarPlayer()); }
    int GetPlayerFuel() const { return 0; }                                         // attacks that are left
    void _SetTeam(const RosterData::Uids& heroIds, const RosterData::Uids& carIds); // the player's, which defends
};
ENUM_NAMES(WarData::eState, INACTIVE, PREPARE, MATCHMAKE, ACTIVE, PROCESSING, FINISHED)
