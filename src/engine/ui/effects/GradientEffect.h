#pragma once
// Colours the graphic on its object from the bottom (time 0) to the top (time 1).
#include "engine/core/Curve.h"
#include "engine/ui/canvas/MeshEffect.h"

namespace engine {

class GradientEffect : public MeshEffect {
public:
    const Gradient& GetGradient() const { return m_gradient; }
    void SetGradient(Gradient gradient);
    void Modify(UiMesh& mesh) override;

private:
    Gradient m_gradient;
    static const bool g_described;
};

}
