#pragma once
// A place from which a scene can be shown. The camera manager shows one at a time, or the way from one to the next.
//
//     <object name="Finish"> <ZT.CameraManager.VirtualCamera id="finish" field_of_view="40"/> <ZT.CameraManager.HardLookAt .../> </object>
#include "battleview/cameras/CameraTrackable.h"
#include "battleview/cameras/ICameraBehaviour.h"
#include "engine/core/Component.h"
#include <string>
#include <vector>

namespace ZT::CameraManager {

class VirtualCamera : public engine::Component, public CameraTrackable {
public:
    std::string m_id;             // its object's name unless it says another
    float m_fov = 45;             // behaviours may change it
    bool m_isStartCamera = false; // shown as soon as it is there

    // Added to the place of its object.
    engine::Vector3 PositionOffset;
    engine::Quaternion RotationOffset;

    engine::Vector3 Position() const override;
    engine::Quaternion Rotation() const override;
    float FOV() const override { return m_fov; }

    void ActivateBehaviours();
    void UpdateBehaviours(float seconds);

    void Awake() override;
    void Start() override;

private:
    void ResetOffsets();
    std::vector<engine::Ref<ICameraBehaviour>> m_behaviours; // its own, then those below it
    static const bool g_described;
};

}
