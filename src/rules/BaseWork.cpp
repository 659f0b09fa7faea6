/*
 * Works out how much the base can store and how much its farms and workshops have made after some
 * time. Storage is what the stronghold holds plus the room in each store, summed by SumRoom from
 * the level tables. The amounts made are rounded down to whole units and bounded before they
 * become an int.
 */
#include "rules/BaseWork.h"
#include "foundation/maths/MathUtils.h"
#include "gamedata/base/BaseParams.h"
#include <cmath>

// An int ends at 2147483647, and casting a larger float is undefined, so results are held to this
// bound first.
static constexpr float MOST = 1e9f; // that a whole number can hold

eBuildingType BaseWork::GetStore(eResourceType resource)
{
    switch (resource) {
    case eResourceType::cash: return eBuildingType::cash_store;
    case eResourceType::metal: return eBuildingType::metal_store;
    case eResourceType::recruits: return eBuildingType::recruits_store;
    case eResourceType::cubes: return eBuildingType::scrapyard;
    default: return eBuildingType::NUM;
    }
}

template <class Level> static int SumRoom(const Rows<Level>& table, int Level::* room, const std::vector<int>& levels)
{
    int sum = 0;
    // Levels -1, 0 and 12 with a table of ten rows add nothing, row 0 and row 9. The sign is
    // tested before the cast, as -1 would turn into a huge size_t and pick the last row.
    for (const int level : levels)
        if (level >= 0 && !table.empty()) sum += *table[std::min(size_t(level), table.size() - 1)].*room;
    return sum;
}

int BaseWork::GetRoom(const StoreDefinition& store, const std::vector<int>& levels)
{
    return SumRoom(store.m_levels, &StoreDefinition::Level::m_capacity, levels);
}

int BaseWork::GetStorage(eResourceType resource, const std::vector<int>& storeLevels)
{
    const BaseParams& base = *BaseParams::Instance();
    const StrongholdDefinition& without = base.m_stronghold;
    switch (resource) {
    case eResourceType::cash: return without.m_cashStorage + GetRoom(base.m_cashStore, storeLevels);
    case eResourceType::metal: return without.m_metalStorage + GetRoom(base.m_metalStore, storeLevels);
    case eResourceType::recruits: return without.m_recruitStorage + GetRoom(base.m_recruitStore, storeLevels);
    case eResourceType::cubes:
        return without.m_cubeStorage + SumRoom(base.m_scrapyard.m_levels, &ScrapyardDefinition::ScrapyardLevel::m_storage, storeLevels);
    // Stands for no limit; adding to it would overflow.
    default: return std::numeric_limits<int>::max();
    }
}

int BaseWork::GetFarmed(const FarmDefinition::Level& level, double seconds)
{
    // At 100 an hour, 1800 seconds give 50. Seconds below zero give a negative amount, whereas
    // GetMade stops at 0.
    const float farmed = std::floor(ZT::MathUtils::SecondsToHours(float(seconds)) * level.m_farmRate);
    return int(std::clamp(farmed, -MOST, float(level.m_capacity)));
}

int BaseWork::GetMade(int timeForOne, double seconds)
{
    // Keeps the division below from a zero. With 60 seconds for one, 150 seconds make 2.
    if (timeForOne <= 0) return int(MOST);
    return int(std::clamp(std::floor((1.f / float(timeForOne)) * float(seconds)), 0.f, MOST));
}

int BaseWork::GetBuilders(bool isVip) { return isVip ? 2 : 1; }
