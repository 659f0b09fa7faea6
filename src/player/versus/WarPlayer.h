#pragma once
// Who takes part in a clan's war, with the team that guards his garage.
#include "player/roster/RosterCar.h"
#include "player/roster/RosterHero.h"
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct WarTeamHero : RosterHero {
    int m_points = 0, m_maxPoints = 0; // that can still be won from it
    int m_damage = 0, m_maxHealth = 0; // by all attacks so far
    bool IsDead() const { return m_damage >= m_maxHealth; }
    int Health() const { return m_maxHealth - m_damage; }
    void Serialise(ZT::DictSerialiser& serialiser) override;
};

struct WarTeamCar : RosterCar {
    using RosterCar::RosterCar;
    void Serialise(ZT::DictSerialiser& serialiser) override;
};

struct WarPlayer {
    enum class eState { ALIVE, DEAD, DEFENDING };
    std::string m_name;
    int m_playerId = 0, m_clanId = 0, m_avatar = 0, m_level = 0;
    int m_numAttacks = 0, m_score = 0;
    int m_attacker = 0; // above 0 while somebody attacks him
    int m_stateTs = 0;  // server time at which he is back, or left alone; -1 for never
    int m_activeTs = 0; // server time at which he was last seen
    bool m_isDead = false;
    eState State = eState::ALIVE;
    std::vector<std::shared_ptr<WarTeamHero>> m_team; // with none for an empty place
    std::vector<std::shared_ptr<WarTeamCar>> m_cars;

    void Update(); // his state, as time goes on
    bool IsActive() const;
    int GetTeamPower() const;
    int GetRemainingPoints() const;
    bool ContainsHero(std::string_view id) const;
    bool ContainsCar(std::string_view id) const;
    void Serialise(ZT::DictSerialiser& serialiser);
};
ENUM_NAMES(WarPlayer::eState, ALIVE, DEAD, DEFENDING)
