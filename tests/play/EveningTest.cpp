// The first evening of a player: missions, from the home screen to their rewards, by the pointer alone.
#include "Agreement.h"
#include "engine/storage/Files.h"
#include "gamedata/missions/MissionParams.h"
#include "localserver/LocalServer.h"
#include "PlayedGame.h"
#include "player/PlayerProgress.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "server/buckets/ServerDataBucketController.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

static int FuelLeft() { return PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::campaign_fuel); }

TEST(Evening, BeginsWithThreeMissions)
{
    constexpr int MISSIONS = 3;
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    const PlayerResources& resources = *PlayerData::GetResources();
    ASSERT_TRUE(game.Press("Campaign") && game.Press("district_0")) << game.Where();
    int stars = 0;
    for (int index = 0; index < MISSIONS; ++index) {
        ASSERT_TRUE(game.Press(fmt::format("mission_{}", index)) && game.Press("CampaignEnemiesScreen/next")) << game.Where();
        const int fuel = FuelLeft(), metal = resources.GetResource(eResourceType::metal);
        ASSERT_TRUE(game.Press("EditTeamScreen/Start")) << game.Where();
        EXPECT_EQ(FuelLeft(), fuel - MissionParams::Instance()->m_missions[size_t(index)]->m_fuelCost);
        ASSERT_TRUE(game.Fight() && game.WaitFor("ResultsScreen")) << game.Where();
        ASSERT_EQ(PlayerData::GetNextCampaignLevel(), index + 1) << "it is won";
        const engine::Value& won = ServerDataBucketController::Instance()->GetBucket("mission.results")->GetObject("rewards");
        EXPECT_EQ(resources.GetResource(eResourceType::metal), metal + won["metal"].ToInt32());
        stars += PlayerData::GetCampaignStars(index);
        if (index == 0) { // what was won tells what it is
            ASSERT_TRUE(game.Press("Rewards/Resource") && game.WaitFor("ResourceCardScreen")) << game.Where();
            ASSERT_TRUE(game.Press("ResourceCardScreen/Close") && game.WaitFor("ResultsScreen")) << game.Where();
        }
        ASSERT_TRUE(game.Press("ResultsScreen/Bottom/Next")) << game.Where();
        if (MissionParams::Instance()->m_missions[size_t(index)]->m_completionRewardsVisible)
            ASSERT_TRUE(game.Press("CampaignRewardsPopupLayer/Next")) << game.Where();
        ASSERT_TRUE(game.WaitFor("CampaignScreen")) << game.Where();
        EXPECT_EQ(WhereTheyDiffer(), "");
    }
    ASSERT_GE(stars, MissionParams::Instance()->m_districtStarChests.at(0)->m_chests.at(0).m_stars);
    ASSERT_TRUE(game.Press("Chest") && game.Press("CampaignRewardsScreen/Collect")) << game.Where();
    ASSERT_TRUE(game.WaitFor("CampaignScreen") && game.PlayUntil(&PlayedGame::IsQuiet)) << game.Where();
    EXPECT_EQ(PlayerData::GetProgress()->GetStarChestLevel(0), 1);
    // Home again, he agrees to the terms, and is left in peace.
    for (const char* button : {"CampaignScreen/Bar/Back", "CampaignScreen/Bar/Back", "ConfirmationDialogLayer/Yes"})
        ASSERT_TRUE(game.Press(button)) << button << ": " << game.Where();
    ASSERT_TRUE(game.Settle()) << game.Where();
    EXPECT_TRUE(game.IsAtHome()) << game.Where();
    EXPECT_EQ(WhereTheyDiffer(), "");
    EXPECT_EQ(game.Errors(), 0);
}

TEST(Evening, MissionIsLeftWhileItBegins)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    for (const char* button : {"Campaign", "district_0", "mission_0", "CampaignEnemiesScreen/next", "EditTeamScreen/Start", "Quit"})
        ASSERT_TRUE(game.Press(button)) << button << ": " << game.Where();
    game.Play(1.75); // the board is about to come
    ASSERT_TRUE(game.Press("OtherYes") && game.WaitFor("CampaignScreen")) << game.Where();
    game.Play(5);
    EXPECT_TRUE(game.WaitFor("CampaignScreen", 0)) << "the stage shows nothing any more: " << game.Where();
    EXPECT_EQ(WhereTheyDiffer(), "");
    EXPECT_EQ(game.Errors(), 0);
}

// The game dies while it tells the server of a victory, and once more when it tells it again.
static void PrintTo(eMishap mishap, std::ostream* out) { *out << (mishap == eMishap::RequestIsLost ? "request" : "answer") << " is lost"; }
class Victory : public testing::TestWithParam<eMishap> {};

TEST_P(Victory, ReachesTheServerInTheEnd)
{
    const KeptPlayer kept;
    std::atomic<bool> isTold = false, isOnDisk = false;
    const auto endAtResult = [&](std::string_view path) {
        if (path == "/api/completeLevel" && !isTold.exchange(true))
            isOnDisk = engine::ReadFile(kept.m_folder + "/preferences").find("completeLevel") != std::string::npos;
        return isTold ? GetParam() : eMishap::None;
    };
    for (const bool isFirst : {true, false}) {
        PlayedGame game(kept.m_folder, engine::ePicture::None);
        game.StopServer();
        isTold = false;
        game.StartServer(endAtResult);
        if (isFirst) {
            ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
            for (const char* button : {"Campaign", "district_0", "mission_0", "CampaignEnemiesScreen/next", "EditTeamScreen/Start"})
                ASSERT_TRUE(game.Press(button)) << button << ": " << game.Where();
            ASSERT_TRUE(game.Fight()) << game.Where();
        }
        ASSERT_TRUE(game.PlayUntil([&] { return isTold.load(); })) << game.Where();
        EXPECT_TRUE(isOnDisk) << "whatever happens to the game while the result is on its way";
        game.StopServer();
    }
    PlayedGame game(kept.m_folder, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    EXPECT_EQ(PlayerData::GetNextCampaignLevel(), 1);
    EXPECT_EQ(AccountOnServer()["counters"]["missions_lifetime"].ToInt32(), 1) << "and only once";
    EXPECT_EQ(WhereTheyDiffer(), "");
    EXPECT_EQ(game.Errors(), 0);
}

INSTANTIATE_TEST_SUITE_P(Evening, Victory, testing::Values(eMishap::RequestIsLost, eMishap::AnswerIsLost));
