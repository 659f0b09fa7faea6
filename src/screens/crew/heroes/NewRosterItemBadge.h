#pragma once
// Counts the heroes and cars that the player hasn't looked at yet. It stands on whatever leads to them.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"

class NewRosterItemBadge : public engine::Component {
public:
    enum class eItemType { HEROES, CARS, BOTH };
    void Refresh();
    void OnEnable() override { Refresh(); }

private:
    eItemType m_itemType = eItemType::BOTH;
    static const bool g_described;
};
ENUM_NAMES(NewRosterItemBadge::eItemType, HEROES, CARS, BOTH)
