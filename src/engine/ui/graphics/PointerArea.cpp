/*
 * Makes the type known by its name, without properties of its own.
 */
#include "engine/ui/graphics/PointerArea.h"
#include "engine/core/Describe.h"

namespace engine {

const bool PointerArea::g_described = Describe<PointerArea>("PointerArea");

}
