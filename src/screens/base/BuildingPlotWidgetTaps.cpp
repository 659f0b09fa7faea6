// What a tap on a plot does.
#include "foundation/Debug.h"
#include "gamedata/base/BaseParams.h"
#include "player/base/BaseData.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/building/BuildOptionsScreen.h"
#include "screens/base/building/RepairScrapyardScreen.h"
#include "screens/base/building/UpgradeScreen.h"
#include "screens/base/BuildingPlotWidget.h"
#include "screens/base/production/Production.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"

// A plot that BaseParams doesn't list as special gets the ordinary build options. A listed one
// opens the repair screen if it is a scrapyard; any other listed type is logged and opens nothing.
void BuildingPlotWidget::OnBuildClicked()
{
    const auto& specialPlots = BaseParams::Instance()->m_specialPlots;
    const auto special = std::ranges::find(specialPlots, m_plotIndex, &BaseParams::SpecialPlot::m_plotIndex);
    if (special == specialPlots.end()) {
        BuildOptionsScreen::Open(m_plotIndex);
    } else if (special->m_buildingType == eBuildingType::scrapyard) {
        RepairScrapyardScreen::Open(m_plotIndex);
    } else {
        Debug::LogError(fmt::format("No flow for special plot {} {}", m_plotIndex, engine::EnumText(special->m_buildingType)), this);
    }
}

void BuildingPlotWidget::OnBuildingSelected()
{
    BaseWidgetManager::Instance()->OnBuildingSelected(*this);
    BaseWidgetManager::Instance()->LookAt(m_plotIndex);
}

void BuildingPlotWidget::OnUpgradeClicked()
{
    if (!m_buildingData) return; // it is gone since the button was shown
    UpgradeScreen::InitScreen(*m_buildingData);
    ZT::SendFlowEvent("ON_ENTER_UPGRADE");
}

void BuildingPlotWidget::OnCollectClicked()
{
    // Farms are collected here on the plot, research and crafting buildings through Production. On
    // an empty plot or with another type of building both casts give null, and the tap does
    // nothing.
    if (std::dynamic_pointer_cast<FarmBuildingData>(m_buildingData))
        CollectFarm();
    else if (const auto camp = std::dynamic_pointer_cast<ResearchCraftingBuildingData>(m_buildingData))
        Production::Collect(camp);
}

void BuildingPlotWidget::CollectFarm()
{
    const int amount = BaseWidgetManager::Instance()->CollectFarmClicked(*this);
    // With nothing gathered, the plot isn't refreshed and "collect_amount" keeps its last value.
    if (amount <= 0) return;
    Refresh();
    m_dd->SetVariable("collect_amount", amount, false);
    // After two harvests of 40 the variable holds 40 both times, so setting it is no sign of the
    // second one.
    m_dd->UpdateVariable("collect_amount"); // also when it is the same as the last time
}
