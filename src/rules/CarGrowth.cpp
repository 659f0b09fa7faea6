/*
 * Answers what a car's next level costs, what it opens, how strong the car is and whether the
 * scrapyard lets it grow. Levels count from 0 here, and a slot's place in m_unlockLevels is also
 * its place in the car's m_buffSlots.
 */
#include "rules/CarGrowth.h"
#include "engine/core/Vectors.h"
#include "gamedata/base/BaseParams.h"
#include "gamedata/heroes/BuffSlotDefinition.h"
#include "gamedata/heroes/CarParams.h"

int CarGrowth::GetSlotOpenedAt(const CarDefinition& car, const CarLevelDefinition& levels, int level)
{
    // With unlock levels 5, 10 and 15, level 10 gives slot 1. A car with only one slot gets -1
    // there, as it has nothing to open.
    const auto opened = std::ranges::find(levels.m_unlockLevels, level);
    const size_t slot = size_t(opened - levels.m_unlockLevels.begin());
    return opened != levels.m_unlockLevels.end() && slot < car.m_buffSlots.size() ? int(slot) : -1;
}

std::optional<ResourceCollection> CarGrowth::GetCost(const CarDefinition& car, const CarLevelDefinition& levels, int level)
{
    if (level >= levels.GetNumLevels()) return {};
    // A copy, so the slot's components are added to this price and not to the table.
    ResourceCollection cost = levels.m_levelCosts.at(size_t(level));
    if (const int slot = GetSlotOpenedAt(car, levels, level); slot >= 0)
        cost.AddResource(car.m_buffSlots[size_t(slot)].m_componentId, car.m_buffSlots[size_t(slot)].m_numComsRequired);
    return cost;
}

float CarGrowth::GetShare(const CarLevelDefinition* levels, int level)
{
    // Of 11 levels, level 5 gives 0.5. With a single level the divisor would be 0, so the share is
    // 0.
    return levels && levels->GetNumLevels() > 1 ? std::clamp(float(level) / float(levels->GetNumLevels() - 1), 0.f, 1.f) : 0;
}

int CarGrowth::GetPower(const CarDefinition& car, int level, int levelNow)
{
    const auto levels = CarParams::Instance()->GetCarLevelDef(car.m_rarity);
    int power = int(std::floor(engine::Lerp(float(car.m_powerMin), float(car.m_powerMax), GetShare(levels.get(), level))));
    // Slots go by levelNow, so a look at a higher level raises the base power but doesn't count
    // components still locked.
    for (int slot = 0; levels && slot < std::min(levels->GetNumBuffSlots(), int(car.m_buffSlots.size())); ++slot)
        if (levels->IsSlotUnlocked(slot, levelNow))
            if (const auto component = CarParams::Instance()->GetCarComponentDef(car.m_buffSlots[size_t(slot)].m_componentId))
                power += component->m_power;
    return power;
}

bool CarGrowth::IsAllowed(int carLevel, int scrapyardLevel)
{
    const auto& levels = BaseParams::Instance()->m_scrapyard.m_levels;
    if (scrapyardLevel < 0 || levels.empty()) return false;
    // With a maximum of 10, a car at 9 may still grow and one at 10 may not.
    return carLevel < levels[std::min(size_t(scrapyardLevel), levels.size() - 1)]->m_maxCarLevel;
}
