#pragma once
// Chooses a swap as a good player does: who looks at colours, at who strikes next or strikes back, and at longer lines.
#include "battle/actors/ActorBuffs.h"
#include "battle/board/TilePoint.h"
#include <optional>
#include <utility>

std::optional<std::pair<TilePoint, TilePoint>> FindGoodSwap(); // none when nothing lines up
float Softness(const ActorBuffs& enemy);                       // how much of a hit its armour lets through
