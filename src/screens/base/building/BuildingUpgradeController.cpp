#include "screens/base/building/BuildingUpgradeController.h"
#include "engine/core/Describe.h"
#include "player/base/BaseData.h"

void BuildingUpgradeController::InitBuild(const BuildingDefinition& definition, const ResourceCollection& cost, int plotIndex)
{
    m_buildType = eBuildType::BUILD;
    m_definition = &definition;
    m_cost = cost;
    m_plotIndex = plotIndex;
}

void BuildingUpgradeController::InitUpgrade(const ::BuildingData& buildingData, const BuildingDefinition::Upgrade& upgrade)
{
    m_buildType = eBuildType::UPGRADE;
    m_definition = &buildingData.GetDefinition();
    m_cost = upgrade.m_cost;
    m_plotIndex = buildingData.PlotIndex();
}

void BuildingUpgradeController::Clear()
{
    m_buildType = eBuildType::NONE;
    m_definition = nullptr;
    m_cost.Clear();
    m_plotIndex = -1;
}

std::shared_ptr<BuildingData> BuildingUpgradeController::BuildingData() const
{
    return m_buildType == eBuildType::UPGRADE ? PlayerData::GetBase()->GetBuildingInPlot(m_plotIndex) : nullptr;
}

const bool BuildingUpgradeController::g_described = engine::Describe<BuildingUpgradeController>("BuildingUpgradeController");
