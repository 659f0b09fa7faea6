#include "battleview/spare/CameraMath.h"
#include <limits>
#include <numbers>

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

namespace ZT::CameraManager::CameraMath {

static constexpr float LEAST = std::numeric_limits<float>::denorm_min();
static constexpr float LEAST_LENGTH = 1e-5f; // below it a vector has no direction
static constexpr float LEFT_OF_ERROR = 0.01f;
static constexpr Vector3 RIGHT(1, 0, 0), UP(0, 1, 0), FORWARD(0, 0, 1);

Vector3 ProjectOntoPlane(Vector3 vector, Vector3 normal) { return vector - Dot(vector, normal) * normal; }
bool AlmostZero(Vector3 vector) { return vector.Length() < LEAST_LENGTH; }

float SignedAngle(Vector3 from, Vector3 to, Vector3 normal)
{
    from = from.Normalised();
    to = to.Normalised();
    const Vector3 cross = Cross(from, to);
    const float angle = std::atan2(cross.Length(), Dot(from, to)) * 180 / std::numbers::pi_v<float>;
    return Dot(cross, normal) < 0 ? -angle : angle;
}

Vector2 GetCameraRotationToTarget(Quaternion orientation, Vector3 lookAt, Vector3 up)
{
    if (AlmostZero(lookAt)) return {};
    const Quaternion toCamera = orientation.Inverse();
    const Vector3 axis = toCamera * up, wanted = toCamera * lookAt;
    const Vector3 across = ProjectOntoPlane(wanted, axis);
    float yaw = 0;
    if (!AlmostZero(across)) {
        Vector3 ahead = ProjectOntoPlane(FORWARD, axis);
        if (AlmostZero(ahead)) ahead = ProjectOntoPlane(Dot(ahead, axis) > 0 ? -UP : UP, axis); // it looks straight up or down
        yaw = SignedAngle(ahead, across, axis);
    }
    const Quaternion turned = Quaternion::AngleAxis(yaw, axis);
    return {SignedAngle(turned * FORWARD, wanted, turned * RIGHT), yaw};
}

Quaternion ApplyCameraRotation(Quaternion orientation, Vector2 pitchAndYaw, Vector3 up)
{
    return Quaternion::AngleAxis(pitchAndYaw.y, up) * orientation * Quaternion::AngleAxis(pitchAndYaw.x, RIGHT);
}

float Damp(float error, float dampSeconds, float seconds)
{
    if (dampSeconds < LEAST || std::abs(error) < LEAST) return error;
    if (seconds < LEAST) return 0;
    return error - Decay(error, DecayConstant(dampSeconds, LEFT_OF_ERROR), seconds);
}

float DecayConstant(float seconds, float residual) { return std::log(1 / residual) / seconds; }
float Decay(float error, float decayConstant, float seconds) { return error / std::exp(decayConstant * seconds); }

}
