#pragma once
// Cameras that move along a path.
#include "battleview/cameras/behaviours/TargetBehaviour.h"
#include "foundation/maths/NormalisedAnimationCurve.h"

namespace engine {
class Spline;
}

namespace ZT::CameraManager {

// Runs along a spline in a stated time.
class FollowSpline : public engine::Component, public ICameraBehaviour {
public:
    engine::Ref<engine::Spline> m_spline;
    float m_t = 0;    // where it is, from 0 to 1; the next time it goes on from there
    float m_time = 0; // seconds for the whole; 0: it stands

    void CameraActivated(VirtualCamera& camera) override;
    void UpdateCameraBehaviour(VirtualCamera& camera, float seconds) override;

private:
    static const bool g_described;
};

// Slides along a straight track to stay level with its target, ahead of it or behind by a curve over time.
class LinearDollyPanCamera : public TargetBehaviour {
public:
    engine::Vector3 m_worldTrackDirection{0, 0, 1};
    NormalisedAnimationCurve m_offsetCurve;
    bool m_autoUpdate = true; // else somebody moves the time
    float m_currentTime = 0;

    void CameraActivated(VirtualCamera& camera) override;

private:
    void Follow(VirtualCamera& camera, float seconds) override;
    engine::Vector3 m_position; // of the track
    static const bool g_described;
};

// Rides a spline to the point that is closest to its target.
class TrackedDolly : public TargetBehaviour {
public:
    enum class PositionUnits : int32_t { Normalised, Distance }; // the whole spline is 1, or as long as it is
    enum class CameraRotation : int32_t { DontChange, Path, PathNoRoll };

    engine::Ref<engine::Spline> m_spline;
    float m_progressOffset = 0; // ahead of that point
    PositionUnits m_offsetUnits = PositionUnits::Normalised;
    float m_progressDamping = 0;      // seconds until a hundredth of the way is left
    engine::Vector3 m_positionOffset; // to the right, up and ahead, as the track lies
    CameraRotation m_rotation = CameraRotation::DontChange;

private:
    void Follow(VirtualCamera& camera, float seconds) override;
    float m_t = 0;
    static const bool g_described;
};
ENUM_NAMES(TrackedDolly::PositionUnits, Normalised, Distance);
ENUM_NAMES(TrackedDolly::CameraRotation, DontChange, Path, PathNoRoll);

}
