#include "gamedata/base/ResearchCraftingBuildingDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"

void ResearchableProductionLevel::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("research_cost", m_researchCost);
    serialiser.Serialise("research_time", m_researchTime);
}
