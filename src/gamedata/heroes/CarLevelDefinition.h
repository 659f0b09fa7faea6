#pragma once
// How cars of one rarity grow: what each level costs, when their slots open, and what salvaging them gives.
#include "gamedata/ResourceCollection.h"
#include <string>

struct CarLevelDefinition {
    eRarity m_rarity = eRarity::Common;
    std::vector<ResourceCollection> m_levelCosts; // of reaching each level; the first one is never charged
    std::string m_salvageLootDef;
    std::vector<int> m_salvageCubesPerLevel;
    std::vector<int> m_unlockLevels; // of each slot
    std::vector<eResourceType> m_slotComponents;
    std::vector<int> m_slotComponentCount;

    int GetNumLevels() const { return int(m_levelCosts.size()); }
    int GetCubes(int level) const { return m_salvageCubesPerLevel.at(std::min(level, int(m_salvageCubesPerLevel.size()) - 1)); }
    int GetNumBuffSlots() const { return int(m_unlockLevels.size()); }
    bool IsSlotUnlocked(int slot, int level) const { return m_unlockLevels.empty() || level >= m_unlockLevels.at(slot); }
    void Serialise(ZT::DictSerialiser& serialiser);
};
