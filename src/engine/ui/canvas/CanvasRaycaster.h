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
    Scratch<Ref<Graphic>> Raycast(Vector2 point) const;                                   // what catches pointers there, the topmost first
    bool HasCaughtSince(double time) const { return IsRunning() || m_stoppedAt >= time; } // unscaled

    void OnDisable() override;

private:
    double m_stoppedAt = -1;
    static const bool g_described;
};

}
