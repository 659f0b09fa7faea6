#pragma once
// Makes the quads of the shapes that panels, buttons and labels are built from.
#include "engine/core/Curve.h"
#include "engine/picture/UiVertex.h"
#include <vector>

namespace engine {

struct UiBox {
    Rect m_rect;
    float m_radius = 0; // at most half of the shorter side
    float m_rim = 0;
    Color m_top = Color::White(), m_bottom = Color::White();
    Color m_rimColor = Color::Clear();
};

void AddBox(std::vector<UiVertex>& vertices, const UiBox& box);
void AddPicture(std::vector<UiVertex>& vertices, const UiBox& box, Rect uv = {0, 0, 1, 1});
void AddShadow(std::vector<UiVertex>& vertices, const UiBox& box, float blur); // its colour is m_top; the blur reaches outside the box
// A box filled from the bottom (time 0) to the top by a gradient.
void AddGradientBox(std::vector<UiVertex>& vertices, const UiBox& box, const Gradient& gradient);
void AddLine(std::vector<UiVertex>& vertices, Vector2 from, Vector2 to, float width, Color color);

}
