#include "gamedata/base/StoreDefinition.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictSerialiser.h"

void StoreDefinition::Level::Serialise(ZT::DictSerialiser& serialiser) { serialiser.Serialise("capacity", m_capacity); }

void StoreDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    BuildingDefinition::Serialise(serialiser);
    serialiser.Serialise("resource_type", m_resourceType);
    serialiser.Serialise("levels", m_levels);
    if (serialiser.IsWriting()) return;
    switch (m_resourceType) {
    case eResourceType::cash: m_buildingType = eBuildingType::cash_store; break;
    case eResourceType::metal: m_buildingType = eBuildingType::metal_store; break;
    case eResourceType::recruits: m_buildingType = eBuildingType::recruits_store; break;
    default: Debug::LogErrorFormat("Unknown storage building resource={}", engine::EnumText(m_resourceType));
    }
}
