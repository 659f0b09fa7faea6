#pragma once
// The switch by which a canvas catches pointers: while it is disabled the canvas stays drawn, but pointers pass through.
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"
#include <vector>

namespace engine {

class Canvas;
class Graphic;

class CanvasRaycaster : public Component {
public:
    Canvas* GetCanvas() const;
    Scratch<Ref<Graphic>> Raycast(Vector2 point) const; // what catches pointers there, the topmost first

private:
    static const bool g_described;
};

}
