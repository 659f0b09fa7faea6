#pragma once
// What is to be built next: whoever offers it fills this in and sends "ON_BUILD". The flow then sees to the price and the builder, starts it
// and clears this again.
#include "engine/core/Enum.h"
#include "foundation/scene/SceneSingleton.h"
#include "gamedata/base/BuildingDefinition.h"
#include "player/base/BuildingData.h"

class BuildingUpgradeController : public ZT::SceneSingleton<BuildingUpgradeController> {
public:
    enum class eBuildType { NONE, BUILD, UPGRADE };

    void InitBuild(const BuildingDefinition& definition, const ResourceCollection& cost, int plotIndex);
    void InitUpgrade(const BuildingData& buildingData, const BuildingDefinition::Upgrade& upgrade);
    void Clear();

    eBuildType BuildType() const { return m_buildType; }
    std::shared_ptr<::BuildingData> BuildingData() const; // as it is now; none for a new one
    const BuildingDefinition* Definition() const { return m_definition; }
    int PlotIndex() const { return m_plotIndex; } // -1 when nothing is planned
    const ResourceCollection& Cost() const { return m_cost; }

private:
    eBuildType m_buildType = eBuildType::NONE;
    const BuildingDefinition* m_definition = nullptr; // the table's, which stays
    int m_plotIndex = -1;
    ResourceCollection m_cost;
    static const bool g_described;
};
ENUM_NAMES(BuildingUpgradeController::eBuildType, NONE, BUILD, UPGRADE)
