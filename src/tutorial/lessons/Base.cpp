// The base: what stands there, what it brings, and how its builders are hurried.
#include "app/GameManager.h"
#include "gamedata/base/BaseParams.h"
#include "mission/screens/CutSceneScreen.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/building/BuildOptionsScreen.h"
#include "screens/base/production/CollectCraftingDialog.h"
#include "screens/base/production/TrainingCampScreen.h"
#include "screens/crew/heroes/HeroCardScreen.h"
#include "tutorial/AtEnd.h"
#include "tutorial/TutorialManager.h"
#include "ui/flow/FEFlowController.h"

using engine::Task, engine::Until;

// Leads the player through his city: a lesson waits for the frontend, lights what is to be pressed
// and goes on once the base or a screen shows that it had its effect. CreateNewBuilding and
// ProduceFirstItem hold the steps for a building and for what it makes, and both can pick up work
// that was already begun. Flags on the base and on screens hurry the work meanwhile, and AtEnd
// guards set them back when a lesson ends early, too. ScrollToPlot leaves input blocked, so a
// Highlight or ClearOverlay has to follow it.
static BaseData& Base() { return *PlayerData::GetBase(); }
static BaseWidgetManager& City() { return *BaseWidgetManager::Instance(); }
// Putting a building up counts as its upgrade 0, so this is the price of a new one. It refers to
// the definition's own collection; CreateNewBuilding takes its copy as a parameter.
static const ResourceCollection& FirstCost(const BuildingDefinition& building) { return building.m_upgrades.at(0)->m_cost; }

static void LetBuildersFinish()
{
    // This runs from a guard, perhaps when the player's data is gone already, so both are asked
    // for before they are touched. NUM takes back the building type that the lesson had set.
    if (PlayerData::Instance()) Base().ForcePlayerToSkipBuildingTime = false;
    if (BuildOptionsScreen::Loaded()) BuildOptionsScreen::SetTutorialBuildingType(eBuildingType::NUM);
}
static void LetTrainingCost()
{
    if (const auto camp = TrainingCampScreen::Loaded()) camp->IsFreeToSkip = false;
}

// Returns with the view at rest and input still blocked, so that no tap gets in between the
// scrolling and the next highlight. The caller has to lift the block, by lighting something or by
// clearing the overlay.
Task TutorialManager::ScrollToPlot(int plot)
{
    BlockInput();
    if (City().SelectedPlot() != plot) City().OnBackgroundClicked(); // what was open would hide it
    City().ScrollToPlot(plot, true, false);
    co_await Until([] { return !City().IsScrolling; });
}

// Steps that several lessons share

Task TutorialManager::CreateNewBuilding(eBuildingType type, std::string plotMessage, std::string option, ResourceCollection cost)
{
    // Looked up anew at each call: there is no such building until the player has chosen it, and
    // the waits below depend on seeing it appear.
    const auto first = [type] { return Base().GetBuilding(type, 0); };
    const auto isBuilding = [first] { return first() && Base().IsUpgrading(*first()); };
    // The guard stands before the flag is set, so the early returns below can't leave building
    // time skippable.
    const AtEnd buildersFinish(&LetBuildersFinish);
    Base().ForcePlayerToSkipBuildingTime = true;
    // Three beginnings are possible: nothing stands there, and all steps follow; it is being
    // built, and the lesson joins in at the plot; or it is finished, and there is nothing to
    // teach.
    if (!first()) {
        const int plot = Base().GetFirstEmptyPlot();
        // Asked before anything is lit: without a plot, a builder or the money the player couldn't
        // do what he is told, and the wait for the building would have no end.
        if (plot < 0 || !Base().HasFreeBuilder() || !PlayerData::GetResources()->CanAfford(cost)) co_return;
        co_await ScrollToPlot(plot);
        BuildOptionsScreen::SetTutorialBuildingType(type);
        Highlight("HomeBackgroundLayer", fmt::format("empty_plot_{}", plot), plotMessage);
        co_await Arrival("BuildOptionsScreen");
        Highlight("BuildOptionsLayer", option, "Choose_" + option);
        co_await Until([=] { return bool(first()); });
        co_await Departure("BuildOptionsScreen");
    } else if (!isBuilding()) {
        co_return;
    }
    // Somebody who comes back to a building under way may have nothing or another plot selected,
    // and skip_wait is lit only once this plot is. The wait also ends when the building gets
    // finished by itself.
    if (const int plot = first()->PlotIndex(); City().SelectedPlot() != plot) {
        co_await ScrollToPlot(plot);
        Highlight("HomeBackgroundLayer", fmt::format("upgrading_plot_{}", plot));
        co_await Until([=] { return City().SelectedPlot() == plot || !isBuilding(); });
    }
    if (isBuilding()) Highlight("HomeBackgroundLayer", "skip_wait");
    // Ends whether the player skipped the time or it simply ran out.
    co_await Until([=] { return !isBuilding(); });
    constexpr double UNTIL_ADMIRED = 2.4; // seconds: as long as the city tells it
    BlockInput();
    City().OnBackgroundClicked(); // its panel goes: what that offers can't be pressed yet
    City().ScrollToPlot(first()->PlotIndex(), true, false);
    co_await engine::Seconds(UNTIL_ADMIRED);
    ClearOverlay();
    co_await Dismissal();
}

