#include "battleview/cameras/M3GameplayCamera.h"
#include "battle/actors/EnemyActor.h"
#include "battleview/cameras/CameraManager.h"
#include "battleview/cameras/VirtualCamera.h"
#include "engine/core/Describe.h"
#include "foundation/maths/MathUtils.h"

using engine::Quaternion;
using engine::Vector3;
using ZT::CameraManager::CameraManager;
using ZT::CameraManager::VirtualCamera;

static constexpr auto LOOKAT_TRANSITION_CURVE = CurveUtils::CurveType::kSineOut, RESET_TRANSITION_CURVE = CurveUtils::CurveType::kSineOut;
static constexpr Vector3 UP(0, 1, 0);
static constexpr float NO_TURN = 0.01f; // degrees

static Vector3 OnGround(Vector3 direction) { return {direction.x, 0, direction.z}; }

engine::Ref<M3GameplayCamera> M3GameplayCamera::Active() { return dynamic_cast<M3GameplayCamera*>(&BattleCamera::Current()); }

void M3GameplayCamera::Awake() { m_gameplay.m_position = GetTransform().Position(); }

void M3GameplayCamera::CameraActivated(VirtualCamera& camera)
{
    BattleCamera::Provide(this);
    m_adjustedRotationForPrimaryEnemy = {};
    Frame(camera);
    Place(camera);
}

void M3GameplayCamera::Frame(VirtualCamera& camera)
{
    const CameraManager& cameras = *CameraManager::Instance();
    m_isFramed = true;
    m_transitionT = -1;
    m_aspect = cameras.Aspect();
    m_nearClip = cameras.NearClipPlane();
    m_farClip = cameras.FarClipPlane();
    if (const M3Game* game = M3Game::Instance(); game && !game->CachedEnemyBounds().empty()) {
        CameraFraming framing{m_aspect, m_nearClip, m_farClip};
        framing.m_width = m_viewportWidth * game->EnemyColumnScale();
        framing.m_centreX -= m_viewportWidth * game->AvgEnemyViewportXOffset();
        framing.m_centreY = (m_maxViewportY + m_minViewportY) / 2;
        framing.m_roll = m_roll;
        m_gameplay = framing.Fit(m_gameplay.m_position, game->CachedEnemyBounds());
    } else {
        m_gameplay.m_rotation = GetTransform().Rotation();
        m_gameplay.m_fov = camera.m_fov;
    }
    m_gameplayCameraFramingRotation = Quaternion::Euler({m_gameplay.m_rotation.EulerAngles().x, 0, 0});
    m_forwardDir = OnGround(m_gameplay.m_rotation * Vector3(0, 0, 1)).Normalised();
    m_acrossDir = Cross(UP, m_forwardDir);
    m_baseCameraPosition = m_gameplay.m_position;
    m_baseCameraRotation = m_gameplay.m_rotation;
    camera.m_fov = m_gameplay.m_fov;
}

void M3GameplayCamera::UpdateCameraBehaviour(VirtualCamera& camera, float seconds)
{
    if (!m_isFramed || m_aspect != CameraManager::Instance()->Aspect()) {
        if (M3Game* game = M3Game::Instance()) game->UpdateCachedEnemyBounds();
        Frame(camera);
    }
    if (m_transitionT != -1) StepTransition(camera, seconds);
    Place(camera);
}

void M3GameplayCamera::Place(VirtualCamera& camera) const
{
    camera.GetTransform().SetPosition(m_baseCameraPosition + m_shake.m_offset);
    camera.GetTransform().SetRotation(m_baseCameraRotation * m_adjustedRotationForPrimaryEnemy * m_shake.m_rotation);
}

void M3GameplayCamera::StartTransition(const Keyframe& to, float speed, CurveUtils::CurveType curve)
{
    m_transitionTo = to;
    m_transitionT = 0;
    m_transitionSpeed = speed;
    m_transitionCurve = curve;
    m_cacheCurrentState = true;
}

void M3GameplayCamera::StepTransition(VirtualCamera& camera, float seconds)
{
    if (std::exchange(m_cacheCurrentState, false)) m_transitionFrom = {m_baseCameraPosition, m_baseCameraRotation, camera.m_fov};
    m_transitionT += m_transitionSpeed * seconds;
    Keyframe now = m_transitionTo;
    if (m_transitionT < 1)
        now = Lerp(m_transitionFrom, m_transitionTo, CurveUtils::ApplyCurve(m_transitionCurve, m_transitionT));
    else
        m_transitionT = -1;
    m_baseCameraPosition = now.m_position;
    m_baseCameraRotation = now.m_rotation;
    camera.m_fov = now.m_fov;
}

// It keeps the tilt, so that whoever attacks comes to the middle above the board.
bool M3GameplayCamera::OnEnemyAttackTriggered(EnemyActor& enemy, float cameraInTime)
{
    if (Quaternion::Angle(m_adjustedRotationForPrimaryEnemy, {}) > NO_TURN) return false;
    const Quaternion towards = Quaternion::LookRotation(OnGround(enemy.GetAttackPosition() - m_baseCameraPosition));
    StartTransition({m_baseCameraPosition, towards * m_gameplayCameraFramingRotation, m_gameplay.m_fov}, 1 / cameraInTime,
                    LOOKAT_TRANSITION_CURVE);
    return true;
}

void M3GameplayCamera::ResetCamera(float seconds) { StartTransition(m_gameplay, 1 / seconds, RESET_TRANSITION_CURVE); }

void M3GameplayCamera::TransitionTo(Vector3 position, Quaternion rotation, float fov, float speed)
{
    StartTransition({position, rotation, fov}, speed, m_transitionCurve);
}

void M3GameplayCamera::AdjustRotationToTrackEnemy(Vector3 normalPosition, Vector3 currentPosition)
{
    const auto towards = [&](Vector3 point) { return Quaternion::LookRotation(point - m_gameplay.m_position); };
    m_adjustedRotationForPrimaryEnemy = towards(normalPosition).Inverse() * towards(currentPosition);
}

void M3GameplayCamera::CameraShake(Vector3 knockback, Vector3 rotation, float duration)
{
    const CameraKnock knock(knockback, rotation, m_baseCameraRotation, m_gameplay.m_fov, m_aspect);
    if (duration > 0) StartTask(CameraKnock::Run(*this, knock, duration, &m_shake));
}

engine::Matrix4 M3GameplayCamera::WorldToViewport(Vector3 position, Quaternion rotation) const
{
    return ZT::MathUtils::Perspective(m_gameplay.m_fov, m_aspect, m_nearClip, m_farClip) *
           engine::Matrix4::Placement(position, rotation, {1, 1, 1}).Inverse();
}

engine::Matrix4 M3GameplayCamera::GetWorldtoViewportMatrix() const
{
    return WorldToViewport(m_gameplay.m_position, m_gameplay.m_rotation * m_adjustedRotationForPrimaryEnemy);
}

engine::Matrix4 M3GameplayCamera::GetCurrentWorldtoViewportMatrix() const
{
    return WorldToViewport(m_baseCameraPosition, m_baseCameraRotation);
}

const bool M3GameplayCamera::g_described = engine::Describe<M3GameplayCamera>("M3GameplayCamera")
                                               .Set<&M3GameplayCamera::m_layoutGroupRoot>("layout_root")
                                               .Set<&M3GameplayCamera::m_minViewportY>("lowest")
                                               .Set<&M3GameplayCamera::m_maxViewportY>("highest")
                                               .Set<&M3GameplayCamera::m_viewportWidth>("width")
                                               .Set<&M3GameplayCamera::m_roll>("roll");
