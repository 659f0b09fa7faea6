#pragma once
// A place on the board: the column from the left and the row from the top, both from 0.
#include <fmt/core.h>
#include <string>

struct TilePoint {
    int x = 0, y = 0;

    constexpr bool operator==(const TilePoint&) const = default;
    constexpr TilePoint operator+(TilePoint other) const { return {x + other.x, y + other.y}; }
    std::string ToText() const { return fmt::format("({}, {})", x, y); }
};
