/*
 * Hands an item's data to those components on its object that can be cast to IGridPopulatorItem.
 */
#include "ui/lists/IGridPopulatorItem.h"
#include "engine/core/SceneObject.h"

namespace ZT {

void IGridPopulatorItem::InitAll(engine::SceneObject& item, const engine::Value& data)
{
    // Index and size are read anew each round, so a component added meanwhile gets the data too.
    for (size_t i = 0; i < item.Components().size(); ++i) { // one may add others
        engine::Component& component = *item.Components()[i];
        if (void* part = component.GetType().Cast(&component, typeid(IGridPopulatorItem)))
            static_cast<IGridPopulatorItem*>(part)->OnInitItem(data);
    }
}

}
