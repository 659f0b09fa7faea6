// The shop and all gifts, by the pointer and against the game's own server.
#include "PlayedGame.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include <gtest/gtest.h>

TEST(Shop, Explore)
{
    PlayedGame game;
    game.DrawWell();
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    game.Play(1);
    game.Save("home");
    EXPECT_TRUE(game.Press("HeroChest/Press")) << game.Where();
    game.Play(1);
    game.Save("chest");
    EXPECT_TRUE(game.Press("Gift/Drop")) << game.Where();
    EXPECT_TRUE(game.WaitFor("DailyDropDialog")) << game.Where();
    game.Play(1);
    game.Save("drop");
    EXPECT_TRUE(game.Press("Gift/Collect")) << game.Where();
    game.Play(1);
    game.Save("drop2");
    EXPECT_TRUE(game.Press("Vip/Back")) << game.Where();
    EXPECT_TRUE(game.Press("More")) << game.Where();
    game.Play(1);
    game.Save("more");
    EXPECT_TRUE(game.Press("Menu/Vip")) << game.Where();
    EXPECT_TRUE(game.WaitFor("ShopScreen")) << game.Where();
    game.Play(1);
    game.Save("vip");
    EXPECT_TRUE(game.Press("VipDialog/Back")) << game.Where();
    EXPECT_TRUE(game.Press("Shop")) << game.Where();
    EXPECT_TRUE(game.WaitFor("ShopScreen")) << game.Where();
    game.Play(1);
    game.Save("shop");
    EXPECT_EQ(game.Errors(), 0);
}
