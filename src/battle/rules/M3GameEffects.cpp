// What each effect of a special does. Health to come changes at once; all that is seen waits until the special reaches its target.
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/around/BattleHud.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Game.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "gamedata/effects/SpecialKinds.h"

using engine::Ref;
using enum eAttackStrength;
using eEffect = ActorSpecial::eSpecialEffect;
using eModifier = ActorSpecial::eSpecialModifier;

// The effects of one special, one after the other.
struct EffectRun {
    M3Game& m_game;
    const eHitType m_hitType;
    DelayedEffects& m_effects;
    BattleActor* const m_attacker; // none for battle items and a war's buffs
    const bool m_isPlayerTurn;
    std::shared_ptr<ActorSpecial::Effect> m_effect{}; // the one at work
    int m_previousCount = 0;                          // whom the one before it has reached
    int m_damageDealt = 0;
    int m_counter = 0; // what the targets of this effect strike back with

    void Apply(BattleActor& target, int power, float fraction);
    void ApplyDamage(BattleActor& target, int amount);
    void ApplyBuff(BattleActor& target, int power);
    void ShowUnaffected(BattleActor& target, eAttackStrength why);

    template <class F> void Queue(BattleActor& target, F action) { m_effects.AddEffect(&target, {&target, std::move(action)}); }
    template <class F> void QueueOnBoard(F action)
    {
        m_effects.AddEffect(nullptr, {Match3Controller::Instance(), [action] { ((*Match3Controller::Instance()).*action)(); }});
    }
    bool HasAttacker() const
    {
        if (!m_attacker) Debug::LogErrorFormat("Nobody casts an effect that needs a caster: {}", engine::EnumText(m_effect->m_effect));
        return m_attacker;
    }
};

static int Nearest(float value) { return int(std::nearbyint(value)); }

// Power as whole points and as a fraction of something.
struct Strength {
    int m_power;
    float m_fraction;
};

static Strength StrengthOf(const ActorSpecial::Effect& effect, size_t targets, int previousCount)
{
    Strength strength{effect.m_power, effect.PowerPercentage()};
    const auto multiply = [&](int factor) {
        strength.m_power *= factor;
        strength.m_fraction *= float(factor);
    };
    if (effect.HasModifier(eModifier::DoublePowerIfOneTarget) && targets == 1) multiply(2);
    if (effect.HasModifier(eModifier::ScalePowerByPreviousTargetCount)) multiply(previousCount);
    if (const auto* increase = effect.GetModifier(eModifier::IncreasePowerPerPreviousTarget)) {
        strength.m_power += increase->m_threshold * previousCount;
        strength.m_fraction += increase->PowerAsDecimal() * float(previousCount);
    }
    return strength;
}

void M3Game::ApplySpecialEffects(eHitType hitType, DelayedEffects& effects, BattleActor* attacker, const SpecialEffects& specialEffects,
                                 const SpecialTargets& targets, bool isPlayerTurn)
{
    EffectRun run{*this, hitType, effects, attacker, isPlayerTurn};
    for (size_t k = 0; k < specialEffects.size(); ++k) {
        run.m_effect = specialEffects[k];
        const ActorSpecial::Effect& effect = *run.m_effect;
        if (effect.ActivationChance != 100 && ZT::ListExtensions::DrawRandom() * 100 >= float(effect.ActivationChance)) continue;
        if (effect.m_effect == eEffect::ResetBoard) {
            run.QueueOnBoard(&Match3Controller::ResetBoard);
            continue;
        }
        if (effect.m_effect == eEffect::ShuffleBoard) {
            run.QueueOnBoard(&Match3Controller::ReshuffleAllowMatches);
            continue;
        }
        const BattleActors& list = targets[k];
        const Strength strength = StrengthOf(effect, list.size(), run.m_previousCount);
        const auto* minor = effect.GetModifier(eModifier::MinorEffectToNonTarget);
        const float minorShare = minor ? float(minor->m_threshold) / 100 : 1;
        run.m_previousCount = int(list.size());
        run.m_counter = 0;
        for (size_t i = 0; i < list.size(); ++i) {
            const bool isMinor = i > 0 && minorShare != 1;
            run.Apply(*list[i], isMinor ? Nearest(minorShare * float(strength.m_power)) : strength.m_power,
                      isMinor ? minorShare * strength.m_fraction : strength.m_fraction);
        }
        ProcessCounterAttack(attacker, run.m_counter, hitType, &effects);
    }
    if (!attacker) return;
    if (const float share = attacker->Buffs().GetBuffFactor(eActorBuffType::HealDamageDealt); share != 0)
        ApplyHealEffect(hitType, effects, attacker, *attacker, nullptr, share * float(run.m_damageDealt));
}

