// Tiles that strike, how strong each hit is, and how it lands.
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/around/BattleHud.h"
#include "battle/around/BattleMission.h"
#include "battle/rules/GameplayTracker.h"
#include "battle/rules/M3Game.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/text/Localization.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "player/Lessons.h"

using engine::Seconds;
using engine::World;
using enum eAttackStrength;
using enum eActorBuffType;

static constexpr int HIGH_DAMAGE = 1'000'000, HIGHEST_DAMAGE = 1'000'000'000;
static constexpr float TILE_DAMAGE = 33; // when attack and defence are equal
static constexpr float LUCK_EXPONENT = 1.35f;
static constexpr int DEEPEST_ROW = 4;
static constexpr float MANA_DELAY = 1; // seconds from the hit

static int ToHit(float value)
{
    constexpr float MOST = 1e9f;
    if (std::abs(value) <= MOST) return int(value);
    Debug::LogErrorFormat("A hit of {}", value);
    return std::isnan(value) ? 0 : int(std::copysign(MOST, value));
}
static int Nearest(float value) { return ToHit(std::nearbyint(value)); } // halves to the even number
static int RoundUp(float value) { return ToHit(std::ceil(value)); }
static int ShareOf(int damage, size_t receivers) { return RoundUp(float(damage) / float(receivers)); }

M3Game::Enemies M3Game::GetEnemiesHit(TilePoint tilePoint) const
{
    Enemies hit;
    for (int depth = 0; depth <= DEEPEST_ROW && hit.empty(); ++depth)
        for (const auto& enemy : m_enemyActors)
            if (const M3EnemyPosition& place = enemy->M3Position();
                enemy->Health().IsAlive() && enemy->IsActive() && place.m_zDepth == depth && place.Covers(tilePoint.x))
                hit.push_back(enemy);
    return hit;
}

void M3Game::DoGridAttack(engine::Vector3, eElement tileType, int combo, float hitTime, Enemies enemiesHit, TilePoint tilePoint,
                          Cell::eTileBuff tileBuff)
{
    const float comboStrength = 1 + 0.1f * float(combo - 1);
    BattleHud::Current().SetCombo(combo, comboStrength);
    if (combo > 1) m_minEnemyAttackTime = World::Current().Time() + double(m_comboUiDuration);
    if (m_lastTileTurn != m_totalTurns) m_lastTurnTilesMade = {};
    m_lastTileTurn = m_totalTurns;
    if (size_t(tileType) < m_lastTurnTilesMade.size()) ++m_lastTurnTilesMade[size_t(tileType)];

    const bool hits = !enemiesHit.empty();
    StartTask(hits ? DamageEnemySimple(std::move(enemiesHit), tileType, comboStrength, hitTime, tilePoint, tileBuff)
                   : WaitForMissedAttack(tileType, hitTime, tileBuff));
    ++m_totalTileHits;
    m_totalManaBuffTileHits += tileBuff == Cell::eTileBuff::ExtraMana;
    m_totalDamageBuffTileHits += tileBuff == Cell::eTileBuff::ExtraDamage;
    GameplayTracker::Instance()->OnTileHit(tileType);
}

engine::Task M3Game::DamageEnemySimple(Enemies enemies, eElement colour, float comboStrength, float hitTime, TilePoint tilePoint,
                                       Cell::eTileBuff tileBuff)
{
    ++m_attackCount;
    co_await Seconds(double(hitTime));
    int total = 0, counter = 0;
    for (const auto& enemy : enemies)
        if (enemy) total += HitEnemy(*enemy, colour, comboStrength, tilePoint, tileBuff, counter);
    for (const auto& hero : Heroes(m_playerActors)) {
        if (!hero || hero->Health().IsDead() || hero->Color() != colour) continue;
        BattleActor& actor = *hero->GetBattleActor();
        ProcessCounterAttack(&actor, counter, eHitType::TILE, nullptr);
        if (const float share = actor.Buffs().GetBuffFactor(HealDamageDealt); share != 0)
            ApplyBuffHeal(eHitType::SPECIAL, actor, share * float(total), true);
    }
    co_await Seconds(double(MANA_DELAY));
    TriggerHeroMana(colour, false, tileBuff == Cell::eTileBuff::ExtraMana);
    --m_attackCount;
}

