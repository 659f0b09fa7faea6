#include "battle/actors/EnemyActor.h"
#include "battle/actors/Actor.h"
#include "battle/actors/ActorSpawnPoint.h"
#include "battle/actors/IActorEffects.h"
#include "battle/actors/VehicleAvatarBounds.h"
#include "battle/around/BattleCamera.h"
#include "battle/around/BattleHud.h"
#include "battle/around/BattleMission.h"
#include "battle/around/BattleRoad.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Clip.h"
#include "engine/motion/TimelinePlayer.h"
#include "engine/motion/Tween.h"
#include "engine/picture/Renderer.h"
#include "engine/sound/AudioClip.h"
#include "engine/ui/canvas/RectTransform.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/debug/UiDebugConfig.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/scene/SceneObjectUtils.h"
#include "foundation/text/StringUtils.h"
#include "gamedata/missions/EnemyParams.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include "ui/dd/Variables.h"

using engine::Ref;
using engine::SceneObject;
using engine::Value;
using engine::Vector3;
using engine::World;
using ZT::Variables;

void EnemyActor::Awake()
{
    m_fsm = Get<engine::Graph>();
    m_rootDd = Get<Variables>();
    BattleHud::Current().PreWarmScreenEffect(m_attackEffect.m_screenEffect, 5);
    for (const auto& timeline : Owner().GetAllBelow<engine::TimelinePlayer>()) {
        const std::string& name = timeline->Name();
        if (name.starts_with("Attack")) m_attackTimelines.push_back(timeline);
        if (name == "Special") m_specialTimeline = timeline;
        if (name == "Hit") m_hitTimeline = timeline;
        if (name == "Death") m_deathTimeline = timeline;
    }
    if (m_weakpoints.empty()) FindWeakpoints();
    AddEffects();
}

// To a model that would show no hits. A hero's car brings its own, later.
void EnemyActor::AddEffects()
{
    if (Owner().GetBelow<IActorEffects>(true) || !Owner().GetBelow<engine::Renderer>(true)) return;
    if (const engine::Type* effects = engine::Type::Find("ActorVFX")) Owner().Add(*effects);
}

// Those of its model.
void EnemyActor::FindWeakpoints()
{
    for (int i = 0; const auto object = Owner().FindBelow(fmt::format("Weakpoint_{}", i)); ++i)
        m_weakpoints.push_back({object->Get<engine::Animator>(), object->Find("Shot")});
}

void EnemyActor::OnEnable()
{
    for (const Weakpoint& weakpoint : m_weakpoints) {
        if (weakpoint.m_animator && weakpoint.m_health > 0 && weakpoint.m_animationsActive)
            weakpoint.m_animator->SetBool("is_active", true);
        if (weakpoint.m_attackManager) weakpoint.m_attackManager->SetActive(false);
    }
}

// Setting up

void EnemyActor::OnSpawn(Actor& actor, ActorSpawnPoint* spawnPoint)
{
    m_actor = &actor;
    m_battleActor = actor.Get<BattleActor>();
    m_position = spawnPoint->Get<M3EnemyPosition>();
    UpdateNormalPosition();
    m_normalRotation = actor.GetTransform().Rotation();
    if (m_position->m_flipAttackPos) m_attackPositionOffset = -m_attackPositionOffset;
    m_battleActor->m_manaAddedEvent.Add(this, &EnemyActor::ShowMana);
    m_battleActor->m_manaSpentEvent.Add(this, &EnemyActor::ShowMana);
    CreatePlinth();
    m_battleActor->Health().RegisterDamagable(*this);
    if (const auto animator = Get<engine::Animator>()) InitAnimator(*animator);
    if (!m_fsm) m_fsm = actor.ControlFSM; // of a hero's car
    m_battleActor->RegisterPostInitCallback({this, &EnemyActor::InitData});
}

