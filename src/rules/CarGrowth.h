#pragma once
// What the levels of a car cost and open, and how strong they make it.
#include "gamedata/heroes/CarDefinition.h"
#include "gamedata/heroes/CarLevelDefinition.h"
#include <optional>

namespace CarGrowth {

int GetSlotOpenedAt(const CarDefinition& car, const CarLevelDefinition& levels, int level); // -1 when none is
// Of reaching that level, with the components for a slot that opens there; none beyond the last one.
std::optional<ResourceCollection> GetCost(const CarDefinition& car, const CarLevelDefinition& levels, int level);
float GetShare(const CarLevelDefinition* levels, int level); // from 0 at the first to 1 at the top level
// As it would be at that level, with the components that it has by now.
int GetPower(const CarDefinition& car, int level, int levelNow);
bool IsAllowed(int carLevel, int scrapyardLevel); // to grow further. The scrapyard is at -1 until it is built.

}
