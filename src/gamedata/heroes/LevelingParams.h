#pragma once
// The table of growth: what each rarity needs to grow, and the limits of each player level.
#include "gamedata/GameTable.h"
#include "gamedata/heroes/RarityDefinition.h"
#include "gamedata/Rows.h"

class LevelingParams : public GameTable<LevelingParams> {
public:
    using eRarity = ::eRarity;
    using RarityDefinition = ::RarityDefinition;

    // A segment of the wheel that is spun after feeding.
    struct BonusXpChance {
        int m_percent = 0;
        float m_chance = 0;
        float m_visualChance = 0; // how much of the wheel it covers; the last one goes on to the end

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    float m_xpFeedPowerSameColorBonus = 0; // percent
    Rows<RarityDefinition> m_rarityDefs;

    // An entry for each player level
    std::vector<int> m_maxTeamCostPerPlayerLevel, m_rosterCapacityPerPlayerLevel, m_campaignFuelPerPlayerLevel, m_maxXpPerPlayerLevel;

    int m_maxTeams = 5;
    std::vector<BonusXpChance> m_bonusXpChances; // in wheel order
    int m_minBonusXpPercentIncrease = 5;         // what a second spin adds at least to the percent of the first

    // A special's level, and the points that each hero fed adds to the chance that it rises
    int m_maxSpecialSkill = 7;
    int m_specialSkillChanceOffColor = 1, m_specialSkillChanceOnColor = 2; // times the rarity's stars
    int m_specialSkillChanceSameHero = 25;
    int m_specialSkillChanceMaxLevelMultiplier = 5;

    std::shared_ptr<const RarityDefinition> GetRarityDef(eRarity rarity) const;
    int GetMaxTeamCost(int playerLevel) const;
    int GetRosterCapacity(int playerLevel) const;
    int GetMaxCampaignFuel(int playerLevel) const;
    int GetMaxXp(int playerLevel) const;
    void CalculateXpValues();

    std::string_view GetGameDataId() const override { return "leveling"; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    static const bool g_described;
};
