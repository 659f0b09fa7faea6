#pragma once
// What a component on an item of a list implements to get the item's data.
#include "engine/core/Value.h"

namespace engine {
class SceneObject;
}

namespace ZT {

class IGridPopulatorItem {
public:
    virtual void OnInitItem(const engine::Value& data) = 0;
    static void InitAll(engine::SceneObject& item, const engine::Value& data); // those on the object

protected:
    ~IGridPopulatorItem() = default;
};

}
