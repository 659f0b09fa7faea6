#pragma once
// Chooses a swap as a good player does: who looks at colours, at who strikes next, and at longer lines.
#include "battle/board/TilePoint.h"
#include <optional>
#include <utility>

std::optional<std::pair<TilePoint, TilePoint>> FindGoodSwap(); // none when nothing lines up
