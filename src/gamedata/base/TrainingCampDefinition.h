#pragma once
// Trains heroes.
#include "gamedata/base/ResearchCraftingBuildingDefinition.h"

class TrainingCampDefinition : public ResearchCraftingBuildingDefinition {
public:
    class Level : public ResearchableProductionLevel {
    public:
        std::string m_heroIcon; // of the hero that it trains

        eResearchType ResearchType() const override { return eResearchType::Training; }
        void Serialise(ZT::DictSerialiser& serialiser) override;
    };
    std::vector<std::shared_ptr<Level>> m_levels;

    eBuildingType GetBuildingType() const override { return eBuildingType::training_camp; }
    std::shared_ptr<const ResearchableProductionLevel> GetLevel(int index) const override { return m_levels.at(size_t(index)); }
    int GetLevelCount() const override { return int(m_levels.size()); }
    void Serialise(ZT::DictSerialiser& serialiser) override;
};
