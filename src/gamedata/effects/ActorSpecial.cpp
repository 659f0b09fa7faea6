#include "gamedata/effects/ActorSpecial.h"
#include "foundation/DictSerialiser.h"
#include <algorithm>

void ActorSpecial::SpecialModifier::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("modifier", m_modifier);
    serialiser.Serialise("threshold", m_threshold);
}

void ActorSpecial::BuffModifier::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("modifier", m_modifier);
    if (serialiser.IsReading() || !m_values.empty()) serialiser.Serialise("values", m_values);
}

void ActorSpecial::Base::Serialise(ZT::DictSerialiser& serialiser)
{
    const bool isReading = serialiser.IsReading();
    serialiser.Serialise("target", m_target);
    serialiser.Serialise("effect", m_effect);
    if (isReading || m_effect == eSpecialEffect::ApplyBuff) {
        serialiser.Serialise("turns", m_turns);
        serialiser.Serialise("buff", m_buff);
        if (isReading || !m_buffModifiers.empty()) serialiser.Serialise("buff_modifiers", m_buffModifiers);
    }
    if (isReading || !m_specialModifiers.empty()) serialiser.Serialise("special_modifiers", m_specialModifiers);
}

void ActorSpecial::EffectDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    Base::Serialise(serialiser);
    serialiser.Serialise("range", m_range);
    serialiser.Serialise("secondary_range", m_secondaryRange);
}

ActorSpecial::Effect::Effect(eSpecialTarget target, eSpecialEffect effect, int power, int turns, eActorBuffType buff)
    : Base{target, effect, turns, buff, {}, {}}, m_power(power)
{
    PostCreationFixups();
}

void ActorSpecial::Effect::Serialise(ZT::DictSerialiser& serialiser)
{
    Base::Serialise(serialiser);
    serialiser.Serialise("power", m_power);
    serialiser.Serialise("secondary_power", m_secondaryPower);
    if (serialiser.IsReading()) PostCreationFixups();
}

void ActorSpecial::Effect::PostCreationFixups()
{
    // An effect that was written has its limit already.
    const bool isLimited = std::ranges::any_of(
        m_buffModifiers, [](const BuffModifier& modifier) { return modifier.m_modifier == eBuffModifier::ActivationsPerTurn; });
    if (m_buff == eActorBuffType::GainManaForCounterAttack && !isLimited)
        m_buffModifiers.push_back({eBuffModifier::ActivationsPerTurn, {m_secondaryPower}});

    for (BuffModifier& modifier : m_buffModifiers) {
        if (modifier.m_modifier == eBuffModifier::ResetIfHealed) modifier.m_values = {m_turns};
        if (modifier.m_modifier == eBuffModifier::ActivationsPerTurn)
            modifier.m_values = {modifier.m_values.at(0), modifier.m_values.at(0)};
    }
}
