// New heroes, from the home screen to the roster, by the pointer and against the game's own server.
#include "PlayedGame.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include <gtest/gtest.h>

TEST(Summon, BringsSomebodyNewEachDay)
{
    PlayedGame game;
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    const int before = PlayerData::GetRoster()->GetHeroCount();
    ASSERT_TRUE(game.Press("Summons")) << game.Where();
    ASSERT_TRUE(game.WaitFor("SummonSelectScreen")) << game.Where();
    game.Save("summons");
    ASSERT_TRUE(game.Press("Free")) << game.Where();
    ASSERT_TRUE(game.WaitFor("SummonScreen")) << game.Where();
    game.Save("summon");
    ASSERT_TRUE(game.Press("One/Free")) << game.Where();
    ASSERT_TRUE(game.Press("Open")) << game.Where();
    ASSERT_TRUE(game.Press("Claim")) << game.Where();
    EXPECT_EQ(PlayerData::GetRoster()->GetHeroCount(), before + 1);
    EXPECT_EQ(PlayerData::GetRoster()->GetNewHeroes().size(), 1u);
    EXPECT_EQ(game.Errors(), 0);
}
