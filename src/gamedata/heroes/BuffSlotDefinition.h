#pragma once
// A slot of a car: the component that it takes, and what that improves.
#include "gamedata/effects/ActorSpecial.h"
#include "gamedata/heroes/CarDefinition.h"

struct BuffSlotDefinition {
    eResourceType m_componentId = {};
    eCarBuffType m_buffType = eCarBuffType::Attack;
    int m_numComsRequired = 0;
    int m_statScale = 0; // percent
    int m_power = 0;
    ActorSpecial::Effect m_specialEffect; // only of the type SpecialEffect
    int m_chance = 0;                     // percent, of the special effect

    float StatAsDecimal() const { return float(m_statScale) * 0.01f; }
    std::string GetSpecialDescription() const;
    void Serialise(ZT::DictSerialiser& serialiser);
};
