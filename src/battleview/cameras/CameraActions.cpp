// What graphs can do with cameras.
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/around/BattleMission.h"
#include "battle/rules/M3Game.h"
#include "battleview/cameras/CameraManager.h"
#include "battleview/cameras/SplineTransition.h"
#include "battleview/cameras/TimelineManager.h"
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "engine/motion/TimelinePlayer.h"

namespace ZT::CameraManager {

// <ZT.CameraManager.TransitionToCamera camera="$camera" seconds="0.8"/>
class TransitionToCamera : public engine::GraphAction {
protected:
    virtual CameraManager::Transition Start() { return CameraManager::Instance()->TransitionToCamera(m_id, m_time, m_transitionType); }
    std::string m_id;

private:
    void OnEnter() override
    {
        m_transition = Start();
        if (!m_waitForFinish || !m_transition) Finish();
    }
    void OnUpdate() override
    {
        if (m_transition->IsFinished()) Finish();
    }
    float m_time = 0;
    CurveUtils::CurveType m_transitionType = CurveUtils::CurveType::kSineInOut;
    bool m_waitForFinish = true;
    CameraManager::Transition m_transition;
    static const bool g_described;
};
const bool TransitionToCamera::g_described = engine::Describe<TransitionToCamera>("ZT.CameraManager.TransitionToCamera")
                                                 .Set<&TransitionToCamera::m_id>("camera")
                                                 .Set<&TransitionToCamera::m_time>("seconds")
                                                 .Set<&TransitionToCamera::m_transitionType>("curve")
                                                 .Set<&TransitionToCamera::m_waitForFinish>("waits");

// Along the first spline that was drawn for the two cameras; without one, straight as above.
//
//     <ZT.CameraManager.SplineTransitionToCamera camera="finish" seconds="1"> <way from="front" to="finish" seconds="2" spline="Ways/Finish"/>
class SplineTransitionToCamera : public TransitionToCamera {
    CameraManager::Transition Start() override
    {
        const std::string from = CameraManager::Instance()->GetActiveCameraId();
        const auto way = std::ranges::find_if(m_splines, [&](const auto& one) { return one.IsForCameras(from, m_id); });
        if (way == m_splines.end()) return TransitionToCamera::Start();
        return CameraManager::Instance()->AddTransition(m_id, std::make_shared<SplineTransition>(*way));
    }
    std::vector<SplineTransition::Way> m_splines;
    static const bool g_described;
};
const bool SplineTransitionToCamera::g_described = engine::Describe<SplineTransitionToCamera>("ZT.CameraManager.SplineTransitionToCamera")
                                                       .Set<&SplineTransitionToCamera::m_splines>("way");

// <ZT.CameraManager.StartTimeline timeline="Arrival"/>
class StartTimeline : public engine::GraphAction {
    void OnEnter() override
    {
        m_timeline = TimelineManager::Instance()->StartTimeline(m_timelineName);
        if (!m_waitForFinish || !m_timeline) Finish();
    }
    void OnUpdate() override
    {
        if (!m_timeline || !m_timeline->IsPlaying()) Finish();
    }
    std::string m_timelineName;
    bool m_waitForFinish = true;
    engine::Ref<engine::TimelinePlayer> m_timeline;
    static const bool g_described;
};
const bool StartTimeline::g_described = engine::Describe<StartTimeline>("ZT.CameraManager.StartTimeline")
                                            .Set<&StartTimeline::m_timelineName>("timeline")
                                            .Set<&StartTimeline::m_waitForFinish>("waits");

// <ZT.CameraManager.SnapToCamera camera="$camera"/>
class SnapToCamera : public engine::GraphAction {
    void OnEnter() override
    {
        CameraManager::Instance()->SnapToCamera(m_id);
        Finish();
    }
    std::string m_id;
    static const bool g_described;
};
const bool SnapToCamera::g_described = engine::Describe<SnapToCamera>("ZT.CameraManager.SnapToCamera").Set<&SnapToCamera::m_id>("camera");

}

// The strongest hero that is left becomes a camera target, or else the strongest enemy.
class PickBestFinishCarCameraTarget : public engine::GraphAction {
    void OnEnter() override
    {
        const M3Game& game = *M3Game::Instance();
        BattleActor* best = Strongest(game.PlayerActors());
        if (!best) best = Strongest(game.GetEnemies());
        if (best) ZT::CameraManager::CameraManager::Instance()->AddTarget(m_cameraTargetID, best->GetTransform());
        Finish();
    }
    template <class T> static BattleActor* Strongest(const engine::Scratch<engine::Ref<T>>& actors)
    {
        BattleActor* best = nullptr;
        for (const auto& actor : actors) {
            if (!actor || actor->Health().IsDead()) continue;
            BattleActor& one = *actor->GetBattleActor();
            if (!best || one.Data()->TotalPower() > best->Data()->TotalPower()) best = &one;
        }
        return best;
    }
    std::string m_cameraTargetID = "finish_cam_car";
    static const bool g_described;
};
const bool PickBestFinishCarCameraTarget::g_described =
    engine::Describe<PickBestFinishCarCameraTarget>("Match3.PickBestFinishCarCameraTarget")
        .Set<&PickBestFinishCarCameraTarget::m_cameraTargetID>("target");

// A boss among the enemies becomes a camera target, and the place where it will stand another ("boss_place"). Without one there is no event.
//
//     <Match3.PickBossCameraTarget event="ON_BOSS"/>
class PickBossCameraTarget : public engine::GraphAction {
    void OnEnter() override
    {
        Finish();
        if (!M3Game::Instance()) return;
        const auto& enemies = M3Game::Instance()->GetEnemies();
        const auto boss = std::ranges::find_if(enemies, [](const auto& enemy) { return enemy->Health().IsAlive() && IsBoss(*enemy); });
        if (boss == enemies.end()) return;
        ZT::CameraManager::CameraManager& cameras = *ZT::CameraManager::CameraManager::Instance();
        cameras.AddTarget(m_cameraTargetID, (*boss)->GetActor()->GetTransform());
        cameras.AddTarget(m_cameraTargetID + "_place", (*boss)->M3Position().GetTransform());
        SendEvent(m_event);
    }
    static bool IsBoss(const EnemyActor& enemy) { return BattleMission::Current().IsBoss(enemy.GetBattleActor()->Data()->GetDefId()); }
    std::string m_cameraTargetID = "boss";
    engine::GraphEvent m_event;
    static const bool g_described;
};
const bool PickBossCameraTarget::g_described = engine::Describe<PickBossCameraTarget>("Match3.PickBossCameraTarget")
                                                   .Set<&PickBossCameraTarget::m_cameraTargetID>("target")
                                                   .Set<&PickBossCameraTarget::m_event>("event");

// For a stage that goes on with the camera of the one before.
class UseCurrentCameraForStage : public engine::GraphAction {
    void OnEnter() override { Finish(); }
    static const bool g_described;
};
const bool UseCurrentCameraForStage::g_described = engine::Describe<UseCurrentCameraForStage>("Match3.UseCurrentCameraForStage");
