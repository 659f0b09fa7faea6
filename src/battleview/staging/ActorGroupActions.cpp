// How graphs stage a group of actors: heroes that drive in, enemies that arrive, a wave that leaves.
//
//     <Match3.ActorGroupAnimation root="Arrival" clip="Stage/Arrival"/>    the children of Arrival are called PLAYER_0, ENEMY_2 and so on
#include "battleview/staging/ActorGroup.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/graph/GraphAction.h"
#include "mission/MissionController.h"

using engine::Describe;
using Pose = ActorGroup::ePose;

namespace Match3 {

class ActorGroupAction : public engine::GraphAction {
protected:
    // Ready for its clips.
    void Gather(const std::string& clip)
    {
        m_group.Gather(*m_animationRoot);
        m_group.ChooseClips(clip, m_animationClipIndex);
    }
    void Show(float normalisedTime)
    {
        Gather(m_animationName);
        m_group.Sample(normalisedTime);
        m_group.CopyPoses(Pose::PlaceAndSize);
        Finish();
    }
    engine::Ref<engine::SceneObject> m_animationRoot = Owner();
    int m_animationClipIndex = 0; // where several move it
    std::string m_animationName;  // where one does
    ActorGroup m_group;

private:
    static const bool g_described;
};
const bool ActorGroupAction::g_described = Describe<ActorGroupAction>("Match3.ActorGroupAction")
                                               .Set<&ActorGroupAction::m_animationRoot>("root")
                                               .Set<&ActorGroupAction::m_animationClipIndex>("index")
                                               .Set<&ActorGroupAction::m_animationName>("clip");

// Moves the clips itself. Without waiting for them the graph goes on, and so do they.
class ActorGroupAnimation : public ActorGroupAction {
    void OnEnter() override
    {
        m_hasStarted = false;
        Gather(m_animationName);
        m_group.Sample(0);
        m_group.CopyPoses(Pose::PlaceAndSize);
        if (m_finishWithAnimations) return StartTask(Run());
        GetGraph().Stop(m_running);
        GetGraph().StartTask(m_running, Run());
        Finish();
    }
    engine::Task Run()
    {
        for (bool isOver = false; !isOver;) {
            co_await engine::NextFrame();
            isOver = m_group.Advance(engine::World::Current().DeltaTime());
            m_group.CopyPoses(m_calculateRotation && std::exchange(m_hasStarted, true) ? Pose::FacingTheWay : Pose::PlaceAndSize);
        }
        Finish();
    }
    bool m_finishWithAnimations = true, m_calculateRotation = false;
    bool m_hasStarted = false; // the first pose is taken as it is
    engine::TaskHandle m_running;
    static const bool g_described;
};
const bool ActorGroupAnimation::g_described = Describe<ActorGroupAnimation>("Match3.ActorGroupAnimation")
                                                  .Set<&ActorGroupAnimation::m_finishWithAnimations>("wait")
                                                  .Set<&ActorGroupAnimation::m_calculateRotation>("faces_way");

// Lets the clips play, and has another one for some layouts: <layout is="rear_5" clip="Stage/ArrivalFromBehind"/>
class LayoutActorGroupAnimation : public ActorGroupAction {
public:
    struct LayoutOverride {
        std::string m_layout, m_animationName;
        static const bool g_described;
    };

private:
    void OnEnter() override
    {
        m_hasStarted = false;
        const auto mission = MissionController::Instance();
        const std::string layout = mission && !m_layoutOverrides.empty() ? mission->GetStageLayout() : "";
        const auto own = std::ranges::find(m_layoutOverrides, layout, &LayoutOverride::m_layout);
        Gather(own == m_layoutOverrides.end() ? m_animationName : own->m_animationName);
        m_group.Play();
    }
    void OnUpdate() override
    {
        const bool isOver = !m_group.IsPlaying(), turns = m_calculateRotation && m_hasStarted && !isOver;
        m_group.CopyPoses(turns ? Pose::FacingTheWay : Pose::PlaceAndSize);
        m_hasStarted = true;
        if (isOver && m_finishWithAnimations) Finish();
    }
    std::vector<LayoutOverride> m_layoutOverrides;
    bool m_finishWithAnimations = true, m_calculateRotation = false, m_hasStarted = false;
    static const bool g_described;
};
const bool LayoutActorGroupAnimation::LayoutOverride::g_described = Describe<LayoutOverride>("LayoutActorGroupAnimation.LayoutOverride")
                                                                        .Set<&LayoutOverride::m_layout>("is")
                                                                        .Set<&LayoutOverride::m_animationName>("clip");
const bool LayoutActorGroupAnimation::g_described = Describe<LayoutActorGroupAnimation>("Match3.LayoutActorGroupAnimation")
                                                        .Set<&LayoutActorGroupAnimation::m_layoutOverrides>("layout")
                                                        .Set<&LayoutActorGroupAnimation::m_finishWithAnimations>("wait")
                                                        .Set<&LayoutActorGroupAnimation::m_calculateRotation>("faces_way");

// Puts everybody where they are at one moment, from 0 to 1.
class SampleActorGroupAnimation : public ActorGroupAction {
    void OnEnter() override { Show(m_normalisedT); }
    float m_normalisedT = 0;
    static const bool g_described;
};
const bool SampleActorGroupAnimation::g_described =
    Describe<SampleActorGroupAnimation>("Match3.SampleActorGroupAnimation").Set<&SampleActorGroupAnimation::m_normalisedT>("at");

class SkipActorGroupAnimation : public ActorGroupAction {
    void OnEnter() override { Show(1); }
    static const bool g_described;
};
const bool SkipActorGroupAnimation::g_described = Describe<SkipActorGroupAnimation>("Match3.SkipActorGroupAnimation");

}
