#include "battleview/cameras/behaviours/TargetBehaviour.h"
#include "battleview/cameras/CameraManager.h"
#include "battleview/cameras/VirtualCamera.h"
#include "engine/core/Describe.h"

using engine::Describe;
using engine::Vector3;

namespace ZT::CameraManager {

void TargetBehaviour::CameraActivated(VirtualCamera&)
{
    if (!m_targetId.empty()) m_target = CameraManager::Instance()->GetTarget(m_targetId);
}

const bool TargetBehaviour::g_described = Describe<TargetBehaviour>("ZT.CameraManager.TargetBehaviour")
                                              .Set<&TargetBehaviour::m_targetId>("target_id")
                                              .Set<&TargetBehaviour::m_target>("target");

void HardLookAt::Follow(VirtualCamera& camera, float)
{
    const Vector3 point = m_worldOffset + m_target->TransformPoint(m_localOffset);
    camera.GetTransform().SetRotation(engine::Quaternion::Euler(m_angleOffset) *
                                      engine::Quaternion::LookRotation(point - GetTransform().Position()));
}

const bool HardLookAt::g_described = Describe<HardLookAt>("ZT.CameraManager.HardLookAt")
                                         .Set<&HardLookAt::m_localOffset>("local_offset")
                                         .Set<&HardLookAt::m_worldOffset>("world_offset")
                                         .Set<&HardLookAt::m_angleOffset>("angle_offset");

void HardFollowPosition::Follow(VirtualCamera& camera, float)
{
    camera.GetTransform().SetPosition(m_worldOffset + m_target->TransformPoint(m_localOffset));
}

const bool HardFollowPosition::g_described = Describe<HardFollowPosition>("ZT.CameraManager.HardFollowPosition")
                                                 .Set<&HardFollowPosition::m_localOffset>("local_offset")
                                                 .Set<&HardFollowPosition::m_worldOffset>("world_offset");

}
