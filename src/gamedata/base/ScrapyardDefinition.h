#pragma once
// Makes cubes out of scrap, stores them, and sets how far cars can be upgraded.
#include "gamedata/base/FarmDefinition.h"

class ScrapyardDefinition : public FarmDefinition {
public:
    struct ScrapyardLevel : Level {
        int m_storage = 0;     // for cubes
        int m_maxCarLevel = 0; // cars below it can be upgraded

        void Serialise(ZT::DictSerialiser& serialiser) override;
    };
    Rows<ScrapyardLevel> m_levels;
    int m_carBuffUnlockLevel = 0;

    eBuildingType GetBuildingType() const override { return eBuildingType::scrapyard; }
    std::shared_ptr<const Level> GetLevel(int level) const override;
    void Serialise(ZT::DictSerialiser& serialiser) override;
};
