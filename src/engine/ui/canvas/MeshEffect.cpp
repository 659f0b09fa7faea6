#include "engine/ui/canvas/MeshEffect.h"
#include "engine/ui/canvas/Graphic.h"

namespace engine {

void MeshEffect::MarkChanged()
{
    for (const Ref<Graphic>& graphic : Owner().GetAll<Graphic>()) graphic->MarkChanged();
}

}
