#pragma once
// A line of one colour around the graphic on its object. Letters have a sharp one of their own; other shapes are drawn anew around
// themselves.
#include "engine/core/Vectors.h"
#include "engine/ui/canvas/MeshEffect.h"

namespace engine {

class OutlineEffect : public MeshEffect {
public:
    Color GetColor() const { return m_color; }
    void SetColor(Color color);
    float Width() const { return m_width; }
    void SetWidth(float width);
    void Modify(UiMesh& mesh) override;

private:
    Color m_color{0, 0, 0, 1};
    float m_width = 3;
    static const bool g_described;
};

}
