#pragma once
// Crafts items. The screens call it the Tech Lab.
#include "gamedata/base/ResearchCraftingBuildingDefinition.h"

class ForgeDefinition : public ResearchCraftingBuildingDefinition {
public:
    class Level : public ResearchableProductionLevel {
    public:
        eResourceType m_craftedItem = eResourceType::NUM;

        eResearchType ResearchType() const override { return eResearchType::Crafting; }
        void Serialise(ZT::DictSerialiser& serialiser) override;
    };
    // An item that every forge can craft; its number lies beyond those of the levels.
    class OtherLevel : public Level {
    public:
        int MinBuildingLevel() const override { return 0; }
        void Serialise(ZT::DictSerialiser& serialiser) override;
    };
    std::vector<std::shared_ptr<Level>> m_levels;
    Rows<OtherLevel> m_otherItems;
    std::vector<int> m_maxCraftingCap; // by the building's level: how many items may wait to be crafted

    eBuildingType GetBuildingType() const override { return eBuildingType::forge; }
    std::shared_ptr<const ResearchableProductionLevel> GetLevel(int index) const override; // by number; none when nothing has it
    int GetLevelCount() const override { return int(m_levels.size()); }                    // without the other items
    void Serialise(ZT::DictSerialiser& serialiser) override;
};
