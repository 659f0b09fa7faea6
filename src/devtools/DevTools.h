#pragma once
// What developers have and players don't: the panel over the running game with its sections, and simulations of battles.
#include "engine/core/World.h"
#include <string>
#include <vector>

namespace DevTools {

void AddTo(engine::World& world); // before its first frame
// What the program was started with: "simulate" and what Simulations::Run takes. False when it is something else.
bool Simulate(const std::vector<std::string>& words);

}