// The plate's values. The HUD shows them over the place that the enemy's model has for it.
void EnemyActor::CreatePlinth()
{
    if (!m_uiPlinthRoot) Debug::LogErrorFormat("Plinth root not set on {}", Name());
    SceneObject& root = m_uiPlinthRoot ? m_uiPlinthRoot->Owner() : Owner();
    const Ref<SceneObject> parent = ZT::SceneObjectUtils::FindChildSceneObject(root, m_position->m_uiPlinthParent);
    ZT::Assert::TestFormat(parent, this, "No plinth parent called {0}", m_position->m_uiPlinthParent);
    World& world = World::Current();
    SceneObject& plinth = m_uiPlinthTemplate ? world.Instantiate(m_uiPlinthTemplate->Owner(), parent ? parent.Get() : &root)
                                             : world.Create("Plinth", parent ? parent.Get() : &root);
    m_plinthDD = &plinth.GetOrAdd<Variables>();
    if (const auto avatar = plinth.GetBelow<VehicleAvatarBounds>(true)) m_avatarRect = avatar->Get<engine::RectTransform>();
    Show("depth", m_position->m_zDepth);
    const Ref<SceneObject> anchor = plinth.Find("Anchor");
    const auto copy = BattleHud::Current().AddPlinth(m_2dUiTemplate, &(anchor ? *anchor : plinth).GetTransform(), *this);
    if (copy)
        for (const auto& listener : copy->Owner().GetAllBelow<ZT::UIDataDictionaryListener>(true)) m_plinthDD->LinkListener(*listener);
    UpdatePlinthVisibility();
}

void EnemyActor::InitAnimator(engine::Animator& animator)
{
    engine::Random& random = World::Current().GetRandom();
    bool isMirrored = false;
    if (m_allowMirroring && animator.HasParameter("Mirror") && random.Range(0, 2) == 0) {
        isMirrored = true;
        if (const auto pivot = m_actor->Owner().Find("Pivot"))
            pivot->GetTransform().SetLocalScale({-1, 1, 1});
        else
            Debug::LogErrorFormat("{} does not have child called Pivot to mirror", Name());
        for (AttackEffect* effect : {&m_attackEffect, &m_specialEffect}) {
            effect->m_cameraKnockback.x *= -1;
            effect->m_cameraRotation.y *= -1;
        }
    }
    if (m_rootDd) m_rootDd->SetVariable("is_mirrored", isMirrored);
    if (animator.HasParameter("IdleSpeed")) animator.SetFloat("IdleSpeed", random.Range(1 - m_idleSpeedRange, 1 + m_idleSpeedRange));
    if (animator.HasParameter("IdleOffset")) animator.SetFloat("IdleOffset", random.Range(0.f, m_idleOffsetRange));
    if (!m_idleAnimations.empty()) animator.ReplaceClip("Idle", ZT::ListExtensions::GetRandomElement(m_idleAnimations));
    if (m_attackTimelines.empty())
        Debug::LogErrorFormat("{} has an animator but no attack timelines, this needs fixing up to deprecate old attack timings", Name());
    ReadTimings(animator);
}

// Of the first of its clips that has some.
void EnemyActor::ReadTimings(const engine::Animator& animator)
{
    const auto table = EnemyParams::Instance();
    if (!table || !animator.Controller()) return;
    for (const auto& clip : animator.Controller()->Clips()) {
        const auto timing = std::ranges::find(table->m_animationTimings, clip->Name(), &EnemyParams::AnimationTiming::m_clipName);
        if (timing == table->m_animationTimings.end()) continue;
        m_attackCameraWaitTime = timing->m_contactDelay;
        if (engine::GraphVariable* delay = m_fsm ? m_fsm->FindVariable("attack_vfx_delay") : nullptr) delay->Set(timing->m_vfxDelay);
        return;
    }
}

