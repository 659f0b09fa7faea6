/*
 * Declares the list tile for one car, which keeps the car from its list data so that a later click
 * can use it.
 */
#pragma once
// A car in the garage.
#include "engine/core/Component.h"
#include "player/roster/RosterData.h"
#include "ui/lists/IGridPopulatorItem.h"

namespace ZT {
class Variables;
}

class RosterCarWidget : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;
    void OnClicked();

private:
    engine::Ref<ZT::Variables> m_dd;
    RosterData::CarPtr m_car;
    static const bool g_described;
};
