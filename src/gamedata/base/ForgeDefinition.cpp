#include "gamedata/base/ForgeDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"

void ForgeDefinition::Level::Serialise(ZT::DictSerialiser& serialiser)
{
    ResearchableProductionLevel::Serialise(serialiser);
    serialiser.Serialise("crafting_cost", m_trainingCost);
    serialiser.Serialise("crafting_time", m_trainingTime);
    serialiser.Serialise("crafted_item", m_craftedItem);
}

void ForgeDefinition::OtherLevel::Serialise(ZT::DictSerialiser& serialiser)
{
    Level::Serialise(serialiser);
    serialiser.Serialise("training_level", TrainingLevel);
}

void ForgeDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    ResearchCraftingBuildingDefinition::Serialise(serialiser);
    serialiser.Serialise("levels", m_levels);
    for (int index = 0; index < GetLevelCount(); ++index) m_levels[size_t(index)]->TrainingLevel = index;
    serialiser.Serialise("other_items", m_otherItems);
    serialiser.Serialise("max_crafting_cap", m_maxCraftingCap);
}

std::shared_ptr<const ResearchableProductionLevel> ForgeDefinition::GetLevel(int index) const
{
    if (index < GetLevelCount()) return m_levels.at(size_t(index));
    return FindRow(m_otherItems, &OtherLevel::TrainingLevel, index);
}
