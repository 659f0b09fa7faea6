#pragma once
// What heroes and equipment learn from others that are fed to them, and what each of those costs.
#include "gamedata/heroes/LevelingParams.h"

struct HeroDefinition;

namespace Feeding {

// A hero or a piece of equipment, as far as it has grown.
struct Grown {
    const RarityDefinition& m_rarity;
    int m_ascension = 0, m_xp = 0;
};
int GetHeroCost(const Grown& hero); // cash for each that it is fed
int GetEquipmentCost(const Grown& item);
int GetHeroXp(const Grown& fed, bool isTrainer, bool isSameColour); // what it gives
int GetEquipmentXp(const Grown& fed, bool isSameColour);

// How likely the hero's special rises, in percent. More than 100 is certain too.
int GetSpecialChance(const HeroDefinition& hero, int ascension, int xp, const Rows<HeroDefinition>& feeders);

// The wheel that is spun afterwards: what a segment shows is what it gives. A further spin gives more than the one before.
int GetLeastBonus(int percentBefore); // 0 before the first spin
int GetBonus(const LevelingParams::BonusXpChance& segment, int least);

}
