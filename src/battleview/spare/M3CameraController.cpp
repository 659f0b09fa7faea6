#include "battleview/spare/M3CameraController.h"
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/GraphAction.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/picture/Camera.h"
#include "foundation/Debug.h"
#include "foundation/maths/CurveUtils.h"
#include "foundation/maths/MathUtils.h"

using engine::Quaternion;
using engine::Vector3;
using engine::World;

static constexpr float SKIP_SPEED = 1000;
static constexpr float SPECIAL_WAIT = 0.25f, SPECIAL_VIEWPORT_Y = 0.8f, SPECIAL_HEIGHT = 0.4f;
static constexpr float FRAME_ENEMY_WIDTH = 0.75f;

static float DeltaTime() { return World::Current().DeltaTime(); }

const bool M3CameraLerp::g_described = engine::Describe<M3CameraLerp>("M3CameraLerp")
                                           .Set<&M3CameraLerp::m_lerpFromGameplay>("from_gameplay")
                                           .Set<&M3CameraLerp::m_lerpToGameplay>("to_gameplay");

void M3CameraController::Awake()
{
    SceneSingleton::Awake();
    BattleCamera::Provide(this);
    m_lerp = m_camera->GetAbove<M3CameraLerp>();
    const engine::Transform& place = m_camera->GetTransform();
    engine::SceneObject& copy = World::Current().Instantiate(m_camera->Owner(), place.Position(), place.Rotation(), &Owner());
    m_cameraCopy = copy.Get<engine::Camera>();
    if (const auto player = copy.Get<engine::ClipPlayer>()) player->SetEnabled(false); // it only follows
    for (const auto& component : m_camera->Owner().Components())
        if (!dynamic_cast<engine::ClipPlayer*>(component.get())) component->SetEnabled(false);
    m_gameplay = m_base = SourcePose();
}

M3CameraController::Pose M3CameraController::SourcePose() const
{
    return {m_camera->GetTransform().Position(), m_camera->GetTransform().Rotation(), m_camera->FieldOfView()};
}

// After the clips have moved the camera.
void M3CameraController::LateUpdate()
{
    m_cameraCopy->GetTransform().SetPosition(m_base.m_position + m_shake.m_offset);
    m_cameraCopy->GetTransform().SetRotation(m_base.m_rotation * m_shake.m_rotation);
    m_cameraCopy->SetFieldOfView(m_base.m_fov);
}

CameraFraming M3CameraController::MakeFraming(float targetViewportY) const
{
    CameraFraming framing{m_cameraCopy->Aspect(), m_cameraCopy->NearClipPlane(), m_cameraCopy->FarClipPlane()};
    framing.m_centreY = targetViewportY;
    return framing;
}

void M3CameraController::RecacheEnemyBounds()
{
    std::erase(m_cachedEnemies, nullptr); // who has ended
    m_cachedEnemyBounds.clear();
    for (const auto& enemy : m_cachedEnemies) m_cachedEnemyBounds.push_back({enemy->GetBoundsAtNormalPosition(), {}});
}

void M3CameraController::UpdateCachedEnemyBounds()
{
    for (size_t i = 0; i < m_cachedEnemyBounds.size(); ++i)
        if (const auto& enemy = m_cachedEnemies[i]; enemy && enemy->Health().IsAlive())
            m_cachedEnemyBounds[i] = {enemy->GetBoundsAtNormalPosition(), {}};
}

// Clips

void M3CameraController::PlayAnimation(const std::string& animName, eAlignmentType alignment, float targetViewportY,
                                       engine::Action<> callback)
{
    StartTask(AnimTransition(animName, alignment, targetViewportY, false, std::move(callback)));
}

void M3CameraController::SkipAnimation(const std::string& animName, eAlignmentType alignment, float targetViewportY,
                                       engine::Action<> callback)
{
    StartTask(AnimTransition(animName, alignment, targetViewportY, true, std::move(callback)));
}

engine::Task M3CameraController::AnimTransition(std::string animName, eAlignmentType alignment, float targetViewportY, bool skip,
                                                engine::Action<> callback)
{
    const engine::Ref<engine::ClipPlayer> player = m_camera->GetAbove<engine::ClipPlayer>();
    const engine::Ref<engine::ClipState> clip = player ? player->Find(animName) : nullptr;
    if (!clip) {
        Debug::LogErrorFormat("{} has no clip {}", m_camera->Name(), animName);
        callback();
        co_return;
    }
    const Pose start = m_base;
    player->Play(animName);
    Pose target = SourcePose();
    const bool framesEnemies = alignment != eAlignmentType::None, isFramed = framesEnemies || m_cameraOverridden;
    if (isFramed) { // looks ahead to where the clip ends
        clip->SetNormalisedTime(1);
        player->Sample();
        target = SourcePose();
        if (framesEnemies) {
            m_cachedEnemies = M3Game::Instance() ? M3Game::Instance()->GetEnemies() : M3Game::Enemies();
            std::erase_if(m_cachedEnemies, [](const auto& enemy) { return !enemy || enemy->Health().IsDead(); });
            RecacheEnemyBounds();
        }
        if (framesEnemies && !m_cachedEnemyBounds.empty())
            target = MakeFraming(targetViewportY).Fit(target.m_position, m_cachedEnemyBounds);
        m_lastTargetViewportY = targetViewportY;
        clip->SetNormalisedTime(0);
        player->Sample();
    }
    clip->SetSpeed(skip ? SKIP_SPEED : 1);
    while (player && player->IsPlaying(animName)) {
        Follow(start, target, isFramed);
        co_await engine::NextFrame();
    }
    Follow(start, target, isFramed);
    m_cameraOverridden = framesEnemies;
    m_gameplay = m_base;
    callback();
}

