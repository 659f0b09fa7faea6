#include "battleview/cameras/SplineTransition.h"
#include "battleview/cameras/VirtualCamera.h"
#include "engine/core/Describe.h"
#include "engine/motion/Spline.h"

namespace ZT::CameraManager {

void SplineTransition::Init()
{
    m_isReversed = Target()->m_id == m_way.m_from;
    m_t = 0;
}

static void Place(engine::Transform& node, const CameraPose& pose)
{
    node.SetPosition(pose.m_position);
    node.SetRotation(pose.m_rotation);
}

void SplineTransition::Update(float seconds)
{
    m_t = std::min(m_t + seconds / m_way.m_time, 1.f);
    const float share = CurveUtils::ApplyCurve(m_way.m_transitionType, m_t);
    const CameraPose start = StartPose(), target = TargetPose();
    m_pose = Lerp(start, target, share);
    if (!m_way.m_spline || m_way.m_spline->NodeCount() < 2) return; // straight then
    engine::Spline& spline = *m_way.m_spline;
    Place(spline.Node(0), m_isReversed ? target : start);
    Place(spline.Node(spline.NodeCount() - 1), m_isReversed ? start : target);
    const float parameter = m_isReversed ? 1 - share : share;
    m_pose.m_position = spline.Position(parameter);
    m_pose.m_rotation = spline.Rotation(parameter);
}

using Way = SplineTransition::Way;
const bool SplineTransition::Way::g_described = engine::Describe<Way>("SplineTransition")
                                                    .Set<&Way::m_from>("from")
                                                    .Set<&Way::m_to>("to")
                                                    .Set<&Way::m_time>("seconds")
                                                    .Set<&Way::m_spline>("spline")
                                                    .Set<&Way::m_transitionType>("curve")
                                                    .Set<&Way::m_reversable>("reversible");

}