void EnemyActor::InitData()
{
    const BattleActorData& data = *m_battleActor->Data();
    m_battleActor->Buffs().m_onBuffsChanged.Add(this, &EnemyActor::ShowBuffs);
    ShowHealth();
    ShowMana();
    const eMissionType mission = BattleMission::Current().GetMissionType();
    Show("is_boss", BattleMission::Current().IsBoss(data.GetDefId()));
    Show("has_special", m_battleActor->HasSpecial());
    Show("special_name", data.SpecialName);
    Show("is_race_mode", m_raceMode);
    Show("enable_avatar", mission != eMissionType::Titan);
    Show("disable_avatar", mission != eMissionType::Raid && mission != eMissionType::War);
    const auto* enemy = dynamic_cast<const BattleEnemyData*>(&data);
    Show("avatar", "Textures/HerosCropped/" + (enemy ? enemy->EnemyDef->m_image : data.GetDefId()));
    m_moveStyle = enemy ? enemy->EnemyDef->m_moveStyle : eMoveCounterStyle::Standard;
    if (m_moveStyle != eMoveCounterStyle::Weakpoint) UpdateWeakpointUI(true);
    ShowBuffs();
}

// What its plate shows

void EnemyActor::Show(std::string_view name, const Value& value)
{
    if (m_plinthDD) m_plinthDD->SetVariable(name, value);
}

void EnemyActor::ShowHealth()
{
    Show("health", Health().NormalisedHealth());
    Show("armor", Health().NormalisedArmor());
}

void EnemyActor::ShowMana() { Show("mana", m_battleActor->Mana()); }

void EnemyActor::ShowBuffs()
{
    Show("color", m_battleActor->Color());
    if (m_rootDd) m_rootDd->SetVariable("color", m_battleActor->Color());
    Show("buffs", m_battleActor->Buffs().GetBuffIcons());
}

void EnemyActor::ShowPlinth()
{
    m_plinthVisible = true;
    UpdatePlinthVisibility();
}

void EnemyActor::HidePlinth()
{
    m_plinthDD->Owner().SetActive(false);
    Health().UnRegisterDamagable(*this);
}

void EnemyActor::DisablePlinth()
{
    m_plinthDD->Owner().SetActive(false);
    BattleHud::Current().SetPlinthEnabled(*this, false);
}

void EnemyActor::UpdatePlinthVisibility()
{
    if (!m_plinthVisible || !IsActive() || UiDebugConfig::Instance().DisableEnemyPlinths) return DisablePlinth();
    m_plinthDD->Owner().SetActive(true);
    const float roll = BattleCamera::Current().Roll();
    if (const auto popup = m_plinthDD->Owner().Find("AvatarPopup"); popup && roll != 0)
        popup->GetTransform().SetLocalEulerAngles({0, 0, roll});
    BattleHud::Current().SetPlinthEnabled(*this, !m_isDoingRoadTransition && Health().IsAlive());
}

void EnemyActor::SetIsDoingRoadTransition(bool isDoing)
{
    m_isDoingRoadTransition = isDoing;
    UpdatePlinthVisibility();
}

void EnemyActor::SetRaceMode(int place)
{
    if (m_fsm) m_fsm->SendEvent("ON_RACE");
    Show("position", fmt::format("{}{}", place, ZT::StringUtils::GetSuffixForNumber(place)));
    m_raceMode = true;
    Show("is_race_mode", true);
}

void EnemyActor::SetWeakpointColumn(int column, int weakpointHealth, int turnsUntilWeakpointAttack)
{
    Show("weakpoint", column == -1 ? Value("") : Value(column - 1));
    if (column == -1) return;
    Show("weakpoint_health", weakpointHealth);
    Show("weakpoint_turns", turnsUntilWeakpointAttack);
}

// Being hit

void EnemyActor::OnDamaged(ActorHealth& health, float amount, eHitType)
{
    if (&health != &Health()) return FollowFallen(health);
    ShowHealth();
    if (amount <= 0 || m_battleActor->Buffs().HasBuff(eActorBuffType::ResurrectPending)) return;
    if (health.IsAlive())
        Play(m_hitTimeline, "ON_HURT");
    else
        Die();
}

void EnemyActor::Play(const Ref<engine::TimelinePlayer>& timeline, std::string_view event)
{
    if (timeline)
        timeline->Play();
    else if (m_fsm)
        m_fsm->SendEvent(event);
}

