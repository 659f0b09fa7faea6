/*
 * Shows a panel over the chosen building and acts on its buttons. Enable ties it to a plot,
 * Refresh copies the building's state into the variables, and Disable lets the plot go. During an
 * upgrade Refresh also works out the price in gems and starts a timer, which Update counts down to
 * the next Refresh. The buttons lead to the plot widget, the flow or SkipWait, which calls
 * SkipWaiting after a yes. m_plotWidget is empty while nothing is chosen, and m_gems is above 0
 * only while there is a price to pay.
 */
#include "screens/base/SelectedBuildingWidget.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/text/Localization.h"
#include "player/base/BaseData.h"
#include "player/clan/PlayerClanData.h"
#include "player/WhoPlays.h"
#include "requests/BaseRequests.h"
#include "rules/SkipPrice.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/BuildingPicture.h"
#include "screens/base/BuildingPlotWidget.h"
#include "screens/base/production/TrainingCampScreen.h"
#include "screens/base/SkipWait.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FELayer.h"

using eState = BuildingPlotWidget::eState;

void SelectedBuildingWidget::Awake() { m_dd = Get<ZT::Variables>(); }

// "2 of 5 hands": what the clan has done for it.
static std::string DescribeHelp(const BuildingData& building)
{
    for (const auto& help : PlayerData::GetClanData()->GetPlayerHelps()) {
        // Type and index must both match, since a request for another building of the same type
        // would otherwise be counted. The first match decides.
        if (help->m_request["building_type"].ToText() != engine::EnumText(building.BuildingType())) continue;
        if (help->m_request["index"].ToInt32() != building.BuildingIndex()) continue;
        const int given = int(help->m_helpers.size());
        // m_helpRequired is added to the hands already given: 2 helpers with 3 more required give
        // "2 of 5".
        return ZT::Localization::Format("TEXT_Clan_HandsHelp", given, given + help->m_helpRequired);
    }
    return "";
}

int SelectedBuildingWidget::SelectedPlotIndex() const { return m_plotWidget ? m_plotWidget->PlotIndex() : -1; }

void SelectedBuildingWidget::Enable(BuildingPlotWidget& plotWidget)
{
    // The old plot is deselected before the new one is selected, so choosing the same plot again
    // leaves it selected.
    if (m_plotWidget) m_plotWidget->SetSelected(false);
    m_plotWidget = &plotWidget;
    m_plotWidget->SetSelected(true);
    m_dd->SetVariable("is_open", true);
    if (const auto layer = GetAbove<ZT::FELayer>()) m_dd->SetVariable("has_focus", layer->HasFocus()); // one that came in late wasn't told
    GetTransform().SetPosition(m_plotWidget->GetTransform().Position());
    Refresh();
}

void SelectedBuildingWidget::Disable()
{
    m_gems = 0;
    m_dd->SetVariable("state", "OFF");
    m_dd->SetVariable("is_open", false);
    // The exchange empties m_plotWidget before SetSelected runs, so SelectedPlotIndex already
    // answers -1 during that call.
    if (m_plotWidget) std::exchange(m_plotWidget, {})->SetSelected(false);
}

void SelectedBuildingWidget::Refresh()
{
    // Cleared first, so that no old price outlives one of the returns below.
    m_gems = 0;
    // An empty plot leaves the variables as they were. A timer that still runs after Disable also
    // ends here.
    if (!m_plotWidget || !m_plotWidget->BuildingData()) return;
    const BuildingData& building = *m_plotWidget->BuildingData();
    m_dd->SetVariable("level", building.Level());
    const auto* farm = dynamic_cast<const FarmBuildingData*>(&building);
    m_dd->SetVariable("can_collect", farm && farm->GetFarmedAmount() > 0);
    if (farm) m_dd->SetVariable("collect_type", farm->ResourceType());
    m_dd->SetVariable("can_upgrade", !building.IsMaxUpgraded() && building.CanUpgrade());
    m_dd->SetVariable("building_type", building.BuildingType());
    // A building at its highest level keeps its ordinary line. The other text is for one that has
    // a next level but can't be upgraded now.
    m_dd->SetVariable("line", building.IsMaxUpgraded() || building.CanUpgrade()
                                  ? "TEXT_BuildingLine_" + std::string(engine::EnumText(building.BuildingType()))
                                  : "TEXT_UpgradeWhenEmpty");
    m_dd->SetVariable("picture", BuildingPicture(building.BuildingType(), building.Level()));
    m_dd->SetVariable("state", m_plotWidget->State());
    const std::string help = m_plotWidget->State() == eState::UPGRADING ? DescribeHelp(building) : "";
    m_dd->SetVariable("clan_help", help);
    m_dd->SetVariable("has_clan_help", !help.empty());
    // Stops the countdown; only an upgrade starts it again below.
    m_refreshTimer = -1;
    if (m_plotWidget->State() != eState::UPGRADING) return;

    const double now = ServerTime::GetCurrentTimeInSeconds();
    // While the skip is forced the price stays 0, and that is also what the player is shown.
    if (!PlayerData::GetBase()->ForcePlayerToSkipBuildingTime)
        m_gems = GetSkipPrice(building.BuildingType(), m_plotWidget->UpgradeTime(), now);
    m_dd->SetVariable("gems_to_skip", m_gems);
    m_dd->SetVariable("build_time", building.GetUpgradeDefinition().m_upgradeTime);
    m_dd->SetVariable("finish_time", m_plotWidget->UpgradeTime());
    // Runs until just after the next full minute: with 150 seconds left it is 30 + 1 = 31, after
    // which 119 remain. When the finish time has passed it is 1, so the panel looks again every
    // second until the state changes.
    m_refreshTimer = std::fmod(std::max(0.0f, float(m_plotWidget->UpgradeTime() - now)), 60.0f) + 1;
}

