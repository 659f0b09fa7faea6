// The screens before, during and after a battle.
#include "../player/Player.h"
#include "battle/rules/M3Autoplay.h"
#include "foundation/text/LocalizationInit.h"
#include "gamedata/settings/GameSettings.h"
#include "mission/MissionController.h"
#include "mission/screens/AutoplayScreen.h"
#include "mission/screens/CharacterPopupScreen.h"
#include "player/PlayerResources.h"
#include "screens/campaign/CampaignEnemiesScreen.h"
#include "screens/campaign/EnemyWidget.h"
#include "screens/mission/AutoWinDialog.h"
#include "screens/mission/ResultsScreen.h"
#include "server/buckets/ServerDataBucketController.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"
#include <gtest/gtest.h>

namespace {

struct Screens : Player {
    Screens()
    {
        m_world.Create("Texts").Add<ZT::LocalizationInit>();
        m_world.Create("Colours").Add<GameSettings>();
        m_world.Create("Results").Add<ServerDataBucketController>();
        for (const char* part : {"ScreenManager", "FlowController", "Screens/ConfirmationDialog"})
            m_world.Instantiate(std::string("Frontend/") + part);
        m_manager = ZT::FEScreenManager::Instance();
        Step(2);
    }
    void Step(int frames = 12)
    {
        for (int i = 0; i < frames; ++i) m_world.Step(0.03);
    }
    template <class T> T& Show()
    {
        const std::string name(engine::Type::Of<T>().Name());
        m_manager->PushScreen(name);
        Step();
        return *m_manager->GetComponentOnScreen<T>(name);
    }
    static ZT::Variables& Shown(engine::Component& screen) { return *screen.Get<ZT::Variables>(); }
    int Errors() { return m_world.Errors() + m_world.GetLog().Count(engine::eLog::Error); }

    MissionController& m_mission = m_world.Create("Missions").Add<MissionController>();
    ZT::FEScreenManager* m_manager = nullptr;
};

}

TEST(CampaignEnemiesScreen, EverybodyOnceAndTheBossInTheMiddle)
{
    Screens game;
    const auto mission = std::make_shared<CampaignMissionDefinition>();
    mission->m_campaignIndex = 10;
    mission->m_enemies = {"DocksMob1_R", "DocksMob1_G", "DocksMob1_R", "DocksMob1_B"};
    mission->m_bossMobEnemies = {"DocksMob1_B", "DocksMob1_P"};
    mission->m_bosses = {{"DocksBoss1_R"}};
    game.m_mission.CurrentMission = mission;
    CampaignEnemiesScreen& screen = game.Show<CampaignEnemiesScreen>();
    std::string ids;
    for (const auto& widget : screen.Owner().GetAllBelow<EnemyWidget>()) ids += Screens::Shown(*widget).GetString("id").substr(5) + " ";
    EXPECT_EQ(ids, "Mob1_B Mob1_R Boss1_R Mob1_G Mob1_P ");
    EXPECT_EQ(Screens::Shown(screen).GetString("hint"), "TEXT_MissionHintRR_0");
    EXPECT_EQ(game.Errors(), 0);
}

TEST(ResultsScreen, ShowsStarsAndWinnings)
{
    Screens game;
    game.Push("setPlayerProgress", R"({"campaign":3})");
    game.m_mission.InitMission("Docks_1", 0);
    game.m_mission.DistrictIndex = 0;
    game.m_mission.AutoWin();
    const auto results = ServerDataBucketController::Instance()->GetOrCreateBucket("mission.results");
    using engine::Value;
    const Value learned = Value::NewList();
    results->SetData(ServerDataBucket::NEVER_EXPIRES, Value::NewObject({{"rewards", Value::NewObject({{"cash", 120}})},
                                                                        {"no_room", Value::NewObject({{"cash", 20}})},
                                                                        {"buff_hero_xp", learned}}));

    ResultsScreen& screen = game.Show<ResultsScreen>();
    const ZT::Variables& shown = Screens::Shown(screen);
    const int stars = PlayerData::GetCampaignStars(0);
    ASSERT_EQ(shown.GetVariable("star_levels").Size(), 3u);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(shown.GetVariable("star_levels")[size_t(i)]["is_complete"].ToBool(), i < stars);
    EXPECT_EQ(shown.GetVariable("rewards").Size(), 0u) << "first what the crew has learned";
    screen.OnBuffXpShown();
    EXPECT_EQ(shown.GetVariable("rewards")["cash"].ToInt32(), 120);
    EXPECT_NE(shown.GetString("rewards_title"), "TEXT_ResourcesWon") << "some of it found no room";
    game.Step(60);
    EXPECT_EQ(game.Errors(), 0);
}

