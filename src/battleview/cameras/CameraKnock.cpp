#include "battleview/cameras/CameraKnock.h"
#include "battleview/cameras/CameraFraming.h"
#include "engine/core/World.h"
#include "foundation/maths/CurveUtils.h"
#include "foundation/maths/MathUtils.h"
#include <numbers>

using engine::Quaternion;
using engine::Vector3;
using ZT::MathUtils::LerpNormalised;

static constexpr float FIRST_PORTION = 0.33f;   // of the time, until it is thrown back
static constexpr float RETURN_OVERSHOOT = 0.7f; // of the rest, until it has swung beyond
static constexpr float SWING = -0.1f;
static constexpr float TO_ENEMIES = 0.6f; // of the way from the picture's middle up to its edge
static constexpr float DEGREES = 180 / std::numbers::pi_v<float>;

CameraKnock::CameraKnock(Vector3 knockback, Vector3 rotation, Quaternion view, float fov, float aspect)
{
    const float up = std::tan(fov / 2 / DEGREES) * TO_ENEMIES * std::min(1.f, aspect / CameraFraming::TARGET_ASPECT);
    const float tilt = std::atan(up) * DEGREES;
    const Quaternion before = Quaternion::Euler({-tilt, 0, 0}), after = Quaternion::Euler({tilt, 0, 0});
    m_knocked = before * Quaternion::Euler(rotation) * after;
    m_swung = before * Quaternion::Euler(rotation * SWING) * after;
    m_offset = view * before * knockback;
}

CameraKnock::Pose CameraKnock::At(float t) const
{
    if (t < FIRST_PORTION) {
        const float share = CurveUtils::SineOut(t / FIRST_PORTION);
        return {m_offset * share, LerpNormalised({}, m_knocked, share)};
    }
    const float back = std::min((t - FIRST_PORTION) / (1 - FIRST_PORTION), 1.f);
    if (back < RETURN_OVERSHOOT) {
        const float share = CurveUtils::SineInOut(back / RETURN_OVERSHOOT);
        return {m_offset * (1 - share), LerpNormalised(m_knocked, m_swung, share)};
    }
    return {{}, LerpNormalised(m_swung, {}, CurveUtils::SineInOut((back - RETURN_OVERSHOOT) / (1 - RETURN_OVERSHOOT)))};
}

engine::Task CameraKnock::Run(engine::Component&, CameraKnock knock, float duration, Pose* shown)
{
    for (float t = 0; t <= 1;) {
        t += engine::World::Current().DeltaTime() / duration;
        *shown = knock.At(t);
        co_await engine::NextFrame();
    }
}
