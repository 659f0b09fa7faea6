#pragma once
// Special effects: what a hero's or an enemy's special, a car's driver bonus, a battle item or a war buff does, and to whom.
#include "engine/core/Value.h"
#include "foundation/maths/IntRange.h"
#include "gamedata/GameEnums.h"
#include <map>
#include <span>
#include <string>
#include <vector>

// What they can be stands in SpecialKinds.h; who names one includes it.
enum class eSpecialEffect;
enum class eSpecialTarget;
enum class eSpecialModifier;
enum class eBuffModifier;
class SpecialEffect;

class ActorSpecial {
public:
    using eSpecialEffect = ::eSpecialEffect;
    using eSpecialTarget = ::eSpecialTarget;
    using eSpecialModifier = ::eSpecialModifier;
    using eBuffModifier = ::eBuffModifier;

    struct SpecialModifier {
        eSpecialModifier m_modifier{};
        int m_threshold = 0; // a percentage, a count or a limit

        float PowerAsDecimal() const { return float(m_threshold) * 0.01f; }
        bool HasThreshold() const;
        void Serialise(ZT::DictSerialiser& serialiser);
    };

    struct BuffModifier {
        eBuffModifier m_modifier{};
        std::vector<int> m_values; // ready for battle: power gained per hit; turns to restart at; uses left and uses per turn

        bool DoesScaleWithSkillLevel() const;
        void Serialise(ZT::DictSerialiser& serialiser);
    };

    struct Base {
        eSpecialTarget m_target{};
        eSpecialEffect m_effect{};
        int m_turns = 0; // of the buff that ApplyBuff applies
        eActorBuffType m_buff = eActorBuffType::None;
        std::vector<BuffModifier> m_buffModifiers;
        std::vector<SpecialModifier> m_specialModifiers;

        bool HasModifier(eSpecialModifier kind) const { return GetModifier(kind); }
        const SpecialModifier* GetModifier(eSpecialModifier kind) const; // the first of the kind, if any
        bool HasModifier(eBuffModifier kind) const;
        bool IsAimed() const; // at one enemy, whom the player can choose
        bool IsSingleTarget() const;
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
