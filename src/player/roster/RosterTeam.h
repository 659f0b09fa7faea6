#pragma once
// Who goes into a battle: the uids of five heroes, of the car that each of them drives, and four battle items.
#include "gamedata/GameEnums.h"
#include <string>
#include <vector>

class RosterTeam {
public:
    static constexpr size_t MAX_TEAM_SIZE = 5, BATTLE_ITEM_SLOTS = 4;

    std::string m_id;
    std::vector<std::string> m_heroes, m_cars; // an empty text is an empty place; pushed lists may have any length
    std::vector<eResourceType> m_items;        // NUM is an empty slot

    RosterTeam() { EnsureMinItems(); }
    explicit RosterTeam(std::string id) : RosterTeam() { m_id = std::move(id); }
    void EnsureMinItems(); // fills up what is missing, and cuts nothing
    void CopyFrom(const RosterTeam& source);
};
