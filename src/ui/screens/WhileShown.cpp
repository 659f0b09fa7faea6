#include "ui/screens/WhileShown.h"
#include "engine/core/SceneObject.h"
#include "ui/screens/FELayer.h"
#include "ui/screens/FEScreen.h"
#include <stdexcept>

namespace ZT {

Visit& VisitOf(const engine::Component& component)
{
    for (engine::Ref<engine::SceneObject> object = &component.Owner(); object; object = object->Parent()) {
        if (const engine::Ref<FELayer> layer = object->Get<FELayer>()) return layer->CurrentVisit();
        if (const engine::Ref<FEScreen> screen = object->Get<FEScreen>()) return screen->CurrentVisit();
    }
    throw std::logic_error(component.Name() + " is on no screen");
}

}
