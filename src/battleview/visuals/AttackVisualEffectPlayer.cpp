#include "battleview/visuals/AttackVisualEffectPlayer.h"
#include "battle/actors/BattleActor.h"
#include "battleview/visuals/AttackVisualsController.h"
#include "battleview/visuals/AttackVisualsEffectPool.h"
#include "battleview/visuals/IAttackVisualBehaviour.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/picture/Camera.h"

namespace AttackVisuals {

using engine::Ref;
using engine::World;

void AttackVisualEffectPlayer::Awake()
{
    m_rootBehaviours = Owner().GetAll<IAttackVisualBehaviour>();
    for (size_t i = 0; i < m_directions.size(); ++i) {
        Direction& direction = m_directions[i];
        direction.m_root = Owner().Find(engine::EnumText(eVisualDirection(i)));
        if (direction.m_root) direction.m_behaviours = direction.m_root->GetAllBelow<IAttackVisualBehaviour>(true);
    }
}

// One that was switched off a moment ago may be taken before it was put back: that happens now.
void AttackVisualEffectPlayer::Begin(BattleActor* owner, Contact&& targetContactCallback)
{
    if (m_needsStop) Stop();
    m_needsStop = true;
    ++m_plays;
    m_attacker = owner;
    m_targetContact = std::move(targetContactCallback);
    Owner().SetActive(true);
    if (const auto clips = Get<engine::ClipPlayer>()) clips->Sample(); // else it shows for a frame as it was built
}

void AttackVisualEffectPlayer::Fire(BattleActor* owner, const BattleActors& targets, Contact targetContactCallback)
{
    Begin(owner, std::move(targetContactCallback));
    m_targets = targets;
    m_currentDirectionBehaviours = nullptr;
    if (owner) SetupDirection(owner->GetTransform());
    for (const auto& behaviour : m_rootBehaviours) behaviour->PlayFire(owner, targets);
    if (m_currentDirectionBehaviours)
        for (const auto& behaviour : *m_currentDirectionBehaviours) behaviour->PlayFire(owner, targets);
    StartTimers();
}

void AttackVisualEffectPlayer::Land(BattleActor* owner, BattleActor& target, Contact targetContactCallback)
{
    Begin(owner, std::move(targetContactCallback));
    m_targets.assign(1, &target);
    for (const auto& behaviour : m_rootBehaviours) behaviour->PlayLand(owner, target);
    StartTimers();
}

void AttackVisualEffectPlayer::Land(BattleActor* owner, const BattleActors& targets, Contact targetContactCallback)
{
    Begin(owner, std::move(targetContactCallback));
    m_targets = targets;
    for (const auto& behaviour : m_rootBehaviours) behaviour->PlayLand(owner, targets);
    StartTimers();
}

// The side of the attacker that the camera sees. The sides themselves need both their children.
void AttackVisualEffectPlayer::SetupDirection(const engine::Transform& owner)
{
    const auto camera = engine::Camera::Main();
    const engine::Vector3 view = camera ? camera->GetTransform().Forward() : engine::Vector3(0, 0, 1);
    const auto has = [this](eVisualDirection direction) { return bool(m_directions[size_t(direction)].m_root); };
    const float along = Dot(view, owner.Forward());
    const float across = has(eVisualDirection::left) && has(eVisualDirection::right) ? Dot(view, owner.Right()) : 0;
    const eVisualDirection chosen = std::abs(along) > std::abs(across) ? (along > 0 ? eVisualDirection::rear : eVisualDirection::front)
                                    : across > 0                       ? eVisualDirection::right
                                                                       : eVisualDirection::left;
    for (const Direction& direction : m_directions)
        if (direction.m_root) direction.m_root->SetActive(&direction == &m_directions[size_t(chosen)]);
    m_currentDirectionBehaviours = &m_directions[size_t(chosen)].m_behaviours;
}

// Below something that doesn't show it can't be seen, and nothing waits for it.
void AttackVisualEffectPlayer::StartTimers()
{
    if (!Owner().IsActive()) return ReportContact(m_targets);
    const double now = World::Current().Time();
    m_contactTime = m_duration > 0 ? now + double(m_duration) : NEVER;
    m_endTime = m_autoDisableTimeOnceFinished > 0 ? now + double(m_duration + m_autoDisableTimeOnceFinished) : NEVER;
}

void AttackVisualEffectPlayer::Update()
{
    const double now = World::Current().Time();
    if (m_contactTime != NEVER && now >= m_contactTime) {
        m_contactTime = NEVER;
        ReportContact(m_targets);
    }
    if (m_endTime != NEVER && now >= m_endTime) Owner().SetActive(false);
}

void AttackVisualEffectPlayer::OnDisable()
{
    m_contactTime = m_endTime = NEVER;
    if (!m_needsStop) return;
    if (const auto controller = AttackVisualsController::Instance()) controller->OnPlayerDisabled(*this);
}

void AttackVisualEffectPlayer::Stop()
{
    m_needsStop = false;
    if (const auto pool = AttackVisualsEffectPool::Instance()) Owner().SetParent(&pool->Owner(), false);
    for (const auto& behaviour : m_rootBehaviours) behaviour->Stop();
    if (m_currentDirectionBehaviours)
        for (const auto& behaviour : *std::exchange(m_currentDirectionBehaviours, nullptr)) behaviour->Stop();
    Owner().SetActive(false);
}

const bool AttackVisualEffectPlayer::g_described = engine::Describe<AttackVisualEffectPlayer>("AttackVisuals.AttackVisualEffectPlayer")
                                                       .Set<&AttackVisualEffectPlayer::m_duration>("duration")
                                                       .Set<&AttackVisualEffectPlayer::m_autoDisableTimeOnceFinished>("disable_after")
                                                       .Set<&AttackVisualEffectPlayer::m_perTarget>("per_target")
                                                       .Set<&AttackVisualEffectPlayer::m_staggerTime>("stagger")
                                                       .Set<&AttackVisualEffectPlayer::m_randomise>("randomise");

}
