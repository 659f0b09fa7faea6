#include "player/base/BuilderData.h"
#include "foundation/maths/MathUtils.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "player/base/BuildingData.h"
#include "server/ServerTime.h"

float BuilderData::GetUpgradeProgress(const BuildingData& building) const
{
    if (building.IsMaxUpgraded()) return 1;
    return ZT::MathUtils::InverseLerp(float(building.GetUpgradeDefinition().m_upgradeTime), 0,
                                      float(m_finishTS - ServerTime::GetCurrentTimeInSeconds()));
}

void BuilderData::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("ts", m_finishTS);
    serialiser.Serialise("type", m_buildingType);
    serialiser.Serialise("index", m_buildingIndex);
}
