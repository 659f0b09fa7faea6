#include "gamedata/heroes/CarLevelDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"

void CarLevelDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("rarity", m_rarity);
    serialiser.Serialise("level_costs", m_levelCosts);
    serialiser.Serialise("salvage_loot_def", m_salvageLootDef);
    serialiser.Serialise("salvage_cubes", m_salvageCubesPerLevel);
    serialiser.Serialise("unlock_levels", m_unlockLevels);
    serialiser.Serialise("slot_components", m_slotComponents);
    serialiser.Serialise("slot_component_counts", m_slotComponentCount);
}
