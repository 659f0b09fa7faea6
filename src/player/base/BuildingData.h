#pragma once
// One building of the base. Its kind says what it is good for: farms fill, camps and forges make things, all others are there.
#include "gamedata/base/BuildingDefinition.h"
#include "gamedata/GameEnums.h"
#include <memory>

namespace ZT {
class DictSerialiser;
}

class BuildingData {
public:
    BuildingData() = default;
    BuildingData(const BuildingDefinition& def, int buildingIndex, int plotIndex)
        : m_buildingIndex(buildingIndex), m_level(-1), m_plotIndex(plotIndex), m_buildingType(def.GetBuildingType())
    {
    }
    virtual ~BuildingData() = default;
    void Init(int buildingIndex, eBuildingType type) { m_buildingIndex = buildingIndex, m_buildingType = type; }

    int BuildingIndex() const { return m_buildingIndex; } // among those of its type
    int PlotIndex() const { return m_plotIndex; }
    int Level() const { return m_level; } // -1 while it is being built
    eBuildingType BuildingType() const { return m_buildingType; }
    bool IsBuilt() const { return m_level >= 0; }

    const BuildingDefinition& GetDefinition() const;
    const BuildingDefinition::Upgrade& GetUpgradeDefinition() const; // of the next step; throws for a fully upgraded one
    bool IsMaxUpgraded() const { return m_level >= GetDefinition().MaxLevel(); }

    virtual void Serialise(ZT::DictSerialiser& serialiser);
    virtual void _StartBuildingUpgrade(double upgradeTS) { (void)upgradeTS; } // the time at which it will be finished
    virtual void _FinishUpgrade(double upgradeTS)
    {
        (void)upgradeTS;
        ++m_level;
    }
    virtual bool CanUpgrade() const { return true; }
    void LogUpgrade(int skipCost, float skipTime, bool skipped) const; // gems and the seconds that they saved

private:
    int m_buildingIndex = 0, m_level = 0, m_plotIndex = 0;
    eBuildingType m_buildingType = eBuildingType::stronghold;
};
