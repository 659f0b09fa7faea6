// The enemies' turn: what ends with the player's, then each enemy that has waited long enough strikes.
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/around/BattleCamera.h"
#include "battle/around/BattleHud.h"
#include "battle/around/BattleMission.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Game.h"
#include "battle/rules/SpecialLanding.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "gamedata/effects/SpecialKinds.h"

using engine::Ref;
using engine::Seconds;
using engine::Until;
using engine::World;
using enum eActorBuffType;
using enum eAttackStrength;

static constexpr float SHAKE_PORTION_TO_WAIT = 0.33f, SHAKE_PORTION_TO_REST = 0.469f;
static constexpr int MIDDLE_COLUMN = 3;

static double Now() { return World::Current().Time(); }

void M3Game::CheckForEnemyAttack(engine::Action<> callback) { StartTask(ProcessEnemyUpdate(std::move(callback))); }

engine::Task M3Game::CheckForEndOfTurnAction()
{
    if (m_endOfTurnActions.empty()) co_return;
    for (const engine::Action<>& action : std::exchange(m_endOfTurnActions, {})) action(); // may add some for the next time
    co_await Seconds(1);
}

static bool AreAllOutOfPlay(const BattleActors& actors)
{
    return std::ranges::all_of(actors, [](const auto& actor) { return actor->IsOutOfPlay(); });
}

static bool IsAnyAlive(const M3Game::Heroes& heroes)
{
    return std::ranges::any_of(heroes, [](const auto& hero) { return hero && hero->Health().IsAlive(); });
}

static void RevivePending(BattleActor& actor, eAttackStrength strength)
{
    const int hp = actor.Buffs().GetBuffPower(ResurrectPending);
    if (hp <= 0 || actor.Health().IsAlive()) return;
    actor.Revive(actor.ForeseeRevival(), float(hp), eHitType::SPECIAL);
    actor.SetTargetHealth(actor.Health().CurrentHealth() + actor.Health().CurrentArmor());
    actor.Buffs().CancelBuff(ResurrectPending);
    BattleHud::Current().OnActorDamaged(actor, -hp, strength, false);
}

engine::Task M3Game::ProcessEnemyUpdate(engine::Action<> callback)
{
    CheckTargetHealth("target_health_pre_enemy");
    for (const auto& hero : HeroActors()) ApplyEndOfTurnBuffs(*hero);
    DecrementBuffs(true);
    co_await CheckForEndOfTurnAction();
    if (!AreAllOutOfPlay(HeroActors()) && !AreAllOutOfPlay(EnemyActors())) co_await EnemiesAct();

    for (const auto& enemy : EnemyActors()) ApplyEndOfTurnBuffs(*enemy);
    DecrementBuffs(false);
    ++m_totalTurns;
    GameplayTracker::Instance()->OnTurnFinished();
    CheckForLoss();
    CheckForWin();
    if (!m_stageFinished) co_await CheckForEndOfTurnAction();
    for (const auto& hero : HeroActors()) RevivePending(*hero, HEAL);
    callback();
}

engine::Task M3Game::EnemiesAct()
{
    co_await CountWarBuff();
    BuffTitanTiles();
    for (const auto& enemy : EnemyActors()) RevivePending(*enemy, REGEN);
    for (const auto& enemy : Enemies(m_enemyActors)) enemy->OnPlayerRoundFinished();
    m_restTimeFromKnockback = 0;
    for (const auto& enemy : Enemies(m_enemyActors)) {
        if (!IsAnyAlive(m_playerActors)) break;
        if (enemy->Health().IsAlive()) co_await EnemyTurn(enemy);
    }
    if (std::exchange(m_isEnemyAttacking, false)) {
        const bool rests = m_restTimeFromKnockback != 0;
        ActiveCamera().ResetCamera(rests ? m_restTimeFromKnockback : 0.5f);
        co_await Seconds(double(rests ? m_restTimeFromKnockback : 0.4f));
    }
    for (const auto& enemy : Enemies(m_enemyActors))
        if (enemy->Health().IsAlive()) enemy->PostEnemyAttackPhase();
    CheckTargetHealth("target_health_post_enemy");
}

engine::Task M3Game::CountWarBuff()
{
    if (BattleMission::Current().GetWarBuff() == WarParams::eBuff::None) co_return;
    if (++m_warBuffTurns >= m_maxWarBuffTurns) {
        m_warBuffTurns = 0;
        ++m_warBuffActivations;
        co_await FireWarBuff();
    }
    BattleHud::Current().OnWarBuffChange(VisualWarBuffProgress());
}