engine::Task M3Game::WaitForMissedAttack(eElement colour, float hitTime, Cell::eTileBuff tileBuff)
{
    ++m_attackCount;
    co_await Seconds(double(hitTime));
    co_await Seconds(double(MANA_DELAY));
    TriggerHeroMana(colour, true, tileBuff == Cell::eTileBuff::ExtraMana);
    --m_attackCount;
}

// Gives the damage done; what strikes back is added to the counter.
int M3Game::HitEnemy(EnemyActor& enemy, eElement colour, float comboStrength, TilePoint tilePoint, Cell::eTileBuff tileBuff, int& counter)
{
    BattleActor& target = *enemy.GetBattleActor();
    int damage = TileToEnemyDamage(colour, enemy, comboStrength);
    eAttackStrength strength = GetAttackStrength(colour, enemy.Color());
    const bool isMissed = damage == 0 && strength != NO_HERO;
    if (isMissed || target.TestForDodge()) {
        InstantDamage(target, nullptr, 0, eHitType::TILE, isMissed ? MISS : DODGE, false);
        return 0;
    }
    if (strength != NO_HERO && tileBuff == Cell::eTileBuff::ExtraDamage) {
        damage = Nearest(float(damage) * ClanBuffParams::Instance()->m_extraDamageMultiplier);
        strength = BUFFED;
    }
    counter += LandBlow(target, nullptr, damage, strength, NORMAL);
    enemy.HitOnColumn(tilePoint.x);
    if (strength == NO_HERO) ExplainMissingHero(colour);
    return damage;
}

int M3Game::LandBlow(BattleActor& target, BattleActor* attacker, int damage, eAttackStrength strength, eAttackStrength othersStrength)
{
    BattleActors receivers;
    GetDamageReceivers(target, receivers);
    const int share = ShareOf(damage, receivers.size());
    const int strikesBack = GenerateCounterDamage(target, share, nullptr);
    for (const auto& receiver : receivers) {
        const bool isTarget = receiver == &target;
        InstantDamage(*receiver, attacker, share, eHitType::TILE, isTarget ? strength : othersStrength, isTarget && strikesBack > 0);
    }
    target.OnAttacked();
    return strikesBack;
}

void M3Game::ExplainMissingHero(eElement colour)
{
    Lessons& lessons = Lessons::Current();
    if (!m_showNoHeroTutorial || lessons.IsLessonRunning() || HasClock()) return;
    m_showNoHeroTutorial = false;
    lessons.SetMissingColour(ZT::Localization::Get("TEXT_ColourDark_" + engine::EnumText(colour) + "_Plural"));
    lessons.StartLesson(PlayerTutorial::eLesson::ExplainMissingHeroColour);
}

eAttackStrength M3Game::GetAttackStrength(eElement attacker, eElement victim) const
{
    if (!std::ranges::any_of(m_playerActors, [&](const auto& hero) { return hero && hero->Color() == attacker; })) return NO_HERO;
    if (victim == Cell::GetStrongToAttack(attacker)) return STRONG;
    return victim == Cell::GetWeakToAttack(attacker) ? WEAK : NORMAL;
}

float M3Game::GetDamageMultiplier(eAttackStrength strength) { return strength == WEAK ? 0.5f : strength == STRONG ? 2.f : 1.f; }

// Mostly little luck, and in one hit of five much.
float M3Game::Theta()
{
    const float a = ZT::ListExtensions::DrawRandom() - 0.5f;
    const float t = std::copysign(std::clamp((std::abs(a) - 0.4f) / (0.5f - 0.4f), 0.f, 1.f), a);
    return 0.25f * a + 0.375f * t * t * t;
}

// What attack does to defence, with some luck.
static float Blow(float attack, float defence)
{
    const float luck = std::exp(M3Game::Theta());
    if (attack >= 0 && defence > 0) return std::pow(attack / defence * luck, LUCK_EXPONENT);
    Debug::LogErrorFormat("An attack of {} meets a defence of {}", attack, defence);
    return attack < 0 ? 0.f : 1.f;
}

static bool TakeQueued(std::map<std::string, std::vector<int>>& queue, const BattleActor& actor, int& damage)
{
    if (queue.empty()) return false;
    const auto queued = queue.find(actor.GetActor()->ActorId());
    if (queued == queue.end() || queued->second.empty()) return false;
    damage = ZT::ListExtensions::PopFront(queued->second);
    return true;
}

