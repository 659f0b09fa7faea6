#pragma once
// Stands on what a plot shows. Its name, signs and buttons go to the node "plot_ui", where they lie above all buildings, and end with it.
#include "engine/core/Component.h"

class BuildingWidget : public engine::Component {
public:
    void Start() override;
    void OnDestroy() override;

private:
    void OnBuildClicked();
    void OnCollectClicked();
    void OnUpgradeClicked();
    void OnBuildingSelected();
    engine::Ref<engine::SceneObject> m_ui;
    static const bool g_described;
};
