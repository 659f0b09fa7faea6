#pragma once
// Gives room for more cash, metal or recruits.
#include "gamedata/base/BuildingDefinition.h"

class StoreDefinition : public BuildingDefinition {
public:
    struct Level {
        int m_capacity = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    eResourceType m_resourceType = eResourceType::NUM;
    Rows<Level> m_levels;

    eBuildingType GetBuildingType() const override { return m_buildingType; }
    void Serialise(ZT::DictSerialiser& serialiser) override;

private:
    eBuildingType m_buildingType = eBuildingType::NUM; // follows from the resource
};
