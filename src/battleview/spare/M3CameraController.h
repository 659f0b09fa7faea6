#pragma once
// Shows a battle by clips that move a camera, in scenes that have no virtual cameras. The moved camera only leads: a copy of it renders,
// follows it, and can turn to the enemies where the clip ends.
#include "battle/around/BattleCamera.h"
#include "battle/rules/M3Game.h"
#include "battleview/cameras/CameraFraming.h"
#include "battleview/cameras/CameraKnock.h"
#include "engine/core/Event.h"
#include "foundation/scene/SceneSingleton.h"
#include <string>
#include <vector>

namespace engine {
class Camera;
class ClipPlayer;
}

// Lies on the moved camera or above it, and is moved with it: how much of the battle's own view shows, from 0 to 1.
class M3CameraLerp : public engine::Component {
public:
    float m_lerpFromGameplay = 0, m_lerpToGameplay = 0; // of the view at the start, and of that at the end

private:
    static const bool g_described;
};

class M3CameraController : public ZT::SceneSingleton<M3CameraController>, public BattleCamera {
public:
    enum class eAlignmentType { None, Top, Bottom }; // to the enemies
    static constexpr float TARGET_VIEWPORT_Y = 0.81f;

    // Called back when the clip is over; at once when there is none of that name, which is logged.
    void PlayAnimation(const std::string& animName, eAlignmentType alignment, float targetViewportY, engine::Action<> callback);
    void SkipAnimation(const std::string& animName, eAlignmentType alignment, float targetViewportY, engine::Action<> callback);

    bool OnEnemyAttackTriggered(EnemyActor& enemy, float cameraInTime) override;
    void ResetCamera(float seconds) override;
    void CameraShake(engine::Vector3 knockback, engine::Vector3 rotation, float duration) override;
    engine::Matrix4 GetWorldtoViewportMatrix() const override;
    void ResetCameraForAspect(); // with the next frame
    void DebugCameraShake() { CameraShake(m_debugKnockback, m_debugRotation, m_debugCameraShake); }

    // Where the enemies of the last clip that has turned to them stand: all anew, or only those who still live.
    void RecacheEnemyBounds();
    void UpdateCachedEnemyBounds();

    // Views of a special: who casts it and whom it is for. Heroes stand at their target position then.
    void OnSpecial_FrameEnemy(PlayerHeroActor& hero, EnemyActor& enemy, engine::Vector3 across, engine::Vector3 towards,
                              engine::Vector3 heroTargetPosition);
    void OnSpecial_FramePlayerActors(PlayerHeroActor& hero, const std::vector<engine::Bounds>& playerBounds,
                                     const engine::Bounds& heroBounds, engine::Vector3 avgEnemyPos);
    void OnSpecial_FrameAllEnemies(PlayerHeroActor& hero, engine::Vector3 heroTargetPosition, engine::Vector3 avgEnemyPos);

    void Awake() override;
    void LateUpdate() override;

private:
    using Pose = ZT::CameraManager::CameraPose;
    using Boxes = std::vector<M3Game::BoundsWithRotation>;

    engine::Task AnimTransition(std::string animName, eAlignmentType alignment, float targetViewportY, bool skip,
                                engine::Action<> callback);
    engine::Task TurnTo(engine::Quaternion rotation, float seconds);
    engine::Task ReturnToGameplay(float seconds);
    engine::Task FrameAgain();
    engine::Task MoveToSpecial(engine::Vector3 position, Boxes boxes, float width);
    void Follow(const Pose& start, const Pose& target, bool isFramed);
    CameraFraming MakeFraming(float targetViewportY) const;
    Pose SourcePose() const;

    engine::Ref<engine::Camera> m_camera, m_cameraCopy; // that is moved, and that renders
    engine::Ref<M3CameraLerp> m_lerp;
    float m_specialTransitionInTime = 0.25f;
    float m_framePlayerScale = 1; // the width that the crew takes
    Pose m_gameplay, m_base;      // as the last clip left it, and now, without shakes
    CameraKnock::Pose m_shake;
    M3Game::Enemies m_cachedEnemies;
    Boxes m_cachedEnemyBounds; // one for each
    float m_lastTargetViewportY = TARGET_VIEWPORT_Y;
    bool m_cameraOverridden = false; // the last clip ended on the enemies
    float m_debugCameraShake = 1;    // seconds
    engine::Vector3 m_debugKnockback, m_debugRotation;
    static const bool g_described;
};
ENUM_NAMES(M3CameraController::eAlignmentType, None, Top, Bottom);
