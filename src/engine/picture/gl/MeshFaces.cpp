#include "engine/picture/gl/MeshFaces.h"
#include "engine/picture/Camera.h"

namespace engine {

MeshFaces::Sight::Sight(const CameraView& view, const Matrix4& place)
{
    constexpr float FAR_AWAY = 1e4f;
    const Camera& camera = view.GetCamera();
    const Transform& transform = camera.GetTransform();
    const Vector3 eye = transform.Position() - transform.Forward() * (camera.IsOrthographic() ? FAR_AWAY : 0);
    m_eye = place.Inverse().Point(eye);
    const Matrix4 toScreen = view.ToScreen() * place;
    const auto row = [&](int i) { return Vector4{toScreen.m[i], toScreen.m[4 + i], toScreen.m[8 + i], toScreen.m[12 + i]}; };
    const float lowest = camera.HiddenBelow() * 2 - 1;
    const auto side = [&](int axis, float sign, float edge) {
        const Vector4 a = row(axis), w = row(3);
        const Vector4 plane{a.x * sign + w.x * edge, a.y * sign + w.y * edge, a.z * sign + w.z * edge, a.w * sign + w.w * edge};
        const float length = std::max(Vector3(plane.x, plane.y, plane.z).Length(), 1e-9f);
        return Vector4{plane.x / length, plane.y / length, plane.z / length, plane.w / length};
    };
    m_sides = {side(0, 1, 1), side(0, -1, 1), side(1, 1, -lowest), side(1, -1, 1), side(2, 1, 1)};
}

MeshFaces::MeshFaces(std::span<const MeshVertex> vertices)
{
    constexpr float EVEN = 0.9999f, NEARLY = 0.001f;
    m_faces.reserve(vertices.size() / 4);
    for (size_t first = 0; first + 4 <= vertices.size(); first += 4) {
        const auto corner = [&](size_t i) { return vertices[first + i].m_position; };
        const Vector3 diagonal = corner(2) - corner(0);
        const Vector3 half = Cross(corner(1) - corner(0), diagonal), other = Cross(diagonal, corner(3) - corner(0));
        const Vector3 normal = (half + other).Normalised();
        const bool isEven = Dot(half, normal) >= half.Length() * EVEN && Dot(other, normal) >= other.Length() * EVEN;
        Face& face = m_faces.emplace_back(Face{(corner(0) + corner(1) + corner(2) + corner(3)) / 4, 0, {}, -1});
        for (size_t i = 0; i < 4; ++i) face.m_reach = std::max(face.m_reach, (corner(i) - face.m_centre).Length());
        if (isEven) face.m_normal = normal, face.m_height = Dot(normal, face.m_centre) - NEARLY;
    }
}

Scratch<uint32_t> MeshFaces::Seen(const Sight& sight) const
{
    Scratch<uint32_t> seen;
    for (const Face& face : m_faces) {
        if (Dot(face.m_normal, sight.m_eye) < face.m_height) continue;
        const auto isBeyond = [&](const Vector4& side) { return Dot({side.x, side.y, side.z}, face.m_centre) + side.w < -face.m_reach; };
        if (std::ranges::none_of(sight.m_sides, isBeyond)) seen.push_back(uint32_t(&face - m_faces.data()));
    }
    return seen;
}

bool MeshFaces::IsNear(uint32_t face, std::span<const Lamp> lamps) const
{
    const Face& one = m_faces[face];
    return std::ranges::any_of(lamps,
                               [&](const Lamp& lamp) { return (lamp.m_position - one.m_centre).Length() < lamp.m_range + one.m_reach; });
}

}
