#include "player/base/BuildingData.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/base/BaseParams.h"
#include "player/SoundNumbers.h"

const BuildingDefinition& BuildingData::GetDefinition() const { return BaseParams::Instance()->GetBuildingDefinition(m_buildingType); }
const BuildingDefinition::Upgrade& BuildingData::GetUpgradeDefinition() const
{
    return *GetDefinition().m_upgrades.at(size_t(m_level + 1));
}

void BuildingData::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("plot", m_plotIndex);
    SerialiseWithin(serialiser, "level", m_level, -1, MOST_LEVELS);
}
