#pragma once
// Makes heroes or items one after the other, each kind once it is researched: the training camp and the forge.
#include "gamedata/base/BuildingDefinition.h"

// One kind of thing that such a building can make.
class ResearchableProductionLevel {
public:
    ResourceCollection m_researchCost;
    int m_researchTime = 0;            // seconds
    ResourceCollection m_trainingCost; // of making one
    int m_trainingTime = 0;
    int TrainingLevel = 0; // its number: its place in the list of levels

    virtual ~ResearchableProductionLevel() = default;
    virtual int MinBuildingLevel() const { return TrainingLevel; } // the building's; also its bit among what is researched
    virtual eResearchType ResearchType() const = 0;
    virtual void Serialise(ZT::DictSerialiser& serialiser);
};

class ResearchCraftingBuildingDefinition : public BuildingDefinition {
public:
    virtual std::shared_ptr<const ResearchableProductionLevel> GetLevel(int index) const = 0;
    virtual int GetLevelCount() const = 0;
};
