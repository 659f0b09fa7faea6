// The game as a player meets it: its start, its home screen, and what happens when the game or the server goes away.
#include "engine/storage/Files.h"
#include "PlayedGame.h"
#include "player/base/BaseData.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include <filesystem>
#include <gtest/gtest.h>

TEST(Game, IsThereAgainAfterARestart)
{
    const std::string folder = testing::TempDir() + "sevenlanes-restart";
    std::filesystem::remove_all(folder);
    int player = 0, cash = 0;
    {
        PlayedGame game(folder);
        game.Play(0.5);
        game.Save("start");
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
        game.Save("home");
        player = PlayerData::GetPlayerId();
        cash = PlayerData::GetResources()->GetResource(eResourceType::cash);
        EXPECT_EQ(game.Errors(), 0);
    }
    PlayedGame game(folder);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    EXPECT_EQ(PlayerData::GetPlayerId(), player);
    EXPECT_EQ(PlayerData::GetResources()->GetResource(eResourceType::cash), cash);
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
