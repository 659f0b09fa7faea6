/*
 * Turns the growth of whatever is fed into cash, experience and a chance for the special. XpClimb
 * finds the level from rarity, ascension and experience, and the tables of the rarity are then
 * read at that level. Costs use the level within the ascension, while the experience given uses
 * all levels climbed so far.
 */
#include "rules/Feeding.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "rules/XpClimb.h"
#include <cmath>

namespace Feeding {

static int GetLevel(const Grown& one) { return XpClimb(&one.m_rarity, one.m_ascension, one.m_xp).m_level; }
static int GetEquipmentLevel(const Grown& item) // from 0
{
    return XpClimb(&item.m_rarity, item.m_ascension, item.m_xp).EquipmentLevel() - 1;
}

int GetHeroCost(const Grown& hero) { return hero.m_rarity.GetFeedCost(GetLevel(hero)); }
int GetEquipmentCost(const Grown& item) { return item.m_rarity.GetFeedCost(GetEquipmentLevel(item)); }

static int WithColourBonus(int power, bool isSameColour)
{
    if (!isSameColour) return power;
    // A power of 150 with a bonus of 20 percent gives 30 more, so 180. The clamp comes before the
    // cast, which is undefined for a float too large for an int.
    const float bonus = std::nearbyint(LevelingParams::Instance()->m_xpFeedPowerSameColorBonus * float(power) / 100);
    return power + int(std::clamp(bonus, -1e9f, 1e9f));
}

static int GetXp(const Grown& fed, int level, bool isSameColour)
{
    // With 20 levels before this ascension and level 5 in it, the power is read at 25.
    const int levels = XpClimb::GetLevelsBefore(fed.m_rarity, fed.m_ascension) + level;
    return WithColourBonus(fed.m_rarity.GetFeedPower(levels), isSameColour);
}

int GetHeroXp(const Grown& fed, bool isTrainer, bool isSameColour)
{
    return isTrainer ? WithColourBonus(fed.m_rarity.m_xpFeedPowerTrainer, isSameColour) : GetXp(fed, GetLevel(fed), isSameColour);
}
int GetEquipmentXp(const Grown& fed, bool isSameColour) { return GetXp(fed, GetEquipmentLevel(fed), isSameColour); }

static bool IsFullyGrown(const HeroDefinition& hero, int ascension, int xp)
{
    const auto rarity = LevelingParams::Instance()->GetRarityDef(hero.m_rarity);
    // A rarity without data counts as fully grown, which also keeps the null pointer from being
    // used.
    return !rarity || (ascension >= rarity->GetMaxAscension() && XpClimb(rarity.get(), ascension, xp).m_passedAll);
}

int GetSpecialChance(const HeroDefinition& hero, int ascension, int xp, const Rows<HeroDefinition>& feeders)
{
    const LevelingParams& leveling = *LevelingParams::Instance();
    int chance = 0;
    for (const auto& feeder : feeders) {
        if (!feeder) continue; // the tables don't know everybody any more
        const int perStar =
            feeder->m_element == hero.m_element ? leveling.m_specialSkillChanceOnColor : leveling.m_specialSkillChanceOffColor;
        // The same hero gives its own fixed chance, whatever its colour or rarity. Otherwise
        // rarity 2 counts three times: 5 for each star makes 15.
        chance += feeder->m_id == hero.m_id ? leveling.m_specialSkillChanceSameHero : perStar * (int(feeder->m_rarity) + 1);
    }
    return IsFullyGrown(hero, ascension, xp) ? chance * leveling.m_specialSkillChanceMaxLevelMultiplier : chance;
}

int GetLeastBonus(int percentBefore)
{
    // After 50 percent and with an increase of 10, the next spin gives at least 60, even on a
    // segment of 25.
    return percentBefore > 0 ? percentBefore + LevelingParams::Instance()->m_minBonusXpPercentIncrease : 0;
}
int GetBonus(const LevelingParams::BonusXpChance& segment, int least) { return std::max(segment.m_percent, least); }

}
