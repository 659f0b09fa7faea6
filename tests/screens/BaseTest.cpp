// The player's base on the home screen, used by pointer.
#include "app/GameManager.h"
#include "Home.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "player/PlayerTutorial.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/building/BuildOptionsScreen.h"
#include "screens/base/building/StorageFullDialog.h"
#include "screens/base/building/UpgradeScreen.h"
#include "screens/base/BuildingPlotWidget.h"
#include "screens/base/production/TrainingCampScreen.h"
#include "screens/base/resources/ResourceBars.h"
#include "screens/home/HomeScreen.h"
#include "ui/dd/Variables.h"
#include "ui/pointer/TutorialMaskTarget.h"
#include <fmt/ranges.h>
#include <gtest/gtest.h>

using engine::Pointer, engine::SceneObject;
using eState = BuildingPlotWidget::eState;

static BaseWidgetManager& View() { return *BaseWidgetManager::Instance(); }
static BuildingPlotWidget& Plot(int index) { return *View().GetPlotWidget(index); }
static bool Shows(int plot, const char* variable) { return Plot(plot).Get<ZT::Variables>()->GetBool(variable); }
static SceneObject& FirstToCollect()
{
    for (const auto& signs : View().Owner().Find("Signs")->Children())
        if (const auto ready = signs->FindBelow("Ready"); ready && ready->IsActive()) return *ready->Find("Bubble");
    throw std::runtime_error("nothing is ready");
}
static int Cash() { return PlayerData::GetResources()->GetResource(eResourceType::cash); }

TEST(Base, KnowsItsPlots)
{
    Home game;
    EXPECT_EQ(Plot(0).Name(), "Plot00");
    EXPECT_EQ(Plot(9).Name(), "Plot09");
    EXPECT_EQ(Plot(-2).Name(), "PlotScrapyard");
    EXPECT_FALSE(View().GetPlotWidget(99));
    const std::map<int, eState> states{
        {0, eState::ACTIVE}, {1, eState::ACTIVE}, {4, eState::EMPTY}, {5, eState::LOCKED}, {-2, eState::EMPTY}};
    for (const auto& [plot, state] : states) EXPECT_EQ(Plot(plot).State(), state) << plot;
    game.Push("setPlayerBase", R"({"stronghold":[{"plot":0,"level":1}],"cash_farm":[{"plot":5,"level":0}],
        "builders":[{"type":"cash_farm","index":0,"ts":1800000100}]})");
    EXPECT_EQ(Plot(5).State(), eState::UPGRADING);
    EXPECT_EQ(Plot(1).State(), eState::EMPTY);
}

TEST(Base, FarmsAreCollected)
{
    Home game;
    SceneObject& bubble = FirstToCollect(); // the cash farm
    ASSERT_TRUE(Pointer::CanReach(bubble));
    Pointer().Click(bubble);
    game.Step(3);
    EXPECT_EQ(Cash(), 500 + 333);
    EXPECT_FALSE(Shows(1, "can_collect"));
    const auto flying = [] {
        const auto& icons = View().PoolForResource(eResourceType::cash)->Copies();
        return std::ranges::count_if(icons, [](const auto& icon) { return icon->IsActiveSelf(); });
    };
    EXPECT_GT(flying(), 0);
    game.Step(40);
    EXPECT_EQ(flying(), 0);

    View().CollectCashVanClicked(&bubble.GetTransform(), 100, 1);
    game.Step(3);
    EXPECT_GT(flying(), 0);
    ZT::SendFlowEvent("ON_PROFILE");
    game.Step(20);
    EXPECT_EQ(flying(), 0) << "who leaves meanwhile finds none in the air later";
    ZT::SendFlowEvent("ON_BACK");
    game.Step(20);

    game.Wait(290);
    game.Step(2);
    EXPECT_FALSE(Shows(1, "can_collect")) << "closed for a while";
    game.Wait(20);
    game.Step(2);
    EXPECT_TRUE(Shows(1, "can_collect"));
    PlayerData::GetBase()->HideCollectAndUpgrade = true;
    game.Step(1);
    EXPECT_FALSE(Shows(1, "can_collect"));
}

