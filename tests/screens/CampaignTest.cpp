// The map of the campaign, as a player finds it on the way into a mission.
#include "app/bundles/AssetBundleManager.h"
#include "engine/ui/canvas/RectTransform.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/TableHooks.h"
#include "GameScreens.h"
#include "player/Mailbox.h"
#include "screens/campaign/CampaignEnemiesScreen.h"
#include "screens/campaign/CampaignScreen.h"
#include "screens/campaign/DialogueArrowWidget.h"
#include "server/ServerController.h"
#include "server/ServerSettings.h"
#include <gtest/gtest.h>

using engine::Pointer;

namespace {

struct Campaign : GameScreens {
    explicit Campaign(int missionsWon)
    {
        Push("setPlayerLevel", R"({"level":0})");
        Push("setPlayerCampaign", fmt::format(R"({{"campaign":{}}})", missionsWon));
        Push("setRoster", R"({"heroes":{"h1":{"d":"clutch"},"h2":{"d":"oskar"}},"teams":{"1":["h1","","h2","",""]}})");
        ZT::PerPlayerPrefs::SetPlayerIdSource([] { return 7; });
        m_world.Create("ServerSettings").Add<ServerSettings>();
        m_world.Create("AssetBundles").Add<AssetBundleManager>();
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
    engine::SceneObject& Find(const char* name)
    {
        const auto layer = ZT::FEScreenManager::Instance()->FindLayer("CampaignLayer");
        return *ZT::SceneObjectUtils::FindChildSceneObject(layer->Owner(), name, false);
    }
    std::string Shown(const char* name, const char* variable) { return Find(name).Get<ZT::Variables>()->GetString(variable); }
    void Enter(int district) // and lets everybody say what they have to say
    {
        if (CampaignScreen::Instance()->IsInDistrictView()) {
            CampaignScreen::Instance()->OnBackButton();
            Play(1.5);
        }
        CampaignScreen::Instance()->SelectDistrict(district);
        Play(4);
    }
    std::string Speech()
    {
        const auto box = CampaignScreen::Instance()->GetBelow<DialogueArrowWidget>(true);
        const auto dd = box->Get<ZT::Variables>();
        return box->IsShowing() ? dd->GetString("character") + ": " + dd->GetString("text") : "";
    }
};

}

TEST(Campaign, OpensADistrictFromTheMapOfTheCity)
{
    Campaign game(7);
    game.Press("CampaignLayer", "City");
    ASSERT_TRUE(game.IsAt("CityMapScreen"));
    game.Press("CityMapLayer", "2");
    EXPECT_TRUE(game.IsAt("CityMapScreen")) << "it is still locked";
    game.m_world.Create("ServerController").Add<ServerController>();
    ZT::SendFlowEvent("ON_UPDATE_API"); // as a district does that needs a newer game
    game.Play(1);
    EXPECT_TRUE(game.IsAt("PendingUpdateScreen"));
    game.Press("PendingUpdateLayer", "Later");
    EXPECT_TRUE(game.IsAt("CityMapScreen"));
    game.Press("CityMapLayer", "0");
    EXPECT_TRUE(game.IsAt("CampaignScreen") && CampaignScreen::Instance()->IsInDistrictView());
    EXPECT_EQ(CampaignScreen::Instance()->Get<ZT::Variables>()->GetInt("district_index"), 0);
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
    const auto closed = game.Find("district_2").FindBelow("Closed");
    Pointer().Click(*closed);
    game.Play(0.1);
    const size_t notices = game.m_world.FindAll<engine::Notice>().size();
    EXPECT_TRUE(CampaignScreen::Instance()->IsInChapterView()) << "it is still locked";
    EXPECT_EQ(notices, 1u) << "and says what opens it";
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

TEST(Campaign, ShowsADistrictAsFarAsThePlayerHasCome)
{
    Campaign game(7);
    game.Push("setProgress", R"({"campaign_stars":[0,52]})"); // three for the first mission of the second district, two for the next
    game.Enter(1);
    std::string states;
    for (const char* mission : {"mission_0", "mission_1", "mission_2", "mission_3", "side_mission"})
        states += game.Shown(mission, "state") + game.Shown(mission, "stars") + " ";
    EXPECT_EQ(states, "UNLOCKED3 UNLOCKED2 NEXT0 LOCKED0 LOCKED0 ");
    EXPECT_EQ(game.Shown("Chest", "global_criteria") + " " + game.Shown("Chest", "criteria"), "5/21 5/8");

    const engine::RectTransform& road = engine::RectTransform::Of(game.Find("Road")); // from the first mission to the second
    EXPECT_EQ(road.AnchoredPosition(), engine::Vector2(270, 300));
    EXPECT_NEAR(road.Size().x, 450 - 90, 0.01f);
    EXPECT_NEAR(road.LocalEulerAngles().z, 126.87f, 0.01f);
    EXPECT_EQ(game.Find("Turn").Child(0).ChildCount(), 2u) << "a car for each hero of the team";
}

TEST(Campaign, OpensStarChestsOneAfterTheOther)
{
    Campaign game(11);
    const auto chest = [&] {
        return game.Shown("Chest", "state") + " " + game.Shown("Chest", "criteria") + " " + game.Shown("Chest", "stars");
    };
    game.Push("setProgress", R"({"campaign_stars":[0,63]})"); // three for each of the first three
    game.Enter(1);
    EXPECT_EQ(chest(), "ReadyToCollect 12/8 0");
    game.Press("CampaignLayer", "Chest");
    EXPECT_EQ(chest(), "InProgress 12/16 1") << "before the server has answered";
    EXPECT_FLOAT_EQ(game.Find("Chest").Get<ZT::Variables>()->GetFloat("progress"), 0.5f);
    game.Push("setProgress", R"({"campaign_stars":[0,63],"star_chests_claimed":[48]})");
    game.Enter(1);
    EXPECT_EQ(game.Shown("Chest", "state"), "Complete");
}

TEST(Campaign, LetsPeopleTellWhatIsNewAndNotTwice)
{
    Campaign game(5);
    const double hours = 3600;
    game.Enter(1);
    EXPECT_EQ(game.Speech(), "kimi: TEXT_District1Panel0");
    game.Enter(1);
    EXPECT_EQ(game.Speech(), "kimi: TEXT_CompleteThisMissionToEarnReward");
    game.Enter(1);
    EXPECT_EQ(game.Speech(), "");
    game.Wait(6.1 * hours);
    game.Enter(1);
    EXPECT_EQ(game.Speech(), "kimi: TEXT_District1Panel0");
    game.Push("setPlayerCampaign", R"({"campaign":8})");
    game.Enter(1);
    EXPECT_EQ(game.Speech(), "nan: TEXT_District1Panel1");
    game.Push("setPlayerCampaign", R"({"campaign":9})");
    game.Enter(1);
    EXPECT_EQ(game.Speech(), "nan: TEXT_SideMission_Market_Side");
    game.Enter(0);
    EXPECT_EQ(game.Speech(), "") << "there is nothing left to do";
}

TEST(Campaign, ShowsWhereTheMissionWasAfterIt)
{
    Campaign game(4);
    game.Press("CampaignLayer", "Back");
    MissionController& controller = *MissionController::Instance();
    controller.InitMission("Docks_5", 0);
    controller.DistrictIndex = 0;
    game.Push("setPlayerCampaign", R"({"campaign":5})");
    ZT::FEFlowController::Instance()->SetState("AfterMission");
    game.Play(1);
    EXPECT_TRUE(ZT::FEFlowController::Instance()->IsAtState("Campaign"));
    EXPECT_TRUE(CampaignScreen::Instance()->IsInDistrictView());
    game.Press("CampaignLayer", "NextDistrict");
    EXPECT_TRUE(CampaignScreen::Instance()->IsInChapterView());
    EXPECT_EQ(game.Shown("district_1", "state"), "Unlocked");
    EXPECT_TRUE(game.Find("district_1").Get<ZT::Variables>()->GetBool("is_newly_unlocked"));
}

TEST(Campaign, OffersHelpInPlaceOfTipsWhenASideMissionIsLost)
{
    Campaign game(9);
    game.Press("CampaignLayer", "Back");
    MissionController& controller = *MissionController::Instance();
    const auto lose = [&] {
        ZT::FEFlowController::Instance()->SetState("Home");
        game.Play(1);
        controller.InitMission("Market_Side", 0);
        controller.DistrictIndex = 1;
        controller.ShowFailedMissionTips = true;
        ZT::FEFlowController::Instance()->SetState("AfterMission");
        game.Play(2);
    };
    lose();
    EXPECT_TRUE(game.IsAt("MissionFailedTipsDialog"));
    TableHooks::Current().m_isTextureLocal = [](auto&) { return true; };
    game.Push("setOffers",
              fmt::format(R"({{"offers":[{{"id":1,"def_id":"side_market","start_time":{},"finish_time":{},"stock":1,"district":1}}]}})",
                          Player::START - 10, Player::START + 90000));
    ZT::PerPlayerPrefs::SetInt("Market_Side_SeenOffer", 1);
    lose();
    EXPECT_TRUE(ZT::FEFlowController::Instance()->IsAtState("CampaignOffer")) << ZT::FEFlowController::Instance()->GetCurrentStateName();
    EXPECT_FALSE(controller.ShowFailedMissionTips);
    ZT::SendFlowEvent("ON_BACK"); // not now
    game.Play(2);
    Pointer().Click(game.Find("Offers").GetBelow<engine::Button>()->Owner());
    game.Play(2);
    EXPECT_TRUE(ZT::FEFlowController::Instance()->IsAtState("CampaignOffer")) << "it waits on the map";
}

TEST(Campaign, GivesPrizesWhereTheyWereWon)
{
    Campaign game(7);
    game.Push("SetMail", R"({"mail":[{"tag":"mission:Market_2","ts":1,"expire":9e9,"read":false,"locations":["Market_2"],
                                      "_screen":"CampaignRewardsScreen","rewards":{"gems":20}}]})");
    game.Enter(1);
    EXPECT_TRUE(game.Find("HintArrow").IsActive());
    engine::SceneObject& prize = *game.Find("mission_1").FindBelow("Prize");
    EXPECT_TRUE(prize.Get<ZT::Variables>()->GetBool("is_ready_to_collect"));
    Pointer().Click(prize);
    game.Play(1);
    ASSERT_TRUE(game.IsAt("CampaignRewardsScreen"));
    game.Press("CampaignRewardsLayer", "Collect");
    EXPECT_TRUE(game.IsAt("CampaignScreen"));
    EXPECT_FALSE(PlayerData::GetMailbox()->HasMail("Market_2"));
}

