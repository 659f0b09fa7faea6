#include "battle/rules/M3Game.h"
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/around/BattleCamera.h"
#include "battle/around/BattleHud.h"
#include "battle/around/BattleMission.h"
#include "battle/board/Match3Controller.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/debug/DebugPanel.h"
#include "server/ServerTime.h"

using engine::World;

static double RealTime() { return World::Current().GetClock().RealTime(); }

bool M3Game::AreEnemiesRemaining() const
{
    return std::ranges::any_of(m_enemyActors, [](const auto& enemy) { return !enemy->GetBattleActor()->IsOutOfPlay(); });
}

bool M3Game::IsGameplayBusy() const
{
    return m_attackCount > 0 || m_isEnemyAttacking || Match3Controller::Instance()->IsBusy() || !AreEnemiesRemaining();
}

bool M3Game::AreVisualsEffectsPlaying() const
{
    return m_waitForVisualCount > 0 || !m_endOfTurnActions.empty() || m_activeSpecialCount > 0;
}

float M3Game::VisualWarBuffProgress() const
{
    return m_maxWarBuffTurns > 1 ? std::clamp(float(m_warBuffTurns) / float(m_maxWarBuffTurns - 1), 0.f, 1.f) : 0;
}

BattleActors M3Game::HeroActors() const
{
    BattleActors actors;
    for (const auto& hero : m_playerActors)
        if (hero) actors.push_back(hero->GetBattleActor());
    return actors;
}

BattleActors M3Game::EnemyActors() const
{
    BattleActors actors;
    for (const auto& enemy : m_enemyActors) actors.push_back(enemy->GetBattleActor());
    return actors;
}

static bool IsTaunting(const EnemyActor& enemy) { return enemy.GetBattleActor()->Buffs().HasBuff(eActorBuffType::Taunt); }

void M3Game::SetSelectedEnemy(Actor* actor)
{
    if (!actor) {
        m_selectedEnemy = m_focusEnemy = {};
        return;
    }
    const auto chosen = std::ranges::find_if(m_enemyActors, [&](const auto& enemy) { return enemy->GetActor() == actor; });
    if (chosen == m_enemyActors.end()) return;
    const auto taunting = std::ranges::find_if(m_enemyActors, [](const auto& enemy) { return IsTaunting(*enemy); });
    if (taunting != m_enemyActors.end() && !IsTaunting(**chosen))
        ShowActorStatus(*(*taunting)->GetBattleActor(), eAttackStrength::TAUNTING);
    else
        m_selectedEnemy = *chosen;
}

void M3Game::DropSelectionOfTaunted()
{
    if (m_selectedEnemy && !IsTaunting(*m_selectedEnemy) &&
        std::ranges::any_of(m_enemyActors, [](const auto& enemy) { return IsTaunting(*enemy); }))
        m_selectedEnemy = {};
}

void M3Game::ShowEnemyPlinths()
{
    m_showPlinths = true;
    for (const auto& enemy : m_enemyActors)
        if (enemy->Health().IsAlive()) enemy->ShowPlinth();
}

BattleCamera& M3Game::ActiveCamera() const { return BattleCamera::Current(); }

void M3Game::UpdateCachedEnemyBounds()
{
    for (size_t i = 0; i < std::min(m_cachedEnemyBounds.size(), m_enemyActors.size()); ++i)
        if (const EnemyActor& enemy = *m_enemyActors[i]; enemy.Health().IsAlive())
            m_cachedEnemyBounds[i] = {enemy.GetBoundsAtNormalPosition(), enemy.NormalRotation()};
}

void M3Game::RecacheBounds()
{
    for (const auto& enemy : m_enemyActors) enemy->UpdateNormalPosition();
    UpdateCachedEnemyBounds();
}

void M3Game::InitTimeLimit(float baseTimeLimit, int buffExtraTime, double maxEndTimestamp)
{
    m_timeRemaining = baseTimeLimit + float(buffExtraTime);
    m_buffTime = buffExtraTime;
    if (maxEndTimestamp != -1) m_maxBattleEndTime = RealTime() + (maxEndTimestamp - ServerTime::GetCurrentTimeInSeconds());
}

// The clock starts when the player sees it, and its end is fixed then: a later stage of the battle gets no more time.
bool M3Game::StepClock()
{
    if (m_timeRemaining < 0 || m_stageFinished) return true;
    const double now = RealTime();
    const auto endAt = [&](double end) { m_timeRemaining = std::clamp(float(end - now), 0.f, m_timeRemaining); };
    if (m_maxBattleEndTime != -1) endAt(m_maxBattleEndTime);
    if (BattleHud::Current().IsHudReady()) {
        if (m_battleEndTime == -1) m_battleEndTime = now + double(m_timeRemaining);
        endAt(m_battleEndTime);
    }
    if (m_timeRemaining > 0) return true;
    if (IsGameplayBusy()) return false;
    m_stageFinished = true;
    StartTask(EndStageAfterSpecials());
    return true;
}

void M3Game::Awake()
{
    SceneSingleton::Awake();
    Provide(this);
}

void M3Game::AddFacts(const engine::Value& facts) const
{
    facts.Set("mission_type", engine::EnumText(BattleMission::Current().GetMissionType()));
    facts.Set("mission_scene", BattleMission::Current().GetScene());
}

void M3Game::Start() { DebugPanel::RegisterSection("Game", 10, {this, &M3Game::OnRenderDebugGUI}); }
void M3Game::OnDestroy() { DebugPanel::UnregisterSection("Game"); }

void M3Game::Update()
{
    if (m_waitingForHudReady && !m_stageFinished && BattleHud::Current().IsHudReady()) {
        m_waitingForHudReady = false;
        for (const auto& enemy : m_enemyActors) enemy->EnableWeakpointAnim();
    }
    if (!StepClock()) return;
    // Who fell to an item or to a board that was mixed is followed at once: no turn of the enemies comes after these.
    if (!m_endOfTurnActions.empty() && m_activeSpecialCount == 0 && !m_stageFinished && !IsGameplayBusy())
        StartTask(CheckForEndOfTurnAction());
    OfferLessons();
    if (std::exchange(ShouldReallocateEnemyMoves, false)) AssignStartingMoves();
}

const bool M3Game::g_described = engine::Describe<M3Game>("M3Game")
                                     .Set<&M3Game::m_allowDamage>("allow_damage")
                                     .Set<&M3Game::m_spendMana>("spend_mana")
                                     .Set<&M3Game::m_highDamage>("high_damage")
                                     .Set<&M3Game::m_highEnemyDamage>("high_enemy_damage");
