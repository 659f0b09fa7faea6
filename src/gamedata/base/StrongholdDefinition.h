#pragma once
// The heart of the base: how much can be stored without any other building, and what may be built at each of its levels.
#include "gamedata/base/BuildingDefinition.h"
#include <array>

class StrongholdDefinition : public BuildingDefinition {
public:
    struct Level {
        std::array<int, size_t(eBuildingType::NUM)> m_maxBuildings{}; // of each type
        int m_plots = 0;

        void Serialise(ZT::DictSerialiser& serialiser);
    };
    int m_metalStorage = 0, m_cashStorage = 0, m_recruitStorage = 0, m_cubeStorage = 0;
    Rows<Level> m_levels;

    eBuildingType GetBuildingType() const override { return eBuildingType::stronghold; }
    void Serialise(ZT::DictSerialiser& serialiser) override;
};
