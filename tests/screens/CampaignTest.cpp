// The map of the campaign, as a player finds it on the way into a mission.
#include "../player/Player.h"
#include "app/bundles/AssetBundleManager.h"
#include "app/GameSettings.h"
#include "engine/ui/pointer/Pointer.h"
#include "foundation/text/LocalizationInit.h"
#include "mission/MissionController.h"
#include "screens/campaign/CampaignScreen.h"
#include "server/ServerSettings.h"
#include "ui/dd/UIDataDictionary.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

using engine::Pointer;

namespace {

struct Campaign : Player {
    explicit Campaign(int missionsWon)
    {
        Push("setPlayerLevel", R"({"level":0})");
        Push("setPlayerCampaign", fmt::format(R"({{"campaign":{}}})", missionsWon));
        Push("setRoster", R"({"heroes":{"h1":{"d":"clutch"},"h2":{"d":"oskar"}},"teams":{"1":["h1","","h2","",""]}})");
        m_world.Create("Texts").Add<ZT::LocalizationInit>();
        m_world.Create("ServerSettings").Add<ServerSettings>();
        m_world.Create("AssetBundles").Add<AssetBundleManager>();
        m_world.Create("GameSettings").Add<GameSettings>();
        m_world.Create("Mission").Add<MissionController>();
        for (const char* part : {"ScreenManager", "FlowController", "Screens/TopBar"}) m_world.Instantiate(std::string("Frontend/") + part);
        Wait(0.03);
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_HOME");
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_CAMPAIGN");
        Play(1);
    }
    void Play(double seconds)
    {
        for (double t = 0; t < seconds; t += 0.05) Wait(0.05);
    }
    void Press(const char* layer, const char* name)
    {
        engine::SceneObject& there = ZT::FEScreenManager::Instance()->FindLayer(layer)->Owner();
        const auto button = ZT::SceneObjectUtils::FindChildSceneObject(there, name, false);
        ASSERT_TRUE(button) << name;
        Pointer().Click(*button);
        Play(4);
    }
    static bool IsAt(const char* screen) { return ZT::FEScreenManager::Instance()->IsAtScreen(screen); }
};

}

TEST(Campaign, OpensADistrictFromTheMapOfTheCity)
{
    Campaign game(7);
    game.Press("CampaignLayer", "City");
    ASSERT_TRUE(game.IsAt("CityMapScreen"));
    game.Press("CityMapLayer", "2");
    EXPECT_TRUE(game.IsAt("CityMapScreen")) << "it is still locked";
    game.Press("CityMapLayer", "0");
    EXPECT_TRUE(game.IsAt("CampaignScreen") && CampaignScreen::Instance()->IsInDistrictView());
    EXPECT_EQ(CampaignScreen::Instance()->Get<ZT::UIDataDictionary>()->GetInt("district_index"), 0);
    game.Press("CampaignLayer", "Back"); // to the chapters, and home
    EXPECT_TRUE(CampaignScreen::Instance()->IsInChapterView());
    game.Press("CampaignLayer", "Back");
    EXPECT_TRUE(game.IsAt("HomeScreen"));
    EXPECT_EQ(game.m_world.Errors(), 0);
}

TEST(Campaign, LeadsFromTheMapToTheTeam)
{
    Campaign game(7); // the next one is the third of the second district
    ASSERT_TRUE(CampaignScreen::Instance()->IsInChapterView());
    game.Press("CampaignLayer", "district_2");
    EXPECT_TRUE(CampaignScreen::Instance()->IsInChapterView()) << "it is still locked";
    game.Press("CampaignLayer", "district_1");
    EXPECT_TRUE(CampaignScreen::Instance()->IsInDistrictView());
    game.Press("CampaignLayer", "mission_3");
    EXPECT_TRUE(game.IsAt("CampaignScreen")) << "locked as well";
    game.Press("CampaignLayer", "mission_2");
    EXPECT_TRUE(game.IsAt("CampaignEnemiesScreen"));
    EXPECT_EQ(MissionController::Instance()->GetMissionId(), "Market_3");
    EXPECT_EQ(MissionController::Instance()->DistrictIndex, 1);
    game.Press("CampaignEnemiesLayer", "next");
    EXPECT_TRUE(game.IsAt("EditTeamScreen"));
    EXPECT_EQ(game.m_world.Errors(), 0);
}