void EffectRun::Apply(BattleActor& target, int power, float fraction)
{
    const ActorSpecial::Effect& effect = *m_effect;
    BattleActor* const t = &target;
    const Ref<BattleActor> attacker = m_attacker;
    const auto heal = [&](float hp) { m_game.ApplyHealEffect(m_hitType, m_effects, m_attacker, target, t, hp); };
    switch (effect.m_effect) {
    case eEffect::Damage:
        if (HasAttacker())
            ApplyDamage(target, m_game.StandardDamage(*m_attacker, target, fraction, effect.HasModifier(eModifier::Piercing)));
        return;
    case eEffect::DamageExact: return ApplyDamage(target, power);
    case eEffect::DamagePercentRemainingHealth: return ApplyDamage(target, int(fraction * std::max(0.f, target.Health().CurrentHealth())));
    case eEffect::Heal: return heal(target.Health().StartHealth() * fraction);
    case eEffect::HealExact: return heal(float(power));
    case eEffect::HealDamageDealt: return heal(fraction * float(m_damageDealt));
    case eEffect::ReduceMana:
        if (target.Buffs().HasBuff(eActorBuffType::ImmuneToManaAttack)) return ShowUnaffected(target, IMMUNE);
        return Queue(target, [t, fraction] { t->DeductMana(std::max(0.f, fraction)); });
    case eEffect::GainMana: return Queue(target, [t, fraction] { t->DeductMana(-fraction); });
    case eEffect::StealMana:
        if (!HasAttacker()) return;
        return Queue(target, [t, attacker, fraction] {
            const float mana = t->Mana() * std::max(0.f, fraction);
            t->DeductMana(mana);
            if (attacker) attacker->DeductMana(-mana);
        });
    case eEffect::DispelNegative: return Queue(target, [t] { t->Buffs().DispelNegativeBuffs(); });
    case eEffect::DispelPositive: return Queue(target, [t] { t->Buffs().DispelPositiveBuffs(); });
    case eEffect::DispelAll: return Queue(target, [t] { t->Buffs().DispelAllBuffs(); });
    case eEffect::Revive:
        if (target.Health().IsAlive() || target.WillBeAlive()) return; // it may be chosen twice
        m_game.TriggerPreDamage(target, -power, true);
        return Queue(target, [t, power, life = target.ForeseeRevival(), hitType = m_hitType] {
            t->Revive(life, float(power), hitType);
            BattleHud::Current().OnHeroDamaged(*t, -power, HEAL, false);
        });
    case eEffect::DelayAttack:
        return Queue(target, [t, power] {
            if (const auto enemy = t->GetBelow<EnemyActor>(true)) enemy->DelayMoves(power);
        });
    case eEffect::ApplyBuff:
        if (target.WillBeAlive()) ApplyBuff(target, power);
        return;
    case eEffect::StealBuffs:
        if (!HasAttacker()) return;
        return Queue(target, [t, attacker] { t->Buffs().DistributeBuffs(attacker ? BattleActors{attacker} : BattleActors()); });
    case eEffect::StealBuffsForTeam:
        return Queue(target, [t, team = target.ActorType() == eActorType::PLAYER ? m_game.GetActiveEnemies() : m_game.HeroActors()] {
            t->Buffs().DistributeBuffs(team);
        });
    case eEffect::ResetBoard:
    case eEffect::ShuffleBoard: // reach nobody
    case eEffect::NUM: break;
    }
    Debug::LogErrorFormat("todo: implement eSpecialEffect {}", engine::EnumText(effect.m_effect));
}

void EffectRun::ApplyDamage(BattleActor& target, int amount)
{
    const ActorSpecial::Effect& effect = *m_effect;
    if (const auto* cap = effect.GetModifier(eModifier::CapDamage)) amount = std::min(amount, cap->m_threshold);
    const auto land = [&](BattleActor& receiver, int hp, bool willCounter) {
        m_effects.AddEffect(&target, m_game.DamageToCome(receiver, m_attacker, hp, m_hitType, NORMAL, willCounter));
    };
    if (effect.HasModifier(eModifier::Piercing)) return land(target, m_game.TriggerPreDamage(target, amount, false), false);

    BattleActors receivers;
    m_game.GetDamageReceivers(target, receivers);
    const int share = int(std::ceil(float(amount) / float(receivers.size())));
    const bool isOpponent = m_attacker && m_attacker->ActorType() != target.ActorType();
    const int strikesBack = isOpponent ? m_game.GenerateCounterDamage(target, share, &m_effects) : 0;
    m_counter += strikesBack;
    m_damageDealt += share * int(receivers.size());
    for (const auto& receiver : receivers)
        land(*receiver, m_game.TriggerPreDamage(*receiver, share, true), receiver == &target && strikesBack > 0);
    target.OnAttacked();
}

void EffectRun::ApplyBuff(BattleActor& target, int power)
{
    using enum eActorBuffType;
    const ActorSpecial::Effect& effect = *m_effect;
    const ActorBuffs::Modifiers modifiers(m_effect, &m_effect->m_buffModifiers); // buffs share those of their effect
    const auto apply = [&](BattleActor& receiver, BattleActor* caster) {
        Queue(target, [r = Ref<BattleActor>(&receiver), c = Ref<BattleActor>(caster), modifiers, power, type = effect.m_buff,
                       turns = effect.m_turns, secondary = effect.m_secondaryPower, isPlayerTurn = m_isPlayerTurn] {
            if (r) r->Buffs().ApplyBuff(isPlayerTurn, type, power, turns, secondary, modifiers, c, r);
        });
    };
    const ActorBuffs& buffs = target.Buffs();
    if (ActorBuffs::IsLinkedBuff(effect.m_buff) && !HasAttacker()) return;
    if (ActorBuffs::IsPositiveBuffType(effect.m_buff, false, power)) {
        if (buffs.HasBuff(ImmuneToBuff)) return ShowUnaffected(target, IMMUNE);
    } else if (buffs.HasBuff(ImmuneToDebuff)) {
        return ShowUnaffected(target, IMMUNE);
    } else if (buffs.HasBuff(ReflectDebuff)) {
        ShowUnaffected(target, REFLECT);
        if (HasAttacker()) apply(*m_attacker, &target);
        return;
    } else if (effect.m_buff == Mana && buffs.HasBuff(ImmuneToManaAttack)) {
        return ShowUnaffected(target, IMMUNE);
    }
    apply(target, m_attacker);
}

void EffectRun::ShowUnaffected(BattleActor& target, eAttackStrength why)
{
    --m_previousCount;
    Queue(target, [game = &m_game, t = &target, why] { game->ShowActorStatus(*t, why); });
}
