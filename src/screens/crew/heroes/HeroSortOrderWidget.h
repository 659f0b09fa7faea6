#pragma once
// Chooses the order of a list of heroes or cars. The player's choice is kept, for all lists of that kind.
//
// A screen adds its list's refresh to m_sortOrderchangedEvent when it wakes, and calls Refresh when it comes in: that fills the list.
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include "player/roster/RosterData.h"

namespace ZT {
class Variables;
}

class HeroSortOrderWidget : public engine::Component {
public:
    using eSortOrder = RosterData::eSortOrder;
    eSortOrder SortOrder = eSortOrder::POWER;
    bool IsHeroes = true; // else cars
    engine::Event<> m_sortOrderchangedEvent;

    void Refresh(); // to the order that was chosen last
    void Show();    // or hide it
    void SortByPower() { SortBy(eSortOrder::POWER); }
    void SortByRarity() { SortBy(eSortOrder::RARITY); }
    void SortByElement() { SortBy(eSortOrder::ELEMENT); }
    void SortByName() { SortBy(eSortOrder::NAME); }
    void SortBy(eSortOrder order);
    const char* SortOrderPrefId() const { return IsHeroes ? "HeroSortOrder" : "CarSortOrder"; }

    void Awake() override;

private:
    void SetOpen(bool isOpen);
    ZT::Variables& Dictionary();
    engine::Ref<ZT::Variables> m_dd;
    static const bool g_described;
};
