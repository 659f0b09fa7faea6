#pragma once
// Tells over a part of the base with which stronghold it opens, and goes away for good when it has.
#include "engine/core/Component.h"
#include <vector>

class BuildingPlotWidget;

class LockedBaseAreaWidget : public engine::Component {
public:
    void Init(); // once the plots have their numbers
    void OnDisable() override;

private:
    void UpdateLevel();
    void OnClicked();
    std::vector<engine::Ref<BuildingPlotWidget>> m_widgets; // the plots that lie in it
    int m_strongholdLevel = 0;                              // from 0; shown from 1
    static const bool g_described;
};
