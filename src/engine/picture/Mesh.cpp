#include "engine/picture/Mesh.h"
#include "engine/core/Describe.h"
#include "engine/core/Random.h"
#include "engine/picture/Outline.h"
#include <numbers>

namespace engine {

static constexpr int MOST_SIDES = 256;

bool ReadText(std::string_view text, MeshCount& count)
{
    return ReadText(text, static_cast<Vector3&>(count)) &&
           std::max(count.x, 1.f) * std::max(count.y, 1.f) * std::max(count.z, 1.f) <= MeshCount::MOST;
}

// Builds one part: faces are given in its own space and land where it stands.
class MeshBuilder {
public:
    MeshBuilder(const MeshPart& part, std::vector<MeshVertex>& vertices)
        : m_part(part), m_vertices(vertices), m_low(-part.m_size.y / 2), m_height(part.m_size.y),
          m_sides(std::min(part.m_sides, MOST_SIDES))
    {
    }

    void Build()
    {
        const Matrix4 middle = Matrix4::Placement(m_part.m_at, Quaternion::Euler(m_part.m_turn), {1, 1, 1});
        const Vector3 last = m_part.m_count - Vector3(1, 1, 1), step = m_part.m_step;
        Random random{uint64_t(m_part.m_seed)};
        for (float z = 0; z <= last.z; ++z)
            for (float y = 0; y <= last.y; ++y)
                for (float x = 0; x <= last.x; ++x) {
                    if (random.Value01() > m_part.m_chance) continue;
                    const Vector3 away((x - last.x / 2) * step.x, (y - last.y / 2) * step.y, (z - last.z / 2) * step.z);
                    m_place = middle * Matrix4::Placement(away, {}, {1, 1, 1});
                    BuildOne(m_part.m_size / 2);
                }
    }

private:
    void BuildOne(Vector3 half)
    {
        switch (m_part.m_shape) {
        case eMeshShape::Box: return Box(half, m_part.m_top, m_part.m_lean);
        case eMeshShape::Wedge: return Box(half, {1, 0}, -half.z);
        case eMeshShape::Plane: return Face({-half.x, 0, -half.z}, {-half.x, 0, half.z}, {half.x, 0, half.z}, {half.x, 0, -half.z});
        case eMeshShape::Pane: return Face({half.x, -half.y, 0}, {half.x, half.y, 0}, {-half.x, half.y, 0}, {-half.x, -half.y, 0});
        case eMeshShape::Halo: return Halo(half);
        case eMeshShape::Cylinder: return Cylinder(half);
        case eMeshShape::Wheel: return Wheel(half);
        case eMeshShape::Prism: return Prism(half.x);
        case eMeshShape::Ball: return Ball(half);
        }
    }

    // Clockwise as seen from outside.
    void Face(Vector3 a, Vector3 b, Vector3 c, Vector3 d)
    {
        Vector3 normal = Cross(b - a, c - a);
        if (Dot(normal, normal) == 0) normal = Cross(c - a, d - a);
        normal = normal.Normalised();
        Face({a, b, c, d}, {normal, normal, normal, normal}, m_part.m_color);
    }
    // In any order: the normals say which side is outside.
    void Face(std::array<Vector3, 4> corners, std::array<Vector3, 4> normals, Color color)
    {
        constexpr Vector2 UV[] = {{0, 0}, {0, 1}, {1, 1}, {1, 0}};
        const Vector3 turn = Cross(corners[2] - corners[0], corners[3] - corners[1]);
        if (Dot(turn, normals[0] + normals[2]) < 0) std::swap(corners[1], corners[3]), std::swap(normals[1], normals[3]);
        for (size_t i = 0; i < 4; ++i)
            m_vertices.push_back({m_place.Point(corners[i]), m_place.Direction(normals[i]), UV[i], AtHeight(color, corners[i].y),
                                  m_part.m_glow, m_part.m_shine, m_part.m_isPaint, m_part.m_shape == eMeshShape::Halo, m_part.m_isFogged});
    }

    Color AtHeight(Color color, float y) const
    {
        return m_part.m_topColor.a < 0 ? color : Lerp(color, m_part.m_topColor, std::clamp((y - m_low) / m_height, 0.0f, 1.0f));
    }

    void Halo(Vector3 half)
    {
        const Vector3 a(-half.x, 0, -half.z), b(-half.x, 0, half.z), c(half.x, 0, half.z), d(half.x, 0, -half.z);
        Face(a, b, c, d);
        Face(d, c, b, a); // from below as well
    }

