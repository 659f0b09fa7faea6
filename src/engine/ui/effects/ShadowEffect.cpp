/*
 * Copies everything that the mesh holds when Modify runs, letters included, moves the copy by the
 * distance, recolours it and puts it before the originals, so that it is drawn first.
 */
#include "engine/ui/effects/ShadowEffect.h"
#include "engine/core/Describe.h"
#include "engine/core/Scratch.h"
#include "engine/ui/canvas/Graphic.h"

namespace engine {

void ShadowEffect::SetColor(Color color)
{
    if (std::exchange(m_color, color) != color) MarkChanged();
}

void ShadowEffect::SetDistance(Vector2 distance)
{
    if (std::exchange(m_distance, distance) != distance) MarkChanged();
}

void ShadowEffect::Modify(UiMesh& mesh)
{
    // A vector can't take a range of itself in insert, so the copy has to be apart from the mesh.
    Scratch<UiVertex> below(mesh.m_vertices);
    for (UiVertex& vertex : below) {
        vertex.m_position += m_distance;
        // Alphas multiply: a shadow of 0.5 under a vertex of 0.5 gets 0.25.
        vertex.m_color = m_color.WithAlpha(m_color.a * Color(vertex.m_color).a);
        vertex.m_rimColor = m_color.WithAlpha(m_color.a * Color(vertex.m_rimColor).a);
    }
    mesh.m_vertices.insert(mesh.m_vertices.begin(), below.begin(), below.end());
}

const bool ShadowEffect::g_described = Describe<ShadowEffect>("ShadowEffect")
                                           .Property<&ShadowEffect::GetColor, &ShadowEffect::SetColor>("color")
                                           .Property<&ShadowEffect::Distance, &ShadowEffect::SetDistance>("distance");

}
