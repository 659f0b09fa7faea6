#pragma once
// Shows a battle's stage: the enemies above the board, each over its columns, on a screen of any shape. It turns to who attacks, is shaken
// by hits, and follows a boss that moves.
//
// Its place is fixed, by its object; where it looks and how wide is worked out when it is activated, from where the enemies stand then.
#include "battle/around/BattleCamera.h"
#include "battleview/cameras/CameraFraming.h"
#include "battleview/cameras/CameraKnock.h"
#include "battleview/cameras/ICameraBehaviour.h"
#include "engine/core/Component.h"
#include "foundation/maths/CurveUtils.h"

class M3GameplayCamera : public engine::Component, public ZT::CameraManager::ICameraBehaviour, public BattleCamera {
public:
    using Keyframe = ZT::CameraManager::CameraPose;

    static constexpr float MAX_VIEWPORT_Y = 1, MIN_VIEWPORT_Y = 0.635f, GAMEPLAY_PORTION_OF_HORIZONTAL_VIEWPORT = 0.96f;

    static engine::Ref<M3GameplayCamera> Active(); // the stage's; none where there is no such camera

    // From the world to -1..1 across and up the picture, with Matrix4::Project.
    engine::Matrix4 GetWorldtoViewportMatrix() const override; // at rest: where plates and lanes belong
    engine::Matrix4 GetCurrentWorldtoViewportMatrix() const;   // while it turns to somebody, too
    float Aspect() const override { return m_aspect; }
    float Roll() const override { return m_roll; }
    engine::Transform* LayoutGroupRoot() const { return m_layoutGroupRoot; } // its name is the layout's
    engine::Vector3 ForwardDir() const { return m_forwardDir; }              // on the ground
    engine::Vector3 AcrossDir() const { return m_acrossDir; }

    bool OnEnemyAttackTriggered(EnemyActor& enemy, float cameraInTime) override; // false while it follows a moving boss
    void ResetCamera(float seconds) override;
    void CameraShake(engine::Vector3 knockback, engine::Vector3 rotation, float duration) override;
    void TransitionTo(engine::Vector3 position, engine::Quaternion rotation, float fov, float speed); // in parts of the way a second
    void AdjustRotationToTrackEnemy(engine::Vector3 normalPosition, engine::Vector3 currentPosition);
    void ResetCameraForAspect() { m_isFramed = false; } // with the next step; it sees by itself when the window has another shape

    // For effects that move the picture.
    void UpdateBaseCameraPosition(engine::Vector3 position) { m_baseCameraPosition = position; }
    void UpdateBaseCameraRotation(engine::Quaternion rotation) { m_baseCameraRotation = rotation; }
    void UpdateCameraShakeOffset(engine::Vector3 offset) { m_shake.m_offset = offset; }
    void UpdateCameraShakeRotation(engine::Quaternion rotation) { m_shake.m_rotation = rotation; }

    void CameraActivated(ZT::CameraManager::VirtualCamera& camera) override;
    void UpdateCameraBehaviour(ZT::CameraManager::VirtualCamera& camera, float seconds) override;
    void Awake() override;

private:
    void Frame(ZT::CameraManager::VirtualCamera& camera);
    void StartTransition(const Keyframe& to, float speed, CurveUtils::CurveType curve);
    void StepTransition(ZT::CameraManager::VirtualCamera& camera, float seconds);
    void Place(ZT::CameraManager::VirtualCamera& camera) const;
    engine::Matrix4 WorldToViewport(engine::Vector3 position, engine::Quaternion rotation) const;

    engine::Ref<engine::Transform> m_layoutGroupRoot;
    float m_maxViewportY = MAX_VIEWPORT_Y, m_minViewportY = MIN_VIEWPORT_Y; // the enemies' middle lies between these
    float m_viewportWidth = GAMEPLAY_PORTION_OF_HORIZONTAL_VIEWPORT;        // that the seven columns take
    float m_roll = 0;

    Keyframe m_gameplay;                                // at rest
    engine::Quaternion m_gameplayCameraFramingRotation; // its tilt alone
    engine::Vector3 m_baseCameraPosition;
    engine::Quaternion m_baseCameraRotation, m_adjustedRotationForPrimaryEnemy;
    CameraKnock::Pose m_shake;
    engine::Vector3 m_forwardDir, m_acrossDir;
    float m_aspect = CameraFraming::TARGET_ASPECT, m_nearClip = 0.3f, m_farClip = 1000;

    bool m_isFramed = false;
    bool m_cacheCurrentState = false; // a transition starts from where the next step finds the camera
    Keyframe m_transitionFrom, m_transitionTo;
    float m_transitionT = -1, m_transitionSpeed = 1; // -1: there is none
    CurveUtils::CurveType m_transitionCurve = CurveUtils::CurveType::kNone;
    static const bool g_described;
};
