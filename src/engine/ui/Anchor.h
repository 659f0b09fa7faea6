#pragma once
// The nine places at which texts and groups of children can be lined up in a rectangle.
#include "engine/core/Enum.h"
#include "engine/core/Vectors.h"

namespace engine {

enum class eAnchor : uint8_t { TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight };
ENUM_NAMES(eAnchor, TopLeft, Top, TopRight, Left, Centre, Right, BottomLeft, Bottom, BottomRight);

// 0, 0.5 or 1 from the left and from the bottom.
constexpr Vector2 Fraction(eAnchor anchor) { return {float(int(anchor) % 3) / 2, 1 - float(int(anchor) / 3) / 2}; }

}