static void Queue(std::map<std::string, std::vector<int>>& queue, const std::string& actorName, const std::vector<int>& damage)
{
    std::vector<int>& list = queue[actorName];
    list.insert(list.end(), damage.begin(), damage.end());
}

void M3Game::QueueTileDamage(const std::string& actorName, const std::vector<int>& damage) { Queue(m_queuedTileDamage, actorName, damage); }
void M3Game::QueueStandardDamage(const std::string& actorName, const std::vector<int>& damage)
{
    Queue(m_queuedStandardDamage, actorName, damage);
}

int M3Game::TileToEnemyDamage(eElement tileColour, EnemyActor& enemy, float comboStrength)
{
    const BattleActor& target = *enemy.GetBattleActor();
    int queued = 0;
    if (TakeQueued(m_queuedTileDamage, target, queued)) return queued;
    float attack = 0;
    for (const auto& hero : m_playerActors) // the dead count as well
        if (hero && hero->Color() == tileColour && !hero->GetBattleActor()->TestForMiss())
            attack += hero->GetBattleActor()->GetAttackPower(enemy.Color());
    if (attack == 0) return 0;
    const float colours = GetDamageMultiplier(GetAttackStrength(tileColour, enemy.Color()));
    const float blow = Blow(attack, target.GetDefencePower(tileColour));
    return RoundUp(std::max(1.f, blow * TILE_DAMAGE * colours * BattleMission::Current().GetPlayerDamageMultiplier()) * comboStrength);
}

int M3Game::StandardDamage(BattleActor& attacker, BattleActor& defender, float specialPower, bool useBaseDefence)
{
    int queued = 0;
    if (TakeQueued(m_queuedStandardDamage, defender, queued)) return queued;
    const float defence = useBaseDefence ? float(defender.Data()->DefenceStat()) : defender.GetDefencePower(attacker.Color());
    const BattleMission& mission = BattleMission::Current();
    const float multiplier =
        attacker.ActorType() == eActorType::PLAYER ? mission.GetPlayerDamageMultiplier() : mission.GetEnemyDamageMultiplier();
    return std::max(1, Nearest(Blow(attacker.GetAttackPower(defender.Color()), defence) * 100 * specialPower * multiplier));
}

int M3Game::TriggerPreDamage(BattleActor& target, int hp, bool checkBuffs)
{
    if (hp > 0) {
        const eActorType type = target.ActorType();
        if ((type == eActorType::PLAYER && m_highDamage) || (type == eActorType::ENEMY && m_highEnemyDamage))
            hp = std::min(hp, HIGHEST_DAMAGE / HIGH_DAMAGE) * HIGH_DAMAGE;
        const int chance = target.Buffs().GetBuffPower(ReduceDamageToOne);
        if (chance != 0 && checkBuffs && float(chance) > ZT::ListExtensions::DrawRandom() * 100) hp = 1;
    }
    if (m_allowDamage) target.DeductTargetHealth(hp);
    if (m_selectedEnemy && m_selectedEnemy->GetBattleActor() == &target && !target.WillBeAlive()) m_selectedEnemy = {};
    return hp;
}

void M3Game::TriggerDamage(BattleActor& target, BattleActor* attacker, int hp, eHitType hitType, eAttackStrength attackStrength,
                           bool willCounter)
{
    ActorHealth& health = target.Health();
    if (m_allowDamage) {
        const float revival = target.Buffs().GetBuffFactor(ResurrectOnDeath);
        if (revival != 0 && health.IsAlive() && float(hp) >= health.CurrentHealth()) {
            target.Buffs().CancelBuff(ResurrectOnDeath);
            target.Buffs().ApplyStaticBuff(ResurrectPending, int(std::floor(revival * health.StartHealth())));
        }
        health.DeductHealth(attacker ? attacker->GetActor().Get() : nullptr, float(hp), hitType);
    }
    BattleHud::Current().OnActorDamaged(target, hp, attackStrength, willCounter);
    if (target.ActorType() == eActorType::ENEMY && health.IsDead() && m_enemiesRemaining > 0) CalcEnemiesRemaining();
}

