#pragma once
// A plot of the base. It finds the building that stands on it, shows it by one of four templates, and keeps what these need to know in the
// dictionary on its object while builders, farms and camps are at work.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "gamedata/GameEnums.h"
#include <memory>

class BuildingData;
class BuildingDefinition;
class FarmBuildingData;
class ResearchCraftingBuildingData;
namespace ZT {
class Variables;
}

class BuildingPlotWidget : public engine::Component {
public:
    enum class eState { LOCKED, EMPTY, ACTIVE, UPGRADING }; // upgrading: a builder works on it, also on a new building
    enum class eBuildingState { None, Building, Completed };

    void Init(int index);
    void Refresh();
    bool CanUpgrade() const; // the player has all that it takes
    void SetSelected(bool isSelected);
    bool ShowTrainingHintArrow(const ResearchCraftingBuildingData& camp) const; // it is the best camp of those that could train

    int SpecialPlotIndex() const { return m_specialPlotIndex; }
    int PlotIndex() const { return m_plotIndex; }
    const std::shared_ptr<::BuildingData>& BuildingData() const { return m_buildingData; } // none on an empty plot
    const ::BuildingDefinition* BuildingDefinition() const;                                // likewise
    eState State() const { return m_state; }
    double UpgradeTime() const { return m_upgradeTime; } // when the builder is done, by the server's clock; 0 without one

    void OnBuildClicked();
    void OnCollectClicked();
    void OnUpgradeClicked(); // without choosing it first
    void OnBuildingSelected();

    void Awake() override;

private:
    eState FindBuilding();
    void ShowTemplate();
    engine::Task WatchBuilder();
    engine::Task WatchFarm(std::shared_ptr<FarmBuildingData> farm);
    engine::Task WatchTraining(std::shared_ptr<ResearchCraftingBuildingData> camp);
    void CollectFarm();

    int m_specialPlotIndex = 0; // for one kind of building only; 0 for ordinary plots
    engine::Ref<engine::SceneObject> m_locked, m_empty, m_active, m_upgrading;
    int m_plotIndex = -1;
    std::shared_ptr<::BuildingData> m_buildingData;
    eState m_state = eState::LOCKED;
    eBuildingState m_buildingState = eBuildingState::None;
    int m_levelBefore = 0; // when its builder came
    double m_upgradeTime = 0;
    engine::Ref<ZT::Variables> m_dd;
    engine::Ref<engine::SceneObject> m_child;
    engine::TaskHandle m_timer;
    static const bool g_described;
};
ENUM_NAMES(BuildingPlotWidget::eState, LOCKED, EMPTY, ACTIVE, UPGRADING)
