#pragma once
// What the levels of a car cost and open.
#include "gamedata/heroes/CarDefinition.h"
#include "gamedata/heroes/CarLevelDefinition.h"
#include <optional>

namespace CarGrowth {

int GetSlotOpenedAt(const CarDefinition& car, const CarLevelDefinition& levels, int level); // -1 when none is
// Of reaching that level, with the components for a slot that opens there; none beyond the last one.
std::optional<ResourceCollection> GetCost(const CarDefinition& car, const CarLevelDefinition& levels, int level);
bool IsAllowed(int carLevel, int scrapyardLevel); // to grow further. The scrapyard is at -1 until it is built.

}
