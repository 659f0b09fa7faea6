/*
 * Plays the base part of the game as a player would: it looks at what stands, chooses one
 * affordable step, presses through the screens for it and returns home before the next. TakeATurn
 * drives this, going home, collecting farms, and then building, repairing, upgrading or resting.
 * The choices are read from the live BaseData and BaseParams, so no plan is kept between turns.
 * Make runs a separate course for one workshop, from learning to collecting. Failed EXPECTs let
 * play go on, while an ASSERT leaves just the method it stands in, so a caller still runs on after
 * a failed PressPlot.
 */
#include "BaseBuilder.h"
#include "engine/ui/pointer/Pointer.h"
#include "engine/ui/widgets/ScrollView.h"
#include "gamedata/base/BaseParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/building/BuildOptionsScreen.h"
#include "screens/base/BuildingPlotWidget.h"
#include "screens/base/production/TrainingCampItem.h"
#include "server/ServerTime.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

using engine::Pointer, engine::SceneObject;

BaseBuilder::BaseBuilder(const std::string& playerFolder, engine::ePicture picture) : PlayedGame(playerFolder, picture)
{
    EXPECT_TRUE(Settle()) << Where();
    // This dialog would cover the home screen, and GoHome below deals with no other dialog than
    // the stronghold news.
    if (ZT::FEScreenManager::Instance()->IsAtScreen("StorageFullDialog")) EXPECT_TRUE(Press("StorageFullDialog/Back", 5)) << Where();
    GoHome();
}

BaseData& BaseBuilder::Base() { return *PlayerData::GetBase(); }
BaseWidgetManager& BaseBuilder::View() { return *BaseWidgetManager::Instance(); }

// A new stronghold is celebrated first.
void BaseBuilder::GoHome()
{
    const auto isNews = [] { return ZT::FEScreenManager::Instance()->IsAtScreen("NewStrongholdDialog"); };
    PlayUntil([&] { return IsAtHome() || isNews(); }, 5);
    // Either button ends the news. Continue is tried once Back has failed, and the check fails if
    // neither can be pressed.
    if (isNews()) EXPECT_TRUE(Press("NewStrongholdDialog/Back", 6) || Press("NewStrongholdDialog/Continue", 1)) << Where();
    EXPECT_TRUE(PlayUntil(&GameRun::IsAtHome, 5)) << Where();
}

// The buildings are named in the order the base lists them, so two descriptions match only if
// order, levels, plots and metal all agree.
std::string BaseBuilder::Describe()
{
    std::string text = fmt::format("{} metal", PlayerData::GetResources()->GetResource(eResourceType::metal));
    for (const auto& building : Base().GetAllBuildings())
        text += fmt::format(", {} {} in {}", engine::EnumText(building->BuildingType()), building->Level(), building->PlotIndex());
    return text;
}

bool BaseBuilder::IsComplete()
{
    // A negative plot number means that none is empty. The scrapyard is asked for by itself, since
    // it is repaired on a special plot and a full set of ordinary plots says nothing of it.
    return Base().GetFirstEmptyPlot() < 0 && Base().GetNumBuildingsOfType(eBuildingType::scrapyard, false) > 0 &&
           std::ranges::all_of(Base().GetAllBuildings(), [](const auto& building) { return building->IsMaxUpgraded(); });
}

// The chain stops at the first step that succeeds, so new buildings come before the scrapyard, and
// both before upgrades. With the builder away, the rest lasts until just after he is done: if he
// finishes at 1000 and it is 940, that is 61 seconds. If nothing can be paid for, an hour passes
// so that the farms can yield.
void BaseBuilder::TakeATurn()
{
    GoHome();
    CollectFarms();
    if (!Base().HasFreeBuilder())
        Rest(Base().GetNextBuilderToFinish()->FinishTime() - ServerTime::GetCurrentTimeInSeconds() + 1);
    else if (!BuildSomething() && !RepairScrapyard() && !UpgradeSomething())
        Rest(3600);
}

