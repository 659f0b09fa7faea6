#include "gamedata/base/TrainingCampDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"

void TrainingCampDefinition::Level::Serialise(ZT::DictSerialiser& serialiser)
{
    ResearchableProductionLevel::Serialise(serialiser);
    serialiser.Serialise("training_cost", m_trainingCost);
    serialiser.Serialise("training_time", m_trainingTime);
    serialiser.Serialise("hero_icon", m_heroIcon);
}

void TrainingCampDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    ResearchCraftingBuildingDefinition::Serialise(serialiser);
    serialiser.Serialise("levels", m_levels);
    for (int index = 0; index < GetLevelCount(); ++index) m_levels[size_t(index)]->TrainingLevel = index;
}
