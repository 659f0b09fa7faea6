#pragma once
// Puts the data of a list's item into the dictionary on its object: an object of values, of which the dictionary takes what it declares.
#include "engine/core/Component.h"
#include "ui/lists/IGridPopulatorItem.h"

namespace ZT {

class SimpleUIGridPopulatorItem : public engine::Component, public IGridPopulatorItem {
public:
    void OnInitItem(const engine::Value& data) override;

private:
    static const bool g_described;
};

}
