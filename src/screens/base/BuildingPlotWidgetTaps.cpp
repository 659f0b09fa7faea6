// What a tap on a plot does.
#include "foundation/Debug.h"
#include "gamedata/base/BaseParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/BuildingPlotWidget.h"
#include "screens/base/BuildOptionsScreen.h"
#include "screens/base/CollectCraftingDialog.h"
#include "screens/base/RepairScrapyardScreen.h"
#include "screens/heroes/RosterFullDialog.h"
#include "screens/heroes/SummonRevealAction.h"
#include "server/requests/BaseRequests.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/dd/UIDataDictionary.h"
#include "ui/flow/FEFlowController.h"

static void SendFlowEvent(std::string_view event) { ZT::FEFlowController::Instance()->SendFlowEvent(event); }

void BuildingPlotWidget::OnBuildClicked()
{
    const auto& specialPlots = BaseParams::Instance()->m_specialPlots;
    const auto special = std::ranges::find(specialPlots, m_plotIndex, &BaseParams::SpecialPlot::m_plotIndex);
    if (special == specialPlots.end()) {
        BuildOptionsScreen::InitScreen(m_plotIndex);
        SendFlowEvent("ON_ENTER_BUILD");
    } else if (special->m_buildingType == eBuildingType::scrapyard) {
        RepairScrapyardScreen::Instance()->InitScreen(m_plotIndex);
        SendFlowEvent("ON_REPAIR_SCRAPYARD");
    } else {
        Debug::LogError(fmt::format("No flow for special plot {} {}", m_plotIndex, engine::EnumText(special->m_buildingType)), this);
    }
}

void BuildingPlotWidget::OnBuildingSelected()
{
    BaseWidgetManager::Instance()->OnBuildingSelected(*this);
    BaseWidgetManager::Instance()->ScrollToPlot(m_plotIndex, false, true);
}

void BuildingPlotWidget::OnCollectClicked()
{
    if (std::dynamic_pointer_cast<FarmBuildingData>(m_buildingData))
        CollectFarm();
    else if (const auto camp = std::dynamic_pointer_cast<TrainingCampData>(m_buildingData))
        CollectTraining(camp);
    else if (const auto forge = std::dynamic_pointer_cast<ForgeData>(m_buildingData))
        CollectCrafting(forge);
}

void BuildingPlotWidget::CollectFarm()
{
    const int amount = BaseWidgetManager::Instance()->CollectFarmClicked(*this);
    if (amount <= 0) return;
    Refresh();
    m_dd->SetVariable("collect_amount", amount, false);
    m_dd->UpdateVariable("collect_amount"); // also when it is the same as the last time
}

void BuildingPlotWidget::TellRosterFull()
{
    RosterFullDialog::Instance()->Init("TEXT_Cancel", [] { SendFlowEvent("ON_BACK"); });
    SendFlowEvent("ON_ROSTER_FULL");
}

void BuildingPlotWidget::CollectTraining(const std::shared_ptr<TrainingCampData>& camp)
{
    const int ready = camp->GetNumberReadyToCollect();
    if (ready <= 0) return;
    const RosterData& roster = *PlayerData::GetRoster();
    if (roster.GetHeroCount() >= roster.GetCapacity()) return TellRosterFull();
    std::make_shared<CollectTrainingLogic>(camp, ready)->Submit({this, &BuildingPlotWidget::OnTrainingCollected});
    BusyTransactionDialog::ShowUntilAllComplete();
}

void BuildingPlotWidget::OnTrainingCollected(TransactionLogic& logic)
{
    if (!logic.HasSucceded()) return;
    const RosterData::Heroes& heroes = dynamic_cast<NewHeroesLogic&>(logic).GetNewHeroes();
    if (heroes.empty()) return TellRosterFull();
    PlayerData::GetRoster()->AddNewHeroes(heroes);
    Match3::SummonRevealAction::AddHeroes(heroes);
    SendFlowEvent("ON_SUMMON_REVEAL");
}

void BuildingPlotWidget::CollectCrafting(const std::shared_ptr<ForgeData>& forge)
{
    const int ready = forge->GetNumberReadyToCollect();
    if (ready <= 0) return;
    const auto request = std::make_shared<CollectCraftingLogic>(forge, ready); // knows the item; the queue may be empty afterwards
    request->Submit();
    CollectCraftingDialog::Instance()->Init(request->CraftedType, ready);
    SendFlowEvent("ON_COLLECT_CRAFTING");
}
