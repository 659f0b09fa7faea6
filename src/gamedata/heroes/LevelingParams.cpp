/*
 * Reads the growth table and answers what a rarity or a player level allows. The four getters for
 * player levels share AtLevel, so they treat levels outside their lists alike. CalculateXpValues
 * renews the computed experience of the rarities when their inputs have changed; reading needs no
 * such call, since each RarityDefinition computes its own when it is read.
 */
#include "gamedata/heroes/LevelingParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void LevelingParams::BonusXpChance::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("percent", m_percent);
    serialiser.Serialise("chance", m_chance);
    serialiser.Serialise("visual_chance", m_visualChance);
}

void LevelingParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("xp_feed_power_same_color_bonus", m_xpFeedPowerSameColorBonus);
    serialiser.Serialise("rarity_defs", m_rarityDefs);
    serialiser.Serialise("max_team_cost_per_level", m_maxTeamCostPerPlayerLevel);
    serialiser.Serialise("roster_capacity_per_level", m_rosterCapacityPerPlayerLevel);
    serialiser.Serialise("campaign_fuel_per_level", m_campaignFuelPerPlayerLevel);
    serialiser.Serialise("max_xp_per_level", m_maxXpPerPlayerLevel);
    serialiser.Serialise("max_teams", m_maxTeams);
    serialiser.Serialise("bonus_xp_chances", m_bonusXpChances);
    serialiser.Serialise("min_bonus_xp_percent_increase", m_minBonusXpPercentIncrease);
    serialiser.Serialise("max_special", m_maxSpecialSkill);
    serialiser.Serialise("special_chance_off_color", m_specialSkillChanceOffColor);
    serialiser.Serialise("special_chance_on_color", m_specialSkillChanceOnColor);
    serialiser.Serialise("special_chance_hero_match", m_specialSkillChanceSameHero);
    serialiser.Serialise("special_chance_maxed_multiplier", m_specialSkillChanceMaxLevelMultiplier);
}

std::shared_ptr<const RarityDefinition> LevelingParams::GetRarityDef(eRarity rarity) const
{
    return FindRow(m_rarityDefs, &RarityDefinition::m_rarity, rarity);
}

// Levels beyond the list have its last entry.
static int AtLevel(const std::vector<int>& list, int playerLevel)
{
    // Negative levels take the first entry and levels past the end the last: with three entries,
    // level -1 gives index 0 and level 7 gives index 2. An empty list throws, because size() - 1
    // wraps to the largest size_t and at() then refuses the index.
    return list.at(std::min(size_t(std::max(playerLevel, 0)), list.size() - 1));
}

int LevelingParams::GetMaxTeamCost(int playerLevel) const { return AtLevel(m_maxTeamCostPerPlayerLevel, playerLevel); }
int LevelingParams::GetRosterCapacity(int playerLevel) const { return AtLevel(m_rosterCapacityPerPlayerLevel, playerLevel); }
int LevelingParams::GetMaxCampaignFuel(int playerLevel) const { return AtLevel(m_campaignFuelPerPlayerLevel, playerLevel); }
int LevelingParams::GetMaxXp(int playerLevel) const { return AtLevel(m_maxXpPerPlayerLevel, playerLevel); }

void LevelingParams::CalculateXpValues()
{
    for (auto& row : m_rarityDefs) {
        // The work is done on a copy that is then put in place, so whoever still holds the old row
        // sees it unchanged rather than half recomputed.
        auto renewed = std::make_shared<RarityDefinition>(*row);
        renewed->CalculateXpValues();
        row = std::move(renewed);
    }
}

const bool LevelingParams::g_described = engine::Describe<LevelingParams>("LevelingParams");
