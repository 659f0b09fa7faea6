/*
 * Moves cameras along a path by three rules: by elapsed time, by the target's place along a
 * straight line, or by the point of a spline nearest to the target. The first needs no target,
 * while the other two do their work in Follow and read m_target there. Progress on a spline is
 * kept in m_t as a share of the whole and outlasts a single frame, so each step starts from the
 * one before.
 */
#include "battleview/spare/PathBehaviours.h"
#include "battleview/cameras/VirtualCamera.h"
#include "battleview/spare/CameraMath.h"
#include "engine/core/Describe.h"
#include "engine/motion/Spline.h"
#include "foundation/Assert.h"

using engine::Describe;
using engine::Quaternion;
using engine::Vector3;

namespace ZT::CameraManager {

// A step of 0 seconds puts it on the spline at once, without moving it on.
void FollowSpline::CameraActivated(VirtualCamera& camera) { UpdateCameraBehaviour(camera, 0); }

void FollowSpline::UpdateCameraBehaviour(VirtualCamera&, float seconds)
{
    // With 4 seconds for the whole, a frame of 0.1 seconds adds 0.025. The sum isn't held at 1.
    if (m_time > 0) m_t += seconds / m_time;
    if (m_spline) GetTransform().SetPosition(m_spline->Position(m_t));
}

const bool FollowSpline::g_described = Describe<FollowSpline>("ZT.CameraManager.FollowSpline")
                                           .Set<&FollowSpline::m_spline>("spline")
                                           .Set<&FollowSpline::m_t>("progress")
                                           .Set<&FollowSpline::m_time>("seconds");

void LinearDollyPanCamera::CameraActivated(VirtualCamera& camera)
{
    TargetBehaviour::CameraActivated(camera);
    // The track is the line through this place. Follow moves along that same line, so taking the
    // place anew at a later activation still gives the same track.
    m_position = GetTransform().Position();
    // Follow uses the direction twice, to measure and to move, so a length of 2 would carry the
    // camera four times as far.
    m_worldTrackDirection = m_worldTrackDirection.Normalised();
    m_currentTime = 0;
    if (m_target) Follow(camera, 0);
}

void LinearDollyPanCamera::Follow(VirtualCamera&, float seconds)
{
    if (m_autoUpdate) m_currentTime += seconds;
    Assert::Test(m_position.y != 0); // a track on the ground was forgotten there
    // With a track from (0, 2, 0) along z, a target at z = 5 and a curve value of 1, the camera
    // stands at (0, 2, 6); the target's x and y have no effect.
    const float level = Dot(m_target->Position() - m_position, m_worldTrackDirection);
    GetTransform().SetPosition(m_position + m_worldTrackDirection * (level + m_offsetCurve.Evaluate(m_currentTime)));
}

const bool LinearDollyPanCamera::g_described = Describe<LinearDollyPanCamera>("ZT.CameraManager.LinearDollyPanCamera")
                                                   .Set<&LinearDollyPanCamera::m_worldTrackDirection>("direction")
                                                   .Set<&LinearDollyPanCamera::m_offsetCurve>("offset")
                                                   .Set<&LinearDollyPanCamera::m_autoUpdate>("auto")
                                                   .Set<&LinearDollyPanCamera::m_currentTime>("time");

void TrackedDolly::Follow(VirtualCamera& camera, float seconds)
{
    if (!m_spline) return;
    // Turns the offset into a share of the spline: 5 units on a length of 50 are 0.1. On a spline
    // without length a distance is dropped.
    const float unit = m_offsetUnits == PositionUnits::Distance ? m_spline->Length() : 1;
    float error = m_spline->ClosestParameter(m_target->Position()) - m_t + (unit > 0 ? m_progressOffset / unit : 0);
    const bool isClosed = m_spline->IsClosed();
    // From 0.95 to 0.05 the error is -0.9, which becomes 0.1, across the seam.
    if (isClosed && std::abs(error) > 0.5f) error -= error < 0 ? -1.f : 1.f; // the shorter way
    const float next = m_t + CameraMath::Damp(error, m_progressDamping, seconds);
    // Adding 1 keeps a small step back below 0 from giving a negative remainder. An open spline
    // stops at its ends, even if the offset reaches beyond them.
    m_t = isClosed ? std::fmod(next + 1, 1.f) : std::clamp(next, 0.f, 1.f);

    const Quaternion track = m_spline->Rotation(m_t);
    camera.GetTransform().SetPosition(m_spline->Position(m_t) + track * m_positionOffset);
    if (m_rotation == CameraRotation::Path) camera.GetTransform().SetRotation(track);
    // Built from the forward direction alone, so the track's roll is lost.
    if (m_rotation == CameraRotation::PathNoRoll) camera.GetTransform().SetRotation(Quaternion::LookRotation(track * Vector3(0, 0, 1)));
}

const bool TrackedDolly::g_described = Describe<TrackedDolly>("ZT.CameraManager.TrackedDolly")
                                           .Set<&TrackedDolly::m_spline>("spline")
                                           .Set<&TrackedDolly::m_progressOffset>("offset")
                                           .Set<&TrackedDolly::m_offsetUnits>("offset_units")
                                           .Set<&TrackedDolly::m_progressDamping>("damping")
                                           .Set<&TrackedDolly::m_positionOffset>("position_offset")
                                           .Set<&TrackedDolly::m_rotation>("rotation");

}
