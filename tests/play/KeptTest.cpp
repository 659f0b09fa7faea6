// The player's files get damaged or are very old, or there is no room for them: he is there again with all that he had.
#include "Agreement.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "PlayedGame.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include <filesystem>
#include <gtest/gtest.h>

using engine::Value;

static int Metal() { return PlayerData::GetResources()->GetResource(eResourceType::metal); }

static void Cut(const std::string& path) { std::filesystem::resize_file(path, uintmax_t(engine::FileSize(path) / 2)); }

// As the first build of the game wrote an account
static void MakeOld(const std::string& path)
{
    const Value now = engine::ReadJson(engine::ReadFile(path)), old = Value::NewObject();
    for (const char* key : {"id", "key", "name", "created", "level", "campaign", "avatar", "tutorial", "resources", "base", "roster",
                            "next_uid", "progress", "chests", "daily_reward", "mail"})
        old.Set(key, now[key]);
    for (const char* team : {"2", "3", "4", "5"}) old["roster"]["teams"].Remove(team);
    old["roster"]["heroes"].Set("h1", Value::NewObject({{"d", "somebody_forgotten"}, {"a", 0}, {"x", 0}, {"s", 0}}));
    engine::WriteFile(path, engine::WriteJson(old));
}

// As a build wrote it whose tables knew more
static void MakeForeign(const std::string& path)
{
    const Value account = engine::ReadJson(engine::ReadFile(path)), base = account["base"];
    const auto build = [&](const char* type, int plot, const char* work) {
        const Value building = Value::NewObject({{"plot", plot}, {"level", 3}});
        for (const char* fact : {"_level", "_ts", "_num"}) building.Set(work + std::string(fact), 77);
        base.Set(type, Value::NewList({building}));
    };
    build("training_camp", 3, "research"), build("forge", 4, "train");
    for (const char* type : {"scrapyard", "observatory"})
        base["builders"].Add(Value::NewObject({{"ts", 5.5}, {"type", type}, {"index", 0}}));
    engine::WriteFile(path, engine::WriteJson(account));
}

struct Damage {
    const char *m_name, *m_file;
    void (*m_happens)(const std::string& path);
};
class Kept : public testing::TestWithParam<Damage> {};

TEST_P(Kept, IsThereAgain)
{
    const KeptPlayer kept;
    int metal = 0;
    {
        PlayedGame game(kept.m_folder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
        game.Rest(3600);
        ASSERT_TRUE(game.Press("Ready/Bubble") && game.Settle()) << game.Where();
        metal = Metal();
    }
    GetParam().m_happens(kept.m_folder + GetParam().m_file);
    PlayedGame game(kept.m_folder, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
    EXPECT_EQ(PlayerData::GetPlayerId(), 1);
    EXPECT_EQ(Metal(), metal);
    game.Play(3); // with all that is drawn at home
    EXPECT_EQ(WhereTheyDiffer(), "");
    for (const auto& hero : PlayerData::GetRoster()->GetHeroes()) EXPECT_TRUE(hero->GetDefinition()) << hero->m_defId;
}

INSTANTIATE_TEST_SUITE_P(Player, Kept,
                         testing::Values(Damage{"CutAccount", "/server/account-1.json", Cut}, Damage{"CutKey", "/credentials", Cut},
                                         Damage{"FirstBuild", "/server/account-1.json", MakeOld},
                                         Damage{"OtherTables", "/server/account-1.json", MakeForeign}),
                         [](const auto& info) { return info.param.m_name; });

TEST(Player, WaitsWhileTheDiskIsFull)
{
    const KeptPlayer kept;
    PlayedGame game(kept.m_folder, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    game.Rest(3600);
    const int metal = Metal();
    const std::string folder = kept.m_folder + "/server", away = folder + "-away";
    std::filesystem::rename(folder, away); // nothing can be written there
    ASSERT_TRUE(game.Press("Ready/Bubble")) << game.Where();
    ASSERT_TRUE(game.WaitFor("ConnectionIssuesScreen", 100)) << game.Where();
    std::filesystem::rename(away, folder);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome, 100) && game.Settle()) << game.Where();
    EXPECT_GT(Metal(), metal) << "what was collected is there";
    EXPECT_EQ(WhereTheyDiffer(), "");
}
