#pragma once
// Somebody at work on a building, until the time at which it is finished.
#include "gamedata/GameEnums.h"

namespace ZT {
class DictSerialiser;
}
class BuildingData;

class BuilderData {
public:
    BuilderData() = default;
    BuilderData(eBuildingType type, int index, double finishTS) : m_buildingType(type), m_buildingIndex(index), m_finishTS(finishTS) {}
    eBuildingType BuildingType() const { return m_buildingType; }
    int BuildingIndex() const { return m_buildingIndex; }
    double FinishTime() const { return m_finishTS; }
    float GetUpgradeProgress(const BuildingData& building) const; // 0 to 1
    void _ReduceBuildTime(float seconds) { m_finishTS -= double(seconds); }
    void Serialise(ZT::DictSerialiser& serialiser);

private:
    eBuildingType m_buildingType = eBuildingType::stronghold;
    int m_buildingIndex = 0;
    double m_finishTS = 0;
};
