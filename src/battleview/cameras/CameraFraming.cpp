#include "battleview/cameras/CameraFraming.h"
#include "foundation/maths/MathUtils.h"
#include <numbers>

using engine::Quaternion;
using engine::Vector3;

static constexpr int ROUNDS = 10; // each comes nearer
static constexpr float START_FOV = 60;
static constexpr float DEGREES = 180 / std::numbers::pi_v<float>;

static float HalfTangent(float fov) { return std::tan(fov / 2 / DEGREES); }

static std::vector<Vector3> CornersOf(const std::vector<M3Game::BoundsWithRotation>& boxes)
{
    std::vector<Vector3> corners;
    corners.reserve(boxes.size() * 8);
    for (const auto& [box, rotation] : boxes)
        for (int corner = 0; corner < 8; ++corner) {
            const Vector3 side(corner & 4 ? -1.f : 1.f, corner & 2 ? -1.f : 1.f, corner & 1 ? -1.f : 1.f);
            corners.push_back(box.m_centre + rotation * (side * box.m_extents));
        }
    return corners;
}

static engine::Bounds BoundsOf(const std::vector<Vector3>& points)
{
    engine::Bounds bounds{points.front(), {}};
    for (const Vector3 point : points) bounds.Encapsulate(point);
    return bounds;
}

ZT::CameraManager::CameraPose CameraFraming::Fit(Vector3 position, const std::vector<M3Game::BoundsWithRotation>& boxes) const
{
    std::vector<Vector3> corners = CornersOf(boxes), seen(corners.size());
    const Vector3 view = BoundsOf(corners).m_centre - position;
    Quaternion rotation = Quaternion::LookRotation(view, Quaternion::AngleAxis(m_roll, view) * Vector3(0, 1, 0));
    float fov = START_FOV;

    const float narrow = std::min(1.f, TARGET_ASPECT / m_aspect), tall = std::min(1.f, m_aspect / TARGET_ASPECT);
    const float centreX = 0.5f + narrow * (m_centreX - 0.5f), centreY = 0.5f + tall * (m_centreY - 0.5f);
    for (int round = 0; round < ROUNDS; ++round) {
        const engine::Matrix4 toPicture = ZT::MathUtils::Perspective(fov, m_aspect, m_nearClip, m_farClip) *
                                          engine::Matrix4::Placement(position, rotation, {1, 1, 1}).Inverse();
        std::ranges::transform(corners, seen.begin(), [&](Vector3 corner) { return toPicture.Project(corner) * 0.5f; });
        const engine::Bounds picture = BoundsOf(seen); // from the middle, in shares
        const Vector3 size = picture.m_extents * 2, centre = picture.m_centre + Vector3(0.5f, 0.5f);

        const float across = HalfTangent(fov) * m_aspect;
        const float opening = HalfTangent(fov) * std::max(size.x / (narrow * m_width), size.y / (tall * m_maxHeight));
        fov = std::atan(opening) * 2 * DEGREES;
        const float yaw = std::atan(across * (centre.x - centreX)) * DEGREES;
        const float pitch = std::atan(opening * (centre.y - centreY)) * DEGREES;
        rotation = rotation * Quaternion::Euler({-pitch, yaw, 0});
    }
    return {position, rotation, fov};
}
