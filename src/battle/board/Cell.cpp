#include "battle/board/Cell.h"
#include "battle/around/BattleMission.h"

using enum eElement;

// By colour
static constexpr std::array BEATS{Green, Blue, Red, Yellow, Purple};
static constexpr std::array IS_WEAK_AGAINST{Blue, Red, Green, Purple, Yellow};

static eElement Find(const std::array<eElement, 5>& map, eElement colour) { return eElement(std::ranges::find(map, colour) - map.begin()); }

eElement Cell::GetStrongToAttack(eElement colour) { return BEATS.at(size_t(colour)); }
eElement Cell::GetWeakToAttack(eElement colour) { return IS_WEAK_AGAINST.at(size_t(colour)); }
eElement Cell::GetStrongToDefend(eElement colour) { return Find(IS_WEAK_AGAINST, colour); }
eElement Cell::GetWeakToDefend(eElement colour) { return Find(BEATS, colour); }

engine::Color Cell::GetColor(eElement colour)
{
    switch (colour) {
    case Red: return {1, 0, 0};
    case Green: return {0, 1, 0};
    case Blue: return {0, 0, 1};
    case Purple: return {1, 0, 1};
    case Yellow: return {1, 0.92f, 0.016f};
    default: return {0, 0, 0};
    }
}

void Cell::SetTileColor(eElement colour)
{
    if (!IsEmpty()) m_lastTileColor = m_tileColor;
    m_tileColor = colour;
}

void Cell::SetRandomTile() { m_tileColor = BattleMission::Current().GetRandomTileColour(); }
