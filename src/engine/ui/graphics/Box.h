#pragma once
// The panel of the look: round corners, a rim inside the edge, a shade from top to bottom.
#include "engine/ui/canvas/Graphic.h"

namespace engine {

class Box : public Graphic {
public:
    float Radius() const { return m_radius; }
    void SetRadius(float radius);
    Color RimColor() const { return m_rimColor; }
    void SetRimColor(Color color);
    Color BottomColor() const { return m_bottom; } // the upper one is its colour; a clear one stands for the same as above
    void SetBottomColor(Color color);

protected:
    void Populate(UiMesh& mesh) override;

private:
    float m_radius = 0, m_rim = 0, m_shadow = 0, m_shadowDrop = 0;
    Color m_bottom = Color::Clear(), m_rimColor = Color::Clear(), m_shadowColor{0, 0, 0, 0.5f};
    static const bool g_described;
};

}