void EnemyActor::Die()
{
    for (Weakpoint& weakpoint : m_weakpoints) weakpoint.m_health = 0;
    UpdateWeakpointUI(false);
    BattleMission::Current().EnemyDied(Element());
    Play(m_deathTimeline, "ON_KILLED");
    if (m_deathTimeline && Owner().IsActive()) StartTask(HideAfterDeath());
}

engine::Task EnemyActor::HideAfterDeath()
{
    co_await engine::Until([this] { return !m_deathTimeline->IsPlaying(); });
    if (Health().IsDead()) m_battleActor->Owner().SetActive(false);
}

// Where it stands

engine::Bounds EnemyActor::GetBoundsAtNormalPosition() const { return m_actor->GetBoundsAtPosition(m_normalPosition); }
Vector3 EnemyActor::GetAttackPosition() const { return m_actor->GetTransform().Position() + m_attackPositionOffset; }
void EnemyActor::UpdateNormalPosition() { m_normalPosition = m_actor->GetTransform().Position(); }

engine::Task EnemyActor::LerpActorPosition(Vector3 from, Vector3 to, float duration)
{
    for (float t = 0; t < 1;) {
        t += World::Current().DeltaTime() / duration;
        m_actor->GetTransform().SetPosition(Lerp(from, to, engine::OutSine(std::min(t, 1.f))));
        if (t < 1) co_await engine::NextFrame();
    }
}

bool EnemyActor::MoveToAttackPosition(float duration)
{
    Stop(m_newNormalPosTask);
    if (!HasAttackPositionOffset()) return false;
    StartTask(LerpActorPosition(m_actor->GetTransform().Position(), m_normalPosition + m_attackPositionOffset, duration));
    return true;
}

void EnemyActor::ReturnToPosition(float duration)
{
    const Vector3 position = m_actor->GetTransform().Position();
    if (HasAttackPositionOffset() && position != m_normalPosition && Owner().IsActive())
        StartTask(LerpActorPosition(position, m_normalPosition, duration));
}

void EnemyActor::SetMoveOnDeadBehaviour(const std::vector<Ref<EnemyActor>>& targets, Vector3 positionOffset)
{
    for (const auto& target : targets) {
        const bool isKnown = std::ranges::any_of(m_moveOnAllyDead, [&](const MoveOnAllyDead& rule) {
            return std::ranges::find(rule.m_targets, target) != rule.m_targets.end();
        });
        if (!isKnown) target->Health().RegisterDamagable(*this);
    }
    m_moveOnAllyDead.push_back({targets, m_position->GetTransform().Position() + positionOffset});
    ZT::ListExtensions::SortDescending(m_moveOnAllyDead, [](const MoveOnAllyDead& rule) { return int(rule.m_targets.size()); });
}

// Goes where the places of its fallen neighbours let it.
void EnemyActor::FollowFallen(const ActorHealth& fallen)
{
    const auto isFallen = [](const EnemyActor& enemy) {
        return enemy.Health().IsDead() && !enemy.GetBattleActor()->Buffs().HasBuff(eActorBuffType::ResurrectPending);
    };
    if (Health().IsDead() || fallen.IsAlive()) return;
    for (const MoveOnAllyDead& rule : m_moveOnAllyDead) {
        const bool concerns = std::ranges::any_of(rule.m_targets, [&](const auto& one) { return one && &one->Health() == &fallen; });
        if (!concerns || !std::ranges::all_of(rule.m_targets, [&](const auto& one) { return !one || isFallen(*one); })) continue;
        m_normalPosition = rule.m_position;
        Stop(m_newNormalPosTask);
        StartTask(m_newNormalPosTask, LerpActorPosition(m_actor->GetTransform().Position(), m_normalPosition, 1));
        return;
    }
}

void EnemyActor::ChangeSpawn(M3EnemyPosition& position, bool immediate)
{
    ChangeSpawn(position, position.GetTransform().Position(), immediate);
}

