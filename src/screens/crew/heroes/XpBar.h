#pragma once
// How far a hero or a piece of equipment is on the way to its next level.
#include "player/items/EquipmentData.h"

class RosterHero;

struct XpBar {
    XpBar(const RosterHero& hero, int xp); // as it would be with that much experience
    XpBar(const EquipmentData::Item& item, int xp);
    int m_level = 0;         // from 0, of equipment from 1
    int m_xp = 0, m_max = 0; // in this level; at the top one both are all that it took
    float m_fill = 0;        // 0 to 1

private:
    void Fill(eRarity rarity, int ascension);
};
