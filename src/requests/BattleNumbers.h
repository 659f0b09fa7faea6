#pragma once
// What the battle under way has counted, as the requests that end one tell it.
#include "player/roster/RosterData.h"

namespace BattleNumbers {

void SetItems(const engine::Value& dict);   // how many of each battle item were used
void SetTurns(const engine::Value& dict);   // of the player
void SetAttacks(const engine::Value& dict); // of the enemies

}

// The player's heroes as the battle has left them.
struct BattleCrew {
    int m_alive = 0;
    float m_health = 0;                // 0 to 1
    std::vector<std::string> m_heroes; // their definitions
    RosterData::Heroes m_records;
    RosterData::Cars m_cars;

    BattleCrew();
};
