// When an enemy strikes: its counter of moves, its weak points, and the blow itself.
#include "battle/actors/EnemyActor.h"
#include "battle/rules/GameplayTracker.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/motion/Animator.h"
#include "engine/motion/TimelinePlayer.h"
#include "engine/sound/AudioClip.h"
#include "foundation/lists/ListExtensions.h"
#include "gamedata/effects/SpecialKinds.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "sound/SoundManager2D.h"
#include "ui/dd/Variables.h"

using engine::Value;

static constexpr int NEVER = 999, WEAKPOINTS = 5, WEAKPOINT_TURNS = 2;

// Who fell while striking leaves nothing to see: the new count would bring the plate back.
void EnemyActor::ShowMoves()
{
    if (m_battleActor && !Health().IsDead()) Show("moves_untill_attack", m_movesUntilAttack);
}

void EnemyActor::InitMoves(int moves, int maxMoves)
{
    m_movesUntilAttack = moves;
    m_maxMovesUntilAttack = maxMoves;
    if (m_moveStyle == eMoveCounterStyle::EveryTurn) m_movesUntilAttack = m_maxMovesUntilAttack = 1;
    if (m_moveStyle == eMoveCounterStyle::Weakpoint) {
        if (m_weakpoints.empty()) m_weakpoints.resize(WEAKPOINTS);
        ActivateNewWeakpoint();
        m_movesUntilAttack = m_maxMovesUntilAttack = NEVER;
    }
    if (m_movesUntilAttack == 1 && !m_weakpoints.empty()) ActivateNewWeakpoint();
    Show("moves_untill_attack", m_movesUntilAttack);
}

void EnemyActor::OnPlayerRoundFinished()
{
    if (m_moveStyle == eMoveCounterStyle::Weakpoint) {
        for (Weakpoint& weakpoint : m_weakpoints)
            if (weakpoint.m_health > 0 && weakpoint.m_turnsRemaining > 0) --weakpoint.m_turnsRemaining;
        m_movesUntilAttack = NEVER;
    } else if (IsActive() && !(m_battleActor->IsManaReady() && m_battleActor->HasSpecial())) {
        m_movesUntilAttack = std::max(0, m_movesUntilAttack - 1);
    }
}

void EnemyActor::ResetMovesUntilAttack()
{
    m_movesUntilAttack = m_maxMovesUntilAttack;
    for (Weakpoint& weakpoint : m_weakpoints)
        if (weakpoint.m_turnsRemaining == 0) weakpoint.m_health = 0;
    UpdateWeakpointUI(false);
}

void EnemyActor::DelayMoves(int delay)
{
    if (m_moveStyle != eMoveCounterStyle::Weakpoint)
        m_movesUntilAttack += delay;
    else
        for (Weakpoint& weakpoint : m_weakpoints)
            if (weakpoint.m_health > 0 && weakpoint.m_turnsRemaining > 0) weakpoint.m_turnsRemaining += delay;
    UpdateWeakpointUI(false);
    ShowMoves();
}

static bool IsOpen(const EnemyActor::Weakpoint& weakpoint) { return weakpoint.m_health > 0; }
static bool IsReady(const EnemyActor::Weakpoint& weakpoint) { return IsOpen(weakpoint) && weakpoint.m_turnsRemaining == 0; }

void EnemyActor::PostEnemyAttackPhase()
{
    if (m_moveStyle == eMoveCounterStyle::Weakpoint) {
        for (Weakpoint& weakpoint : m_weakpoints) {
            if (!IsOpen(weakpoint)) continue;
            weakpoint.m_health = WEAKPOINT_HEALTH;
            if (weakpoint.m_animator) weakpoint.m_animator->ResetTrigger("hit");
        }
        ActivateNewWeakpoint();
    } else {
        if (m_movesUntilAttack == 1 && !m_weakpoints.empty() && std::ranges::none_of(m_weakpoints, &IsOpen)) ActivateNewWeakpoint();
        if (m_battleActor->HasSpecial()) m_battleActor->AddTileMana(1);
    }
    ShowMoves();
    m_canEarnMana = true;
}

bool EnemyActor::IsWeakpointAttackReady() const { return std::ranges::any_of(m_weakpoints, &IsReady); }

// A closed one that wasn't among the last two.
void EnemyActor::ActivateNewWeakpoint()
{
    std::vector<int> closed;
    for (int i = 0; i < int(m_weakpoints.size()); ++i)
        if (!IsOpen(m_weakpoints[size_t(i)]) && std::ranges::find(m_lastWeakpointColumns, i) == m_lastWeakpointColumns.end())
            closed.push_back(i);
    if (!closed.empty()) {
        const int index = ZT::ListExtensions::GetRandomElement(closed);
        m_lastWeakpointColumns.push_back(index);
        if (m_lastWeakpointColumns.size() > 2) m_lastWeakpointColumns.erase(m_lastWeakpointColumns.begin());
        Weakpoint& weakpoint = m_weakpoints[size_t(index)];
        weakpoint.m_health = WEAKPOINT_HEALTH;
        weakpoint.m_turnsRemaining = WEAKPOINT_TURNS;
        if (weakpoint.m_animator && weakpoint.m_animationsActive) weakpoint.m_animator->SetBool("is_active", true);
    }
    UpdateWeakpointUI(false);
}

