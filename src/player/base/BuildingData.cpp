#include "player/base/BuildingData.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "gamedata/base/BaseParams.h"
#include "player/SoundNumbers.h"
#include "report/Analytics.h"

const BuildingDefinition& BuildingData::GetDefinition() const { return BaseParams::Instance()->GetBuildingDefinition(m_buildingType); }
const BuildingDefinition::Upgrade& BuildingData::GetUpgradeDefinition() const
{
    return *GetDefinition().m_upgrades.at(size_t(m_level + 1));
}

void BuildingData::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("plot", m_plotIndex);
    SerialiseWithin(serialiser, "level", m_level, -1, GetDefinition().MaxLevel()); // whatever other tables had
}

void BuildingData::LogUpgrade(int skipCost, float skipTime, bool skipped) const
{
    Analytics::Log("building_upgrade", engine::Value::NewObject({{"building_name", engine::EnumText(m_buildingType)},
                                                                 {"building_level", m_level + 1},
                                                                 {"building_index", m_buildingIndex},
                                                                 {"plot_index", m_plotIndex},
                                                                 {"skipped", skipped},
                                                                 {"skip_cost", skipCost},
                                                                 {"skip_currency", "gems"},
                                                                 {"skip_time", int(std::ceil(skipTime))}}));
}
