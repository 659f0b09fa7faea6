#pragma once
// What lies in a tile: a colour, and what else it does when it breaks.
#include "engine/core/Vectors.h"
#include "gamedata/GameEnums.h"
#include <array>

NAMED_ENUM(eTileSpecial, None, Bomb, Gem)
NAMED_ENUM(eTileBuff, None, ExtraDamage, ExtraMana)

class Cell {
public:
    using eSpecial = eTileSpecial;
    using eTileBuff = ::eTileBuff;

    static constexpr std::array<eElement, 5> ALL_COLOURS{eElement::Red, eElement::Green, eElement::Blue, eElement::Purple,
                                                         eElement::Yellow};

    eSpecial m_special = eSpecial::None;
    eSpecial m_pendingState = eSpecial::None; // what it becomes when the board is refilled
    eTileBuff m_tileBuff = eTileBuff::None;

    bool IsEmpty() const { return m_tileColor == eElement::Empty; }
    eElement TileColor() const { return m_tileColor; }
    void SetTileColor(eElement colour); // remembers the one that it had
    eElement LastTileColor() const { return m_lastTileColor; }
    void SetTile(eElement colour) { m_tileColor = colour; } // does not
    void SetRandomTile();
    int GetSpriteIndex() const { return int(m_tileColor) + 5 * int(m_special); } // the five colours plain, as bombs, as gems

    // Who beats whom: red green, green blue, blue red, and purple and yellow each other. For the five colours only.
    static eElement GetStrongToAttack(eElement colour); // what it beats
    static eElement GetWeakToAttack(eElement colour);   // what it does little to
    static eElement GetStrongToDefend(eElement colour); // what does little to it
    static eElement GetWeakToDefend(eElement colour);   // what beats it
    static engine::Color GetColor(eElement colour);     // to tell them apart in tools

private:
    eElement m_tileColor = eElement::Red, m_lastTileColor = eElement::Red;
};
