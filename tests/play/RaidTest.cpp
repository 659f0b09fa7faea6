// Days of raiding and being raided, by pointer alone.
#include "app/GameManager.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "localserver/LocalServer.h"
#include "PlayedGame.h"
#include "player/goals/PlayerStats.h"
#include "player/PlayerResources.h"
#include "player/versus/PlayerRaidData.h"
#include "server/ServerTransactionController.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

using engine::Value;

static const PlayerRaidData& Raids() { return *PlayerData::GetRaidData(); }

// Who has played for some days: raids are open, and there is a second team.
static void Grow(const std::string& playerFolder)
{
    {
        PlayedGame game(playerFolder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
    }
    const std::string path = playerFolder + "/server/account-1.json";
    const Value account = engine::ReadJson(engine::ReadFile(path));
    account.Set("level", 8);
    account.Set("tutorial", Value::NewList({255, 255, 255, 224}));
    account["resources"].Set("cash", 1500);
    account["chests"]["hero_chest"].Set("count", 11);
    account["raid"].Set("score", 90);
    for (const auto [uid, hero] : account["roster"]["heroes"].Entries()) hero.Set("x", 600);
    const Value teams = account["roster"]["teams"];
    teams.Set("2", teams["1"].Copy());
    teams["cars"].Set("2", teams["cars"]["1"].Copy());
    teams["items"].Set("2", teams["items"]["1"].Copy());
    engine::WriteFile(path, engine::WriteJson(account));
}

using eChest = PlayerStats::MissionChest::eState;
static const PlayerStats::MissionChest& Chest() { return PlayerData::GetStats()->m_heroChest; }

static bool FightAndReturn(PlayedGame& game, const std::string& picture)
{
    if (!game.Fight() || !game.WaitFor("RaidResultsScreen", 10)) return false;
    game.Play(2);
    game.Save(picture + "-results");
    if (!game.Press("RaidResultsScreen/Next") || !game.WaitFor("RaidScreen", 20)) return false;
    game.Play(4);
    return true;
}

static bool Raid(PlayedGame& game)
{
    return game.Press("RaidScreen/Find") && game.WaitFor("RaidBattleScreen", 10) && game.Settle() &&
           game.Press("RaidBattleScreen/Attack") && FightAndReturn(game, "raids");
}

// Guards often win, so it can take some weeks until somebody takes trophies. The news of it are open then.
static bool RestUntilRobbed(PlayedGame& game)
{
    const auto isRobbed = [] { return std::ranges::any_of(Raids().GetHistory(), &PlayerRaidData::RaidHistory::CanRevenge); };
    for (int tries = 0; tries < 6 && !isRobbed(); ++tries) {
        if (tries > 0) game.Press("RaidNewsScreen/OK");
        game.Rest(10 * 24 * 3600);
        GameManager::Instance()->SimulateUnpause();
        if (!game.Settle()) return false;
    }
    return isRobbed() && game.WaitFor("RaidNewsScreen", 10);
}

TEST(Raids, ArePlayedByPointer)
{
    const KeptPlayer kept;
    Grow(kept.m_folder);
    {
        PlayedGame game(kept.m_folder, engine::ePicture::None); // OffScreen for its pictures, which take a while
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
        game.Save("raids-00-home");
        ASSERT_TRUE(game.Press("Buttons/Raids") && game.WaitFor("RaidScreen", 10)) << game.Where();
        game.Play(1);
        game.Save("raids-01-road");
        ASSERT_TRUE(game.Press("RaidScreen/Leaderboard") && game.Settle()) << game.Where();
        game.Play(1);
        game.Save("raids-02-best");
        ASSERT_TRUE(game.Press("RaidScreen/History") && game.Settle()) << game.Where();
        game.Save("raids-03-visits");
        ASSERT_TRUE(game.Press("RaidScreen/Find") && game.WaitFor("RaidBattleScreen", 10)) << game.Where();
        game.Play(1);
        game.Save("raids-04-door");
        const int first = Raids().Opponent()->m_playerId;
        ASSERT_TRUE(game.Press("RaidBattleScreen/Reroll") && game.Settle()) << game.Where();
        EXPECT_NE(Raids().Opponent()->m_playerId, first);
        ASSERT_TRUE(game.Press("Ours/After")) << game.Where();
        game.Play(1);
        game.Save("raids-05-team");
        ASSERT_TRUE(game.Press("Crew/0") && game.WaitFor("HeroCardScreen", 10)) << game.Where();
        game.Play(1);
        game.Save("raids-06-card");
        ASSERT_TRUE(game.Press("HeroCardScreen/Back") && game.WaitFor("RaidBattleScreen", 10)) << game.Where();
        ASSERT_TRUE(game.Press("Ours/Right/Edit") && game.WaitFor("EditTeamScreen", 10)) << game.Where();
        game.Play(1);
        game.Save("raids-07-edit");
        ASSERT_TRUE(game.Press("EditTeamScreen/Back") && game.WaitFor("RaidBattleScreen", 10)) << game.Where();
        ASSERT_TRUE(game.Hammer("RaidBattleScreen/Attack")) << game.Where();
        ASSERT_TRUE(game.PlayUntil([] { return ZT::FEScreenManager::Instance()->IsScreenOnStack("Match3GridScreen"); }, 30))
            << game.Where();
        game.Play(3);
        game.Save("raids-08-battle");
        ASSERT_TRUE(FightAndReturn(game, "raids-09")) << game.Where();
        EXPECT_NE(Raids().Score(), 90);
        for (int raid = 0; raid < 5 && Chest().State != eChest::COMPLETE; ++raid) ASSERT_TRUE(Raid(game)) << game.Where();
        game.Save("raids-10-climbed");
        ASSERT_EQ(Chest().State, eChest::COMPLETE);
        ASSERT_TRUE(game.Press("RaidScreen/Collect") && game.Settle()) << game.Where();
        game.Play(2);
        game.Save("raids-11-chest");
        ASSERT_TRUE(game.Press("CampaignRewardsScreen/Collect") && game.WaitFor("RaidScreen", 10)) << game.Where();
        EXPECT_EQ(Chest().State, eChest::COOLDOWN);

        // Then he is away for some days, and others come.
        ASSERT_TRUE(game.Press("Bar/Back") && game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
        const int trophies = Raids().Score();
        ASSERT_TRUE(RestUntilRobbed(game)) << game.Where();
        EXPECT_NE(Raids().Score(), trophies);
        game.Play(1);
        game.Save("raids-12-news");
        ASSERT_TRUE(game.Press("RaidNewsScreen/Revenge") && game.WaitFor("RaidBattleScreen", 10) && game.Settle()) << game.Where();
        EXPECT_FALSE(Raids().HasUnseenRaids());
        game.Save("raids-13-revenge");
        ASSERT_TRUE(game.Press("RaidBattleScreen/Attack") && FightAndReturn(game, "raids-14")) << game.Where();
        EXPECT_TRUE(Raids().GetHistory().front().m_isRevenge);
        ASSERT_TRUE(game.Press("RaidScreen/History") && game.Settle()) << game.Where();
        game.Play(1);
        game.Save("raids-15-visits");
        EXPECT_EQ(game.Errors(), 0);
    }
}

TEST(Raids, AreNotLostWithTheGame)
{
    const KeptPlayer kept;
    Grow(kept.m_folder);
    {
        PlayedGame game(kept.m_folder, engine::ePicture::None);
        std::atomic<bool> isTold = false;
        game.StopServer();
        game.StartServer([&](std::string_view path) {
            isTold = isTold || path == "/api/finishRaid";
            return isTold ? eMishap::RequestIsLost : eMishap::None;
        });
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
        for (const char* button : {"Buttons/Raids", "RaidScreen/Find", "RaidBattleScreen/Attack"})
            ASSERT_TRUE(game.Press(button)) << button << ": " << game.Where();
        game.Fight(); // whose results can't show
        ASSERT_TRUE(isTold) << game.Where();
        game.StopServer();
    }
    PlayedGame game(kept.m_folder, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
    EXPECT_NE(Raids().Score(), 90);
}

// What a raider of some weeks sees, from the news to the results.
TEST(Raids, AreNews)
{
    const KeptPlayer kept;
    Grow(kept.m_folder);
    const std::string path = kept.m_folder + "/server/account-1.json";
    const Value account = engine::ReadJson(engine::ReadFile(path));
    account["raid"].Set("score", 490);
    account["chests"]["hero_chest"].Set("count", 15);
    engine::WriteFile(path, engine::WriteJson(account));
    PlayedGame game(kept.m_folder);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
    game.Play(4);
    game.Save("raid-home");
    ASSERT_TRUE(RestUntilRobbed(game)) << game.Where();
    game.Play(1);
    game.Save("raid-news");
    ASSERT_TRUE(game.Press("RaidNewsScreen/Revenge") && game.WaitFor("RaidBattleScreen", 10) && game.Settle()) << game.Where();
    game.Play(1);
    game.Save("raid-revenge");
    ServerTransactionController::Instance()->ProcessClientCommand(
        "setPlayerRaidOpponent", R"({"opponent":{"name":"Ann","player_id":100009,"win_points":28}})", nullptr);
    ASSERT_TRUE(game.Hammer("RaidBattleScreen/Attack") && game.WaitFor("RaidResultsScreen", 10)) << "nobody is at home: " << game.Where();
    game.Play(2);
    game.Save("raid-results");
    ASSERT_TRUE(game.Press("RaidResultsScreen/Next") && game.WaitFor("RaidScreen", 10)) << game.Where();
    game.Play(0.8);
    game.Save("raid-road-before");
    game.Play(3);
    game.Save("raid-road");
    ASSERT_TRUE(game.Press("RaidScreen/History") && game.Settle()) << game.Where();
    game.Play(1);
    game.Save("raid-visits");
    ASSERT_TRUE(game.Press("RaidScreen/Collect") && game.WaitFor("CampaignRewardsScreen", 10)) << game.Where();
    game.Play(2);
    game.Save("raid-chest");
    EXPECT_EQ(game.Errors(), 0);
}

// The server is away while the battle is loaded, for longer than a raid lasts.
TEST(Raids, BeginWhenTheServerHasAnswered)
{
    const KeptPlayer kept;
    Grow(kept.m_folder);
    PlayedGame game(kept.m_folder, engine::ePicture::None);
    std::atomic<bool> hasBegun = false, isBack = false;
    game.StopServer();
    game.StartServer([&](std::string_view path) {
        hasBegun = hasBegun || path == "/api/startRaid";
        return hasBegun && !isBack ? eMishap::RequestIsLost : eMishap::None;
    });
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
    for (const char* button : {"Buttons/Raids", "RaidScreen/Find", "RaidBattleScreen/Attack"})
        ASSERT_TRUE(game.Press(button)) << button << ": " << game.Where();
    game.Play(320);
    isBack = true;
    EXPECT_TRUE(game.Fight() && game.WaitFor("RaidResultsScreen", 10)) << game.Where();
}