engine::Task M3Game::FireWarBuff()
{
    const BattleMission& mission = BattleMission::Current();
    const auto definition = FindRow(WarParams::Instance()->m_buffStats, &WarParams::Buff::m_buff, mission.GetWarBuff());
    const ActorSpecial::Effect& original = NeedRow(definition, engine::EnumText(mission.GetWarBuff())).m_effect;
    const int power = mission.GetWarBuffStrength() * (definition->m_multiplyEffectByActivations ? m_warBuffActivations : 1);
    BattleActors targets;
    if (original.m_target == ActorSpecial::eSpecialTarget::AllEnemies) {
        targets = GetActiveEnemies();
    } else if (original.m_target == ActorSpecial::eSpecialTarget::AllAllies) {
        targets = HeroActors();
        std::erase_if(targets, [](const auto& hero) { return hero->Health().IsDead(); });
    } else {
        Debug::LogErrorFormat("Don't know who to target for war buff target {}", engine::EnumText(original.m_target));
        co_return;
    }
    const auto effect =
        std::make_shared<ActorSpecial::Effect>(original.m_target, original.m_effect, power, original.m_turns, original.m_buff);
    effect->m_buffModifiers = original.m_buffModifiers;
    effect->m_specialModifiers = original.m_specialModifiers;
    co_await DoStandaloneSpecialEffect(eHitType::WAR_AID, {targets}, {effect}, definition->m_visual, false);
}

void M3Game::BuffTitanTiles()
{
    Match3Controller& board = *Match3Controller::Instance();
    const auto isDue = [&](int frequency) { return frequency == 0 ? board.NumMoves() == 0 : board.NumMoves() % frequency == 0; };
    const ClanBuffParams& buffs = *ClanBuffParams::Instance();
    if (m_bonusDamageTilesEnabled && isDue(buffs.m_titanDamageTileFrequency)) board.BuffTile(Cell::eTileBuff::ExtraDamage);
    if (m_bonusManaTilesEnabled && isDue(buffs.m_titanManaTileFrequency)) board.BuffTile(Cell::eTileBuff::ExtraMana);
}

// Most strike or cast. One with a weak point that is ready does both.
engine::Task M3Game::EnemyTurn(Ref<EnemyActor> enemy)
{
    const auto comboIsSeen = [this, enemy] { return !enemy->m_delayAttacksAfterCombo || Now() >= m_minEnemyAttackTime; };
    if (enemy->IsWeakpointAttackReady()) {
        co_await Until(comboIsSeen);
        co_await engine::NextFrame();
        m_isEnemyAttacking = true;
        co_await EnemyAttack(enemy);
        if (!IsAnyAlive(m_playerActors)) co_return;
    }
    const BattleActor& actor = *enemy->GetBattleActor();
    const bool casts = actor.IsManaReady() && actor.HasSpecial();
    if (casts ? actor.Buffs().HasBuff(Silence) : !enemy->IsReadyToAttack()) co_return;
    co_await Until(comboIsSeen);
    m_isEnemyAttacking = true;
    if (casts)
        co_await EnemySpecial(enemy);
    else
        co_await EnemyAttack(enemy);
}

engine::Task M3Game::EnemySpecial(Ref<EnemyActor> enemy)
{
    BattleActor& caster = *enemy->GetBattleActor();
    ++m_totalEnemySpecials;
    Ref<BattleActor> focus;
    const SpecialTargets targets = GetSpecialTargets(caster, EnemyActors(), HeroActors(), nullptr, focus);
    if (const float approach = MoveToAttackPosition(*enemy); approach != 0) co_await Seconds(double(approach));
    caster.SpendMana(m_totalTurns);
    BattleHud::Current().AbortComboAnim();
    const std::shared_ptr<DelayedEffects> effects = ApplySpecial(caster, targets, false);
    const float blow = enemy->FireSpecialAttack(targets.front());
    const auto landing = SpecialLanding::Play(effects, &caster, true);
    BattleHud::Current().ShowSpecialName(caster.Data()->SpecialName);
    if (blow > 0) co_await Seconds(double(blow));
    co_await Until([enemy] { return !enemy->WaitingForAttackContact(); });
    landing->Release();
    const auto index = std::ranges::find(m_enemyActors, enemy) - m_enemyActors.begin();
    co_await WaitForLanding(landing, fmt::format("enemy_{}", index));
    co_await Until([this] { return m_waitForVisualCount <= 0; });
    DropSelectionOfTaunted();
    enemy->ReturnToPosition(enemy->m_attackCameraTransitionInTime * 0.5f);
    if (enemy->IsSpecialAttack()) co_await Shake(enemy->m_specialEffect);
}

engine::Task M3Game::EnemyAttack(Ref<EnemyActor> enemy)
{
    BattleActors heroes = HeroActors();
    std::erase_if(heroes, [](const auto& hero) { return hero->Health().IsDead(); });
    if (heroes.empty()) co_return;
    const Ref<BattleActor> hero = ZT::ListExtensions::GetRandomElement(heroes);
    ++m_totalEnemyAttacks;
    if (const float approach = MoveToAttackPosition(*enemy); approach > 0) co_await Seconds(double(approach));
    co_await Seconds(double(enemy->TriggerAttack()));
    co_await Until([enemy] { return !enemy->WaitingForAttackContact(); });
    enemy->ReturnToPosition(enemy->m_attackCameraTransitionInTime * 0.5f);
    if (Strike(*enemy->GetBattleActor(), *hero)) co_await Shake(enemy->m_attackEffect);
    enemy->ResetMovesUntilAttack();
}

