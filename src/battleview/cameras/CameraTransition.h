#pragma once
// A way from one camera pose to that of a virtual camera. Both may move meanwhile, and the start may itself be a way that isn't over.
#include "battleview/cameras/CameraTrackable.h"
#include "engine/core/Object.h"
#include "foundation/maths/CurveUtils.h"
#include <memory>

namespace ZT::CameraManager {

class VirtualCamera;

class CameraTransition : public CameraTrackable {
public:
    struct Source { // the one, the other, or a pose that stands still
        engine::Ref<VirtualCamera> m_camera;
        std::shared_ptr<const CameraTransition> m_transition;
        CameraPose m_pose; // as it was last
        const CameraTrackable* Get() const;
    };

    void Init(Source start, VirtualCamera& target);
    bool Uses(const VirtualCamera& camera) const { return m_start.m_camera == &camera || m_target == &camera; }
    void ForgetStart() { m_start = {}; } // when it is over
    const Source& Start() const { return m_start; }
    const engine::Ref<VirtualCamera>& Target() const { return m_target; }

    engine::Vector3 Position() const override { return m_pose.m_position; }
    engine::Quaternion Rotation() const override { return m_pose.m_rotation; }
    float FOV() const override { return m_pose.m_fov; }

    virtual bool IsFinished() const = 0;
    virtual void Update(float seconds) = 0; // each fixed step, from the oldest to the newest

protected:
    virtual void Init() {}
    // As they are now; of one that has ended, as it was.
    const CameraPose& StartPose();
    const CameraPose& TargetPose();
    CameraPose m_pose; // as it is shown

private:
    Source m_start;
    engine::Ref<VirtualCamera> m_target;
    CameraPose m_targetPose;
};

// Takes a stated time and is eased.
class CurveTransition : public CameraTransition {
public:
    CurveTransition(float seconds, CurveUtils::CurveType transitionType) : m_transitionType(transitionType), m_speed(1 / seconds) {}
    bool IsFinished() const override { return m_t >= 1; }
    void Update(float seconds) override;

private:
    CurveUtils::CurveType m_transitionType;
    float m_speed, m_t = 0;
};

}
