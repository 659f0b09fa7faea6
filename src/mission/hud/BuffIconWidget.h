#pragma once
// One buff in a row of icons.
#include "engine/core/Component.h"
#include "ui/lists/IGridPopulatorItem.h"

class BuffIconWidget : public engine::Component, public ZT::IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override; // the icon's name

private:
    static const bool g_described;
};
