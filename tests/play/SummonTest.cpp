// New heroes, from the home screen to the roster, by the pointer and against the game's own server.
#include "localserver/LocalServer.h"
#include "PlayedGame.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include <gtest/gtest.h>

TEST(Summon, BringsSomebodyNewEachDay)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    const int before = PlayerData::GetRoster()->GetHeroCount();
    ASSERT_TRUE(game.Press("Summons")) << game.Where();
    ASSERT_TRUE(game.WaitFor("SummonSelectScreen")) << game.Where();
    ASSERT_TRUE(game.Press("Free")) << game.Where();
    ASSERT_TRUE(game.WaitFor("SummonScreen")) << game.Where();
    ASSERT_TRUE(game.Press("One/Free")) << game.Where();
    ASSERT_TRUE(game.Press("Open")) << game.Where();
    ASSERT_TRUE(game.Press("Claim")) << game.Where();
    EXPECT_EQ(PlayerData::GetRoster()->GetHeroCount(), before + 1);
    EXPECT_EQ(PlayerData::GetRoster()->GetNewHeroes().size(), 1u);
    EXPECT_EQ(game.Errors(), 0);
}

TEST(Summon, LeavesNothingHalfSpentWhenItIsRefused)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    const int heroes = PlayerData::GetRoster()->GetHeroCount(), gems = PlayerData::GetResources()->GetResource(eResourceType::gems);
    PlayerData::GetResources()->_SetResource(eResourceType::gems, 5000); // the server knows better
    ASSERT_TRUE(game.Press("Summons") && game.Press("Content/1") && game.Press("Ten") && game.Press("ConfirmationDialogLayer/Yes"))
        << game.Where();
    game.Play(1);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    EXPECT_EQ(PlayerData::GetRoster()->GetHeroCount(), heroes);
    EXPECT_EQ(PlayerData::GetResources()->GetResource(eResourceType::gems), gems);
    ASSERT_TRUE(game.Press("Summons") && game.Press("Free") && game.Press("One/Free") && game.Press("Skip")) << game.Where();
    ASSERT_TRUE(game.Press("Claim")) << game.Where();
    EXPECT_EQ(PlayerData::GetRoster()->GetHeroCount(), heroes + 1);
}

// The crew tells who has come, though the game died before it could.
TEST(Summon, MarksWhoCameWhenTheGameDied)
{
    const KeptPlayer kept;
    {
        PlayedGame game(kept.m_folder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
        std::atomic<bool> isAsked = false;
        game.StopServer();
        game.StartServer([&](std::string_view path) {
            isAsked = isAsked || path == "/api/summonHero";
            return isAsked ? eMishap::AnswerIsLost : eMishap::None;
        });
        ASSERT_TRUE(game.Press("Summons") && game.Press("Free") && game.Press("One/Free")) << game.Where();
        ASSERT_TRUE(game.PlayUntil([&] { return isAsked.load(); }, 10));
        game.StopServer();
    }
    PlayedGame game(kept.m_folder, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    EXPECT_EQ(PlayerData::GetRoster()->GetNewHeroes().size(), 1u);
}
