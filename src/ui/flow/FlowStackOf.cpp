/*
 * Looks upwards from an object for a screen, then for a layer, and gives its stack name or an
 * empty one.
 */
#include "ui/flow/FlowStackOf.h"
#include "engine/core/SceneObject.h"
#include "ui/screens/FELayer.h"
#include "ui/screens/FEScreen.h"

namespace ZT {

std::string FlowStackOf(const engine::SceneObject& object)
{
    if (const engine::Ref<FEScreen> screen = object.GetAbove<FEScreen>()) return screen->StackName();
    const engine::Ref<FELayer> layer = object.GetAbove<FELayer>();
    return layer ? layer->StackName() : "";
}

}