void EnemyActor::EnableWeakpointAnim()
{
    for (Weakpoint& weakpoint : m_weakpoints) {
        weakpoint.m_animationsActive = true;
        if (weakpoint.m_animator && IsOpen(weakpoint)) weakpoint.m_animator->SetBool("is_active", true);
    }
}

void EnemyActor::HitOnColumn(int column)
{
    const ClientTweakParams& tweaks = *ClientTweakParams::Instance();
    const size_t index = size_t(column - m_position->m_minColumn);
    if (m_moveStyle != eMoveCounterStyle::Weakpoint || index >= m_weakpoints.size() || !IsOpen(m_weakpoints[index])) {
        if (m_battleActor->HasSpecial() && m_canEarnMana) m_battleActor->AddTileMana(tweaks.m_defenderTileManaForHit);
        return;
    }
    Weakpoint& weakpoint = m_weakpoints[index];
    --weakpoint.m_health;
    if (weakpoint.m_animator) {
        weakpoint.m_animator->SetTrigger("hit");
        if (!IsOpen(weakpoint)) weakpoint.m_animator->SetBool("is_active", false);
    }
    if (!IsOpen(weakpoint)) {
        if (tweaks.m_blockManaGainOnWeakpointDie) m_canEarnMana = false;
        GameplayTracker::Instance()->OnStunTitan();
    }
    UpdateWeakpointUI(false);
}

void EnemyActor::UpdateWeakpointUI(bool force)
{
    if (m_moveStyle != eMoveCounterStyle::Weakpoint && !force) return;
    const Value list = Value::NewList();
    for (size_t i = 0; i < size_t(WEAKPOINTS); ++i) {
        const Weakpoint weakpoint = i < m_weakpoints.size() ? m_weakpoints[i] : Weakpoint();
        list.Add(Value::NewObject({{"health", weakpoint.m_health}, {"turns", weakpoint.m_turnsRemaining}}));
        if (m_rootDd) m_rootDd->SetVariable(fmt::format("weakpoint_{}", i), IsOpen(weakpoint));
    }
    Show("weakpoints", list);
}

// The blow

float EnemyActor::FireWeakpoints()
{
    float duration = 0;
    for (Weakpoint& weakpoint : m_weakpoints) {
        if (!IsReady(weakpoint)) continue;
        if (weakpoint.m_animator) {
            weakpoint.m_animator->SetTrigger("shoot");
            weakpoint.m_animator->SetBool("is_active", false);
        }
        if (weakpoint.m_attackManager) {
            weakpoint.m_attackManager->SetActive(false); // its sparks fly anew
            weakpoint.m_attackManager->SetActive(true);
        }
        duration = std::max(duration, weakpoint.m_attackDuration);
    }
    return duration;
}

float EnemyActor::TriggerAttack()
{
    if (m_moveStyle != eMoveCounterStyle::Weakpoint && m_movesUntilAttack == 0)
        if (const auto open = std::ranges::find_if(m_weakpoints, &IsOpen); open != m_weakpoints.end()) open->m_turnsRemaining = 0;
    if (IsWeakpointAttackReady()) return FireWeakpoints();
    ShowMoves();
    if (!m_attackTimelines.empty()) return PlayBlow(ZT::ListExtensions::GetRandomElement(m_attackTimelines));
    if (m_attackAudioClip) StartTask(PlayAttackSound());
    if (m_fsm) m_fsm->SendEvent("ON_ATTACK");
    return m_attackCameraWaitTime;
}

float EnemyActor::FireSpecialAttack(const BattleActors&)
{
    Show("special_triggers", ++m_specialTriggers);
    if (m_specialTimeline) return PlayBlow(m_specialTimeline);
    if (m_fsm) m_fsm->SendEvent("ON_SPECIAL");
    return std::max(0.f, SpecialAttackTime());
}

// Its mark tells when it strikes.
float EnemyActor::PlayBlow(const engine::Ref<engine::TimelinePlayer>& timeline)
{
    m_blow = timeline;
    m_waitingForAttackContact = true;
    timeline->Play();
    return 0;
}

bool EnemyActor::WaitingForAttackContact() const { return m_waitingForAttackContact && m_blow && m_blow->IsPlaying(); }

engine::Task EnemyActor::PlayAttackSound()
{
    co_await engine::Seconds(double(m_attackAudioWaitTime));
    if (const auto sounds = SoundManager2D::Instance()) sounds->PlaySound(m_attackAudioClip, "enemy_attack");
}

float EnemyActor::SpecialAttackTime() const { return m_specialCameraWaitTime == -1 ? m_attackCameraWaitTime : m_specialCameraWaitTime; }

bool EnemyActor::IsSpecialAttack() const
{
    return std::ranges::any_of(m_battleActor->GetSpecialEffects(), [](const auto& effect) {
        return effect->IsAimed() || effect->m_target == ActorSpecial::eSpecialTarget::AllEnemies;
    });
}
