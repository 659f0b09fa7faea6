#pragma once
// Puts teams of a given strength together for the people of the city, from the game's own heroes and cars.
#include "engine/core/Random.h"
#include "engine/core/Value.h"

// {"team": [{"d", "a", "x", "s"}], "cars": [{"d", "l", "b"}]}: five heroes of five colours, and beside each what he drives; {} for nothing of
// his own. Power is what the game shows for a team. The same dice give the same team.
engine::Value TeamOfPower(int power, engine::Random dice);
int PowerOf(const engine::Value& team); // likewise
