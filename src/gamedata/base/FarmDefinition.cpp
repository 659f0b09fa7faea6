#include "gamedata/base/FarmDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"

void FarmDefinition::Level::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("farm_rate", m_farmRate);
    serialiser.Serialise("capacity", m_capacity);
}

eBuildingType FarmDefinition::GetBuildingType() const
{
    return m_resourceType == eResourceType::cash ? eBuildingType::cash_farm : eBuildingType::metal_farm;
}

void FarmDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    BuildingDefinition::Serialise(serialiser);
    serialiser.Serialise("resource_type", m_resourceType);
}

std::shared_ptr<const FarmDefinition::Level> PureFarmDefinition::GetLevel(int level) const
{
    return level < 0 ? nullptr : m_levels.at(size_t(level));
}

void PureFarmDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    FarmDefinition::Serialise(serialiser);
    serialiser.Serialise("levels", m_levels);
}
