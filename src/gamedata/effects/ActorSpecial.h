#pragma once
// Special effects: what a hero's or an enemy's special, a car's driver bonus, a battle item or a war buff does, and to whom.
#include "engine/core/Value.h"
#include "foundation/maths/IntRange.h"
#include "gamedata/GameEnums.h"
#include <map>
#include <span>
#include <string>
#include <vector>

class SpecialEffect;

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

        float PowerAsDecimal() const { return float(m_threshold) * 0.01f; }
        bool HasThreshold() const;
        void Serialise(ZT::DictSerialiser& serialiser);
    };

    struct BuffModifier {
        eBuffModifier m_modifier = eBuffModifier::None;
        std::vector<int> m_values; // ready for battle: power gained per hit; turns to restart at; uses left and uses per turn

        bool DoesScaleWithSkillLevel() const { return m_modifier == eBuffModifier::IncreaseWhenHit; }
        void Serialise(ZT::DictSerialiser& serialiser);
    };

    struct Base {
        eSpecialTarget m_target = eSpecialTarget::Enemy;
        eSpecialEffect m_effect = eSpecialEffect::Damage;
        int m_turns = 0; // of the buff that ApplyBuff applies
        eActorBuffType m_buff = eActorBuffType::None;
        std::vector<BuffModifier> m_buffModifiers;
        std::vector<SpecialModifier> m_specialModifiers;

        bool HasModifier(eSpecialModifier kind) const { return GetModifier(kind); }
        const SpecialModifier* GetModifier(eSpecialModifier kind) const; // the first of the kind, if any
        bool HasModifier(eBuffModifier kind) const;
        bool IsAimed() const { return m_target == eSpecialTarget::Enemy || m_target == eSpecialTarget::EnemyAndAdjacent; }
        bool IsSingleTarget() const { return m_target == eSpecialTarget::Enemy || m_target == eSpecialTarget::Self; }
        bool IsConditional() const;
        void Serialise(ZT::DictSerialiser& serialiser);
    };

    // An effect for all levels of a special: between the ends of its ranges.
    struct EffectDefinition : Base {
        ZT::IntRange m_range, m_secondaryRange;

        void Serialise(ZT::DictSerialiser& serialiser);
    };

    using Effect = SpecialEffect;

    static const std::map<eActorBuffType, eElement> g_specialToColour;           // of buffs that count against one colour
    static const std::map<eSpecialModifier, eElement> g_specialModifierToColour; // of "only" and "not" that colour

    static bool TargetsAllies(eSpecialTarget target);
    static int GetNumberOfParams(eSpecialEffect effect); // how many powers it uses
    static int GetNumberOfParams(eActorBuffType buff);
    static int GetValueCountForBuffModifier(eBuffModifier kind); // in a definition
    static bool ShowTotalEffectInSpecial(eActorBuffType buff);   // explained with its power over all turns

    // What the effects do, a line for each, in the player's language.
    static std::string GetSpecialExplanation(std::span<const Effect> effects, const std::string& heroName, bool includeBulletPoints);

private:
    using Values = std::vector<engine::Value>;
    static std::string ExplainBuffs(std::span<const Effect> effects, size_t& index, const std::string& heroName);
    static std::string GetCommonBuffDescription(const Effect& effect, bool& skipPrefix);
    static std::string GetSpecialModifersSuffix(const Effect& effect, Values& values);
    static std::string GetEffectString(eSpecialTarget target, const Effect& effect, const std::string& heroName);
};

// An effect ready for battle.
class SpecialEffect : public ActorSpecial::Base {
public:
    int m_power = 0, m_secondaryPower = 0;
    int ActivationChance = 100; // percent

    SpecialEffect() = default;
    SpecialEffect(ActorSpecial::eSpecialTarget target, ActorSpecial::eSpecialEffect effect, int power, int turns, eActorBuffType buff);
    SpecialEffect(const ActorSpecial::EffectDefinition& definition, int level); // for a special of that level
    float PowerPercentage() const { return float(m_power) / 100; }
    float SecondaryPowerPercentage() const { return float(m_secondaryPower) / 100; }
    bool CanBeCombined(const SpecialEffect& other) const; // into one sentence
    void Serialise(ZT::DictSerialiser& serialiser);

private:
    void PostCreationFixups();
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