Task TutorialManager::ProduceFirstItem(eBuildingType type, std::string action, std::string message, bool free)
{
    // Like CreateNewBuilding this asks for the state anew at each step, and it has three ways in:
    // something is ready to collect, something is in training, or the camp is idle.
    const auto camp = [type] { return Base().GetBuilding<ResearchCraftingBuildingData>(type, 0); };
    if (!camp() || !camp()->IsBuilt() || Base().IsUpgrading(*camp())) co_return;
    const AtEnd trainingCosts(&LetTrainingCost);
    TrainingCampScreen::Instance()->IsFreeToSkip = true;
    const int plot = camp()->PlotIndex();
    // Left over from an earlier visit: collecting it is the whole lesson then, and no training is
    // begun.
    if (camp()->IsReadyToCollect()) {
        if (City().SelectedPlot() != plot) co_await ScrollToPlot(plot);
        Highlight("HomeBackgroundLayer", fmt::format("collect_plot_{}", plot));
        co_await Until([=] { return !camp()->IsReadyToCollect(); });
        ClearOverlay();
        co_return;
    }
    const ResourceCollection& cost = BaseParams::Instance()->m_trainingCamp.m_levels.at(0)->m_trainingCost;
    // Money matters only when training has yet to begin and isn't given away; what is already
    // under way has been paid for.
    if (!camp()->IsTraining() && !free && !PlayerData::GetResources()->CanAfford(cost)) co_return;
    if (City().SelectedPlot() != plot) {
        co_await ScrollToPlot(plot);
        Highlight("HomeBackgroundLayer", fmt::format("building_plot_{}", plot));
        co_await Until([=] { return City().SelectedPlot() == plot; });
    }
    Highlight("HomeBackgroundLayer", action, message);
    co_await Arrival("TrainingCampScreen");
    if (!camp()->IsTraining()) {
        // Given just before it is spent, and only while nothing is in training, so that taking up
        // the lesson again doesn't hand out the cost twice.
        if (free) PlayerData::GetResources()->_RewardResource(camp()->GetLevelDefinition(0)->m_trainingCost, false);
        Highlight("TrainingLayer", "train_0");
        co_await Arrival("TrainingConfirmationScreen");
        Highlight("TrainingConfirmationLayer", "train", "ReadAndPress");
        co_await Departure("TrainingConfirmationScreen");
        TrainingCampScreen::Instance()->Send();
    }
    Highlight("TrainingLayer", "collect_0"); // it needn't be waited for
    // Training can end by skipping or by itself. In the second case the item still lies there, and
    // the button is lit once more for it.
    co_await Until([=] { return !camp()->IsTraining(); });
    if (camp()->IsReadyToCollect()) Highlight("TrainingLayer", "collect_0");
    // What was made is shown on a different screen for each kind of building, and the lesson lasts
    // until that one is closed.
    if (type == eBuildingType::training_camp)
        co_await ExitOf<HeroCardScreen>();
    else
        co_await ExitOf<CollectCraftingDialog>();
}

// The lessons