    void Box(Vector3 half, Vector2 top, float lean)
    {
        const auto corner = [&](float x, float y, float z) {
            return y < 0 ? Vector3(x * half.x, -half.y, z * half.z) : Vector3(x * half.x * top.x, half.y, z * half.z * top.y + lean);
        };
        const Vector3 a = corner(-1, -1, -1), b = corner(-1, 1, -1), c = corner(1, 1, -1), d = corner(1, -1, -1);
        const Vector3 e = corner(-1, -1, 1), f = corner(-1, 1, 1), g = corner(1, 1, 1), h = corner(1, -1, 1);
        Face(a, b, c, d);
        Face(h, g, f, e);
        Face(e, f, b, a);
        Face(d, c, g, h);
        Face(e, a, d, h);
        if (top.x > 0 && top.y > 0) Face(b, f, g, c);
    }

    Vector2 OnCircle(int side) const
    {
        const float angle = 2 * std::numbers::pi_v<float> * float(side) / float(m_sides);
        return {std::sin(angle), std::cos(angle)};
    }

    void Cylinder(Vector3 half)
    {
        const auto at = [&](int side, float end) {
            const Vector2 on = OnCircle(side), size = end > 0 ? m_part.m_top : Vector2{1, 1};
            return Vector3(on.x * half.x * size.x, half.y * end, on.y * half.z * size.y);
        };
        for (int side = 0; side < m_sides; ++side) {
            const Vector2 p = OnCircle(side), q = OnCircle(side + 1);
            const Vector3 across(p.x, 0, p.y), next(q.x, 0, q.y);
            Face({at(side + 1, -1), at(side + 1, 1), at(side, 1), at(side, -1)}, {next, next, across, across}, m_part.m_color);
        }
        for (int side = 0; side < m_sides; side += 2) {
            const int last = std::min(side + 2, m_sides);
            Face({0, half.y, 0}, at(side, 1), at(side + 1, 1), at(last, 1));
            Face({0, -half.y, 0}, at(last, -1), at(side + 1, -1), at(side, -1));
        }
    }

    // Stands on the road and rolls along z: a tyre with a hub on both sides.
    void Wheel(Vector3 half)
    {
        constexpr float HUB = 0.6f, BULGE = 1.02f;
        const auto at = [&](float x, int side, float size) {
            const Vector2 on = OnCircle(side);
            return Vector3(x, on.x * half.y * size, on.y * half.z * size);
        };
        const auto disc = [&](float x, float size, Color color) {
            const Vector3 out(x < 0 ? -1 : 1, 0, 0);
            for (int side = 0; side < m_sides; side += 2) {
                const int last = std::min(side + 2, m_sides);
                Face({Vector3(x, 0, 0), at(x, side, size), at(x, side + 1, size), at(x, last, size)}, {out, out, out, out}, color);
            }
        };
        for (int side = 0; side < m_sides; ++side) {
            const Vector3 across = at(0, side, 1).Normalised(), next = at(0, side + 1, 1).Normalised();
            Face({at(-half.x, side, 1), at(-half.x, side + 1, 1), at(half.x, side + 1, 1), at(half.x, side, 1)},
                 {across, next, next, across}, m_part.m_color);
        }
        for (const float x : {-half.x, half.x}) {
            disc(x, 1, m_part.m_color);
            disc(x * BULGE, HUB, m_part.m_hub);
        }
    }

    void Ball(Vector3 half)
    {
        const int rings = std::max(m_sides / 2, 2);
        const Vector3 steepness{half.y * half.z, half.x * half.z, half.x * half.y};
        const auto way = [&](int side, int ring) {
            const float up = std::numbers::pi_v<float> * float(ring) / float(rings);
            const Vector2 on = OnCircle(side) * std::sin(up);
            return Vector3(on.x, -std::cos(up), on.y);
        };
        for (int ring = 0; ring < rings; ++ring) {
            for (int side = 0; side < m_sides; ++side) {
                const std::array ways{way(side, ring), way(side, ring + 1), way(side + 1, ring + 1), way(side + 1, ring)};
                std::array<Vector3, 4> corners, normals;
                for (size_t i = 0; i < ways.size(); ++i) {
                    corners[i] = ways[i] * half;
                    normals[i] = (ways[i] * steepness).Normalised();
                }
                Face(corners, normals, m_part.m_color);
            }
        }
    }

