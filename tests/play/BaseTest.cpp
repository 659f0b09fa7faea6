// A player who builds whatever can be built, by the pointer and against the game's own server, from the first plot on.
#include "engine/ui/pointer/Pointer.h"
#include "gamedata/base/BaseParams.h"
#include "PlayedGame.h"
#include "player/base/BaseData.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/building/BuildOptionsScreen.h"
#include "screens/base/BuildingPlotWidget.h"
#include "server/ServerTime.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

using engine::Pointer, engine::SceneObject;

namespace {

class Builder : public PlayedGame {
public:
    explicit Builder(const std::string& folder) : PlayedGame(folder, engine::ePicture::None)
    {
        EXPECT_TRUE(PlayUntil(&GameRun::IsAtHome)) << Where();
    }
    static BaseData& Base() { return *PlayerData::GetBase(); }
    static std::string Describe()
    {
        std::string text = fmt::format("{} metal", PlayerData::GetResources()->GetResource(eResourceType::metal));
        for (const auto& building : Base().GetAllBuildings())
            text += fmt::format(", {} {} in {}", engine::EnumText(building->BuildingType()), building->Level(), building->PlotIndex());
        return text;
    }
    // Collects, and then builds, repairs or upgrades one thing; or waits for what would make it possible.
    void TakeATurn()
    {
        CollectFarms();
        if (!Base().HasFreeBuilder())
            Rest(Base().GetNextBuilderToFinish()->FinishTime() - ServerTime::GetCurrentTimeInSeconds() + 1);
        else if (!BuildSomething() && !UpgradeSomething())
            Rest(3600);
    }

    void PressPlot(int plot)
    {
        View().OnBackgroundClicked();
        View().ScrollToPlot(plot, false, true);
        PlayUntil([] { return !View().IsScrolling; }, 5);
        const auto press = View().GetPlotWidget(plot)->Owner().FindBelow("Press");
        ASSERT_TRUE(press && Pointer::CanReach(*press)) << "plot " << plot;
        Pointer().Click(*press);
        Play(0.3);
    }

private:
    static BaseWidgetManager& View() { return *BaseWidgetManager::Instance(); }
    void GoHome() { EXPECT_TRUE(PlayUntil(&GameRun::IsAtHome, 5)) << Where(); }
    void CollectFarms()
    {
        for (const auto& building : Base().GetAllBuildings())
            if (const auto farm = std::dynamic_pointer_cast<FarmBuildingData>(building); farm && farm->GetFarmedAmount() > 0)
                if (PlayerData::GetResources()->GetResource(farm->ResourceType()) < Base().GetMaxStorage(farm->ResourceType()))
                    View().CollectFarmClicked(*View().GetPlotWidget(farm->PlotIndex()));
        Play(0.1);
    }
    static bool CanPay(const BuildingDefinition::Upgrade& upgrade)
    {
        return Base().StrongholdLevel() >= upgrade.m_strongholdLevel && PlayerData::GetResources()->CanAfford(upgrade.m_cost);
    }
    bool BuildSomething()
    {
        const int plot = Base().GetFirstEmptyPlot();
        for (int i = int(eBuildingType::cash_farm); i <= int(eBuildingType::forge) && plot > 0; ++i) {
            const auto type = eBuildingType(i);
            const BuildingDefinition& definition = BaseParams::Instance()->GetBuildingDefinition(type);
            const int most = BaseParams::Instance()->GetMaxBuildingsAtLevel(Base().StrongholdLevel(), type);
            if (Base().GetNumBuildingsOfType(type, true) >= most || !CanPay(*definition.m_upgrades.front())) continue;
            PressPlot(plot);
            EXPECT_TRUE(WaitFor("BuildOptionsScreen", 5)) << Where();
            for (const auto& item :
                 ZT::FEScreenManager::Instance()->FindLayer("BuildOptionsLayer")->Owner().GetAllBelow<BuildOptionsItem>())
                if (item->Definition == &definition) Pointer().Click(item->Owner());
            Play(0.3);
            GoHome();
            EXPECT_TRUE(Base().GetBuildingInPlot(plot)) << engine::EnumText(type);
            return true;
        }
        return false;
    }
    bool UpgradeSomething()
    {
        BaseData::Building best;
        for (const auto& building : Base().GetAllBuildings()) {
            if (building->IsMaxUpgraded() || !building->CanUpgrade() || !CanPay(building->GetUpgradeDefinition())) continue;
            if (!best || building->Level() < best->Level()) best = building;
        }
        if (!best) return false;
        PressPlot(best->PlotIndex());
        EXPECT_TRUE(Press("Selected/Upgrade", 5)) << Where();
        EXPECT_TRUE(Press("UpgradeConfirmationScreen/Upgrade", 5)) << Where();
        GoHome();
        EXPECT_FALSE(Base().HasFreeBuilder()) << engine::EnumText(best->BuildingType());
        return true;
    }
};

}

TEST(Base, GrowsAndIsTheSameAfterARestart)
{
    const KeptPlayer kept;
    std::string before;
    {
        Builder player(kept.m_folder);
        for (int turn = 0; turn < 200 && Builder::Base().StrongholdLevel() < 2 && !testing::Test::HasFailure(); ++turn) player.TakeATurn();
        EXPECT_EQ(Builder::Base().StrongholdLevel(), 2);
        EXPECT_EQ(Builder::Base().GetFirstEmptyPlot(), 7) << "six are built";
        player.Play(1);
        before = Builder::Describe();
        EXPECT_EQ(player.Errors(), 0);
    }
    Builder player(kept.m_folder);
    EXPECT_EQ(Builder::Describe(), before);
}

TEST(Base, TrainsAHeroWhoJoinsTheCrew)
{
    Builder player({});
    const auto findCamp = [] { return Builder::Base().GetBuilding<TrainingCampData>(eBuildingType::training_camp, 0); };
    for (int turn = 0; turn < 100 && !(findCamp() && findCamp()->IsBuilt()); ++turn) player.TakeATurn();
    ASSERT_TRUE(findCamp());
    player.PressPlot(findCamp()->PlotIndex());
    ASSERT_TRUE(player.Press("Selected/Train", 5)) << player.Where();
    ASSERT_TRUE(player.Press("TrainingCampScreen/Make", 5)) << player.Where();
    ASSERT_TRUE(player.Press("TrainingConfirmationScreen/train", 5)) << player.Where();
    player.Play(3);
    EXPECT_EQ(findCamp()->NumTraining(), 1);
    player.Rest(findCamp()->GetTrainingFinishTime() - ServerTime::GetCurrentTimeInSeconds() + 1);
    const int heroes = PlayerData::GetRoster()->GetHeroCount();
    ASSERT_TRUE(player.Press("TrainingCampScreen/Collect", 5)) << player.Where();
    ASSERT_TRUE(player.WaitFor("HeroCardScreen", 10)) << player.Where();
    EXPECT_EQ(PlayerData::GetRoster()->GetHeroCount(), heroes + 1);
    EXPECT_EQ(player.Errors(), 0);
}
