#include "gamedata/base/StrongholdDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"

void StrongholdDefinition::Level::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("max_buildings", [this](ZT::DictSerialiser& types) {
        for (size_t type = 0; type < m_maxBuildings.size(); ++type)
            types.Serialise(engine::EnumText(eBuildingType(type)), m_maxBuildings[type]);
    });
    serialiser.Serialise("plots", m_plots);
}

void StrongholdDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    BuildingDefinition::Serialise(serialiser);
    serialiser.Serialise("metal_storage", m_metalStorage);
    serialiser.Serialise("cash_storage", m_cashStorage);
    serialiser.Serialise("recruit_storage", m_recruitStorage);
    serialiser.Serialise("cube_storage", m_cubeStorage);
    serialiser.Serialise("levels", m_levels);
}