// False when it hits nobody.
bool M3Game::Strike(BattleActor& attacker, BattleActor& hero)
{
    const bool isMissed = attacker.TestForMiss();
    if (isMissed || hero.TestForDodge()) {
        InstantDamage(hero, &attacker, 0, eHitType::TILE, isMissed ? MISS : DODGE, false);
        return false;
    }
    const eAttackStrength strength = GetAttackStrength(attacker.Color(), hero.Color());
    const int damage = StandardDamage(attacker, hero, 1, false);
    const int counter = LandBlow(hero, &attacker, damage, strength, strength);
    ProcessCounterAttack(&attacker, counter, eHitType::TILE, nullptr);
    if (const float heals = attacker.Buffs().GetBuffFactor(HealDamageDealt); heals != 0)
        ApplyBuffHeal(eHitType::SPECIAL, attacker, heals * float(damage), true);
    return true;
}

engine::Task M3Game::Shake(EnemyAttackEffect effect)
{
    BattleHud::Current().FireScreenEffect(effect.m_screenEffect);
    ActiveCamera().CameraShake(effect.m_cameraKnockback, effect.m_cameraRotation, effect.m_duration);
    m_restTimeFromKnockback = effect.m_duration * SHAKE_PORTION_TO_REST;
    co_await Seconds(double(effect.m_duration * SHAKE_PORTION_TO_WAIT));
}

// The camera turns to who stands at the side. After a shake it has to rest first, and the enemy comes in that time.
float M3Game::MoveToAttackPosition(EnemyActor& enemy)
{
    if (const float rest = std::exchange(m_restTimeFromKnockback, 0); rest != 0) {
        enemy.MoveToAttackPosition(rest);
        return ActiveCamera().OnEnemyAttackTriggered(enemy, rest) ? rest : 0;
    }
    const float transition = enemy.m_attackCameraTransitionInTime;
    const float moveTime = enemy.MoveToAttackPosition(transition * 0.5f) ? transition * 0.5f : 0;
    const float aside = std::clamp(std::abs(MIDDLE_COLUMN - enemy.M3Position().AverageColumn()) / 2, 0.f, 1.f);
    const float cameraTime = std::max(aside * transition, moveTime);
    if (cameraTime == 0 || !ActiveCamera().OnEnemyAttackTriggered(enemy, cameraTime)) return 0;
    return std::max(moveTime, aside * transition * PORTION_OF_ENEMY_LOOKAT_BEFORE_ATTACK);
}

void M3Game::ApplyEndOfTurnBuffs(BattleActor& actor)
{
    const ActorHealth& health = actor.Health();
    for (const ActorBuffs::BuffPtr& buff : engine::Scratch(actor.Buffs().GetBuffs())) {
        if (health.IsDead()) return;
        if (buff->m_caster == &actor) continue; // a drain works on its target
        const int power = buff->Power;
        const float share = buff->PowerAsDecimal();
        const auto drain = [&](float hp) {
            const int taken = std::min(int(health.CurrentHealth()), int(std::nearbyint(hp)));
            InstantDamage(actor, nullptr, taken, eHitType::SPECIAL, REGEN, false);
            if (buff->m_caster) ApplyBuffHeal(eHitType::SPECIAL, *buff->m_caster, float(taken), false);
        };
        switch (buff->Type) {
        case Poison: InstantDamage(actor, nullptr, power, eHitType::POISON, eAttackStrength::POISON, false); break;
        case Burning: InstantDamage(actor, nullptr, power, eHitType::POISON, BURNING, false); break;
        case HealPerTurn: ApplyBuffHeal(eHitType::SPECIAL, actor, share * health.StartHealth(), true); break;
        case HealExactPerTurn: ApplyBuffHeal(eHitType::SPECIAL, actor, float(power), true); break;
        case StealHealthPerTurn:
            if (buff->m_caster) drain(buff->m_caster->Health().StartHealth() * share);
            break;
        case StealHealthExactPerTurn: drain(float(power)); break;
        case StealManaPerTurn: {
            const float mana = std::min(actor.Mana(), share);
            actor.DeductMana(mana);
            if (buff->m_caster) buff->m_caster->AddMana(mana);
            break;
        }
        case GainManaPerTurn: share > 0 ? actor.AddMana(share) : actor.DeductMana(-share); break;
        default: break;
        }
    }
}

void M3Game::DecrementBuffs(bool isEndOfPlayerTurn)
{
    BattleActors actors = EnemyActors();
    for (const auto& hero : HeroActors()) actors.push_back(hero);
    for (const auto& actor : actors) DecrementBuffs(*actor, isEndOfPlayerTurn);
    for (const auto& actor : actors) actor->Buffs().RemoveExpiredBuffs();
}

void M3Game::DecrementBuffs(BattleActor& actor, bool isEndOfPlayerTurn)
{
    engine::Scratch<ActorBuffs::BuffPtr> expired;
    actor.Buffs().EndOfTurn(isEndOfPlayerTurn, expired);
    for (const ActorBuffs::BuffPtr& buff : expired)
        if (buff->Type == DamageAfterTurns) InstantDamage(actor, nullptr, buff->Power, eHitType::SPECIAL, NORMAL, false);
}
