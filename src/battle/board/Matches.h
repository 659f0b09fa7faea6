#pragma once
// Finds what lines up on a grid of colours. It knows nothing of tiles, so a swap can be tried without making it.
#include "battle/board/TilePoint.h"
#include "engine/core/Scratch.h"
#include "gamedata/GameEnums.h"
#include <span>

struct ColourGrid {
    int m_width = 0, m_height = 0;
    engine::Scratch<eElement> m_colours; // column by column, each from the top

    ColourGrid(int width, int height) : m_width(width), m_height(height) { m_colours.assign(size_t(width * height), eElement::Empty); }
    eElement& At(TilePoint p) { return m_colours[size_t(p.x * m_height + p.y)]; }
    eElement At(TilePoint p) const { return m_colours[size_t(p.x * m_height + p.y)]; }
    bool Has(TilePoint p) const { return p.x >= 0 && p.y >= 0 && p.x < m_width && p.y < m_height; }
    bool HasMatch() const;
    bool IsInMatch(TilePoint p) const;
};

// Tiles that go together, each once, in the order in which they were found.
class MatchSet {
public:
    struct Tile {
        TilePoint m_point;
        eElement m_colour;
    };
    void Add(TilePoint point, eElement colour)
    {
        if (!Contains(point)) m_tiles.push_back({point, colour});
    }
    bool Contains(TilePoint point) const;
    bool IsEmpty() const { return m_tiles.empty(); }
    auto begin() const { return m_tiles.begin(); }
    auto end() const { return m_tiles.end(); }
    size_t Size() const { return m_tiles.size(); }
    int CountMatches() const; // groups of one colour that have three in a line

private:
    engine::Scratch<Tile> m_tiles;
};

// Straight lines of tiles. One that shares two tiles with another is a part of it; lines that cross stay two.
using MatchRun = engine::Scratch<TilePoint>;
using MatchRuns = engine::Scratch<MatchRun>;

// All lines of three and more of one colour: upright ones first, column by column, then row by row.
MatchSet FindMatch(const ColourGrid& grid, MatchRuns* runs = nullptr);
