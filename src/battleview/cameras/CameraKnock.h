#pragma once
// How a blow shakes a camera: it is thrown back, swings a little beyond its place and comes to rest. It turns about what it shows above the
// board, not about the middle of the picture.
#include "engine/core/Component.h"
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
    // Moves a pose that belongs to the component that runs it, frame by frame. Of several at once the last one is seen.
    static engine::Task Run(engine::Component& owner, CameraKnock knock, float duration, Pose* shown);

private:
    engine::Vector3 m_offset;
    engine::Quaternion m_knocked, m_swung;
};
