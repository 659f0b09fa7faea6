// The player's files get damaged or are very old, or there is no room for them: he is there again with all that he had.
#include "Agreement.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "engine/ui/pointer/Pointer.h"
#include "PlayedGame.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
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

// Everything is higher than the tables go.
static void MakeHuge(const std::string& path)
{
    const Value account = engine::ReadJson(engine::ReadFile(path)), base = account["base"];
    account.Set("level", 500);
    account.Set("campaign", 5000);
    account.Set("avatar", 900);
    for (const char* type :
         {"stronghold", "cash_farm", "metal_farm", "scrapyard", "forge", "training_camp", "cash_store", "recruits_store"}) {
        const Value list =
            base[type].IsList()
                ? base[type]
                : base.Set(type, Value::NewList(
                                     {Value::NewObject({{"plot", 3 + int(std::string_view(type).size())}, {"level", 0}, {"farm_ts", 0}})}));
        for (const Value& building : list.Items()) building.Set("level", 99);
    }
    for (const auto [uid, hero] : account["roster"]["heroes"].Entries()) hero.Set("a", 77), hero.Set("x", 1'000'000'000), hero.Set("s", 77);
    account["roster"]["cars"].Set(
        "c9", Value::NewObject({{"d", "pomelozest"}, {"l", 99}, {"b", Value::NewList({Value("c1_1"), Value("c9_9")})}}));
    for (const auto [uid, item] : account["equipment"]["items"].Entries()) item.Set("a", 77), item.Set("x", 1'000'000'000);
    account["daily_reward"].Set("daily_reward", 900);
    for (const char* achievement : {"hq_upg", "hero_lvl", "nobody"}) account["achievements"].Set(achievement, 900);
    engine::WriteFile(path, engine::WriteJson(account));
}

struct Damage {
    const char *m_name, *m_file;
    void (*m_happens)(const std::string& path);
};
static void PrintTo(const Damage& damage, std::ostream* out) { *out << damage.m_name; }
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

TEST(Player, IsAtHomeWithNumbersBeyondAllTables)
{
    const KeptPlayer kept;
    {
        PlayedGame game(kept.m_folder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
    }
    MakeHuge(kept.m_folder + "/server/account-1.json");
    PlayedGame game(kept.m_folder, engine::ePicture::None);
    ASSERT_TRUE(game.Press("NewStrongholdDialog/Back")) << game.Where();
    const std::vector<const char*> ways[] = {{"Crew", "Heroes/List/Tiles/0"},
                                             {"Campaign"},
                                             {"Summons"},
                                             {"Shop"},
                                             {"Market"},
                                             {"More", "Achievements"},
                                             {"Strip/Player"},
                                             {"Buttons/Raids"},
                                             {"Plot00/Standing/Press"}};
    for (const auto& way : ways) {
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << way[0] << ": " << game.Where();
        for (const char* button : way) ASSERT_TRUE(game.Press(button, 5)) << button << ": " << game.Where();
        game.Play(2);
        for (int i = 0; i < 5 && !game.IsAtHome(); ++i) {
            engine::Pointer::PressKey(engine::eKey::Escape);
            game.Play(1);
        }
    }
    EXPECT_TRUE(game.IsAtHome()) << game.Where();
    EXPECT_EQ(game.Errors(), 0);
}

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
