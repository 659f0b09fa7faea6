// Bosses that move by themselves.
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/around/BattleHud.h"
#include "battleview/cameras/M3GameplayCamera.h"
#include "battleview/road/RoadVehicleIdleMovement.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/motion/Stepped.h"
#include "foundation/maths/CurveUtils.h"
#include "foundation/maths/MathUtils.h"
#include "foundation/maths/NormalisedAnimationCurve.h"
#include "foundation/scene/AnimationHelper.h"

using CurveUtils::SineInOut;
using engine::Describe, engine::Lerp, engine::Quaternion, engine::Ref, engine::Vector3, engine::World;
using namespace ZT::MathUtils;

struct FlightPose {
    Vector3 m_position;
    Quaternion m_rotation;
};
static FlightPose Lerp(const FlightPose& a, const FlightPose& b, float t)
{
    return {Lerp(a.m_position, b.m_position, t), LerpNormalised(a.m_rotation, b.m_rotation, t)};
}

// Flies around whoever looks at it: now and then it swings over to the other side, leans into the curve, swings back a little and hovers. The
// stage's camera follows it.
class ApacheBossMovement : public engine::Component, public IPostSpawnHandler {
    static constexpr float MAX_ANGLE_FROM_CAMERA = 25, MIN_ANGLE_RANGE = 15; // degrees
    static constexpr float ANGLE_TO_ROLL_RATIO = 0.25f, DURATION_PER_ANGLE = 0.1f, OVERSHOOT_DURATION_PER_ANGLE = 0.5f;
    static constexpr float OVERSHOOT = 0.1f, OVERSHOOT_ROLL = -0.3f, ROLL_TO_YAW_RATIO = 0.4f;

    void OnSpawn(Actor& actor, ActorSpawnPoint*) override
    {
        m_health = actor.Health;
        m_enemy = actor.GetBelow<EnemyActor>(true);
    }
    void OnEnable() override { StartTask(WaitForBattle()); }
    engine::Task WaitForBattle()
    {
        co_await engine::Until([this] { return m_health && M3GameplayCamera::Active() && BattleHud::Current().IsHudReady(); });
        StartTask(Hover());
    }
    engine::Task Hover()
    {
        m_duration = HOVERING;
        engine::Random& random = World::Current().GetRandom();
        co_await engine::Seconds(random.Range(3, 7));
        m_lastAngle = m_targetAngle;
        m_targetAngle = m_lastAngle > 0 ? random.Range(-MAX_ANGLE_FROM_CAMERA, std::min(0.f, m_lastAngle - MIN_ANGLE_RANGE))
                                        : random.Range(std::max(0.f, m_lastAngle + MIN_ANGLE_RANGE), MAX_ANGLE_FROM_CAMERA);
        m_maxRoll = (m_lastAngle - m_targetAngle) * ANGLE_TO_ROLL_RATIO;
        m_t = 0;
        m_duration = std::abs(m_lastAngle - m_targetAngle) * DURATION_PER_ANGLE;
    }
    void FixedUpdate() override
    {
        const auto camera = M3GameplayCamera::Active();
        if (m_duration == HOVERING || !m_enemy || m_health->IsDead() || !camera) return;
        m_t = MoveTowards(m_t, m_duration, float(World::Current().GetClock().FixedStep()));
        const float share = m_duration > 0 ? m_t / m_duration : 1;
        const float angle = Lerp(m_lastAngle, m_targetAngle, SineInOut(share)), roll = Roll(share);
        const Vector3 eye = camera->GetTransform().Position(), home = m_enemy->NormalPosition();
        const Vector3 position = eye + Quaternion::Euler({0, angle, 0}) * (home - eye);
        const Quaternion rotation = Quaternion::Euler({0, roll * ROLL_TO_YAW_RATIO + angle, roll}) * m_enemy->NormalRotation();
        if (m_isFlying)
            m_pose.Move({position, rotation});
        else
            m_pose.Jump({position, rotation});
        m_isFlying = true;
        camera->AdjustRotationToTrackEnemy(home, position);
        if (m_t >= m_duration) EndSwing();
    }
    float Roll(float share) const
    {
        if (m_overshoot) return Lerp(m_maxRoll * OVERSHOOT_ROLL, 0, SineInOut(share));
        if (share < 0.5f) return Lerp(0, m_maxRoll, SineInOut(2 * share));
        return Lerp(m_maxRoll, m_maxRoll * OVERSHOOT_ROLL, SineInOut(2 * (share - 0.5f)));
    }
    void EndSwing()
    {
        m_overshoot = !m_overshoot;
        if (!m_overshoot) {
            StartTask(Hover());
            return;
        }
        const float back = m_targetAngle - OVERSHOOT * (m_targetAngle - m_lastAngle);
        m_lastAngle = std::exchange(m_targetAngle, back);
        m_duration = std::abs(m_lastAngle - m_targetAngle) * OVERSHOOT_DURATION_PER_ANGLE;
        m_t = 0;
    }
    void Update() override
    {
        if (!m_isFlying || !m_enemy || m_health->IsDead()) return;
        const FlightPose pose = m_pose.Seen();
        engine::Transform& place = m_enemy->GetActor()->GetTransform();
        place.SetPosition(pose.m_position);
        place.SetRotation(pose.m_rotation);
    }

