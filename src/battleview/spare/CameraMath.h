#pragma once
// Turning a camera to a target, in angles of pitch (down) and yaw (to the right), and errors that fade. Angles are in degrees.
#include "engine/core/Vectors.h"

namespace ZT::CameraManager::CameraMath {

engine::Vector3 ProjectOntoPlane(engine::Vector3 vector, engine::Vector3 normal);
bool AlmostZero(engine::Vector3 vector);
float SignedAngle(engine::Vector3 from, engine::Vector3 to, engine::Vector3 normal); // negative when it turns against the normal
engine::Vector2 GetCameraRotationToTarget(engine::Quaternion orientation, engine::Vector3 lookAt, engine::Vector3 up); // pitch and yaw
engine::Quaternion ApplyCameraRotation(engine::Quaternion orientation, engine::Vector2 pitchAndYaw, engine::Vector3 up);

// The part of an error to take away now, so that a hundredth of it is left after the damping time. Without one it is all of it.
float Damp(float error, float dampSeconds, float seconds);
float DecayConstant(float seconds, float residual);
float Decay(float error, float decayConstant, float seconds); // what is left of it

}
