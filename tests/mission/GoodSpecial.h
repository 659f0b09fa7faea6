#pragma once
// Chooses a special as a good player does: who heals waits for wounds, and who strikes waits until those he would hit are soft and many.
#include "battle/actors/BattleActor.h"

BattleActor* FindGoodSpecial(bool isLastWave); // none when it is better to wait; selects whom it should hit