void BaseBuilder::PressPlot(int plot)
{
    View().OnBackgroundClicked();
    View().ScrollToPlot(plot, false, true);
    // While the view still scrolls, the plot's place on the screen changes and a click could miss
    // it.
    PlayUntil([] { return !View().IsScrolling; }, 5);
    const auto press = View().GetPlotWidget(plot)->Owner().FindBelow("Press");
    ASSERT_TRUE(press && Pointer::CanReach(*press)) << "plot " << plot;
    Pointer().Click(*press);
    Play(0.3);
}

// Passes over farms that have nothing to give and those whose resource is already at its storage
// limit. The collecting goes straight to the widget manager, without the pointer.
void BaseBuilder::CollectFarms()
{
    for (const auto& building : Base().GetAllBuildings())
        if (const auto farm = std::dynamic_pointer_cast<FarmBuildingData>(building); farm && farm->GetFarmedAmount() > 0)
            if (PlayerData::GetResources()->GetResource(farm->ResourceType()) < Base().GetMaxStorage(farm->ResourceType()))
                View().CollectFarmClicked(*View().GetPlotWidget(farm->PlotIndex()));
    Play(0.1);
}

// Both the stronghold's level and the cost have to be met. For a new building the first upgrade in
// its list serves as the price.
static bool CanPay(const BuildingDefinition::Upgrade& upgrade)
{
    return BaseBuilder::Base().StrongholdLevel() >= upgrade.m_strongholdLevel && PlayerData::GetResources()->CanAfford(upgrade.m_cost);
}

bool BaseBuilder::BuildSomething()
{
    const int plot = Base().GetFirstEmptyPlot();
    // The types are tried in enum order and the first that fits is built. Testing the plot in the
    // loop's condition skips the whole search when there is no empty plot, that is, when the
    // number is negative.
    for (int i = int(eBuildingType::cash_farm); i <= int(eBuildingType::forge) && plot > 0; ++i) {
        const auto type = eBuildingType(i);
        const BuildingDefinition& definition = BaseParams::Instance()->GetBuildingDefinition(type);
        const int most = BaseParams::Instance()->GetMaxBuildingsAtLevel(Base().StrongholdLevel(), type);
        if (Base().GetNumBuildingsOfType(type, true) >= most || !CanPay(*definition.m_upgrades.front())) continue;
        PressPlot(plot);
        EXPECT_TRUE(WaitFor("BuildOptionsScreen", 5)) << Where();
        for (const auto& item : ZT::FEScreenManager::Instance()->FindLayer("BuildOptionsLayer")->Owner().GetAllBelow<BuildOptionsItem>())
            if (item->Definition == &definition) Pointer().Click(item->Owner());
        Play(0.3);
        GoHome();
        EXPECT_TRUE(Base().GetBuildingInPlot(plot)) << engine::EnumText(type);
        return true;
    }
    return false;
}

bool BaseBuilder::RepairScrapyard()
{
    const BaseParams& table = *BaseParams::Instance();
    // One scrapyard is enough, so this returns false once there is one, and TakeATurn goes on to
    // the upgrades.
    if (Base().GetNumBuildingsOfType(eBuildingType::scrapyard, true) > 0 || !CanPay(*table.m_scrapyard.m_upgrades.front())) return false;
    PressPlot(table.m_specialPlots.front().m_plotIndex);
    EXPECT_TRUE(Press("RepairScrapyardScreen/Repair", 5)) << Where();
    GoHome();
    EXPECT_EQ(Base().GetNumBuildingsOfType(eBuildingType::scrapyard, true), 1);
    return true;
}

bool BaseBuilder::UpgradeSomething()
{
    BaseData::Building best;
    for (const auto& building : Base().GetAllBuildings()) {
        // The order matters: the price of the next level is asked for only after it is known that
        // there is one.
        if (building->IsMaxUpgraded() || !building->CanUpgrade() || !CanPay(building->GetUpgradeDefinition())) continue;
        // The lowest level wins, and the strict comparison keeps the earlier building on a tie: of
        // levels 2, 1 and 1 the second is chosen. So the base grows evenly.
        if (!best || building->Level() < best->Level()) best = building;
    }
    if (!best) return false;
    PressPlot(best->PlotIndex());
    EXPECT_TRUE(Press("Selected/Upgrade", 5)) << Where();
    EXPECT_TRUE(Press("UpgradeConfirmationScreen/Upgrade", 5)) << Where();
    GoHome();
    // TakeATurn comes here only with a builder free, so an upgrade that has really begun must have
    // taken him.
    EXPECT_FALSE(Base().HasFreeBuilder()) << engine::EnumText(best->BuildingType());
    return true;
}