void M3CameraController::Follow(const Pose& start, const Pose& target, bool isFramed)
{
    const Pose source = SourcePose();
    Pose now = source;
    if (isFramed && !m_lerp) {
        now = m_base;
    } else if (isFramed) {
        const float from = m_lerp->m_lerpFromGameplay, to = m_lerp->m_lerpToGameplay;
        if (to > 0)
            now = Lerp(from > 0 ? start : source, target, to);
        else if (from > 0)
            now = Lerp(source, start, from);
    }
    m_base = {source.m_position, now.m_rotation, now.m_fov};
}

// In a battle

bool M3CameraController::OnEnemyAttackTriggered(EnemyActor& enemy, float cameraInTime)
{
    const Vector3 direction = enemy.GetAttackPosition() - m_base.m_position;
    const Quaternion tilt = Quaternion::Euler({m_gameplay.m_rotation.EulerAngles().x, 0, 0});
    StartTask(TurnTo(Quaternion::LookRotation({direction.x, 0, direction.z}) * tilt, cameraInTime));
    return true;
}

engine::Task M3CameraController::TurnTo(Quaternion rotation, float seconds)
{
    const Quaternion start = m_base.m_rotation;
    for (float t = 0; t < 1;) {
        t = seconds > 0 ? std::min(t + DeltaTime() / seconds, 1.f) : 1;
        m_base.m_rotation = ZT::MathUtils::LerpNormalised(start, rotation, CurveUtils::ExpoInOut(t));
        if (t < 1) co_await engine::NextFrame();
    }
}

void M3CameraController::ResetCamera(float seconds) { StartTask(ReturnToGameplay(seconds)); }

engine::Task M3CameraController::ReturnToGameplay(float seconds)
{
    const Pose start = m_base;
    for (float t = 0; t < 1;) {
        t = seconds > 0 ? std::min(t + DeltaTime() / seconds, 1.f) : 1;
        m_base = t < 1 ? Lerp(start, m_gameplay, CurveUtils::ExpoInOut(t)) : m_gameplay;
        if (t < 1) co_await engine::NextFrame();
    }
}

void M3CameraController::CameraShake(Vector3 knockback, Vector3 rotation, float duration)
{
    const CameraKnock knock(knockback, rotation, m_base.m_rotation, m_base.m_fov, m_cameraCopy->Aspect());
    if (duration > 0) StartTask(CameraKnock::Run(*this, knock, duration, &m_shake));
}

engine::Matrix4 M3CameraController::GetWorldtoViewportMatrix() const
{
    return m_cameraCopy->Projection() * engine::Matrix4::Placement(m_gameplay.m_position, m_gameplay.m_rotation, {1, 1, 1}).Inverse();
}

void M3CameraController::ResetCameraForAspect() { StartTask(FrameAgain()); }

engine::Task M3CameraController::FrameAgain()
{
    co_await engine::NextFrame();
    if (m_cachedEnemyBounds.empty()) co_return;
    m_base = MakeFraming(m_lastTargetViewportY).Fit(m_base.m_position, m_cachedEnemyBounds);
}

// Specials

static float Sign(float number) { return number < 0 ? -1.f : 1.f; }

// The front half of a hero's car, as it stands there.
static M3Game::BoundsWithRotation HeroBox(PlayerHeroActor& hero, Vector3 position, float enemyZ)
{
    engine::Bounds box = hero.GetActor()->GetBoundsAtPosition(position);
    box.m_extents = box.m_extents * Vector3(1, 0.5f, 0.5f);
    box.m_centre += Vector3(0, box.m_extents.y, box.m_extents.z * Sign(enemyZ - position.z));
    return {box, {}};
}

void M3CameraController::OnSpecial_FrameEnemy(PlayerHeroActor& hero, EnemyActor& enemy, Vector3 across, Vector3 towards,
                                              Vector3 heroTargetPosition)
{
    const Vector3 offset = hero.GetSpecialAttackOffset();
    const Vector3 enemyPosition = enemy.GetActor()->GetTransform().Position(), way = enemyPosition - heroTargetPosition;
    Vector3 position = heroTargetPosition + offset.z * towards + offset.x * Sign(Dot(Vector3(way.x, 0, way.z), across)) * across;
    position.y = offset.y;
    StartTask(MoveToSpecial(position, {HeroBox(hero, heroTargetPosition, enemyPosition.z), {enemy.GetActor()->GetWorldBounds(), {}}},
                            FRAME_ENEMY_WIDTH));
}

