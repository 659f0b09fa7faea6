/*
 * Draws a line through points in one of two ways: as separate pieces in one colour, or, when the
 * material has a texture, as a joined band with the texture stretched over the whole length. Fewer
 * than two points draw nothing.
 */
#include "engine/ui/graphics/Polyline.h"
#include "engine/core/Describe.h"
#include "engine/picture/UiShapes.h"

namespace engine {

void Polyline::SetPoints(std::span<const Vector2> points)
{
    m_points.assign(points.begin(), points.end());
    MarkChanged();
}

void Polyline::SetWidth(float width)
{
    if (std::exchange(m_width, width) != width) MarkChanged();
}

void Polyline::Populate(UiMesh& mesh)
{
    mesh.m_texture = GetMaterial() ? GetMaterial()->MainTexture() : nullptr;
    if (mesh.m_texture) return PopulateWithTexture(mesh);
    for (size_t i = 1; i < m_points.size(); ++i) AddLine(mesh.m_vertices, m_points[i - 1], m_points[i], m_width, m_color);
}

// Neighbouring pieces share their edge, so that the texture goes round the corners without gaps.
void Polyline::PopulateWithTexture(UiMesh& mesh) const
{
    float length = 0;
    for (size_t i = 1; i < m_points.size(); ++i) length += (m_points[i] - m_points[i - 1]).Length();
    // Without length there is nothing to divide by. This also sends an empty list away before the
    // last index is worked out below.
    if (length <= 0) return;
    auto across = [this](size_t i) {
        // The direction goes from the point before to the point after, or to the point itself at
        // an end. Through (0, 0), (10, 0) and (10, 10) with a width of 4, the middle point gets
        // (-1.4, 1.4).
        const Vector2 way = m_points[std::min(i + 1, m_points.size() - 1)] - m_points[i > 0 ? i - 1 : 0];
        const float size = way.Length();
        // A line that turns straight back has no direction here and takes an upright edge.
        return size > 0 ? Vector2{-way.y, way.x} * (m_width / 2 / size) : Vector2{0, m_width / 2};
    };
    float before = 0;
    for (size_t i = 1; i < m_points.size(); ++i) {
        const Vector2 from = m_points[i - 1], to = m_points[i], fromEdge = across(i - 1), toEdge = across(i);
        // The first value has to be read before the length is added: two pieces of 10 run from 0
        // to 0.5 and from 0.5 to 1.
        const float u = before / length, nextU = (before += (to - from).Length()) / length;
        UiVertex vertex;
        vertex.m_shape = eUiShape::Picture;
        vertex.m_color = m_color;
        for (const auto& [place, uv] : {std::pair{from - fromEdge, Vector2{u, 0}}, std::pair{from + fromEdge, Vector2{u, 1}},
                                        std::pair{to + toEdge, Vector2{nextU, 1}}, std::pair{to - toEdge, Vector2{nextU, 0}}}) {
            vertex.m_position = place;
            vertex.m_uv = uv;
            mesh.m_vertices.push_back(vertex);
        }
    }
}

const bool Polyline::g_described =
    Describe<Polyline>("Polyline").Set<&Polyline::m_points>("points").Property<&Polyline::Width, &Polyline::SetWidth>("width");

}