engine::Action<> M3Game::DamageToCome(BattleActor& target, BattleActor* attacker, int hp, eHitType hitType, eAttackStrength attackStrength,
                                      bool willCounter)
{
    const auto land = [this, &target, attacker = engine::Ref<BattleActor>(attacker), hp, hitType, attackStrength, willCounter] {
        TriggerDamage(target, attacker, hp, hitType, attackStrength, willCounter);
    };
    return {&target, [&target, life = target.LifeToCome(), land] { target.Land(life, land); }};
}

void M3Game::InstantDamage(BattleActor& target, BattleActor* attacker, int hp, eHitType hitType, eAttackStrength attackStrength,
                           bool willCounter)
{
    DamageToCome(target, attacker, TriggerPreDamage(target, hp, true), hitType, attackStrength, willCounter)();
}

void M3Game::ShowActorStatus(BattleActor& target, eAttackStrength attackStrength)
{
    BattleHud::Current().OnActorDamaged(target, 0, attackStrength, false);
}

void M3Game::GetDamageReceivers(BattleActor& target, BattleActors& output) const
{
    output = {&target};
    if (!target.Buffs().HasBuff(ShareDamage)) return;
    output = target.ActorType() == eActorType::PLAYER ? HeroActors() : EnemyActors();
    std::erase_if(output, [](const auto& actor) { return actor->Health().IsDead(); });
    if (output.empty()) output = {&target};
}

int M3Game::GenerateCounterDamage(BattleActor& target, int incomingDamage, DelayedEffects* effects)
{
    ActorBuffs& buffs = target.Buffs();
    const float share = buffs.GetBuffFactor(CounterAttack);
    if (share == 0) return 0;
    if (const float mana = buffs.GetBuffFactor(GainManaForCounterAttack); mana != 0 && buffs.UseActivation(GainManaForCounterAttack)) {
        const auto gain = [&target, mana] { target.DeductMana(-mana); };
        if (effects)
            effects->AddEffect(&target, {&target, gain});
        else
            gain();
    }
    return Nearest(share * float(incomingDamage));
}

void M3Game::ProcessCounterAttack(BattleActor* attacker, int counterHp, eHitType hitType, DelayedEffects* effects)
{
    if (counterHp <= 0 || !attacker) return;
    const bool isDodged = attacker->TestForCounterDodge();
    const int hp = isDodged ? 0 : TriggerPreDamage(*attacker, counterHp, true);
    if (!effects)
        hitType = eHitType::TILE;
    else if (isDodged)
        hitType = eHitType::SPECIAL;
    const engine::Action<> land = DamageToCome(*attacker, isDodged ? nullptr : attacker, hp, hitType, isDodged ? DODGE : NORMAL, false);
    if (effects)
        effects->AddEffect(nullptr, land);
    else
        land();
}

// As much as is missing, but never harm.
static int HealFor(const BattleActor& target, float rawHp)
{
    const float missing = target.Health().StartHealth() - target.TargetHealth();
    return std::max(0, Nearest(std::min(rawHp, missing)));
}

void M3Game::ApplyBuffHeal(eHitType hitType, BattleActor& target, float rawHp, bool useHealScale)
{
    if (!target.WillBeAlive()) return;
    InstantDamage(target, nullptr, -HealFor(target, useHealScale ? target.HealScale() * rawHp : rawHp), hitType, REGEN, false);
}

void M3Game::ApplyHealEffect(eHitType hitType, DelayedEffects& effects, BattleActor* source, BattleActor& target,
                             BattleActor* resolveTarget, float rawHp)
{
    if (!target.WillBeAlive()) return;
    const int heal = HealFor(target, target.HealScale() * rawHp);
    TriggerPreDamage(target, -heal, true);
    effects.AddEffect(resolveTarget, DamageToCome(target, source, -heal, hitType, HEAL, false));
}

void M3Game::TriggerHeroMana(eElement tileType, bool ghostTile, bool extraMana)
{
    std::erase(m_playerActors, nullptr); // who has ended
    const float tiles = (ghostTile ? 2.f : 1.f) * (extraMana ? ClanBuffParams::Instance()->m_extraManaMultiplier : 1.f);
    for (const auto& hero : m_playerActors) {
        if (hero->Color() != tileType) continue;
        hero->GetBattleActor()->AddTileMana(tiles);
        if (extraMana) BattleHud::Current().OnManaBuff(*hero->GetBattleActor());
    }
}