// The tank holds so much: one run more than that can't be chosen, however much fuel there is.
TEST(AutoWinDialog, CountsWithinTheTank)
{
    Screens game;
    game.m_mission.InitMission("Docks_1", 0);
    int capacity = 0;
    float refill = 0;
    PlayerResources::GetFuelParams(PlayerResources::eFuelType::campaign_fuel, capacity, refill);
    game.m_mission.FuelCost = capacity / 2;
    AutoWinDialog& dialog = game.Show<AutoWinDialog>();
    const ZT::Variables& shown = Screens::Shown(dialog);
    dialog.DecreaseCount();
    EXPECT_EQ(shown.GetInt("current_ticket_cost"), 1);
    for (int i = 0; i < 5; ++i) dialog.IncreaseCount();
    EXPECT_EQ(shown.GetInt("current_ticket_cost"), 2);
    EXPECT_FALSE(shown.GetBool("can_increase"));
    EXPECT_FALSE(shown.GetBool("can_afford_tickets"));
    PlayerData::GetResources()->_SetResource(eResourceType::loot_tickets, 2);
    PlayerData::GetResources()->SignalResourcesUpdated();
    EXPECT_TRUE(shown.GetBool("can_afford_tickets"));
    EXPECT_EQ(game.Errors(), 0);
}

TEST(CharacterPopupScreen, GoesWhenItShould)
{
    Screens game;
    CharacterPopupScreen& popup = *CharacterPopupScreen::Instance();
    int dismissed = 0;
    const auto isShown = [&] { return game.m_manager->IsScreenOnStack("CharacterPopupScreen"); };
    const auto say = [&](bool clickToDismiss, int timeout) {
        popup.Init("TEXT_OK", clickToDismiss, timeout, {[&] { ++dismissed; }});
        game.Step();
    };
    say(false, -1);
    popup.OnTap();
    game.m_world.Step(100);
    EXPECT_TRUE(isShown()) << "until it is told to go";
    popup.Dismiss();
    game.Step();
    EXPECT_FALSE(isShown());
    say(true, -1);
    popup.OnTap();
    popup.OnTap();
    game.Step();
    say(false, 1);
    game.Step(40);
    EXPECT_FALSE(isShown());
    EXPECT_EQ(dismissed, 3);
}

TEST(AutoplayScreen, TheQuestionGoesWithTheMission)
{
    Screens game;
    game.m_world.Create("Autoplay").Add<M3Autoplay>();
    game.m_mission.InitMission("Docks_1", 0);
    AutoplayScreen& screen = game.Show<AutoplayScreen>();
    const auto isAsked = [&] {
        game.Step();
        return game.m_manager->IsScreenOnStack("ConfirmationDialog");
    };
    screen.QuitMission();
    EXPECT_TRUE(isAsked());
    game.m_manager->ClearScreenStack("overlay"); // as the next wave does
    EXPECT_FALSE(isAsked());
    screen.QuitMission();
    EXPECT_TRUE(isAsked());
    ConfirmationDialog::Instance()->OnNoClicked();
    game.m_mission.AutoWin();
    ConfirmationDialog::Instance()->Tell("TEXT_Quit", "");
    EXPECT_TRUE(isAsked() && isAsked()) << "it is another question";

    game.m_mission.InitMission("Docks_1", 0);
    ConfirmationDialog::Instance()->Close();
    EXPECT_FALSE(isAsked());
    screen.QuitMission();
    EXPECT_TRUE(isAsked());
    game.m_mission.AutoWin();
    EXPECT_FALSE(isAsked());
    EXPECT_EQ(game.m_world.GetLog().Count(engine::eLog::Error), 0);
}
