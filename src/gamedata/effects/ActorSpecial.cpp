#include "gamedata/effects/ActorSpecial.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/effects/SpecialKinds.h"
#include "gamedata/heroes/LevelingParams.h"
#include <algorithm>

using enum eSpecialModifier;

template <class E> static std::map<E, eElement> FiveColoursFrom(std::initializer_list<E> reds)
{
    std::map<E, eElement> colours;
    for (E red : reds)
        for (int colour = 0; colour < int(eElement::NUM); ++colour) colours[E(int(red) + colour)] = eElement(colour);
    return colours;
}
const std::map<eActorBuffType, eElement> ActorSpecial::g_specialToColour =
    FiveColoursFrom({eActorBuffType::AttackRed, eActorBuffType::DefenceRed});
const std::map<ActorSpecial::eSpecialModifier, eElement> ActorSpecial::g_specialModifierToColour = FiveColoursFrom({RedOnly, NotRed});

bool ActorSpecial::TargetsAllies(eSpecialTarget target)
{
    using enum eSpecialTarget;
    switch (target) {
    case Self:
    case SelfAndAdjacent:
    case AllAllies:
    case RedAllies:
    case GreenAllies:
    case BlueAllies:
    case PurpleAllies:
    case YellowAllies:
    case FlankAllies:
    case RandomAlly:
    case OtherAllies: return true;
    default: return false;
    }
}

int ActorSpecial::GetNumberOfParams(eSpecialEffect effect)
{
    using enum eSpecialEffect;
    switch (effect) {
    case DispelNegative:
    case DispelPositive:
    case ShuffleBoard:
    case StealBuffs:
    case StealBuffsForTeam:
    case ResetBoard:
    case DispelAll: return 0;
    default: return 1;
    }
}

int ActorSpecial::GetNumberOfParams(eActorBuffType buff)
{
    using enum eActorBuffType;
    switch (buff) {
    case ShareDamage:
    case Silence:
    case Taunt:
    case ImmuneToBuff:
    case ImmuneToDebuff:
    case ImmuneToManaAttack:
    case ReflectDebuff:
    case ChangeColour: return 0;
    case InaccurateAttack:
    case GainManaForCounterAttack: return 2;
    default: return 1;
    }
}

int ActorSpecial::GetValueCountForBuffModifier(eBuffModifier kind)
{
    if (kind == eBuffModifier::IncreaseWhenHit) return 2; // at the lowest and at the highest level
    return kind == eBuffModifier::ActivationsPerTurn ? 1 : 0;
}

bool ActorSpecial::ShowTotalEffectInSpecial(eActorBuffType buff)
{
    using enum eActorBuffType;
    return buff == Poison || buff == Burning || buff == HealPerTurn || buff == HealExactPerTurn;
}

bool ActorSpecial::SpecialModifier::HasThreshold() const
{
    switch (m_modifier) {
    case IfHealthAbove:
    case IfHealthBelow:
    case IfManaAbove:
    case IfManaBelow:
    case NumTargets:
    case NumTargetsNoRepeat:
    case IncreasePowerPerPreviousTarget:
    case CapDamage: return true;
    default: return false;
    }
}

const ActorSpecial::SpecialModifier* ActorSpecial::Base::GetModifier(eSpecialModifier kind) const
{
    const auto found = std::ranges::find(m_specialModifiers, kind, &SpecialModifier::m_modifier);
    return found == m_specialModifiers.end() ? nullptr : &*found;
}

bool ActorSpecial::Base::HasModifier(eBuffModifier kind) const
{
    return std::ranges::find(m_buffModifiers, kind, &BuffModifier::m_modifier) != m_buffModifiers.end();
}

bool ActorSpecial::Base::IsAimed() const { return m_target == eSpecialTarget::Enemy || m_target == eSpecialTarget::EnemyAndAdjacent; }
bool ActorSpecial::Base::IsSingleTarget() const { return m_target == eSpecialTarget::Enemy || m_target == eSpecialTarget::Self; }
bool ActorSpecial::BuffModifier::DoesScaleWithSkillLevel() const { return m_modifier == eBuffModifier::IncreaseWhenHit; }

