// The game as a player meets it: its start, its home screen, and what happens when the game or the server goes away.
#include "engine/storage/Files.h"
#include "engine/ui/graphics/Label.h"
#include "PlayedGame.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "requests/RosterRequests.h"
#include "screens/home/HomeScreen.h"
#include "ui/dd/Variables.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

static constexpr double HOUR = 3600;

static int Owned() // of what farms give
{
    const PlayerResources& resources = *PlayerData::GetResources();
    return resources.GetResource(eResourceType::cash) + resources.GetResource(eResourceType::metal);
}

TEST(Game, IsThereAgainAfterARestart)
{
    const KeptPlayer kept;
    int player = 0, owned = 0;
    {
        PlayedGame game(kept.m_folder);
        game.Play(0.5);
        game.Save("start");
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
        game.Save("home");
        EXPECT_EQ(game.GetWorld().GetLog().Count(engine::eLog::Warning), 0) << "nothing needs a warning at the start";
        player = PlayerData::GetPlayerId();
        owned = Owned();
        game.Rest(HOUR);
        ASSERT_TRUE(game.Press("Ready/Bubble")) << game.Where();
        ASSERT_TRUE(game.PlayUntil(&PlayedGame::IsQuiet));
        EXPECT_GT(Owned(), owned);
        owned = Owned();
        EXPECT_EQ(game.Errors(), 0);
    }
    PlayedGame game(kept.m_folder);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    EXPECT_EQ(PlayerData::GetPlayerId(), player);
    EXPECT_EQ(Owned(), owned);
    EXPECT_EQ(game.Errors(), 0);
}

TEST(Game, WaitsForAServerThatIsAway)
{
    PlayedGame game({}, engine::ePicture::None);
    game.StopServer();
    ASSERT_TRUE(game.WaitFor("ConnectionIssuesScreen")) << game.Where();
    game.StartServer();
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome, 120)) << game.Where();
}

TEST(Game, GoesOnAfterItLostTheServer)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    const int owned = Owned();
    game.Rest(HOUR);
    game.StopServer();
    ASSERT_TRUE(game.Press("Ready/Bubble")) << game.Where();
    EXPECT_GT(Owned(), owned) << "it shows at once";
    ASSERT_TRUE(game.WaitFor("ConnectionIssuesScreen", 200)) << game.Where();
    game.StartServer();
    ASSERT_TRUE(game.PlayUntil([] { return GameRun::IsAtHome() && PlayedGame::IsQuiet(); }, 200)) << game.Where();
    EXPECT_GT(Owned(), owned) << "the server has heard of it after all";
}

TEST(Game, ShowsWhatComesAfterARefusal)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    const auto before = PlayerData::GetBase();
    std::make_shared<SummonHeroLogic>("summon_epic_hero", 10, SummonHeroLogic::eCostType::EPIC_HERO_TOKEN, "")->Submit();
    ASSERT_TRUE(game.PlayUntil([&] { return GameRun::IsAtHome() && PlayerData::GetBase() != before; })) << game.Where();
    ZT::Variables& home = *HomeScreen::Instance()->Get<ZT::Variables>();
    home.SetVariable("num_achievements", -1);
    PlayerData::GetBase()->m_baseUpdatedEvents();
    EXPECT_GE(home.GetInt("num_achievements"), 0) << "it still follows the player who is gone";
}

TEST(Game, RunsInAnyYear)
{
    for (const int year : {2034, 2039, 2100}) {
        PlayedGame game({}, engine::ePicture::None);
        game.StopServer();
        game.GetWorld().GetClock().SetUtc((year - 1970) * 365.2425 * 86400);
        game.StartServer();
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << year << ": " << game.Where();
        for (const char* button : {"Campaign", "district_0", "mission_0", "CampaignEnemiesScreen/next", "EditTeamScreen/Start"})
            ASSERT_TRUE(game.Press(button)) << year << " " << button << ": " << game.Where();
        ASSERT_TRUE(game.Fight() && game.WaitFor("ResultsScreen")) << year << ": " << game.Where();
        EXPECT_EQ(game.Errors(), 0) << year;
        EXPECT_EQ(game.GetWorld().GetLog().Count(engine::eLog::Error), 0) << year;
    }
    const KeptPlayer kept;
    {
        PlayedGame game(kept.m_folder, engine::ePicture::None);
        game.StopServer();
        game.GetWorld().GetClock().SetUtc((2150 - 1970) * 365.2425 * 86400);
        game.StartServer();
        ASSERT_TRUE(game.WaitFor("ConnectionIssuesScreen")) << game.Where();
        game.Play(5);
        EXPECT_EQ(ZT::FEScreenManager::Instance()->FindScreen("ConnectionIssuesScreen")->GetBelow<engine::Label>(true)->Key(),
                  "TEXT_ClockIsWrong");
    }
    PlayedGame game(kept.m_folder, engine::ePicture::None);
    EXPECT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << "once the clock is right again: " << game.Where();
}
