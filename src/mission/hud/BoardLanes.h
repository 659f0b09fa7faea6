#pragma once
// Along the upper edge of the board: which columns reach which enemy. While a tile is chosen, its lane lights up in the tile's colour. Its
// children are the lanes, as wide as their columns.
#include "engine/core/Component.h"
#include "gamedata/GameEnums.h"
#include <vector>

class BoardLanes : public engine::Component {
public:
    void LateUpdate() override;

private:
    struct Lane {
        int m_first = 0, m_last = -1;              // columns; none
        eElement m_colour = eElement::Empty;       // of the enemy
        eElement m_chosenColour = eElement::Empty; // of the tile
        bool operator==(const Lane&) const = default;
    };
    void Show(size_t index, const Lane& lane);
    std::vector<Lane> m_lanes; // as they are shown
    static const bool g_described;
};
