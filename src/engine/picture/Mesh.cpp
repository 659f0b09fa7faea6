#include "engine/picture/Mesh.h"
#include "engine/core/Describe.h"
#include "engine/core/Random.h"
#include <numbers>

namespace engine {

// Builds one part: faces are given in its own space and land where it stands.
class MeshBuilder {
public:
    MeshBuilder(const MeshPart& part, std::vector<MeshVertex>& vertices) : m_part(part), m_vertices(vertices) {}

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
                                  m_part.m_glow, m_part.m_isPaint, m_part.m_shape == eMeshShape::Halo, m_part.m_isFogged});
    }

    Color AtHeight(Color color, float y) const
    {
        return m_part.m_topColor.a < 0 ? color : Lerp(color, m_part.m_topColor, std::clamp(y / m_part.m_size.y + 0.5f, 0.0f, 1.0f));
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
        const float angle = 2 * std::numbers::pi_v<float> * float(side) / float(m_part.m_sides);
        return {std::sin(angle), std::cos(angle)};
    }

    void Cylinder(Vector3 half)
    {
        const Vector2 top = m_part.m_top;
        for (int side = 0; side < m_part.m_sides; ++side) {
            const Vector2 p = OnCircle(side), q = OnCircle(side + 1);
            const auto low = [&](Vector2 at) { return Vector3(at.x * half.x, -half.y, at.y * half.z); };
            const auto high = [&](Vector2 at) { return Vector3(at.x * half.x * top.x, half.y, at.y * half.z * top.y); };
            const Vector3 across(p.x, 0, p.y), next(q.x, 0, q.y);
            Face({low(q), high(q), high(p), low(p)}, {next, next, across, across}, m_part.m_color);
            Face({0, half.y, 0}, high(p), high(q), {0, half.y, 0});
            Face({0, -half.y, 0}, low(q), low(p), {0, -half.y, 0});
        }
    }

    // Stands on the road and rolls along z: a tyre with a hub on both sides.
    void Wheel(Vector3 half)
    {
        constexpr float HUB = 0.55f, BULGE = 1.02f;
        for (int side = 0; side < m_part.m_sides; ++side) {
            const Vector2 p = OnCircle(side), q = OnCircle(side + 1);
            const auto at = [&](float x, Vector2 on, float size) { return Vector3(x, on.x * half.y * size, on.y * half.z * size); };
            const Vector3 across(0, p.x, p.y), next(0, q.x, q.y);
            Face({at(-half.x, p, 1), at(-half.x, q, 1), at(half.x, q, 1), at(half.x, p, 1)}, {across, next, next, across}, m_part.m_color);
            for (const float x : {-half.x, half.x}) {
                const Vector3 out(x < 0 ? -1 : 1, 0, 0);
                const std::array normals{out, out, out, out};
                Face({Vector3(x, 0, 0), at(x, p, 1), at(x, q, 1), Vector3(x, 0, 0)}, normals, m_part.m_color);
                const float hub = x * BULGE;
                Face({Vector3(hub, 0, 0), at(hub, p, HUB), at(hub, q, HUB), Vector3(hub, 0, 0)}, normals, m_part.m_hub);
            }
        }
    }

    void Prism(float half)
    {
        std::vector<Vector2> corners;
        for (size_t i = 0; i + 1 < m_part.m_outline.size(); i += 2) corners.push_back({m_part.m_outline[i], m_part.m_outline[i + 1]});
        float area = 0;
        for (size_t i = 0; i < corners.size(); ++i) {
            const Vector2 p = corners[i], q = corners[(i + 1) % corners.size()];
            area += p.x * q.y - q.x * p.y;
        }
        if (area > 0) std::ranges::reverse(corners);
        const auto at = [&](float x, Vector2 corner) { return Vector3(x, corner.y, corner.x); };
        for (size_t i = 0; i < corners.size(); ++i) {
            const Vector2 p = corners[i], q = corners[(i + 1) % corners.size()];
            const Vector3 out(0, q.x - p.x, p.y - q.y);
            const Vector3 normal = out.Normalised();
            Face({at(half, p), at(-half, p), at(-half, q), at(half, q)}, {normal, normal, normal, normal}, m_part.m_color);
        }
        CutEars(corners, [&](Vector2 a, Vector2 b, Vector2 c) {
            for (const float x : {-half, half}) {
                const Vector3 out(x < 0 ? -1 : 1, 0, 0);
                Face({at(x, a), at(x, b), at(x, c), at(x, a)}, {out, out, out, out}, m_part.m_color);
            }
        });
    }

    // Any outline that doesn't cross itself, as triangles.
    template <class F> static void CutEars(std::vector<Vector2> corners, F triangle)
    {
        const auto turn = [](Vector2 a, Vector2 b, Vector2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); };
        for (size_t i = 0, misses = 0; corners.size() > 2 && misses < corners.size(); ++i, ++misses) {
            const size_t count = corners.size();
            const size_t middle = i % count;
            const Vector2 a = corners[(middle + count - 1) % count], b = corners[middle], c = corners[(middle + 1) % count];
            const bool isEar = turn(a, b, c) < 0 && std::ranges::none_of(corners, [&](Vector2 p) {
                                   return p != a && p != b && p != c && turn(a, b, p) <= 0 && turn(b, c, p) <= 0 && turn(c, a, p) <= 0;
                               });
            if (!isEar) continue;
            triangle(a, b, c);
            corners.erase(corners.begin() + ptrdiff_t(middle));
            misses = 0;
        }
    }

    const MeshPart& m_part;
    Matrix4 m_place;
    std::vector<MeshVertex>& m_vertices;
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
        if (place.IsMirrored()) // faces are seen from the side on which their corners go clockwise
            for (size_t face = first; face < vertices.size(); face += 4) std::swap(vertices[face + 1], vertices[face + 3]);
        Measure(std::span(vertices).subspan(first));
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
                               .Set<&MeshPart::m_color>("color")
                               .Set<&MeshPart::m_hub>("hub")
                               .Set<&MeshPart::m_topColor>("top_color")
                               .Set<&MeshPart::m_glow>("glow")
                               .Set<&MeshPart::m_count>("count")
                               .Set<&MeshPart::m_step>("step")
                               .Set<&MeshPart::m_chance>("chance")
                               .Set<&MeshPart::m_seed>("seed")
                               .Set<&MeshPart::m_isPaint>("paint")
                               .Set<&MeshPart::m_isFogged>("fogged");

}
