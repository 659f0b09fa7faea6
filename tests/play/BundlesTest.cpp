// What the server adds to the game in winter.
#include "app/bundles/AssetBundleManager.h"
#include "app/bundles/DownloadProgressWidget.h"
#include "app/GameManager.h"
#include "engine/core/Asset.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "PlayedGame.h"
#include "ui/dd/Variables.h"
#include <gtest/gtest.h>

// Tells winter by where the loading picture is found: a path with /files/pictures/ in it is one
// that was fetched, and another place means the game's own picture.
static bool IsWinter()
{
    const std::string picture = engine::Assets::FindFile("pictures/", "LoadingScreens/LoadingScreen_01", {".svg"});
    return picture.find("/files/pictures/") != picture.npos;
}

// Queues one bundle and plays until nothing is being downloaded, for 20 seconds at most. That says
// the downloads have ended, not that they succeeded; IsWinter tells what came of them.
static void Fetch(PlayedGame& game)
{
    const auto bundles = AssetBundleManager::Instance();
    bundles->AddKeyForDownload("CarStage");
    bundles->StartDownloads();
    EXPECT_TRUE(game.PlayUntil([&] { return !bundles->IsDownloadingAssets(); }, 20));
}

TEST(ServerBundles, BringWinterAndTakeItAway)
{
    // June is 150 days of 86400 seconds after January, or 12,960,000 seconds later.
    constexpr double JANUARY = 1'800'000'000, JUNE = JANUARY + 150 * 86400.;
    const struct {
        double m_utc;
        bool m_isCatalogueSpoiled, m_isWinter;
    } evenings[] = {{JANUARY, false, true}, {JANUARY, true, true}, {JUNE, false, false}};
    // Kept over the three evenings, so each game meets what the one before has stored.
    KeptPlayer player;
    for (const auto& evening : evenings) {
        // Half a catalogue is written before the game starts. Winter is still expected, so the
        // game must get over a file it can't parse.
        if (evening.m_isCatalogueSpoiled) engine::WriteFile(player.m_folder + "/bundles/catalog_109.json", "{\"bund");
        PlayedGame game(player.m_folder);
        game.GetWorld().GetClock().SetUtc(evening.m_utc);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
        Fetch(game);
        EXPECT_EQ(IsWinter(), evening.m_isWinter);
        EXPECT_EQ(game.Errors(), 0);
    }
}

static bool ShowsDownload()
{
    const auto widget = engine::World::Current().Find<DownloadProgressWidget>();
    // Without a widget nothing is shown, and that counts as no download.
    return widget && widget->Get<ZT::Variables>()->GetBool("is_downloading", false);
}

TEST(ServerBundles, AreFetchedBeforeTheFirstMission)
{
    PlayedGame game;
    game.GetWorld().GetClock().SetUtc(1'800'000'000);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    for (const char* button : {"Campaign", "district_0", "mission_0", "CampaignEnemiesScreen/next", "EditTeamScreen/Start"})
        ASSERT_TRUE(game.Press(button)) << button << ": " << game.Where();
    // The download has to be seen first; only then is the mission awaited, with its winter
    // pictures in place.
    ASSERT_TRUE(game.PlayUntil(&ShowsDownload, 20)) << game.Where();
    game.Save("download");
    EXPECT_TRUE(game.PlayUntil([] { return GameManager::Instance()->CurrentLevel() == GameManager::eLevel::MISSION && IsWinter(); }, 20));
}

TEST(ServerBundles, NoLevelWaitsForAServerThatIsAway)
{
    PlayedGame game;
    game.GetWorld().GetClock().SetUtc(1'800'000'000);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    Fetch(game);
    game.StopServer();
    // With the stored bundles dropped and the server gone, nothing can bring winter back. Fetch
    // must still come to an end within its time.
    ClientTweakParams::Instance()->m_clearAddressableCache = true;
    Fetch(game);
    EXPECT_FALSE(IsWinter());
}