void M3CameraController::OnSpecial_FramePlayerActors(PlayerHeroActor& hero, const std::vector<engine::Bounds>& playerBounds,
                                                     const engine::Bounds& heroBounds, Vector3 avgEnemyPos)
{
    static constexpr float ABOVE = 10, BEFORE_CHARACTERS = 8, BEFORE_VEHICLES = 15;
    const bool isOnFoot = hero.ActiveCharacterType() == PlayerHeroActor::eCharacterType::CHARACTER;
    const float side = Sign(heroBounds.m_centre.z - avgEnemyPos.z);
    float farthest = heroBounds.m_centre.z;
    Boxes boxes;
    for (const engine::Bounds& box : playerBounds) {
        farthest = side * std::max(side * farthest, side * box.m_centre.z);
        boxes.push_back({box, {}});
    }
    const Vector3 position(heroBounds.m_centre.x, heroBounds.m_centre.y + ABOVE,
                           farthest + side * (isOnFoot ? BEFORE_CHARACTERS : BEFORE_VEHICLES));
    StartTask(MoveToSpecial(position, std::move(boxes), m_framePlayerScale));
}

void M3CameraController::OnSpecial_FrameAllEnemies(PlayerHeroActor& hero, Vector3 heroTargetPosition, Vector3 avgEnemyPos)
{
    const Vector3 offset = hero.GetSpecialAttackOffset();
    const Vector3 position(heroTargetPosition.x + offset.x * Sign(avgEnemyPos.x - heroTargetPosition.x), offset.y,
                           heroTargetPosition.z + offset.z * Sign(avgEnemyPos.z - heroTargetPosition.z));
    Boxes boxes = m_cachedEnemyBounds;
    boxes.push_back(HeroBox(hero, heroTargetPosition, avgEnemyPos.z));
    StartTask(MoveToSpecial(position, std::move(boxes), CameraFraming().m_width));
}

engine::Task M3CameraController::MoveToSpecial(Vector3 position, Boxes boxes, float width)
{
    if (boxes.empty()) co_return;
    const Pose start{m_base.m_position, m_base.m_rotation, m_gameplay.m_fov};
    co_await engine::Seconds(SPECIAL_WAIT);
    CameraFraming framing = MakeFraming(SPECIAL_VIEWPORT_Y);
    framing.m_width = width;
    framing.m_maxHeight = SPECIAL_HEIGHT;
    const Pose target = framing.Fit(position, boxes);
    for (float t = 0; t <= 1;) {
        t += DeltaTime() / m_specialTransitionInTime;
        m_base = Lerp(start, target, t);
        co_await engine::NextFrame();
    }
}

const bool M3CameraController::g_described = engine::Describe<M3CameraController>("M3CameraController")
                                                 .Set<&M3CameraController::m_camera>("camera")
                                                 .Set<&M3CameraController::m_specialTransitionInTime>("special_time")
                                                 .Set<&M3CameraController::m_framePlayerScale>("crew_width")
                                                 .Set<&M3CameraController::m_debugCameraShake>("debug_shake")
                                                 .Set<&M3CameraController::m_debugKnockback>("debug_knockback")
                                                 .Set<&M3CameraController::m_debugRotation>("debug_rotation")
                                                 .On<&M3CameraController::DebugCameraShake>("DebugCameraShake");

// Goes on when the clip is over.
class PlayCameraAnimation : public engine::GraphAction {
protected:
    void OnEnter() override { Play(&M3CameraController::PlayAnimation); }
    void Play(decltype(&M3CameraController::PlayAnimation) play)
    {
        (*M3CameraController::Instance().*play)(m_animName, m_alignmentToEnemies, m_targetViewportY, {this, [this] { Finish(); }});
    }

private:
    std::string m_animName;
    M3CameraController::eAlignmentType m_alignmentToEnemies = M3CameraController::eAlignmentType::None;
    float m_targetViewportY = M3CameraController::TARGET_VIEWPORT_Y;
    static const bool g_described;
};
const bool PlayCameraAnimation::g_described = engine::Describe<PlayCameraAnimation>("Match3.PlayCameraAnimation")
                                                  .Set<&PlayCameraAnimation::m_animName>("clip")
                                                  .Set<&PlayCameraAnimation::m_alignmentToEnemies>("align_to_enemies")
                                                  .Set<&PlayCameraAnimation::m_targetViewportY>("target_y");

class SkipToEndOfCameraAnimation : public PlayCameraAnimation {
    void OnEnter() override { Play(&M3CameraController::SkipAnimation); }
    static const bool g_described;
};
const bool SkipToEndOfCameraAnimation::g_described = engine::Describe<SkipToEndOfCameraAnimation>("Match3.SkipToEndOfCameraAnimation");
