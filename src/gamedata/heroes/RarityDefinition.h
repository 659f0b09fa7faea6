#pragma once
// What heroes and equipment of one rarity need to grow: the levels of each ascension, the experience for each level, and what feeding and
// ascending cost.
#include "engine/core/Vectors.h"
#include "foundation/maths/LinearKeyValueGraph.h"
#include "gamedata/ResourceCollection.h"

struct RarityDefinition {
    static constexpr const char* TABLE = "leveling/rarity_defs";
    eRarity m_rarity = eRarity::Common;

    // An entry for each ascension
    std::vector<int> m_teamCostPerAscension;
    std::vector<int> m_maxLevelPerAscension;
    std::vector<ResourceCollection> m_ascensionCostRed, m_ascensionCostGreen, m_ascensionCostBlue, m_ascensionCostPurple,
        m_ascensionCostYellow;
    std::vector<engine::Vector3> m_xpLevelParamsPerAscension; // experience for level j: z + y·j + x·j²

    int m_feedCostBase = 0, m_feedCostGradient = 0; // cash for each hero that is fed, by the level of the one who eats
    int m_xpFeedPowerBase = 0, m_xpFeedPowerGradient = 0;
    int m_powerPerSkillLevel = 5;
    int m_xpFeedPowerTrainer = 0;

    // Computed, for each ascension
    std::vector<ZT::LinearKeyValueGraph> m_xpLevelPerAscension; // a key frame for each level: what it takes to pass it
    std::vector<int> m_totalXpPerAscension;

    int GetMaxAscension() const { return int(m_maxLevelPerAscension.size()) - 1; }
    const ZT::LinearKeyValueGraph& GetXpLevelGraph(int ascension) const { return m_xpLevelPerAscension.at(ascension); }
    int GetTotalXp(int ascension) const { return m_totalXpPerAscension.at(ascension); }
    int GetFeedCost(int level) const { return m_feedCostBase + level * m_feedCostGradient; }          // levels from 0
    int GetFeedPower(int levels) const { return m_xpFeedPowerBase + levels * m_xpFeedPowerGradient; } // those of all ascensions, from 0
    const ResourceCollection& GetAscensionCost(eElement element, int ascension) const;                // to the next one
    void CalculateXpValues();
    void Serialise(ZT::DictSerialiser& serialiser);
};
