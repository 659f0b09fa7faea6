#pragma once
// Gems in place of waiting: who hasn't enough is told so, everybody else is asked first.
#include "app/GameManager.h"

namespace SkipWait {
// Only a yes is heard, with the price that was asked. What else will have to be paid in gems counts for whether it can be afforded.
void Ask(GameManager::eCantAffordReasons reason, int gems, engine::Action<int> pay, int otherGems = 0);
}