    static constexpr float HOVERING = -1;
    Ref<EnemyActor> m_enemy;
    Ref<ActorHealth> m_health;
    float m_lastAngle = 0, m_targetAngle = 0; // of the swing, around the camera
    bool m_overshoot = false;                 // it is the short one back
    float m_maxRoll = 0;
    float m_t = 0, m_duration = HOVERING;
    engine::Stepped<FlightPose> m_pose;
    bool m_isFlying = false; // it has left its place
    static const bool g_described;
};
const bool ApacheBossMovement::g_described = Describe<ApacheBossMovement>("ApacheBossMovement");

// The first clip of the player beside it shows what becomes of a titan: at the start it is whole, at the end there is nothing left. It plays on
// as the titan loses health, and first hits show more than later ones.
class VaultTitanAnimation : public engine::Component, public IPostSpawnHandler {
    static constexpr float MOST_FAST_HEALTH = 10'000, FAST_PERCENT = 0.2f, SPEED = 0.05f;

    void OnSpawn(Actor& actor, ActorSpawnPoint*) override
    {
        m_animationHelper = &Owner().GetOrAdd<ZT::AnimationHelper>();
        m_battleActor = actor.Get<BattleActor>();
        m_battleActor->RegisterPostInitCallback({this, &VaultTitanAnimation::Init});
    }
    void Init()
    {
        const int most = m_battleActor->Data()->HealthStat();
        m_maxHealthRecip = most > 0 ? 1 / float(most) : 0;
        m_startHealth = m_battleActor->Health().CurrentHealth();
        Stop(m_following);
        StartTask(m_following, Follow());
    }
    engine::Task Follow()
    {
        const float fastHealth = std::min(MOST_FAST_HEALTH, m_startHealth * 0.5f);
        const float start = std::clamp(1 - std::clamp(m_startHealth * m_maxHealthRecip, 0.f, 1.f) - FAST_PERCENT, 0.f, 1.f);
        for (float t = 0;;) {
            const float health = m_battleActor->Health().CurrentHealth(), lost = m_startHealth - health;
            const float first = lost < fastHealth ? lost / fastHealth * FAST_PERCENT : 0;
            const float whole = InverseLerp(m_startHealth, 0, health);
            t = MoveTowards(t, Lerp(first, whole, whole), World::Current().DeltaTime() * SPEED);
            m_animationHelper->SampleClipByIndex(0, m_animCurve.Evaluate(Lerp(start, 1, t)));
            co_await engine::NextFrame();
        }
    }
    ZT::NormalisedAnimationCurve m_animCurve;
    Ref<BattleActor> m_battleActor;
    Ref<ZT::AnimationHelper> m_animationHelper;
    float m_startHealth = 0, m_maxHealthRecip = 0;
    engine::TaskHandle m_following;
    static const bool g_described;
};
const bool VaultTitanAnimation::g_described =
    Describe<VaultTitanAnimation>("VaultTitanAnimation").Set<&VaultTitanAnimation::m_animCurve>("progress");

// Lets whoever appeared here drive up to a place, get out and stand beside the car.
class RaidSpawnPointTransition : public engine::Component, public IPostSpawnHandler {
public:
    Ref<Actor> SpawnedActor;
    bool IsRunning = false;

    engine::Task Transition(float transitionTime)
    {
        if (!SpawnedActor || SpawnedActor->Health->IsDead()) co_return;
        IsRunning = true;
        engine::Transform& place = SpawnedActor->GetTransform();
        const Vector3 start = place.Position();
        const Quaternion startRotation = place.Rotation(), endRotation = Quaternion::Euler(m_targetVehicleRotation);
        const auto idle = SpawnedActor->GetBelow<RoadVehicleIdleMovement>();
        for (float t = 0; t < 1 && SpawnedActor;) {
            t = transitionTime > 0 ? std::min(t + World::Current().DeltaTime() / transitionTime, 1.f) : 1;
            const float share = std::sqrt(t);
            if (idle) {
                idle->m_minZ = Lerp(idle->m_minZ, 0, share);
                idle->m_maxZ = Lerp(idle->m_maxZ, 0, share);
            }
            SpawnedActor->GetTransform().SetRotation(LerpNormalised(startRotation, endRotation, share));
            SpawnedActor->GetTransform().SetPosition(Lerp(start, m_targetVehiclePosition, share));
            co_await engine::NextFrame();
        }
        if (SpawnedActor) {
            if (const auto hero = SpawnedActor->Get<PlayerHeroActor>())
                hero->SetActivateCharacterType(PlayerHeroActor::eCharacterType::CHARACTER);
            SpawnedActor->GetTransform().SetPosition(m_targetCharacterPosition);
            SpawnedActor->GetTransform().SetEulerAngles(m_targetCharacterRotation);
        }
        IsRunning = false;
    }

private:
    void OnSpawn(Actor& actor, ActorSpawnPoint*) override { SpawnedActor = &actor; }
    Vector3 m_targetVehiclePosition, m_targetVehicleRotation, m_targetCharacterPosition, m_targetCharacterRotation;
    static const bool g_described;
};
const bool RaidSpawnPointTransition::g_described = Describe<RaidSpawnPointTransition>("RaidSpawnPointTransition")
                                                       .Set<&RaidSpawnPointTransition::m_targetVehiclePosition>("car_position")
                                                       .Set<&RaidSpawnPointTransition::m_targetVehicleRotation>("car_rotation")
                                                       .Set<&RaidSpawnPointTransition::m_targetCharacterPosition>("position")
                                                       .Set<&RaidSpawnPointTransition::m_targetCharacterRotation>("rotation")
                                                       .On<&RaidSpawnPointTransition::Transition>("Transition");
