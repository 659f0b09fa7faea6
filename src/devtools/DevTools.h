#pragma once
// What developers have and players don't: the panel over the running game with its sections, and simulations of battles.
#include "engine/core/World.h"
#include <string>
#include <vector>

namespace DevTools {

// Before its first frame. A battle is played as soon as the player is at home: "MISSION:WAVE:CREW" or "raid:PLACE:CREW:RIVALS", where crews are
// named by their rarity and whatever is left out is the usual. "hero_test:NAME:BATTLES" and "titan_test:NAME:BATTLES" show simulations there.
void AddTo(engine::World& world, const std::string& battle = {}); // throws when there is no such battle
bool IsInBattle();                                                // and the board is there
// What the program was started with: "simulate" and what Simulations::Run takes. False when it is something else.
bool Simulate(const std::vector<std::string>& words);

}