Task TutorialManager::BaseBuilding()
{
    // Remembered before any waiting, since it decides the event: somebody already in the frontend
    // gets the skip event, but only once the frontend is ready; otherwise the load event goes
    // first and the waiting comes after it.
    const bool isLoaded = GameManager::Instance()->IsInFrontend();
    if (isLoaded) co_await Until(&IsFrontendThere);
    Lead(isLoaded ? "ON_SKIP_TO_BACKGROUND" : "ON_LOAD_BACKGROUND");
    co_await Until(&IsFrontendThere);
    co_await Arrival("BaseScreen");
    City().SetSupressPlayerInput(true);
    // Set again in every frame while the loading screen goes, so that the pan begins from the same
    // spot however long that takes.
    while (IsWaitingForTransitionFrom("LoadingScreen")) {
        City().SnapToScroll(1, 0.6f);
        co_await engine::NextFrame();
    }
    BlockInput();
    City().PanAcrossBase();
    // With input blocked the overlay still notes a tap, which is how an impatient player cuts the
    // pan short; the scroll to plot 0 then takes over from wherever the view is.
    co_await Until([] { return !City().IsScrolling || TutorialScreen::Instance()->WasTapped(); });
    co_await ScrollToPlot(0);
    ClearOverlay();
    CutSceneScreen::Instance()->Init("base_building_intro", {});
    ZT::SendFlowEvent("ON_SHOW_CUTSCENE");
    HomeScreen::Instance()->SetButtonsEnabled({});
    co_await Until([] { return !CutSceneScreen::Instance()->IsPlaying(); });
    ZT::SendFlowEvent("ON_BACK");
    co_await Departure("CutSceneScreen");

    const BaseParams& params = *BaseParams::Instance();
    // The definitions of the cash buildings go by the name of metal: cash_farm belongs to
    // m_metalFarm, cash_store to m_metalStore. An early return in there ends only that step, and
    // the lesson goes on.
    co_await CreateNewBuilding(eBuildingType::cash_farm, "BuildCashFarm", "cash_farm", FirstCost(params.m_metalFarm));
    co_await ShowMessage("ExplainSkipWait");
    co_await CreateNewBuilding(eBuildingType::cash_store, "BuildCashStorage", "cash_store", FirstCost(params.m_metalStore));

    const auto farm = Base().GetBuilding<FarmBuildingData>(eBuildingType::cash_farm, 0);
    const auto cash = [] { return PlayerData::GetResources()->GetResource(eResourceType::cash); };
    const int before = cash();
    // Goes on only when the time until full is negative and there is room in the store. With 500
    // of at most 500 in cash, collecting could add nothing, and the wait for another amount would
    // never end.
    if (!farm || !farm->IsBuilt() || farm->GetTimeUntilFull() >= 0 || before >= Base().GetMaxStorage(eResourceType::cash)) co_return;
    Base().HideCollectAndUpgrade = false;
    const AtEnd isHidden([] {
        if (PlayerData::Instance()) Base().HideCollectAndUpgrade = true;
    });
    co_await ScrollToPlot(farm->PlotIndex());
    Highlight("HomeBackgroundLayer", fmt::format("collect_full_plot_{}", farm->PlotIndex()), "CollectCashFarm");
    co_await Until([=] { return cash() != before; });
    ClearOverlay();
    co_await Dismissal();
}

Task TutorialManager::UpgradeStronghold()
{
    co_await WaitForFrontend(Buttons{eButton::City, eButton::Summon}, "upgrade_stronghold_intro", true);
    City().SetSupressPlayerInput(true);
    const AtEnd buildersFinish(&LetBuildersFinish);
    Base().ForcePlayerToSkipBuildingTime = true;
    if (Base().StrongholdLevel() != 0) co_return;
    const auto isUpgrading = [] { return Base().IsUpgrading(*Base().GetStronghold()); };
    // Kept as it was at the start: it chooses the target, and it leaves out price and confirmation
    // when the upgrade was begun before this lesson.
    const bool isUnderWay = isUpgrading();
    if (!isUnderWay && !PlayerData::GetResources()->CanAfford(Base().GetStronghold()->GetUpgradeDefinition().m_cost)) co_return;
    co_await ScrollToPlot(0);
    Highlight("HomeBackgroundLayer", isUnderWay ? "base_upgrading" : "base_plot", "UpgradeStronghold");
    co_await Until([] { return City().SelectedPlot() == 0; }); // what else he may have opened can't be upgraded yet
    if (!isUnderWay) {
        Highlight("HomeBackgroundLayer", "upgrade");
        co_await Arrival("UpgradeConfirmationScreen");
        if (City().SelectedPlot() == 0) Highlight("UpgradeConfirmationLayer", "upgrade", "ReadAndPress"); // else he needs the way back
        co_await Departure("UpgradeConfirmationScreen");
    }
    // Asked again instead of using isUnderWay, which is out of date by now: the player may have
    // just confirmed, or closed the confirmation without doing so.
    if (isUpgrading()) Highlight("HomeBackgroundLayer", "skip_wait");
    co_await Until([] { return Base().HasFreeBuilder(); });
    ClearOverlay();
    co_await Dismissal();
    // The dialog needs a moment to come up; asked at once, Departure could take it for gone
    // already.
    constexpr double UNTIL_TOLD = 0.5; // seconds
    co_await engine::Seconds(UNTIL_TOLD);
    co_await Departure("NewStrongholdDialog"); // it celebrates
}

Task TutorialManager::BuildTrainingCamp()
{
    co_await WaitForFrontend(Buttons{eButton::City, eButton::Summon}, "build_training_intro", true);
    City().SetSupressPlayerInput(true);
    // If the camp stands already, this returns at once; if it is still being built, only the
    // waiting is left to skip.
    co_await CreateNewBuilding(eBuildingType::training_camp, "BuildTrainingCamp", "training_camp",
                               FirstCost(BaseParams::Instance()->m_trainingCamp));
}

Task TutorialManager::TrainHero()
{
    co_await WaitForFrontend(Buttons{eButton::City, eButton::Summon}, "train_hero_intro", true);
    City().SetSupressPlayerInput(true);
    // The empty message means that nobody speaks, and false that the player pays for the training
    // himself; without the money the lesson ends quietly.
    co_await ProduceFirstItem(eBuildingType::training_camp, "train", "", false);
}
