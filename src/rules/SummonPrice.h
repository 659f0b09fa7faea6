#pragma once
// What calls cost in gems: one, ten or thirty at once. None for any other number.
#include "gamedata/heroes/SummonParams.h"
#include <optional>

inline std::optional<int> GetGems(const SummonParams::SummonDefinition& summon, int count)
{
    switch (count) {
    case 1: return summon.m_costOne;
    case 10: return summon.m_costTen;
    case 30: return summon.m_costThirty;
    default: return {};
    }
}
