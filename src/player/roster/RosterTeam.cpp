#include "player/roster/RosterTeam.h"

void RosterTeam::EnsureMinItems()
{
    if (m_heroes.size() < MAX_TEAM_SIZE) m_heroes.resize(MAX_TEAM_SIZE);
    if (m_cars.size() < MAX_TEAM_SIZE) m_cars.resize(MAX_TEAM_SIZE);
    if (m_items.size() < BATTLE_ITEM_SLOTS) m_items.resize(BATTLE_ITEM_SLOTS, eResourceType::NUM);
}

void RosterTeam::CopyFrom(const RosterTeam& source)
{
    m_id = source.m_id;
    EnsureMinItems();
    for (size_t i = 0; i < MAX_TEAM_SIZE; ++i) {
        m_heroes[i] = i < source.m_heroes.size() ? source.m_heroes[i] : "";
        m_cars[i] = i < source.m_cars.size() ? source.m_cars[i] : "";
    }
    for (size_t i = 0; i < BATTLE_ITEM_SLOTS; ++i) m_items[i] = i < source.m_items.size() ? source.m_items[i] : eResourceType::NUM;
}