bool ActorSpecial::Base::IsConditional() const
{
    return HasModifier(IfHealthAbove) || HasModifier(IfHealthBelow) || HasModifier(IfManaAbove) || HasModifier(IfManaBelow);
}

void ActorSpecial::SpecialModifier::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("modifier", m_modifier);
    serialiser.Serialise("threshold", m_threshold);
}

void ActorSpecial::BuffModifier::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("modifier", m_modifier);
    serialiser.SerialiseIf(!m_values.empty(), "values", m_values);
}

void ActorSpecial::Base::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("target", m_target);
    serialiser.Serialise("effect", m_effect);
    if (serialiser.IsReading() || m_effect == eSpecialEffect::ApplyBuff) {
        serialiser.Serialise("turns", m_turns);
        serialiser.Serialise("buff", m_buff);
        serialiser.SerialiseIf(!m_buffModifiers.empty(), "buff_modifiers", m_buffModifiers);
    }
    serialiser.SerialiseIf(!m_specialModifiers.empty(), "special_modifiers", m_specialModifiers);
}

void ActorSpecial::EffectDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    Base::Serialise(serialiser);
    serialiser.Serialise("range", m_range);
    serialiser.Serialise("secondary_range", m_secondaryRange);
}

using BuffModifier = ActorSpecial::BuffModifier;

SpecialEffect::SpecialEffect(ActorSpecial::eSpecialTarget target, eSpecialEffect effect, int power, int turns, eActorBuffType buff)
    : Base{target, effect, turns, buff, {}, {}}, m_power(power)
{
    PostCreationFixups();
}

SpecialEffect::SpecialEffect(const ActorSpecial::EffectDefinition& definition, int level) : Base(definition)
{
    const auto atLevel = [level, top = LevelingParams::Instance()->m_maxSpecialSkill](const ZT::IntRange& range) {
        return range.GetValue(float(level), float(top));
    };
    m_power = atLevel(definition.m_range);
    m_secondaryPower = atLevel(definition.m_secondaryRange);
    for (BuffModifier& modifier : m_buffModifiers)
        if (modifier.DoesScaleWithSkillLevel()) modifier.m_values = {atLevel({modifier.m_values.at(0), modifier.m_values.at(1)})};
    PostCreationFixups();
}

bool SpecialEffect::CanBeCombined(const SpecialEffect& other) const
{
    const auto agree = [&](eBuffModifier kind) { return HasModifier(kind) == other.HasModifier(kind); };
    return m_effect == eSpecialEffect::ApplyBuff && other.m_effect == eSpecialEffect::ApplyBuff && m_target == other.m_target &&
           m_turns == other.m_turns && m_specialModifiers.size() == other.m_specialModifiers.size() &&
           agree(eBuffModifier::ResetIfHealed) && agree(eBuffModifier::Undispellable);
}

void SpecialEffect::Serialise(ZT::DictSerialiser& serialiser)
{
    Base::Serialise(serialiser);
    serialiser.Serialise("power", m_power);
    serialiser.Serialise("secondary_power", m_secondaryPower);
    if (serialiser.IsReading()) PostCreationFixups();
}

void SpecialEffect::PostCreationFixups()
{
    // An effect that was written has its limit already.
    if (m_buff == eActorBuffType::GainManaForCounterAttack && !HasModifier(eBuffModifier::ActivationsPerTurn))
        m_buffModifiers.push_back({eBuffModifier::ActivationsPerTurn, {m_secondaryPower}});

    for (BuffModifier& modifier : m_buffModifiers) {
        if (modifier.m_modifier == eBuffModifier::ResetIfHealed) modifier.m_values = {m_turns};
        if (modifier.m_modifier == eBuffModifier::ActivationsPerTurn)
            modifier.m_values = {modifier.m_values.at(0), modifier.m_values.at(0)};
    }
}