TEST(CampaignEnemies, StandAroundTheirBosses)
{
    Player game;
    const auto order = [](const std::vector<std::string>& bosses, const std::vector<std::string>& enemies) {
        MissionDefinition mission;
        for (const std::string& boss : bosses) mission.m_bosses.emplace_back().m_id = boss;
        mission.m_enemies = mission.m_bossMobEnemies = enemies;
        std::string text;
        for (const std::string& id : CampaignEnemiesScreen::OrderEnemies(mission)) text += id + " ";
        return text;
    };
    EXPECT_EQ(order({"DocksBoss1_R", "MarketBoss1_B"}, {"DocksMob1_R", "DocksMob1_B", "DocksMob1_G", "DocksMob2_G", "DocksMob1_Y"}),
              "DocksMob2_G DocksMob1_G DocksMob1_R DocksBoss1_R MarketBoss1_B DocksMob1_B DocksMob1_Y ");
    EXPECT_EQ(order({"DocksBoss1_R"}, {"DocksMob1_R", "DocksMob2_R", "DocksMob1_B", "nobody"}),
              "DocksMob1_B DocksMob1_R DocksBoss1_R DocksMob2_R ");
    EXPECT_EQ(order({}, {"DocksMob1_R", "DocksMob1_B"}), "DocksMob1_R DocksMob1_B ");
}
