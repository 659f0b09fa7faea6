#pragma once
// Shows what is new one after the other, heroes first: a card for each visit of its state, which "ON_HERO_CARD" or "ON_EQUIPMENT_CARD" leaves.
// When none is left it sends "ON_BACK".
#include "engine/graph/GraphAction.h"
#include "player/items/EquipmentData.h"
#include "player/roster/RosterData.h"

namespace Match3 {

class SummonRevealAction : public engine::GraphAction {
public:
    // In place of those that still wait.
    static void AddHeroes(RosterData::Heroes heroes);
    static void AddEquipment(EquipmentData::Items items);

private:
    void OnEnter() override;
    static const bool g_described;
};

}
