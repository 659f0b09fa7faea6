#pragma once
// The base of behaviours that follow something or look at it: a camera target by its id, or else an object of the scene.
#include "battleview/cameras/ICameraBehaviour.h"
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"
#include <string>

namespace ZT::CameraManager {

class TargetBehaviour : public engine::Component, public ICameraBehaviour {
public:
    std::string m_targetId;
    engine::Ref<engine::Transform> m_target;

    void CameraActivated(VirtualCamera& camera) override; // finds the target anew
    void UpdateCameraBehaviour(VirtualCamera& camera, float seconds) final
    {
        if (m_target) Follow(camera, seconds);
    }

protected:
    virtual void Follow(VirtualCamera& camera, float seconds) = 0;

private:
    static const bool g_described;
};

// Aims at a point of the target.
class HardLookAt : public TargetBehaviour {
public:
    engine::Vector3 m_localOffset, m_worldOffset; // of the point, from the target
    engine::Vector3 m_angleOffset;

private:
    void Follow(VirtualCamera& camera, float seconds) override;
    static const bool g_described;
};

// Stands at a point of the target.
class HardFollowPosition : public TargetBehaviour {
public:
    engine::Vector3 m_localOffset, m_worldOffset;

private:
    void Follow(VirtualCamera& camera, float seconds) override;
    static const bool g_described;
};

}
