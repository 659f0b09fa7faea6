#pragma once
// What moves, aims or shakes a virtual camera: a component of its object or of a child. It writes the place of the camera's object, or adds
// to the camera's offsets, which start anew with each step.

namespace ZT::CameraManager {

class VirtualCamera;

class ICameraBehaviour {
public:
    virtual ~ICameraBehaviour() = default;
    virtual void CameraActivated(VirtualCamera& camera) = 0;                      // it starts to be shown, or to be blended to
    virtual void UpdateCameraBehaviour(VirtualCamera& camera, float seconds) = 0; // each fixed step while the camera is active
};

}