TEST(Base, TellsOfAFullStoreAtLengthOnceAMinute)
{
    Home game;
    PlayerData::GetResources()->_SetResource(eResourceType::cash, PlayerData::GetBase()->GetMaxStorage(eResourceType::cash));
    const auto collect = [&] {
        EXPECT_EQ(View().CollectFarmClicked(Plot(1)), 0);
        game.Step(20);
    };
    collect();
    EXPECT_TRUE(game.IsAt("StorageFullDialog"));
    const auto back = [&] {
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK");
        game.Step(10);
    };
    back();
    collect();
    EXPECT_TRUE(game.IsAt("HomeScreen"));
    const engine::SceneObject& notice = *HomeScreen::Instance()->GetBelow<ResourceFullWidget>()->Owner().Find("First");
    EXPECT_TRUE(notice.IsActive());
    ZT::SendFlowEvent("ON_PROFILE");
    game.Step(20);
    back();
    EXPECT_TRUE(game.IsAt("HomeScreen"));
    EXPECT_FALSE(notice.IsActive()) << "who leaves meanwhile isn't told again when he returns";
    game.Wait(61);
    PlayerData::GetBase()->_StartBuildingUpgrade(*PlayerData::GetBase()->GetStronghold(), Player::START + 1000);
    collect();
    EXPECT_TRUE(game.IsAt("BuildersBusyDialog")) << "who would build a larger store?";
    Pointer().Click(*game.Layer("BuildersBusyLayer").FindBelow("Back"));
    game.Step(10);
    EXPECT_TRUE(game.IsAt("HomeScreen"));
}

TEST(Base, ShowsWhereAFullStoreCanGrow)
{
    Home game;
    const float zoom = View().CurrentZoom();
    StorageFullDialog::Instance()->Init(eResourceType::cash, true, "test");
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_STORAGE_FULL");
    game.Step(20);
    StorageFullDialog::Instance()->UpgradeStorage();
    game.Step(60);
    EXPECT_TRUE(game.IsAt("BuildOptionsScreen")) << "there is no store yet, and an empty plot";
    EXPECT_GT(View().CurrentZoom(), zoom) << "closing the dialog doesn't call the view back";
}

// From a screen whose flow knows nothing of stores.
TEST(Base, TellsOfASmallStoreWhereverItIsInTheWay)
{
    Home game;
    const auto& flow = ZT::FEFlowController::Instance();
    flow->SetState("Roster");
    flow->SendFlowEvent("ON_HERO_CARD");
    game.Step();
    ResourceCollection price;
    price.AddResource(eResourceType::cash, 1'000'000'000);
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::ASCEND_HERO, price, {}, true);
    game.Step();
    game.Press(*game.Layer("StorageFullLayer").FindBelow("Back"));
    game.Step();
    EXPECT_TRUE(game.IsAt("HeroCardScreen"));
    GameManager::CanAffordFlow(GameManager::eCantAffordReasons::ASCEND_HERO, price, {}, true);
    game.Step();
    game.Press(*game.Layer("StorageFullLayer").FindBelow("Upgrade"));
    game.Step(60);
    EXPECT_TRUE(game.IsAt("BuildOptionsScreen"));
    EXPECT_EQ(flow->GetCurrentFsmName(), "Primary");
}

TEST(Base, BuildsWhatIsChosen)
{
    Home game;
    Pointer().Click(*Plot(3).Owner().FindBelow("Press"));
    game.Step(10);
    ASSERT_TRUE(game.IsAt("BuildOptionsScreen"));
    SceneObject& options = *game.Layer("BuildOptionsLayer").FindBelow("Buildings");
    EXPECT_TRUE(options.Child(1).IsActive() && !options.Child(2).IsActive()) << "two kinds are allowed, and not there yet";
    Pointer().Click(options.Child(0));
    game.Step(50);
    EXPECT_TRUE(game.IsAt("HomeScreen"));
    EXPECT_EQ(Plot(3).State(), eState::UPGRADING);
    EXPECT_EQ(View().SelectedPlot(), 3);
    EXPECT_EQ(PlayerData::GetResources()->GetResource(eResourceType::metal), 1500 - 180);

    View().OnBuildingSelected(0);
    game.Step(2);
    Pointer().Click(*View().Owner().Find("Selected")->FindBelow("Others")->Find("Upgrade"));
    game.Step(10);
    ASSERT_TRUE(game.IsAt("UpgradeConfirmationScreen"));
    Pointer().Click(*game.Layer("UpgradeConfirmationLayer").FindBelow("Upgrade"));
    game.Step(10);
    EXPECT_TRUE(game.IsAt("BuildersBusyDialog")) << "there is one builder";
    game.Push("setPlayerBase", R"({"stronghold":[{"plot":0,"level":0}],"cash_store":[{"plot":3,"level":-1}],"builders":[]})");
    EXPECT_FALSE(Shows(3, "building_completed")) << "it has no new level";
}

