#include "devtools/DevTools.h"
#include "devtools/diagnostics/DebugFpsCounter.h"
#include "devtools/diagnostics/LicensedCarTracker.h"
#include "devtools/diagnostics/QuestDebugPanel.h"
#include "devtools/panel/DebugPanelView.h"
#include "devtools/panel/UiHacks.h"

void DevTools::AddTo(engine::World& world)
{
    engine::SceneObject& tools = world.Create("DevTools");
    world.KeepThroughLoads(tools);
    tools.Add<ZT::DebugFpsCounter>();
    auto& panel = tools.Add<DebugPanelView>();
    panel.m_scaleDebugPanel = true; // as large on every screen
    panel.m_onlyScaleForBiggerScreens = false;
    panel.m_screenWidth = 720;
    tools.Add<UiHacks>();
    tools.Add<QuestDebugPanel>();
    tools.Add<LicensedCarTracker>();
}
