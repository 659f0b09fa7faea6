// How special effects are explained to the player. The texts of each language decide the wording; their keys are put together here.
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include "gamedata/effects/ActorSpecial.h"
#include "gamedata/effects/SpecialKinds.h"

using engine::EnumText, ZT::Localization;
using enum ActorSpecial::eSpecialModifier;

static constexpr std::string_view BULLET = "•\u00A0";

static std::string SignedPercent(int power, bool isDelta = true) { return fmt::format("{}{}%", isDelta && power > 0 ? "+" : "", power); }

static std::string SpecialModText(ActorSpecial::eSpecialModifier modifier)
{
    return Localization::Get("TEXT_SpecialMod_" + EnumText(modifier));
}

std::string ActorSpecial::GetSpecialExplanation(std::span<const Effect> effects, const std::string& heroName, bool includeBulletPoints)
{
    std::string text;
    for (size_t i = 0; i < effects.size(); ++i) {
        const Effect& effect = effects[i];
        if (i > 0) text += "\n";
        if (includeBulletPoints) text += BULLET;
        if (effect.ActivationChance != 100) text += Localization::Format("TEXT_XChanceToActivate", effect.ActivationChance) + " ";
        for (const SpecialModifier& modifier : effect.m_specialModifiers)
            if (modifier.m_modifier == OnlyCastAsAttacker || modifier.m_modifier == OnlyCastAsDefender)
                text += SpecialModText(modifier.m_modifier) + " ";

        if (effect.m_effect == eSpecialEffect::ApplyBuff)
            text += ExplainBuffs(effects, i, heroName);
        else
            text += GetEffectString(effect.m_target, effect, heroName);

        for (const SpecialModifier& modifier : effect.m_specialModifiers)
            if (modifier.m_modifier == Piercing) text += SpecialModText(Piercing);
    }
    return text;
}

// A sentence may have a wording of its own for a single turn.
static std::string ForTurns(const std::string& key, const std::string& suffix, int turns)
{
    const std::string oneTurn = key + "_OneTurn" + suffix;
    return turns == 1 && Localization::Exists(oneTurn) ? oneTurn : key + suffix;
}

// Buffs that go together are told in one sentence; the index moves on to the last of them.
std::string ActorSpecial::ExplainBuffs(std::span<const Effect> effects, size_t& index, const std::string& heroName)
{
    const Effect& effect = effects[index];
    const std::string target = EnumText(effect.m_target);
    std::string text;
    bool skipPrefix = false;
    const std::string common = GetCommonBuffDescription(effect, skipPrefix);
    if (common.empty()) {
        const int power = effect.m_power * (ShowTotalEffectInSpecial(effect.m_buff) ? effect.m_turns : 1);
        Values values{heroName, power, effect.m_secondaryPower, effect.m_turns};
        const std::string key = fmt::format("TEXT_SpecialEffect_ApplyBuff_{}_{}", EnumText(effect.m_buff), target);
        const std::string suffix = GetSpecialModifersSuffix(effect, values);
        text = Localization::Format(ForTurns(key, suffix, effect.m_turns), values);
    } else {
        Values values{heroName, common};
        int count = 1;
        for (; index + 1 < effects.size() && effect.CanBeCombined(effects[index + 1]); ++index, ++count) {
            const std::string next = GetCommonBuffDescription(effects[index + 1], skipPrefix);
            if (next.empty()) break;
            values.push_back(next);
        }
        values.push_back(effect.m_turns);
        std::string suffix = GetSpecialModifersSuffix(effect, values);
        if (count > 1) suffix += fmt::format("_{}", count);
        text = Localization::Format(ForTurns("TEXT_SpecialEffect_CommonBuffX_" + target, suffix, effect.m_turns), values);
    }

    for (const BuffModifier& modifier : effect.m_buffModifiers) {
        const std::string name = EnumText(modifier.m_modifier);
        switch (modifier.m_modifier) {
        case eBuffModifier::Undispellable:
        case eBuffModifier::ResetIfHealed: text += " " + Localization::Get("TEXT_SpecialBuffMod_" + name); break;
        case eBuffModifier::IncreaseWhenHit:
        case eBuffModifier::ActivationsPerTurn: break;
        default: Debug::LogErrorFormat("Don't know how to display buff modifier {}", name);
        }
    }
    return text;
}

// Short wordings such as "+20% attack" that fit into a common sentence; empty for buffs that need one of their own.
std::string ActorSpecial::GetCommonBuffDescription(const Effect& effect, bool& skipPrefix)
{
    using enum eActorBuffType;
    const eActorBuffType buff = effect.m_buff;
    const std::string suffix = skipPrefix ? "_NoPrefix" : effect.IsSingleTarget() ? "_SingleTarget" : "";
    skipPrefix = true;

    const std::string power = SignedPercent(effect.m_power, buff != CounterAttack);
    std::string text;
    switch (buff) {
    case CounterAttack:
    case ShareDamage:
    case Silence: skipPrefix = false; [[fallthrough]];
    case Attack:
    case Defence:
    case Mana:
    case Accuracy:
    case Healing:
    case Dodge: text = Localization::Format(fmt::format("TEXT_SpecialBuff_{}{}", EnumText(buff), suffix), power); break;
    default:
        const auto colour = g_specialToColour.find(buff);
        if (colour == g_specialToColour.end()) return {};
        const char* name = buff < DefenceRed ? "AttackVersusY" : "DefenceVersusY";
        text = Localization::Format(fmt::format("TEXT_SpecialBuff_{}{}", name, suffix), power,
                                    Localization::Get(fmt::format("TEXT_Colour_{}_Plural", EnumText(colour->second))));
    }
    for (const BuffModifier& modifier : effect.m_buffModifiers)
        if (modifier.m_modifier == eBuffModifier::IncreaseWhenHit)
            text += Localization::Format("TEXT_SpecialBuffMod_IncreaseWhenHit", SignedPercent(modifier.m_values.at(0)));
    return text;
}

std::string ActorSpecial::GetSpecialModifersSuffix(const Effect& effect, Values& values)
{
    std::string suffix;
    for (const SpecialModifier& modifier : effect.m_specialModifiers) {
        const eSpecialModifier kind = modifier.m_modifier;
        const auto colour = g_specialModifierToColour.find(kind);
        if (kind == OnlyCastAsAttacker || kind == OnlyCastAsDefender || kind == Piercing) continue; // they have texts of their own
        if (colour == g_specialModifierToColour.end()) {
            suffix += "_" + EnumText(kind);
            values.push_back(modifier.m_threshold);
        } else {
            suffix += kind < NotRed ? "_ColourOnly" : "_NotColour";
            values.push_back(
                Localization::Get(fmt::format("TEXT_Colour_{}{}", EnumText(colour->second), effect.IsSingleTarget() ? "" : "_Plural")));
        }
    }
    return suffix;
}

std::string ActorSpecial::GetEffectString(eSpecialTarget target, const Effect& effect, const std::string& heroName)
{
    Values values{heroName, effect.m_power, effect.m_secondaryPower};
    const std::string suffix = GetSpecialModifersSuffix(effect, values);
    const std::string key = fmt::format("TEXT_SpecialEffect_{}_{}{}", EnumText(effect.m_effect), EnumText(target), suffix);
    return Localization::Format(Localization::Newest(key), values);
}