TEST(Base, TheFirstForgeShowsThatItIsFree)
{
    Home game(R"({"stronghold":[{"plot":0,"level":3}]})");
    for (const bool isTaught : {true, false}) {
        game.Push("setPlayerTutorial", isTaught ? R"({"tutorial_bits":[255,255,255,224]})" : R"({"tutorial_bits":[255,255,239,224]})");
        ASSERT_EQ(PlayerData::GetTutorial()->IsLessonDone(PlayerTutorial::eLesson::ForgeUnlocked), isTaught);
        Pointer().Click(*Plot(3).Owner().FindBelow("Press"));
        game.Step(20);
        ASSERT_TRUE(game.IsAt("BuildOptionsScreen")) << isTaught;
        const auto items = game.Layer("BuildOptionsLayer").GetAllBelow<BuildOptionsItem>();
        const auto forge = std::ranges::find_if(
            items, [](const auto& item) { return item->Definition && item->Definition->GetBuildingType() == eBuildingType::forge; });
        ASSERT_NE(forge, items.end());
        EXPECT_EQ((*forge)->Cost.GetResourceCost(eResourceType::metal) > 0, isTaught);
        ZT::SendFlowEvent("ON_BACK");
        game.Step(20);
    }
}

TEST(Base, KeepsNobodyBeforeAnUpgradeThatCannotBe)
{
    Home game;
    PlayerData::GetBase()->ForcePlayerToSkipBuildingTime = true; // a lesson runs
    for (const auto& [type, canWait] : {std::pair(eBuildingType::stronghold, false), {eBuildingType::cash_farm, true}}) {
        UpgradeScreen::InitScreen(*PlayerData::GetBase()->GetBuilding(type, 0));
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_ENTER_UPGRADE");
        game.Step(10);
        EXPECT_EQ(game.Layer("UpgradeConfirmationLayer").FindBelow("Back")->IsActive(), canWait) << engine::EnumText(type);
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK");
        game.Step(10);
    }
}

// By layer and name
TEST(Base, HasWhatLessonsPointAt)
{
    Home game(R"({"stronghold":[{"plot":0,"level":2}],"cash_farm":[{"plot":1,"level":0}],"training_camp":[{"plot":2,"level":0}],
        "forge":[{"plot":3,"level":0}],"builders":[{"type":"forge","index":0,"ts":1800000900}],"training_research":[128]})");
    const auto missing = [&](const char* layer, std::set<std::string> names) {
        for (const auto& target : game.Layer(layer).GetAllBelow<TutorialMaskTarget>(true)) names.erase(target->m_name);
        return fmt::format("{}", fmt::join(names, " "));
    };
    EXPECT_EQ(
        missing("HomeBackgroundLayer", {"building_plot_1", "collect_plot_1", "collect_full_plot_1", "upgrading_plot_3", "empty_plot_4",
                                        "empty_plot_-2", "base_plot", "base_upgrading", "upgrade", "train", "craft", "skip_wait"}),
        "");
    const auto open = [&](const char* event) {
        ZT::FEFlowController::Instance()->SendFlowEvent(event);
        game.Step(10);
    };
    open("ON_ENTER_BUILD");
    EXPECT_EQ(missing("BuildOptionsLayer", {"cash_store", "metal_farm"}), "");
    open("ON_BACK");
    open("ON_ENTER_UPGRADE");
    EXPECT_EQ(missing("UpgradeConfirmationLayer", {"upgrade"}), "");
    open("ON_BACK");
    TrainingCampScreen::InitScreen(2);
    open("ON_ENTER_TRAINING");
    EXPECT_EQ(missing("TrainingLayer", {"train_0", "collect_0"}), "");
}

TEST(Base, AFingerStopsTheWayToAPlot)
{
    Home game;
    const auto goTo = [&](int plot, bool cancellable) {
        View().ScrollToPlot(plot, false, cancellable);
        game.Step(5);
        Pointer().Drag({200, 400}, {260, 400}, 2);
        game.Step(3);
        return View().IsScrolling;
    };
    EXPECT_FALSE(goTo(9, true));
    EXPECT_TRUE(goTo(10, false));
    game.Step(40);
    EXPECT_FALSE(View().IsScrolling);
    View().ScrollToPlot(99, false, false);
    EXPECT_FALSE(View().IsScrolling) << "there is no such plot";
    View().PanAcrossBase();
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_LOAD_LOGIN");
    ZT::FEScreenManager::Instance()->ClearScreenStack();
    game.Step(10);
    EXPECT_FALSE(View().IsScrolling);
}
