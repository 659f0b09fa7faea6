#pragma once
// How far some experience reaches within one ascension, of a hero or of a piece of equipment. Both grow by the curves of their rarity.
#include "gamedata/heroes/RarityDefinition.h"
#include <algorithm>

struct XpClimb {
    int m_level = 0;         // steps that were passed
    int m_rest = 0;          // what is left of the experience
    int m_last = 0;          // what the last step takes that was looked at
    bool m_passedAll = true; // there is no step that it doesn't reach

    XpClimb(const RarityDefinition* rarity, int ascension, int xp);                         // without a rarity there are no steps
    int EquipmentLevel() const { return m_passedAll ? std::max(m_level, 1) : m_level + 1; } // which counts from 1
    bool IsEquipmentAtTop() const { return m_passedAll && m_rest > 0; }                     // exactly what all levels take is not enough
    static int GetXpForLevel(const RarityDefinition& rarity, int ascension, int level);     // from 0
    static int GetLevelsBefore(const RarityDefinition& rarity, int ascension);              // in all ascensions that are completed then
    // Who has ascended begins anew, but the level that was reached before counts on.
    static int GetHighestLevel(const RarityDefinition& rarity, int ascension, int xp);
};
