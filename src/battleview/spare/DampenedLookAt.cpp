#include "battleview/spare/DampenedLookAt.h"
#include "battleview/cameras/CameraManager.h"
#include "battleview/cameras/VirtualCamera.h"
#include "battleview/spare/CameraMath.h"
#include "engine/core/Describe.h"
#include <numbers>

using engine::Rect;
using engine::Vector2;
using engine::Vector3;

namespace ZT::CameraManager {

static constexpr float DEGREES = 180 / std::numbers::pi_v<float>;
static constexpr Vector3 UP(0, 1, 0);

// A share of the picture as a share of the angle that is seen.
static float ToAngleShare(float share, float fov)
{
    return 0.5f + std::atan((share * 2 - 1) * std::tan(fov / 2 / DEGREES)) * DEGREES / fov;
}

static Rect ToAngleShares(const Rect& rect, Vector2 fov)
{
    const Vector2 min(ToAngleShare(rect.x, fov.x), ToAngleShare(rect.y, fov.y));
    const Vector2 max(ToAngleShare(rect.XMax(), fov.x), ToAngleShare(rect.YMax(), fov.y));
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

// So that it never asks for a view beyond straight up or down.
static Rect ClampVerticalBounds(const Rect& rect, Vector3 direction, float fov)
{
    const float angle = CameraMath::SignedAngle(direction, UP, {}), least = fov / 2 + 1;
    if (angle < least) {
        const float lowest = 1 - (least - angle) / fov;
        if (rect.YMax() > lowest) {
            const float top = std::min(rect.y, lowest);
            return {rect.x, top, rect.width, lowest - top};
        }
    }
    if (angle > 180 - least) {
        const float highest = (angle - (180 - least)) / fov;
        if (rect.y < highest) return {rect.x, highest, rect.width, std::max(rect.YMax(), highest) - highest};
    }
    return rect;
}

static float Outside(float angle, float from, float to, float fov)
{
    const float low = (from - 0.5f) * fov, high = (to - 0.5f) * fov;
    return angle < low ? angle - low : angle > high ? angle - high : 0;
}

Rect DampenedLookAt::SoftGuideRect() const
{
    return {m_ScreenX - m_DeadZoneWidth / 2, m_ScreenY - m_DeadZoneHeight / 2, m_DeadZoneWidth, m_DeadZoneHeight};
}

Rect DampenedLookAt::HardGuideRect() const
{
    return {m_ScreenX - m_SoftZoneWidth / 2 + m_BiasX * (m_SoftZoneWidth - m_DeadZoneWidth),
            m_ScreenY - m_SoftZoneHeight / 2 + m_BiasY * (m_SoftZoneHeight - m_DeadZoneHeight), m_SoftZoneWidth, m_SoftZoneHeight};
}

void DampenedLookAt::SetSoftGuideRect(const Rect& rect)
{
    m_DeadZoneWidth = std::clamp(rect.width, 0.f, 1.f);
    m_DeadZoneHeight = std::clamp(rect.height, 0.f, 1.f);
    m_ScreenX = std::clamp(rect.x + m_DeadZoneWidth / 2, 0.f, 1.f);
    m_ScreenY = std::clamp(rect.y + m_DeadZoneHeight / 2, 0.f, 1.f);
    m_SoftZoneWidth = std::max(m_SoftZoneWidth, m_DeadZoneWidth);
    m_SoftZoneHeight = std::max(m_SoftZoneHeight, m_DeadZoneHeight);
}

void DampenedLookAt::SetHardGuideRect(const Rect& rect)
{
    constexpr float LARGEST = 2;
    m_SoftZoneWidth = std::clamp(rect.width, 0.f, LARGEST);
    m_SoftZoneHeight = std::clamp(rect.height, 0.f, LARGEST);
    m_DeadZoneWidth = std::min(m_DeadZoneWidth, m_SoftZoneWidth);
    m_DeadZoneHeight = std::min(m_DeadZoneHeight, m_SoftZoneHeight);
    const auto bias = [](float distance, float spare) { return spare > 0 ? std::clamp(distance / spare, -0.5f, 0.5f) : 0; };
    m_BiasX = bias(rect.Centre().x - m_ScreenX, m_SoftZoneWidth - m_DeadZoneWidth);
    m_BiasY = bias(rect.Centre().y - m_ScreenY, m_SoftZoneHeight - m_DeadZoneHeight);
}

void DampenedLookAt::Follow(VirtualCamera& camera, float seconds)
{
    const float aspect = CameraManager::Instance()->Aspect();
    const Vector2 fov(2 * std::atan(aspect * std::tan(camera.m_fov / 2 / DEGREES)) * DEGREES, camera.m_fov);
    const Vector3 direction = m_target->Position() - camera.GetTransform().Position();
    engine::Quaternion orientation = camera.GetTransform().Rotation();
    const auto errorFrom = [&](const Rect& zone) { // pitch and yaw
        const Vector2 wanted = CameraMath::GetCameraRotationToTarget(orientation, direction, UP);
        const Rect bounds = ClampVerticalBounds(ToAngleShares(zone, fov), direction, fov.y);
        return Vector2(Outside(wanted.x, bounds.y, bounds.YMax(), fov.y), Outside(wanted.y, bounds.x, bounds.XMax(), fov.x));
    };
    orientation = CameraMath::ApplyCameraRotation(orientation, errorFrom(HardGuideRect()), UP);
    const Vector2 error = errorFrom(SoftGuideRect());
    orientation = CameraMath::ApplyCameraRotation(
        orientation, {CameraMath::Damp(error.x, m_VerticalDamping, seconds), CameraMath::Damp(error.y, m_HorizontalDamping, seconds)}, UP);
    camera.GetTransform().SetRotation(orientation);
}

const bool DampenedLookAt::g_described = engine::Describe<DampenedLookAt>("ZT.CameraManager.DampenedLookAt")
                                             .Set<&DampenedLookAt::m_HorizontalDamping>("horizontal_damping")
                                             .Set<&DampenedLookAt::m_VerticalDamping>("vertical_damping")
                                             .Set<&DampenedLookAt::m_ScreenX>("screen_x")
                                             .Set<&DampenedLookAt::m_ScreenY>("screen_y")
                                             .Set<&DampenedLookAt::m_DeadZoneWidth>("dead_zone_width")
                                             .Set<&DampenedLookAt::m_DeadZoneHeight>("dead_zone_height")
                                             .Set<&DampenedLookAt::m_SoftZoneWidth>("soft_zone_width")
                                             .Set<&DampenedLookAt::m_SoftZoneHeight>("soft_zone_height")
                                             .Set<&DampenedLookAt::m_BiasX>("bias_x")
                                             .Set<&DampenedLookAt::m_BiasY>("bias_y");

}