void EnemyActor::ChangeSpawn(M3EnemyPosition& position, Vector3 point, bool immediate)
{
    const bool wasBehind = m_position->m_isBackground;
    m_position = &position;
    Show("depth", position.m_zDepth);
    m_normalPosition = point;
    m_normalRotation = position.GetTransform().Rotation();
    if (immediate) {
        m_actor->GetTransform().SetPosition(m_normalPosition);
        m_actor->GetTransform().SetRotation(m_normalRotation);
    } else if (!m_newNormalPosTask) {
        StartTask(m_newNormalPosTask, Drift());
    }
    UpdatePlinthVisibility();
    if (!wasBehind || position.m_isBackground) return;
    InitMoves(m_maxMovesUntilAttack, m_maxMovesUntilAttack);
    if (immediate) M3Game::Instance()->ShouldReallocateEnemyMoves = true;
}

// Goes where it now belongs. Who is behind the others follows the bends of the road, and goes on doing so.
engine::Task EnemyActor::Drift()
{
    constexpr float NEAR = 0.1f;
    Vector3 position = m_actor->GetTransform().Position();
    for (;;) {
        if (IsActive() && (m_normalPosition - position).Length() <= NEAR) co_return;
        position += (m_normalPosition - position) * std::min(World::Current().DeltaTime(), 1.f);
        engine::Transform& place = m_actor->GetTransform();
        const BattleRoad::Place straight{position, m_normalRotation};
        const BattleRoad::Place seen = IsActive() ? straight : BattleRoad::Current().Bend(straight);
        place.SetPosition(seen.m_position);
        place.SetRotation(seen.m_rotation);
        co_await engine::NextFrame();
    }
}

const bool EnemyAttackEffect::g_described = engine::Describe<EnemyAttackEffect>("EnemyActor.AttackEffect")
                                                .Set<&EnemyAttackEffect::m_cameraKnockback>("knockback")
                                                .Set<&EnemyAttackEffect::m_cameraRotation>("rotation")
                                                .Set<&EnemyAttackEffect::m_duration>("duration")
                                                .Set<&EnemyAttackEffect::m_screenEffect>("screen_effect");
const bool EnemyActor::Weakpoint::g_described = engine::Describe<Weakpoint>("EnemyActor.Weakpoint")
                                                    .Set<&Weakpoint::m_animator>("animator")
                                                    .Set<&Weakpoint::m_attackManager>("shot")
                                                    .Set<&Weakpoint::m_attackDuration>("duration");
const bool EnemyActor::g_described = engine::Describe<EnemyActor>("EnemyActor")
                                         .Set<&EnemyActor::m_attackCameraTransitionInTime>("transition_time")
                                         .Set<&EnemyActor::m_attackCameraWaitTime>("attack_time")
                                         .Set<&EnemyActor::m_specialCameraWaitTime>("special_time")
                                         .Set<&EnemyActor::m_attackAudioWaitTime>("sound_delay")
                                         .Set<&EnemyActor::m_attackAudioClip>("sound")
                                         .Set<&EnemyActor::m_attackPositionOffset>("attack_offset")
                                         .Set<&EnemyActor::m_attackEffect>("attack_effect")
                                         .Set<&EnemyActor::m_specialEffect>("special_effect")
                                         .Set<&EnemyActor::m_uiPlinthTemplate>("plinth")
                                         .Set<&EnemyActor::m_2dUiTemplate>("plate")
                                         .Set<&EnemyActor::m_uiPlinthRoot>("plinth_root")
                                         .Set<&EnemyActor::m_allowMirroring>("mirrors")
                                         .Set<&EnemyActor::m_idleSpeedRange>("idle_speed_range")
                                         .Set<&EnemyActor::m_idleOffsetRange>("idle_offset_range")
                                         .Set<&EnemyActor::m_idleAnimations>("idle_clips")
                                         .Set<&EnemyActor::m_delayAttacksAfterCombo>("waits_for_combo")
                                         .Set<&EnemyActor::m_maxComboUiScale>("combo_scale")
                                         .Set<&EnemyActor::m_weakpoints>("weakpoint")
                                         .On<&EnemyActor::AttackContact>("AttackContact");
