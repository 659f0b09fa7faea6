#pragma once
// How many heroes, and how many cars, a player has room for.
#include "gamedata/heroes/LevelingParams.h"

namespace RosterPlaces {

inline constexpr int IN_A_PACK = 5; // that gems buy
inline int Get(int playerLevel, int bought) { return LevelingParams::Instance()->GetRosterCapacity(playerLevel) + bought; }

}
