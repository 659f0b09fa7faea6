/*
 * Searches a colour grid for lines of three or more and gathers their tiles. Everything rests on
 * counting equal neighbours from a tile in one direction. FindMatch walks each column and then
 * each row run by run, putting tiles into a set without duplicates and, if asked, each line into a
 * list of runs. CountMatches works later on such a set alone, without the grid.
 */
#include "battle/board/Matches.h"
#include <algorithm>

static constexpr TilePoint RIGHT{1, 0}, DOWN{0, 1};

// How many tiles of its colour follow on it in that direction.
static int CountFrom(const ColourGrid& grid, TilePoint p, TilePoint step)
{
    // The starting point must lie on the grid, as At checks no bounds. Empty places equal each
    // other here, so callers rule them out themselves.
    const eElement colour = grid.At(p);
    int count = 0;
    for (p = p + step; grid.Has(p) && grid.At(p) == colour; p = p + step) ++count;
    return count;
}

bool ColourGrid::IsInMatch(TilePoint p) const
{
    if (At(p) == eElement::Empty) return false;
    // The tile itself isn't counted: one equal neighbour on the left and one on the right give 2,
    // which is a line of three.
    return CountFrom(*this, p, RIGHT) + CountFrom(*this, p, {-1, 0}) >= 2 || CountFrom(*this, p, DOWN) + CountFrom(*this, p, {0, -1}) >= 2;
}

bool ColourGrid::HasMatch() const
{
    // Looking down and right is enough, because the topmost or leftmost tile of a line sees the
    // rest of it.
    for (int x = 0; x < m_width; ++x)
        for (int y = 0; y < m_height; ++y)
            if (At({x, y}) != eElement::Empty && (CountFrom(*this, {x, y}, DOWN) >= 2 || CountFrom(*this, {x, y}, RIGHT) >= 2)) return true;
    return false;
}

bool MatchSet::Contains(TilePoint point) const { return std::ranges::find(m_tiles, point, &Tile::m_point) != m_tiles.end(); }

static bool HasThreeInLine(const MatchRun& group)
{
    const auto has = [&](TilePoint p) { return std::ranges::find(group, p) != group.end(); };
    return std::ranges::any_of(
        group, [&](TilePoint p) { return (has(p + RIGHT) && has(p + RIGHT + RIGHT)) || (has(p + DOWN) && has(p + DOWN + DOWN)); });
}

int MatchSet::CountMatches() const
{
    int count = 0;
    engine::Scratch<Tile> left = m_tiles;
    while (!left.empty()) {
        const eElement colour = left.front().m_colour;
        MatchRun group{left.front().m_point};
        left.erase(left.begin());
        // The group grows while it is walked, so neighbours of neighbours join too. An L of five
        // tiles in one colour ends as one group and counts once.
        for (size_t i = 0; i < group.size(); ++i) {
            // A copy, since push_back below may move the group's storage.
            const TilePoint p = group[i];
            std::erase_if(left, [&](const Tile& tile) {
                const TilePoint q = tile.m_point;
                const bool belongs = tile.m_colour == colour && std::abs(q.x - p.x) + std::abs(q.y - p.y) == 1;
                if (belongs) group.push_back(q);
                return belongs;
            });
        }
        count += HasThreeInLine(group);
    }
    return count;
}

static void FindRun(const ColourGrid& grid, TilePoint& p, TilePoint step, MatchSet& matches, MatchRuns* runs)
{
    // At least 1, so the caller's loop always moves on. For red, red, red, blue it is 3, and p
    // ends on the blue tile, where the next run starts.
    const int length = 1 + CountFrom(grid, p, step);
    const bool isMatch = length >= 3 && grid.At(p) != eElement::Empty;
    if (isMatch && runs) runs->emplace_back();
    for (int i = 0; i < length; ++i, p = p + step) {
        if (isMatch) matches.Add(p, grid.At(p));
        if (isMatch && runs) runs->back().push_back(p);
    }
}

MatchSet FindMatch(const ColourGrid& grid, MatchRuns* runs)
{
    MatchSet matches;
    // Runs are only appended to, so a list that the caller passes in keeps what it held before.
    if (!grid.HasMatch()) return matches;
    for (int x = 0; x < grid.m_width; ++x)
        for (TilePoint p{x, 0}; grid.Has(p);) FindRun(grid, p, DOWN, matches, runs);
    for (int y = 0; y < grid.m_height; ++y)
        for (TilePoint p{0, y}; grid.Has(p);) FindRun(grid, p, RIGHT, matches, runs);
    return matches;
}
