/*
 * Passes an effect's change on to the graphics beside it, which then rebuild their meshes.
 */
#include "engine/ui/canvas/MeshEffect.h"
#include "engine/ui/canvas/Graphic.h"

namespace engine {

void MeshEffect::MarkChanged()
{
    for (const auto& component : Owner().Components())
        if (auto* graphic = dynamic_cast<Graphic*>(component.get())) graphic->MarkChanged();
}

}
