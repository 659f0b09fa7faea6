#pragma once
// Whatever has the pose of a camera: a virtual camera, or the way from one to another.
#include "engine/core/Vectors.h"

namespace ZT::CameraManager {

class CameraTrackable {
public:
    virtual ~CameraTrackable() = default;
    virtual engine::Vector3 Position() const = 0; // in the world
    virtual engine::Quaternion Rotation() const = 0;
    virtual float FOV() const = 0; // vertical, in degrees
};

struct CameraPose {
    engine::Vector3 m_position;
    engine::Quaternion m_rotation;
    float m_fov = 60;

    static CameraPose Of(const CameraTrackable& one) { return {one.Position(), one.Rotation(), one.FOV()}; }
};
CameraPose Lerp(const CameraPose& from, const CameraPose& to, float t); // never beyond either

}
