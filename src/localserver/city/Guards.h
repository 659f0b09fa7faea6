#pragma once
// The five who guard somebody's garage in a clan's war, as the game hears of them: how much each can take, and what he is worth.
#include "engine/core/Value.h"
#include <vector>

namespace Guards {

// Of heroes and cars as a roster has them, with an "i" each, by place; {} for an empty one.
engine::Value Post(const engine::Value& heroes, const engine::Value& cars);
int PowerOf(const engine::Value& team); // as the game counts it

// By what each of them has taken so far
int PointsLeft(const engine::Value& hero, int damage); // a part goes with his health, the rest when he falls
double StrengthLeft(const engine::Value& team, const engine::Value& damage);
bool AreDown(const engine::Value& team, const engine::Value& damage);

// What an attack by itself does to them: how strong it is, as a team's power.
std::vector<int> Fight(double strength, const engine::Value& team, const engine::Value& damage);

}
