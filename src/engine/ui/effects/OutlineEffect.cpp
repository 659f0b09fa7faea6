/*
 * Puts eight recoloured copies of a graphic's shapes, moved aside in a circle, in front of the
 * originals in the vertex list, so that they are drawn beneath. Letters are left out, because
 * Label reads the width and colour from here and gives them to its font.
 */
#include "engine/ui/effects/OutlineEffect.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/Graphic.h"
#include <numbers>

namespace engine {

void OutlineEffect::SetColor(Color color)
{
    if (std::exchange(m_color, color) != color) MarkChanged();
}

void OutlineEffect::SetWidth(float width)
{
    if (std::exchange(m_width, width) != width) MarkChanged();
}

void OutlineEffect::Modify(UiMesh& mesh)
{
    constexpr int COPIES = 8;
    std::vector<UiVertex> around;
    for (int i = 0; i < COPIES; ++i) {
        // Steps of 45 degrees: with a width of 3 the second copy moves by about (2.1, 2.1).
        const float angle = float(i) * 2 * std::numbers::pi_v<float> / COPIES;
        const Vector2 aside = Vector2{std::cos(angle), std::sin(angle)} * m_width;
        for (UiVertex vertex : mesh.m_vertices) {
            if (vertex.m_shape == eUiShape::Letter) continue;
            vertex.m_position += aside;
            // The vertex keeps its share of the alpha, so a faded graphic has a faded outline and
            // a clear rim stays clear.
            vertex.m_color = m_color.WithAlpha(m_color.a * Color(vertex.m_color).a);
            vertex.m_rimColor = m_color.WithAlpha(m_color.a * Color(vertex.m_rimColor).a);
            around.push_back(vertex);
        }
    }
    // Added only now, since growing the list inside the loop would invalidate its iterators.
    mesh.m_vertices.insert(mesh.m_vertices.begin(), around.begin(), around.end());
}

const bool OutlineEffect::g_described = Describe<OutlineEffect>("OutlineEffect")
                                            .Property<&OutlineEffect::GetColor, &OutlineEffect::SetColor>("color")
                                            .Property<&OutlineEffect::Width, &OutlineEffect::SetWidth>("width");

}
