#include "battleview/cameras/CameraTransition.h"
#include "battleview/cameras/VirtualCamera.h"
#include "foundation/maths/MathUtils.h"

namespace ZT::CameraManager {

CameraPose Lerp(const CameraPose& from, const CameraPose& to, float t)
{
    t = std::clamp(t, 0.f, 1.f);
    return {engine::Lerp(from.m_position, to.m_position, t), MathUtils::LerpNormalised(from.m_rotation, to.m_rotation, t),
            engine::Lerp(from.m_fov, to.m_fov, t)};
}

const CameraTrackable* CameraTransition::Source::Get() const
{
    if (m_transition) return m_transition.get();
    return m_camera.Get();
}

void CameraTransition::Init(Source start, VirtualCamera& target)
{
    m_start = std::move(start);
    m_target = &target;
    m_targetPose = CameraPose::Of(target);
    m_pose = StartPose();
    Init();
}

const CameraPose& CameraTransition::StartPose()
{
    if (const CameraTrackable* start = m_start.Get()) m_start.m_pose = CameraPose::Of(*start);
    return m_start.m_pose;
}

const CameraPose& CameraTransition::TargetPose()
{
    if (m_target) m_targetPose = CameraPose::Of(*m_target);
    return m_targetPose;
}

void CurveTransition::Update(float seconds)
{
    m_t = std::min(m_t + m_speed * seconds, 1.f);
    m_pose = Lerp(StartPose(), TargetPose(), CurveUtils::ApplyCurve(m_transitionType, m_t));
}

}
