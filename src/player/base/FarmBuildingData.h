#pragma once
// A building that fills by itself until it is full: cash farm, metal farm, scrapyard.
#include "gamedata/base/FarmDefinition.h"
#include "player/base/BuildingData.h"

class FarmBuildingData : public BuildingData {
public:
    using BuildingData::BuildingData;

    eResourceType ResourceType() const;
    const FarmDefinition& GetFarmDefinition() const;
    std::shared_ptr<const FarmDefinition::Level> GetLevelDefinition() const; // none while it is being built
    double FarmStartTime() const { return m_farmStartTime; }                 // since when it fills, by the server's clock

    int GetFarmedAmount() const;                     // below 0 while it is being upgraded
    int GetCollectAmount(double& newFarmTime) const; // as much as can be stored; the rest stays in it
    float GetTimeUntilFull() const;                  // seconds, below 0 once it is full
    void _Collect(double farmTS) { m_farmStartTime = farmTS; }

    void Serialise(ZT::DictSerialiser& serialiser) override;
    void _StartBuildingUpgrade(double upgradeTS) override { m_farmStartTime = upgradeTS; }
    void _FinishUpgrade(double upgradeTS) override
    {
        BuildingData::_FinishUpgrade(upgradeTS);
        m_farmStartTime = upgradeTS;
    }

private:
    double m_farmStartTime = 0;
};
