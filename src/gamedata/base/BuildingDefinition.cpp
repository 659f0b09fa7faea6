#include "gamedata/base/BuildingDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"

void BuildingDefinition::Upgrade::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("cost", m_cost);
    serialiser.Serialise("time", m_upgradeTime);
    serialiser.Serialise("stronghold_level", m_strongholdLevel);
}

void BuildingDefinition::Serialise(ZT::DictSerialiser& serialiser) { serialiser.Serialise("upgrades", m_upgrades); }
