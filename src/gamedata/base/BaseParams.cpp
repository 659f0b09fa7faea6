#include "gamedata/base/BaseParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void BaseParams::SpecialPlot::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("plot_index", m_plotIndex);
    serialiser.Serialise("building_type", m_buildingType);
}

void BaseParams::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("buildings", [this](ZT::DictSerialiser& buildings) {
        for (size_t type = 0; type < m_definitions.size(); ++type)
            buildings.Serialise(engine::EnumText(eBuildingType(type)), *m_definitions[type]);
    });
    serialiser.Serialise("special_plots", m_specialPlots);
}

void BaseParams::ReadGameData(const engine::Value& data)
{
    GameTable::ReadGameData(data);
    const auto& allowed = m_stronghold.m_levels.at(m_stronghold.m_levels.size() - 1)->m_maxBuildings;
    m_totalBaseBuildTime = float(GetTotalBuildingTime(m_stronghold));
    for (size_t type = 1; type < m_definitions.size(); ++type)
        m_totalBaseBuildTime += float(GetTotalBuildingTime(*m_definitions[type]) * allowed[type]);
}

int BaseParams::GetTotalBuildingTime(const BuildingDefinition& building)
{
    int seconds = 0;
    for (const auto& upgrade : building.m_upgrades) seconds += upgrade->m_upgradeTime;
    return seconds;
}

int BaseParams::GetStrongholdLevelForTypeUnlock(eBuildingType type) const
{
    const auto allows = [type](const auto& level) { return level->m_maxBuildings.at(size_t(type)) > 0; };
    const auto first = std::ranges::find_if(m_stronghold.m_levels, allows);
    return first == m_stronghold.m_levels.end() ? 0 : int(first - m_stronghold.m_levels.begin());
}

int BaseParams::GetMaxBuildingsAtLevel(int level, eBuildingType type) const
{
    const int last = int(m_stronghold.m_levels.size()) - 1;
    return m_stronghold.m_levels.at(size_t(std::min(level, last)))->m_maxBuildings.at(size_t(type));
}

const bool BaseParams::g_described = engine::Describe<BaseParams>("BaseParams");
