/*
 * Works out a hero's stats and power from the ranges in its own row and the level limits of its
 * rarity, and reads or writes that row. Stats and power both go through Scale, which needs the
 * RarityDefinition of the hero's rarity; trainers skip it and have stats of 0 and a power taken
 * from their rarity. The rarity comes from the shared LevelingParams unless the caller hands in a
 * table.
 */
#include "gamedata/heroes/HeroDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/LevelingParams.h"

std::string HeroDefinition::GetName() const { return ZT::Localization::Get("TEXT_HeroName_" + m_id); }
std::string HeroDefinition::GetSpecialName() const { return "TEXT_HeroSpecial_" + m_id; }

// The pointer from GetRarityDef is gone after the return, so the reference is good only while the
// table keeps that row; LevelingParams::CalculateXpValues replaces the rows.
static const RarityDefinition& RarityInUse(eRarity rarity)
{
    return NeedRow(LevelingParams::Instance()->GetRarityDef(rarity), engine::EnumText(rarity));
}

static int Scale(const std::vector<ZT::IntRange>& rangePerAscension, const RarityDefinition& rarity, int ascension, int level)
{
    // The level counts within the ascension, so it is measured against that ascension's own top:
    // with max levels 10 and 20, level 5 of ascension 1 is 5 of 20. An ascension outside either
    // list throws.
    return rangePerAscension.at(ascension).GetValue(float(level), float(rarity.m_maxLevelPerAscension.at(ascension)));
}

int HeroDefinition::GetStat(const std::vector<ZT::IntRange>& rangePerAscension, int ascension, int level) const
{
    return IsTrainer() ? 0 : Scale(rangePerAscension, RarityInUse(m_rarity), ascension, level);
}

int HeroDefinition::GetPower(const RarityDefinition& rarity, int ascension, int level, int skillLevel) const
{
    // Each skill level adds a fixed amount: at 5 per level, skill level 3 gives 15 on top of the
    // scaled power.
    return Scale(m_powerRangePerAscension, rarity, ascension, level) + skillLevel * rarity.m_powerPerSkillLevel;
}

int HeroDefinition::GetPower(int ascension, int level, int skillLevel) const
{
    return IsTrainer() ? int(m_rarity) : GetPower(RarityInUse(m_rarity), ascension, level, skillLevel);
}

int HeroDefinition::GetPower(const LevelingParams& levelingParams, int ascension, int level, int skillLevel) const
{
    return IsTrainer() ? int(m_rarity)
                       : GetPower(NeedRow(levelingParams.GetRarityDef(m_rarity), engine::EnumText(m_rarity)), ascension, level, skillLevel);
}

void HeroDefinition::GetMaxStats(int& attack, int& defence, int& health) const
{
    const RarityDefinition& rarity = RarityInUse(m_rarity);
    const int ascension = rarity.GetMaxAscension();
    // With max levels 10 and 20 this is ascension 1 at level 20.
    const int level = rarity.m_maxLevelPerAscension.at(ascension);
    attack = GetAttackStat(ascension, level);
    defence = GetDefenceStat(ascension, level);
    health = GetHealthStat(ascension, level);
}

void HeroDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("vehicle_prefab", m_vehicleTemplate);
    serialiser.Serialise("character_prefab", m_characterTemplate);
    serialiser.Serialise("element", m_element);
    serialiser.Serialise("rarity", m_rarity);
    serialiser.Serialise("pref_car_category", m_prefCarCategory);
    serialiser.Serialise("power_range", m_powerRangePerAscension);
    serialiser.Serialise("attack_ranges", m_attackRangePerAscension);
    serialiser.Serialise("defence_ranges", m_defenceRangePerAscension);
    serialiser.Serialise("health_ranges", m_healthRangePerAscension);
    serialiser.Serialise("special_image", m_specialImage);
    serialiser.Serialise("special_effects", m_specialEffects);
    serialiser.Serialise("special_visual", m_specialVisual);
    serialiser.Serialise("special_visual_targets", m_specialVisualTargets);
    serialiser.Serialise("hc_hero_offset", m_heroCardHeroOffset);
    serialiser.Serialise("hc_combined_offset", m_heroCardCombinedOffset);
    serialiser.Serialise("mana_speed", m_manaSpeedDescription);
    serialiser.Serialise("mana_speed_val", m_manaSpeed);
    serialiser.Serialise("min_campaign", m_minCampaignMission);
    serialiser.Serialise("summon_types", m_summonTypes);
    if (serialiser.IsWriting()) serialiser.Serialise("tile_factor", m_tileFactor);
}
