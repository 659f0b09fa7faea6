#pragma once
// Special effects: what a hero's or an enemy's special, a car's driver bonus, a battle item or a war buff does, and to whom.
#include "foundation/IntRange.h"
#include "gamedata/GameEnums.h"
#include <vector>

class ActorSpecial {
public:
    enum class eSpecialEffect {
        Damage,
        Heal,
        ReduceMana,
        DispelNegative,
        DispelPositive,
        HealDamageDealt,
        GainMana,
        HealExact,
        DamageExact,
        ShuffleBoard,
        Revive,
        DelayAttack,
        ApplyBuff,
        StealBuffs,
        StealBuffsForTeam,
        StealMana,
        DamagePercentRemainingHealth,
        ResetBoard,
        DispelAll,
        NUM
    };
    enum class eSpecialTarget { // seen from whoever casts it
        Enemy,
        EnemyAndAdjacent,
        AllEnemies,
        Self,
        SelfAndAdjacent,
        AllAllies,
        RedEnemies,
        GreenEnemies,
        BlueEnemies,
        PurpleEnemies,
        YellowEnemies,
        RedAllies,
        GreenAllies,
        BlueAllies,
        PurpleAllies,
        YellowAllies,
        FlankEnemies,
        FlankAllies,
        RandomEnemy,
        RandomAlly,
        OtherAllies
    };
    enum class eSpecialModifier {
        None,
        IfHealthAbove,
        IfHealthBelow,
        IfManaAbove,
        IfManaBelow,
        CancelPreviousEffect,
        RedOnly,
        GreenOnly,
        BlueOnly,
        PurpleOnly,
        YellowOnly,
        MinorEffectToNonTarget,
        DoublePowerIfOneTarget,
        OnlyCastAsAttacker,
        OnlyCastAsDefender,
        Piercing,
        NumTargets,
        NumTargetsNoRepeat,
        ScalePowerByPreviousTargetCount,
        IncreasePowerPerPreviousTarget,
        CapDamage,
        NotRed,
        NotGreen,
        NotBlue,
        NotPurple,
        NotYellow
    };
    enum class eBuffModifier { None, Undispellable, ResetIfHealed, IncreaseWhenHit, ActivationsPerTurn };

    struct SpecialModifier {
        eSpecialModifier m_modifier = eSpecialModifier::None;
        int m_threshold = 0; // a percentage, a count or a limit

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    struct BuffModifier {
        eBuffModifier m_modifier = eBuffModifier::None;
        std::vector<int> m_values; // ready for battle: power gained per hit; turns to restart at; uses left and uses per turn

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    struct Base {
        eSpecialTarget m_target = eSpecialTarget::Enemy;
        eSpecialEffect m_effect = eSpecialEffect::Damage;
        int m_turns = 0; // of the buff that ApplyBuff applies
        eActorBuffType m_buff = eActorBuffType::None;
        std::vector<BuffModifier> m_buffModifiers;
        std::vector<SpecialModifier> m_specialModifiers;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    // An effect for all levels of a special.
    struct EffectDefinition : Base {
        ZT::IntRange m_range, m_secondaryRange;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    // An effect ready for battle.
    class Effect : public Base {
    public:
        int m_power = 0, m_secondaryPower = 0;
        int ActivationChance = 100; // percent

        Effect() = default;
        Effect(eSpecialTarget target, eSpecialEffect effect, int power, int turns, eActorBuffType buff);
        void Serialise(ZT::DictSerialiser& serialiser);

    private:
        void PostCreationFixups();
    };
};

ENUM_NAMES(ActorSpecial::eSpecialEffect, Damage, Heal, ReduceMana, DispelNegative, DispelPositive, HealDamageDealt, GainMana, HealExact,
           DamageExact, ShuffleBoard, Revive, DelayAttack, ApplyBuff, StealBuffs, StealBuffsForTeam, StealMana,
           DamagePercentRemainingHealth, ResetBoard, DispelAll, NUM)
ENUM_NAMES(ActorSpecial::eSpecialTarget, Enemy, EnemyAndAdjacent, AllEnemies, Self, SelfAndAdjacent, AllAllies, RedEnemies, GreenEnemies,
           BlueEnemies, PurpleEnemies, YellowEnemies, RedAllies, GreenAllies, BlueAllies, PurpleAllies, YellowAllies, FlankEnemies,
           FlankAllies, RandomEnemy, RandomAlly, OtherAllies)
ENUM_NAMES(ActorSpecial::eSpecialModifier, None, IfHealthAbove, IfHealthBelow, IfManaAbove, IfManaBelow, CancelPreviousEffect, RedOnly,
           GreenOnly, BlueOnly, PurpleOnly, YellowOnly, MinorEffectToNonTarget, DoublePowerIfOneTarget, OnlyCastAsAttacker,
           OnlyCastAsDefender, Piercing, NumTargets, NumTargetsNoRepeat, ScalePowerByPreviousTargetCount, IncreasePowerPerPreviousTarget,
           CapDamage, NotRed, NotGreen, NotBlue, NotPurple, NotYellow)
ENUM_NAMES(ActorSpecial::eBuffModifier, None, Undispellable, ResetIfHealed, IncreaseWhenHit, ActivationsPerTurn)
