// What the flow does between "ON_BUILD" and a builder at work, and when the player comes back to the base.
#include "app/GameManager.h"
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "player/base/BaseData.h"
#include "player/Lessons.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "requests/BaseRequests.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/building/BuildersBusyDialog.h"
#include "screens/base/building/BuildingUpgradeController.h"
#include "screens/base/building/BuildOptionsScreen.h"
#include "screens/base/building/NewStrongholdDialog.h"
#include "screens/base/building/StorageFullDialog.h"
#include "screens/base/BuildingPlotWidget.h"
#include "ui/flow/FEFlowController.h"

namespace Match3 {

using engine::Describe, engine::GraphAction, engine::GraphEvent;

// The plan that the actions below share. The instance is used unchecked, so the controller has to
// exist before one of them is entered.
static BuildingUpgradeController& Plan() { return *BuildingUpgradeController::Instance(); }

// <Match3.HasResourcesToBuild yes="ON_YES" no="ON_NO"/>
class YesNoAction : public GraphAction {
protected:
    // For questions that can be answered at once: a derived action calls this from OnEnter, and
    // exactly one of the two events goes out before it finishes.
    void Tell(bool yes)
    {
        SendEvent(yes ? m_yes : m_no);
        Finish();
    }

private:
    GraphEvent m_yes, m_no;
    static const bool g_described;
};
const bool YesNoAction::g_described =
    Describe<YesNoAction>("Match3.YesNoAction").Set<&YesNoAction::m_yes>("yes").Set<&YesNoAction::m_no>("no");

class HasResourcesToBuild : public YesNoAction {
    // The whole cost of the plan is compared, so one resource that falls short is enough for a no.
    void OnEnter() override { Tell(PlayerData::GetResources()->CanAfford(Plan().Cost())); }
    static const bool g_described;
};
const bool HasResourcesToBuild::g_described = Describe<HasResourcesToBuild>("Match3.HasResourcesToBuild");

class IsBuilderFree : public YesNoAction {
    void OnEnter() override { Tell(PlayerData::GetBase()->HasFreeBuilder()); }
    static const bool g_described;
};
const bool IsBuilderFree::g_described = Describe<IsBuilderFree>("Match3.IsBuilderFree");

// <Match3.BuyResourcesToBuild bought="ON_YES" cancelled="ON_NO"/>
class BuyAction : public GraphAction {
protected:
    void Tell(bool bought)
    {
        // The answer comes through a callback, perhaps after the flow has left this action. Such a
        // late answer is dropped, so it can't send an event into a later step.
        if (!IsActive()) return;
        SendEvent(bought ? m_bought : m_cancelled);
        Finish();
    }

private:
    GraphEvent m_bought, m_cancelled;
    static const bool g_described;
};
const bool BuyAction::g_described =
    Describe<BuyAction>("Match3.BuyAction").Set<&BuyAction::m_bought>("bought").Set<&BuyAction::m_cancelled>("cancelled");

// Never answers when the price can't be stored, or asks for gems that aren't there: the player then leaves by another way.
class BuyResourcesToBuild : public BuyAction {
    void OnEnter() override
    {
        GameManager::CanAffordFlow(GameManager::eCantAffordReasons::CREATE_BUILDING, Plan().Cost(), {this, &BuyResourcesToBuild::Tell},
                                   false);
    }
    static const bool g_described;
};
const bool BuyResourcesToBuild::g_described = Describe<BuyResourcesToBuild>("Match3.BuyResourcesToBuild");

class SkipBuilderToBuild : public BuyAction {
    // Tell is handed over as the callback, so the action stays open until the dialog answers.
    void OnEnter() override { BuildersBusyDialog::InitScreen({this, &SkipBuilderToBuild::Tell}, eResourceType::NUM); }
    static const bool g_described;
};
const bool SkipBuilderToBuild::g_described = Describe<SkipBuilderToBuild>("Match3.SkipBuilderToBuild");

class StartBuild : public GraphAction {
    void OnEnter() override
    {
        // Every type other than BUILD is treated as an upgrade. If its building is gone, nothing
        // is submitted, yet the plot is still selected and the action still finishes.
        if (Plan().BuildType() == BuildingUpgradeController::eBuildType::BUILD)
            std::make_shared<CreateBuildingLogic>(*Plan().Definition(), Plan().PlotIndex(), Plan().Cost())->Submit();
        else if (const BaseData::Building building = Plan().BuildingData())
            Upgrade(building);
        BaseWidgetManager::Instance()->OnBuildingSelected(Plan().PlotIndex());
        BaseWidgetManager::Instance()->LookAt(Plan().PlotIndex());
        Finish();
    }
    // For a farm, what it has gathered is collected first. That request is submitted before the
    // upgrade's, while the building isn't yet being upgraded.
    static void Upgrade(const BaseData::Building& building)
    {
        if (const auto farm = std::dynamic_pointer_cast<FarmBuildingData>(building)) {
            double newFarmTime = 0;
            // The call also fills newFarmTime, which goes into the request together with the
            // amount.
            const int amount = farm->GetCollectAmount(newFarmTime);
            if (amount > 0) std::make_shared<CollectFarmLogic>(*farm, amount, newFarmTime)->Submit();
        }
        std::make_shared<StartBuildingUpgradeLogic>(building)->Submit();
    }
    static const bool g_described;
};
const bool StartBuild::g_described = Describe<StartBuild>("Match3.StartBuild");

class ClearBuildingUpgradeController : public GraphAction {
    void OnEnter() override
    {
        // The plan is shared, so this belongs after every step that still reads it, such as
        // StartBuild.
        Plan().Clear();
        Finish();
    }
    static const bool g_described;
};
const bool ClearBuildingUpgradeController::g_described = Describe<ClearBuildingUpgradeController>("Match3.ClearBuildingUpgradeController");

class WaitForBasePlotScroll : public GraphAction {
    // Looks at once, so that without a running scroll the action finishes on entry and doesn't
    // wait for an update.
    void OnEnter() override { OnUpdate(); }
    void OnUpdate() override
    {
        if (!BaseWidgetManager::Instance()->IsScrolling) Finish();
    }
    static const bool g_described;
};
const bool WaitForBasePlotScroll::g_described = Describe<WaitForBasePlotScroll>("Match3.WaitForBasePlotScroll");

// <Match3.CheckForStorageFull full="ON_STORAGE_FULL"/>: unless somebody already makes room
class CheckForStorageFull : public GraphAction {
    // Reports one storage at most. The types are tried in the order given: if cash and recruits
    // are both full, the dialog is about cash. During a lesson nothing is checked.
    void OnEnter() override
    {
        if (!Lessons::Current().IsLessonRunning())
            for (const eResourceType type : {eResourceType::cash, eResourceType::metal, eResourceType::recruits})
                if (IsFull(type)) {
                    // The dialog is filled before the event goes out, so it has its content when
                    // the flow reacts.
                    StorageFullDialog::Instance()->Init(type, true, "EnterBase");
                    SendEvent(m_storageFullEvent);
                    break;
                }
        // Reached in every case, also after the event was sent.
        Finish();
    }
    static bool IsFull(eResourceType type)
    {
        const BaseData& base = *PlayerData::GetBase();
        const eBuildingType store = StorageFullDialog::GetStorageType(type);
        // Full means exactly at the maximum: with room for 500, an amount of 500 counts and 499
        // doesn't. It isn't reported while a builder works on a storage of the same type.
        return PlayerData::GetResources()->GetResource(type) == base.GetMaxStorage(type) &&
               std::ranges::none_of(base.GetBuilders(), [store](const auto& builder) { return builder->BuildingType() == store; });
    }
    GraphEvent m_storageFullEvent;
    static const bool g_described;
};
const bool CheckForStorageFull::g_described =
    Describe<CheckForStorageFull>("Match3.CheckForStorageFull").Set<&CheckForStorageFull::m_storageFullEvent>("full");

// <Match3.CheckForNewStronghold event="ON_NEW_STRONGHOLD"/>: now, or when its builder is done. It never finishes.
class CheckForNewStronghold : public GraphAction {
    void OnEnter() override
    {
        // Subscribed before the first check, and kept until OnExit. A stronghold finished while
        // the player looks at the base is thus noticed at the next update.
        PlayerData::GetBase()->m_baseUpdatedEvents.Add(this, &CheckForNewStronghold::Check);
        Check();
    }
    void OnExit() override
    {
        // The player's data can be gone by the time the flow leaves, and the subscription with it.
        if (PlayerData::Instance()) PlayerData::GetBase()->m_baseUpdatedEvents.Remove(this, &CheckForNewStronghold::Check);
    }
    void Check()
    {
        // An update that arrives while the action isn't active sends nothing.
        if (IsActive() && NewStrongholdDialog::HasNews()) SendEvent(m_event);
    }
    GraphEvent m_event;
    static const bool g_described;
};
const bool CheckForNewStronghold::g_described =
    Describe<CheckForNewStronghold>("Match3.CheckForNewStronghold").Set<&CheckForNewStronghold::m_event>("event");

// Leads to the plot that a dialog has suggested. It only finishes when there is none.
class CheckForStorageFullSuggestion : public GraphAction {
    void OnEnter() override
    {
        const int plot = PlayerData::GetBase()->StorageFullSuggestionPlot;
        // -1 means that no plot was suggested. Plot 0 is a valid suggestion.
        if (plot == -1) return Finish();
        StartTask(LeadTo(plot));
    }
    void OnExit() override
    {
        // However the action is left, the suggestion is dropped, so the next entry doesn't lead to
        // the same plot again.
        if (PlayerData::Instance()) PlayerData::GetBase()->StorageFullSuggestionPlot = -1;
    }
    engine::Task LeadTo(int plot)
    {
        // The flow can get here before the base view exists or is shown, so the task waits for
        // both before it uses the view.
        co_await engine::Until([] { return BaseWidgetManager::Instance() && BaseWidgetManager::Instance()->Owner().IsActive(); });
        BaseWidgetManager& view = *BaseWidgetManager::Instance();
        view.LookAt(plot); // and back afterwards
        view.ScrollToPlot(plot, true, false);
        // The plot is opened only when the scroll has ended, so that its panel or screen doesn't
        // appear on the way.
        co_await engine::Until([] { return !BaseWidgetManager::Instance()->IsScrolling; });
        // Cleared before the plot is opened, so whatever that sets off finds no suggestion any
        // more.
        PlayerData::GetBase()->StorageFullSuggestionPlot = -1;
        // A plot with a building gets it selected. An empty one is treated as if its build button
        // had been tapped, which for a scrapyard's plot opens the repair screen.
        if (PlayerData::GetBase()->GetBuildingInPlot(plot)) co_return BaseWidgetManager::Instance()->OnBuildingSelected(plot);
        BaseWidgetManager::Instance()->GetPlotWidget(plot)->OnBuildClicked();
    }
    static const bool g_described;
};
const bool CheckForStorageFullSuggestion::g_described = Describe<CheckForStorageFullSuggestion>("Match3.CheckForStorageFullSuggestion");

}
