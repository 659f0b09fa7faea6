// What timelines do with actors and along splines.
//
//     <KX.Actors.UpdateActorGroupTrack bind="Arrival"> <KX.Actors.UpdateActorGroup start="0" length="3"/> </KX.Actors.UpdateActorGroupTrack>
//     <ZT.Splines.MoveTransfromOnSplineTrack bind="Plane"> <ZT.Splines.MoveTransfromOnSpline spline="Flight" length="4"/> </...>
#include "battleview/staging/ActorGroup.h"
#include "engine/core/Describe.h"
#include "engine/motion/Spline.h"
#include "engine/motion/TimelinePlayer.h"
#include "foundation/maths/CurveUtils.h"

using engine::ClipBehaviour, engine::ClipContext, engine::ClipFrame, engine::Describe, engine::Ref;

namespace KX::Actors {

// The actors follow the children of the track's object, which the timeline moves.
struct UpdateActorGroupBehaviour : ClipBehaviour {
    // Makes the next frame gather the group again whenever the clip starts to play, as the track's
    // object may have other children by then.
    void OnBehaviourPlay() override { m_hasInitialised = false; }
    void OnFrame(const ClipFrame& frame) override
    {
        if (!frame.m_bound) return;
        // Gathering waits for a frame because the bound object is known only from there. The
        // exchange lets it happen once for each play; a frame without an object returns earlier
        // and doesn't use that up.
        if (!std::exchange(m_hasInitialised, true)) m_group.Gather(*frame.m_bound);
        m_group.CopyPoses(ActorGroup::ePose::Place);
    }
    ActorGroup m_group;
    bool m_hasInitialised = false;
};

class UpdateActorGroup : public engine::TimelineClip {
    // The state lives in the behaviour and not in the clip, so each call starts with an empty
    // group.
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext&) override { return std::make_unique<UpdateActorGroupBehaviour>(); }
    static const bool g_described;
};
const bool UpdateActorGroup::g_described = Describe<UpdateActorGroup>("KX.Actors.UpdateActorGroup");

class UpdateActorGroupTrack : public engine::TimelineTrack {
    static const bool g_described;
};
const bool UpdateActorGroupTrack::g_described = Describe<UpdateActorGroupTrack>("KX.Actors.UpdateActorGroupTrack");

}

namespace ZT::Splines {

// Puts the track's object on a spline at a place that comes from the clip's time or from a keyed
// value. It keeps no progress of its own, so jumping in the timeline gives the right place at
// once.
struct MoveTransfromOnSplineBehaviour : ClipBehaviour {
    enum class eControlMode : int32_t { LINEAR, SINE_IN_OUT, CONTROL_CURVE };
    void OnFrame(const ClipFrame& frame) override
    {
        if (!m_spline || !frame.m_bound) return;
        // The share of the clip that has passed: 1 second of 4 gives 0.25. A clip without length
        // counts as finished and puts the object at the end.
        const float time = frame.m_length > 0 ? float(frame.m_time / frame.m_length) : 1;
        // CONTROL_CURVE leaves the time aside and takes m_position as it is; in the other two
        // modes keys on the position have no effect.
        const float place = m_controlMode == eControlMode::LINEAR        ? time
                            : m_controlMode == eControlMode::SINE_IN_OUT ? CurveUtils::SineInOut(time)
                                                                         : m_position;
        frame.m_bound->GetTransform().SetPosition(m_spline->Position(place));
        // Without this the object keeps the rotation it had.
        if (m_updateRotation) frame.m_bound->GetTransform().SetRotation(m_spline->Rotation(place));
    }
    // CreatePlayable overwrites these two and the spline with the clip's own settings.
    bool m_updateRotation = true;
    eControlMode m_controlMode = eControlMode::LINEAR;
    Ref<engine::Spline> m_spline;
    float m_position = 0; // for <key set="position" .../>
    // The behaviour is described as well as the clip, since the keyed position is a field of the
    // behaviour.
    static const bool g_described;
};
ENUM_NAMES(MoveTransfromOnSplineBehaviour::eControlMode, LINEAR, SINE_IN_OUT, CONTROL_CURVE)
const bool MoveTransfromOnSplineBehaviour::g_described =
    Describe<MoveTransfromOnSplineBehaviour>("ZT.Splines.MoveTransfromOnSplineBehaviour")
        .Set<&MoveTransfromOnSplineBehaviour::m_position>("position");

class MoveTransfromOnSpline : public engine::TimelineClip {
    // Copies the settings once, so a change to the clip afterwards doesn't reach a behaviour that
    // already exists.
    std::unique_ptr<ClipBehaviour> CreatePlayable(const ClipContext& context) override
    {
        auto behaviour = std::make_unique<MoveTransfromOnSplineBehaviour>();
        behaviour->m_updateRotation = m_updateRotation;
        behaviour->m_controlMode = m_controlMode;
        // The clip holds just a name, which the player that runs the timeline turns into a spline.
        // If that gives none, OnFrame does nothing.
        behaviour->m_spline = context.m_player.Resolve<engine::Spline>(m_spline);
        return behaviour;
    }
    std::string m_spline;
    bool m_updateRotation = true;
    MoveTransfromOnSplineBehaviour::eControlMode m_controlMode = MoveTransfromOnSplineBehaviour::eControlMode::LINEAR;
    static const bool g_described;
};
const bool MoveTransfromOnSpline::g_described = Describe<MoveTransfromOnSpline>("ZT.Splines.MoveTransfromOnSpline")
                                                    .Set<&MoveTransfromOnSpline::m_spline>("spline")
                                                    .Set<&MoveTransfromOnSpline::m_updateRotation>("turns")
                                                    .Set<&MoveTransfromOnSpline::m_controlMode>("mode");

class MoveTransfromOnSplineTrack : public engine::TimelineTrack {
    static const bool g_described;
};
const bool MoveTransfromOnSplineTrack::g_described = Describe<MoveTransfromOnSplineTrack>("ZT.Splines.MoveTransfromOnSplineTrack");

}
