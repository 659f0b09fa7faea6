#pragma once
// How a blow shakes a camera: it is thrown back, swings a little beyond its place and comes to rest. It turns about what it shows above the
// board, not about the middle of the picture.
#include "engine/core/Vectors.h"

class CameraKnock {
public:
    struct Pose {
        engine::Vector3 m_offset; // in the world
        engine::Quaternion m_rotation;
    };
    // The knockback is in the camera's own directions, the rotation in Euler angles.
    CameraKnock(engine::Vector3 knockback, engine::Vector3 rotation, engine::Quaternion view, float fov, float aspect);
    Pose At(float t) const; // from 0 to 1

private:
    engine::Vector3 m_offset;
    engine::Quaternion m_knocked, m_swung;
};
