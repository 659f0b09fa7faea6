/*
 * Multiplies the colours of a graphic's mesh by a gradient that runs up the whole mesh, not up
 * each quad. Modify takes the lowest and highest vertex, turns the gradient's stops into heights
 * between them, lets AddCut split the quads there, and then colours each vertex by its own height.
 * The vertices have to come in fours, one quad after another.
 */
#include "engine/ui/effects/GradientEffect.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/Graphic.h"

namespace engine {

void GradientEffect::SetGradient(Gradient gradient)
{
    m_gradient = std::move(gradient);
    MarkChanged();
}

static UiVertex Between(const UiVertex& a, const UiVertex& b, float t)
{
    // What isn't blended below, such as the shape, comes from the first corner.
    UiVertex vertex = a;
    vertex.m_position = Lerp(a.m_position, b.m_position, t);
    vertex.m_uv = Lerp(a.m_uv, b.m_uv, t);
    vertex.m_place = Lerp(a.m_place, b.m_place, t);
    vertex.m_color = Lerp(Color(a.m_color), Color(b.m_color), t);
    return vertex;
}

// A quad has colours only at its corners: one that reaches over a stop is cut there. Corners go around from the bottom left.
static void AddCut(std::vector<UiVertex>& vertices, const std::array<UiVertex, 4>& quad, std::span<const float> heights)
{
    // The heights have to rise, as each cut lifts the lower edge of the rest: a quad from 0 to 10
    // with cuts at 2.5 and 5 becomes 0 to 2.5, 2.5 to 5 and 5 to 10.
    const float bottom = quad[0].m_position.y, top = quad[1].m_position.y;
    std::array<UiVertex, 4> rest = quad;
    for (const float height : heights) {
        // A cut on an edge would only add a piece without height.
        if (height <= bottom || height >= top) continue;
        const float t = (height - bottom) / (top - bottom);
        const UiVertex left = Between(quad[0], quad[1], t), right = Between(quad[3], quad[2], t);
        vertices.insert(vertices.end(), {rest[0], left, right, rest[3]});
        rest[0] = left;
        rest[3] = right;
    }
    vertices.insert(vertices.end(), rest.begin(), rest.end());
}

void GradientEffect::Modify(UiMesh& mesh)
{
    if (mesh.m_vertices.empty()) return;
    const auto [lowest, highest] = std::ranges::minmax(mesh.m_vertices, {}, [](const UiVertex& vertex) { return vertex.m_position.y; });
    // The lower limit keeps a flat mesh from dividing by zero.
    const float bottom = lowest.m_position.y, height = std::max(1e-3f, highest.m_position.y - bottom);
    std::vector<float> cuts;
    for (const Gradient::Stop& stop : m_gradient.Stops()) cuts.push_back(bottom + stop.m_time * height);
    std::vector<UiVertex> vertices;
    for (size_t i = 0; i + 3 < mesh.m_vertices.size(); i += 4)
        AddCut(vertices, {mesh.m_vertices[i], mesh.m_vertices[i + 1], mesh.m_vertices[i + 2], mesh.m_vertices[i + 3]}, cuts);
    // This comes after the cutting, so that the new corners get the exact colour of their stop.
    for (UiVertex& vertex : vertices) vertex.m_color = Color(vertex.m_color) * m_gradient.Evaluate((vertex.m_position.y - bottom) / height);
    mesh.m_vertices = std::move(vertices);
}

const bool GradientEffect::g_described =
    Describe<GradientEffect>("GradientEffect").Property<&GradientEffect::GetGradient, &GradientEffect::SetGradient>("gradient");

}
