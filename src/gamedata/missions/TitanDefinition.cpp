#include "gamedata/missions/TitanDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"

void TitanDefinition::MinionBuff::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("type", m_type);
    serialiser.Serialise("amount", m_amount);
}

void TitanDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    Mission::Serialise(serialiser);
    serialiser.Serialise("mode", m_mode);
    serialiser.Serialise("difficulty", m_difficulty);
    serialiser.Serialise("total_health", m_totalHealth);
    serialiser.Serialise("buffs", m_minionBuffs);
    serialiser.Serialise("disabled", m_disabled);
}