    void Prism(float half)
    {
        const Outline outline(m_part.m_outline);
        const std::vector<Vector2>& corners = outline.Corners();
        m_low = outline.Lowest(), m_height = std::max(outline.Highest() - m_low, 0.001f);
        const float bevel = m_part.m_bevel, slope = half * (m_part.m_top.x - 1) / m_height; // of the sides, for each metre up
        const auto at = [&](float side, Vector2 corner, float inside) {
            return Vector3(side * (half + slope * (corner.y - m_low) - inside), corner.y, corner.x);
        };
        const auto facing = [](Vector2 normal) { return Vector3(0, normal.y, normal.x); };
        const std::vector<Vector2> inner = bevel > 0 ? outline.Inside(bevel) : corners;
        for (const float side : {-1.0f, 1.0f}) {
            const Vector3 out = Vector3(side, -slope, 0).Normalised();
            for (const Outline::Quad& quad : Outline::Fill(inner))
                Face({at(side, quad[0], 0), at(side, quad[1], 0), at(side, quad[2], 0), at(side, quad[3], 0)}, {out, out, out, out},
                     m_part.m_color);
            for (size_t i = 0; bevel > 0 && i < corners.size(); ++i) {
                const size_t next = (i + 1) % corners.size();
                Face({at(side, corners[i], bevel), at(side, inner[i], 0), at(side, inner[next], 0), at(side, corners[next], bevel)},
                     {facing(outline.NormalBehind(i)), out, out, facing(outline.NormalBefore(next))}, m_part.m_color);
            }
        }
        for (size_t i = 0; i < corners.size(); ++i) {
            const size_t next = (i + 1) % corners.size();
            const Vector3 here = facing(outline.NormalBehind(i)), there = facing(outline.NormalBefore(next));
            Face({at(1, corners[i], bevel), at(-1, corners[i], bevel), at(-1, corners[next], bevel), at(1, corners[next], bevel)},
                 {here, here, there, there}, m_part.m_color);
        }
    }

    const MeshPart& m_part;
    Matrix4 m_place;
    std::vector<MeshVertex>& m_vertices;
    float m_low, m_height; // between which the colour changes
    const int m_sides;
};

void Mesh::Add(const MeshPart& part)
{
    std::vector<MeshVertex>& vertices = part.m_shape == eMeshShape::Halo ? m_halos : m_vertices;
    const size_t first = vertices.size();
    MeshBuilder(part, vertices).Build();
    Measure(std::span(vertices).subspan(first));
}

void Mesh::Add(const Mesh& other, const Matrix4& place)
{
    const Matrix4 normals = place.ForNormals();
    const auto add = [&](std::vector<MeshVertex>& vertices, const std::vector<MeshVertex>& added) {
        const size_t first = vertices.size();
        for (MeshVertex vertex : added) {
            vertex.m_position = place.Point(vertex.m_position);
            vertex.m_normal = normals.Direction(vertex.m_normal).Normalised();
            vertices.push_back(vertex);
        }
        const std::span placed = std::span(vertices).subspan(first);
        if (place.IsMirrored()) TurnFaces(placed);
        Measure(placed);
    };
    add(m_vertices, other.m_vertices);
    add(m_halos, other.m_halos);
}

void Mesh::Measure(std::span<const MeshVertex> added)
{
    m_gpu = nullptr;
    if (!added.empty() && added.size() == m_vertices.size() + m_halos.size()) m_bounds = {added[0].m_position, {}};
    for (const MeshVertex& vertex : added) m_bounds.Encapsulate(vertex.m_position);
}

static const bool g_part = Describe<MeshPart>("MeshPart")
                               .Set<&MeshPart::m_shape>("shape")
                               .Set<&MeshPart::m_size>("size")
                               .Set<&MeshPart::m_at>("at")
                               .Set<&MeshPart::m_turn>("turn")
                               .Set<&MeshPart::m_top>("top")
                               .Set<&MeshPart::m_lean>("lean")
                               .Set<&MeshPart::m_sides>("sides")
                               .Set<&MeshPart::m_outline>("outline")
                               .Set<&MeshPart::m_bevel>("bevel")
                               .Set<&MeshPart::m_color>("color")
                               .Set<&MeshPart::m_hub>("hub")
                               .Set<&MeshPart::m_topColor>("top_color")
                               .Set<&MeshPart::m_glow>("glow")
                               .Set<&MeshPart::m_shine>("shine")
                               .Set<&MeshPart::m_count>("count")
                               .Set<&MeshPart::m_step>("step")
                               .Set<&MeshPart::m_chance>("chance")
                               .Set<&MeshPart::m_seed>("seed")
                               .Set<&MeshPart::m_isPaint>("paint")
                               .Set<&MeshPart::m_isFogged>("fogged");

}