void SelectedBuildingWidget::Update()
{
    if (m_refreshTimer > 0) {
        m_refreshTimer -= engine::World::Current().DeltaTime();
        if (m_refreshTimer <= 0) Refresh();
    }
    // The forced skip can begin while a price is shown. Refresh then sets m_gems to 0, so this
    // doesn't repeat in the next frame.
    if (m_gems > 0 && PlayerData::Instance() && PlayerData::GetBase()->ForcePlayerToSkipBuildingTime) Refresh();
}

void SelectedBuildingWidget::OnFocus() { m_dd->SetVariable("has_focus", true); }
void SelectedBuildingWidget::OnUnfocus() { m_dd->SetVariable("has_focus", false); }

void SelectedBuildingWidget::OnCollectClicked()
{
    // Only farms are collected from this panel, although the plot's own OnCollectClicked also
    // serves research and crafting buildings.
    if (!std::dynamic_pointer_cast<FarmBuildingData>(m_plotWidget->BuildingData())) return;
    m_plotWidget->OnCollectClicked();
    // The farm's amount has changed, so "can_collect" has to be worked out again.
    Refresh();
}

void SelectedBuildingWidget::OnUpgradeClicked() { m_plotWidget->OnUpgradeClicked(); }

// Serves both "OnTrainClicked" and "OnCraftClicked".
void SelectedBuildingWidget::OnTrainClicked()
{
    TrainingCampScreen::Open(SelectedPlotIndex());
    BaseWidgetManager::Instance()->OnBackgroundClicked(); // who comes back sees what is ready everywhere
}

void SelectedBuildingWidget::OnSalvageClicked() { ZT::SendFlowEvent("ON_ENTER_SALVAGE"); }

void SelectedBuildingWidget::OnSkipWaitClicked()
{
    // The price is the one from the last Refresh. SkipWaiting gets this same number back, even if
    // m_gems has changed while the dialog was open.
    SkipWait::Ask(GameManager::eCantAffordReasons::UPGRADE_BUILDING, m_gems, {this, &SelectedBuildingWidget::SkipWaiting});
}

// Meanwhile the builder may be done: then there is nothing to pay for.
void SelectedBuildingWidget::SkipWaiting(int gems)
{
    // The panel may have been closed before the answer came; then there is no plot and nothing is
    // submitted.
    const BaseData::Building building = m_plotWidget ? m_plotWidget->BuildingData() : nullptr;
    if (building && PlayerData::GetBase()->IsUpgrading(*building)) std::make_shared<SkipBuildingUpgradeLogic>(building, gems)->Submit();
}

const bool SelectedBuildingWidget::g_described = engine::Describe<SelectedBuildingWidget>("SelectedBuildingWidget")
                                                     .On<&SelectedBuildingWidget::OnFocus>("OnFocus")
                                                     .On<&SelectedBuildingWidget::OnUnfocus>("OnUnfocus")
                                                     .On<&SelectedBuildingWidget::OnCollectClicked>("OnCollectClicked")
                                                     .On<&SelectedBuildingWidget::OnUpgradeClicked>("OnUpgradeClicked")
                                                     .On<&SelectedBuildingWidget::OnTrainClicked>("OnTrainClicked")
                                                     .On<&SelectedBuildingWidget::OnTrainClicked>("OnCraftClicked")
                                                     .On<&SelectedBuildingWidget::OnSalvageClicked>("OnSalvageClicked")
                                                     .On<&SelectedBuildingWidget::OnSkipWaitClicked>("OnSkipWaitClicked")
                                                     .Requires<ZT::Variables>();