// Scrolls through the list until the row can be pressed, as a finger would.
bool BaseBuilder::PressRow(int level, const std::string& button)
{
    SceneObject& layer = ZT::FEScreenManager::Instance()->FindLayer("TrainingLayer")->Owner();
    const engine::Vector2 list = Pointer::PlaceOf(*layer.FindBelow("Rows"));
    for (int turn = 0; turn < 40; ++turn) {
        for (const auto& item : layer.GetAllBelow<TrainingCampItem>()) {
            if (item->LevelDefinition->TrainingLevel != level) continue;
            const auto found = item->Owner().FindBelow(button);
            // The row is there but doesn't offer this button, and scrolling wouldn't change that.
            if (!found || !found->IsActive()) return false;
            if (Pointer::CanReach(*found)) {
                Pointer().Click(*found);
                Play(0.5);
                return true;
            }
            // Drags the list towards the button: with the list at y 300 and the button at 120, the
            // finger moves from 300 to 400 and the rows below come up. The next turn looks again,
            // at most 40 times.
            const float up = Pointer::PlaceOf(*found).y < list.y ? 100.f : -100.f;
            Pointer().Drag(list, list + engine::Vector2{0, up});
        }
        Play(0.5);
    }
    return false;
}

void BaseBuilder::Make(const std::shared_ptr<ResearchCraftingBuildingData>& workshop, int level)
{
    const eBuildingType type = workshop->BuildingType();
    const int plot = workshop->PlotIndex();
    // Asks the base for the building on this plot each time, so the checks below see its present
    // state and not the object passed in.
    const auto find = [=] { return std::dynamic_pointer_cast<ResearchCraftingBuildingData>(Base().GetBuildingInPlot(plot)); };
    const std::string name = fmt::format("{} {}", engine::EnumText(type), level);
    const auto definition = workshop->GetLevelDefinition(level);
    GoHome();
    PressPlot(plot);
    ASSERT_TRUE(Press(type == eBuildingType::forge ? "Selected/Craft" : "Selected/Train", 5)) << name << ", " << Where();
    ASSERT_TRUE(WaitFor("TrainingCampScreen", 5)) << name;
    if (!Base().IsResearched(definition->MinBuildingLevel(), definition->ResearchType())) {
        ASSERT_TRUE(PressRow(level, "Learn")) << name << ", " << Where();
        ASSERT_TRUE(Press("TrainingConfirmationScreen/train", 5)) << name << ", " << Where();
        ASSERT_TRUE(find()->IsResearching(level)) << name << ", " << Where();
        ASSERT_TRUE(WaitFor("TrainingCampScreen", 5)) << name;
        ASSERT_TRUE(Press("ScreenBar/Back", 5)) << Where();
        GoHome();
        // Rests until a second past the end of the research; the line below then gives the game a
        // moment to notice it.
        Rest(find()->ResearchFinishTime() - ServerTime::GetCurrentTimeInSeconds() + 1);
        ASSERT_TRUE(PlayUntil([&] { return !find()->IsResearching(); }, 5)) << name;
        // Starts again from the home screen. The level is learned by now, so the second pass goes
        // on to the making.
        return Make(find(), level);
    }
    ASSERT_TRUE(PressRow(level, "Make")) << name << ", " << Where();
    ASSERT_TRUE(Press("TrainingConfirmationScreen/train", 5)) << name << ", " << Where();
    Play(3);
    ASSERT_EQ(find()->NumTraining(), 1) << name << ", " << Where();
    Rest(find()->GetTrainingFinishTime() - ServerTime::GetCurrentTimeInSeconds() + 1);
    ASSERT_TRUE(Press("TrainingCampScreen/Collect", 5)) << name << ", " << Where();
    if (type == eBuildingType::forge)
        EXPECT_TRUE(Press("CollectCraftingDialog/Collect", 10)) << name << ", " << Where();
    else
        EXPECT_TRUE(WaitFor("HeroCardScreen", 10)) << name << ", " << Where();
    EXPECT_EQ(find()->NumTrainingSinceStart(), 0) << name;
}
