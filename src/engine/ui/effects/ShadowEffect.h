#pragma once
// Draws the graphic on its object a second time below itself, in the shadow's colour and a little aside.
#include "engine/core/Vectors.h"
#include "engine/ui/canvas/MeshEffect.h"

namespace engine {

class ShadowEffect : public MeshEffect {
public:
    Color GetColor() const { return m_color; }
    void SetColor(Color color);
    Vector2 Distance() const { return m_distance; }
    void SetDistance(Vector2 distance);
    void Modify(UiMesh& mesh) override;

private:
    Color m_color{0, 0, 0, 0.5f};
    Vector2 m_distance{2, -4};
    static const bool g_described;
};

}
