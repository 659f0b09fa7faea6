#include "screens/home/HomeScreen.h"
#include "Home.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "screens/base/HintArrowWidget.h"
#include "ui/dd/Variables.h"
#include <gtest/gtest.h>

using engine::Pointer;
using eButton = HomeScreen::eButton;

static ZT::Variables& Shown() { return *HomeScreen::Instance()->Get<ZT::Variables>(); }

TEST(HomeScreen, LeadsToTheCampaign)
{
    Home game;
    EXPECT_TRUE(game.IsAt("HomeScreen"));
    Pointer().Click(*game.Layer("HomeLayer").FindBelow("Campaign"));
    game.Step(3);
    EXPECT_TRUE(ZT::FEFlowController::Instance()->IsAtState("Campaign"));
}

TEST(HomeScreen, GemsLeadToTheShop)
{
    Home game;
    Pointer().Click(*game.Layer("TopBar").FindBelow("Gems"));
    game.Step(10);
    EXPECT_TRUE(game.IsAt("ShopScreen"));
}

TEST(HomeScreen, TellsFromWhichLevelDoorsOpen)
{
    Home game;
    game.Push("setPlayerLevel", R"({"level":1})");
    HomeScreen::Instance()->OnRaidClicked();
    game.Step(10);
    ASSERT_TRUE(game.IsAt("ConfirmationDialog"));
    const auto& dialog = *ZT::FEScreenManager::Instance()->FindScreen("ConfirmationDialog")->Get<ZT::Variables>();
    EXPECT_EQ(dialog.GetString("title"), "Level 3");
    EXPECT_EQ(dialog.GetString("message"), "Raids open at level 3. You are level 2.");
    EXPECT_FALSE(Shown().GetBool("raid_unlocked"));
    game.Push("setPlayerLevel", R"({"level":2})");
    HomeScreen::Instance()->Refresh();
    EXPECT_TRUE(Shown().GetBool("raid_unlocked"));
}

TEST(HomeScreen, MarksWhatCanBeCollectedAtOnce)
{
    Home game;
    game.Push("setPlayerStats", "{}");
    HomeScreen::Instance()->Refresh();
    const int before = Shown().GetInt("num_goals_to_collect", -1);
    game.Push("updatePlayerResources", R"({"cash":100,"update":true})");
    game.Push("setPlayerStats", R"({"cash_farmed":2000})"); // comes last after a harvest
    EXPECT_EQ(Shown().GetInt("num_goals_to_collect", -1), before + 1);
}

TEST(HomeScreen, MarksWhatABuildingHasReached)
{
    Home game;
    game.Push("setPlayerStats", "{}");
    const ZT::Variables& goal = *game.Layer("HomeLayer").FindBelow("Goal")->Get<ZT::Variables>();
    const int before = goal.GetInt("num_collects", -1);
    game.Push("setPlayerBase", R"({"stronghold":[{"plot":0,"level":9}]})");
    EXPECT_GT(goal.GetInt("num_collects", -1), before);
}

TEST(HomeScreen, ShowsTheNewDayToWhoComesBack)
{
    Home game;
    game.Push("setQuests", R"({"quests":[{"id":1,"start_time":1,"finish_time":9e9}]})"); // what his return is answered with
    HomeScreen::Instance()->Owner().Send("OnApplicationResume");
    EXPECT_EQ(Shown().GetInt("num_new_quests", -1), 1);
}

TEST(HomeScreen, KeepsDoorsClosedThatALessonHasClosed)
{
    Home game;
    HomeScreen::Instance()->SetButtonsEnabled({eButton::City});
    ZT::FEScreenManager::Instance()->ClearScreenStack();
    game.Step(10);
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_HOME");
    game.Step(10);
    EXPECT_TRUE(Shown().GetBool("city_enabled"));
    EXPECT_FALSE(Shown().GetBool("dailyreward_enabled"));
    HomeScreen::Instance()->SetAllButtonsEnabled();
    EXPECT_TRUE(Shown().GetBool("dailyreward_enabled"));
}

TEST(HomeScreen, QuitsWithTheSecondPress)
{
    Home game;
    for (const double wait : {0.0, 3.1, 2.9}) {
        EXPECT_FALSE(game.m_world.WantsQuit());
        game.Wait(wait);
        HomeScreen::Instance()->OnBackButton();
    }
    EXPECT_TRUE(game.m_world.WantsQuit());
}

TEST(HomeScreen, PointsAtWhatHelpsMost)
{
    Home game;
    const auto hint = [&] {
        const auto arrow = game.Layer("HomeLayer").GetBelow<HintArrowWidget>();
        arrow->Refresh();
        return arrow->Get<ZT::Variables>()->GetString("state");
    };
    EXPECT_EQ(hint(), "CITY");
    game.Push("setPlayerCampaign", R"({"campaign":31})");
    EXPECT_EQ(hint(), "NONE") << "the roster has room";
    game.Push("setPlayerStats", R"({"enemy_chest":{"count":5,"target":5}})");
    EXPECT_EQ(hint(), "ENEMY_CHEST");
    PlayerData::GetResources()->_SetResource(eResourceType::summon_tokens, 1);
    EXPECT_EQ(hint(), "SUMMON");
}

TEST(DailyReward, AsksBeforeAFullStoreLosesIt)
{
    Home home;
    home.Push("setPlayerCampaign", R"({"campaign":9})");
    home.Push("setDailyReward", R"({"daily_reward":0,"daily_reward_ts":0})");
    PlayerResources& resources = *PlayerData::GetResources();
    const int most = PlayerData::GetBase()->GetMaxStorage(eResourceType::cash);
    resources._SetResource(eResourceType::cash, most - 100);
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_DAILY_REWARD");
    home.Step();
    home.Press("DailyRewardLayer", "Collect");
    EXPECT_TRUE(home.IsAt("ConfirmationDialog"));
    EXPECT_NE(home.Shown("ConfirmationDialog").GetString("message").find("400"), std::string::npos) << "of 500";
    EXPECT_EQ(resources.GetResource(eResourceType::cash), most - 100);
}
