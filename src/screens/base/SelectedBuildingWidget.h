#pragma once
// What the chosen building offers: collecting, its next level, training, salvage, or an end to the waiting. It lies over the building.
#include "engine/core/Component.h"
#include "gamedata/GameEnums.h"

class BuildingPlotWidget;
namespace ZT {
class Variables;
}

class SelectedBuildingWidget : public engine::Component {
public:
    int SelectedPlotIndex() const; // -1 for none
    void Enable(BuildingPlotWidget& plotWidget);
    void Disable();
    void Refresh();

    void OnCollectClicked();
    void OnUpgradeClicked();
    void OnTrainClicked();
    void OnSalvageClicked();
    void OnSkipWaitClicked();

    void Awake() override;
    void Update() override;

private:
    void OnFocus();
    void OnUnfocus();
    void SkipWaiting(int gems);
    engine::Ref<BuildingPlotWidget> m_plotWidget;
    engine::Ref<ZT::Variables> m_dd;
    int m_gems = 0;            // that end the waiting
    float m_refreshTimer = -1; // seconds until the price falls; -1 when nothing is waited for
    static const bool g_described;
};
