#pragma once
// What developers have and players don't: the panel over the running game with its sections.
#include "engine/core/World.h"

namespace DevTools {

void AddTo(engine::World& world); // before its first frame

}
