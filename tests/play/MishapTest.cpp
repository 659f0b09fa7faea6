// Wherever something is spent, the server may refuse it, or die when it has carried it out: the player has what the server knows, and the
// game goes on.
#include "Agreement.h"
#include "app/GameManager.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "localserver/LocalServer.h"
#include "PlayedGame.h"
#include "player/PlayerData.h"
#include "server/ServerTransactionController.h"
#include <gtest/gtest.h>

using engine::Value;

struct Spending {
    const char *m_name, *m_request;
    std::vector<const char*> m_way; // of buttons, from the home screen
};
static void PrintTo(const Spending& spending, std::ostream* out) { *out << spending.m_name; }

class Mishap : public testing::TestWithParam<Spending> {
public:
    // Somebody who can pay for everything
    static void MakeRich(const std::string& serverFolder)
    {
        const std::string path = engine::ListFiles(serverFolder, "account-*.json").at(0);
        const Value state = engine::ReadJson(engine::ReadFile(path));
        state.Set("level", 30);
        for (const char* resource : {"gems", "cash", "metal", "recruits", "a1_1", "a1_2", "a1_3", "a1_4", "c1_1", "c1_2", "c1_3"})
            state["resources"].Set(resource, 10'000);
        const auto build = [&](const char* type, int plot) {
            state["base"].Set(type, Value::NewList({Value::NewObject({{"plot", plot}, {"level", 3}, {"farm_ts", 0}})}));
        };
        build("stronghold", 0), build("training_camp", 3), build("forge", 4);
        state["roster"]["heroes"]["h1"].Set("x", 1'000'000);
        state["roster"]["heroes"].Set("h99", Value::NewObject({{"d", "bea"}, {"a", 0}, {"x", 0}, {"s", 0}}));
        state["equipment"]["items"].Set("e99", Value::NewObject({{"d", "boots_rare"}, {"x", 0}, {"a", 0}}));
        engine::WriteFile(path, engine::WriteJson(state));
    }
};

TEST_P(Mishap, LeavesNothingHalfSpent)
{
    const KeptPlayer kept;
    const std::string& folder = kept.m_folder;
    {
        PlayedGame game(folder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
        game.StopServer();
        MakeRich(folder + "/server");
    }
    PlayedGame game(folder, engine::ePicture::None);
    ASSERT_TRUE(game.Press("NewStrongholdDialog/Back")) << game.Where(); // it has grown meanwhile
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    for (const auto& [mishap, times] : {std::pair(eMishap::IsRefused, 1), {eMishap::AnswerIsLost, 2}}) {
        std::atomic<int> left = times;
        game.StopServer();
        game.StartServer([&, mishap](std::string_view path) {
            return path == std::string("/api/") + GetParam().m_request && left > 0 && left-- ? mishap : eMishap::None;
        });
        for (const char* button : GetParam().m_way) ASSERT_TRUE(game.Press(button)) << int(mishap) << " " << button << ": " << game.Where();
        ASSERT_TRUE(game.PlayUntil([&] { return !left; }, 10)) << "nobody asked for it";
        ASSERT_TRUE(game.Settle() && game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
        EXPECT_EQ(WhereTheyDiffer(), "") << "after mishap " << int(mishap);
        game.StopServer();
        game.StartServer();
    }
    EXPECT_EQ(game.Errors(), 0);
}

// Who comes back to a game that begins anew because of it is asked for again the next time.
TEST(Mishaps, AFailedReturnIsFollowedByTheNext)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
    std::atomic<int> asked = 0;
    game.StopServer();
    game.StartServer([&](std::string_view path) { return path == "/api/resumeGame" && !asked++ ? eMishap::IsRefused : eMishap::None; });
    for (const int times : {1, 2}) {
        game.Play(10); // a shorter time away doesn't count
        GameManager::Instance()->SimulateUnpause();
        ASSERT_TRUE(game.PlayUntil([&] { return asked == times; }, 20)) << times;
        ASSERT_TRUE(game.Settle() && game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    }
}

// What is still on the home screen goes on asking for the player's things.
TEST(Mishaps, ThereIsAlwaysAPlayer)
{
    PlayedGame game({}, engine::ePicture::None);
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
    const auto* before = PlayerData::Instance().Get();
    GameManager::Instance()->RebootPlayer();
    ASSERT_TRUE(game.PlayUntil([&] { return PlayerData::Instance().Get() != before; })) << game.Where();
    EXPECT_TRUE(PlayerData::Instance());
}

// Whatever the server says of them, the workshops' screens stay open and can be left.
TEST(Workshops, StandSpoiltAnswers)
{
    static constexpr const char* BASES[] = {
        R"({"training_camp":[]})",
        R"({"training_camp":[{"plot":3,"level":3,"research_level":99,"research_ts":2e9}]})",
        R"({"training_camp":[{"plot":3,"level":-1}]})",
        R"({"training_camp":[{"plot":3,"level":2,"train_level":99,"train_num":5,"train_ts":5}]})",
        R"({"training_camp":[{"plot":3,"level":900,"train_level":0,"train_num":-5}],"builders":[{"type":"forge","index":7,"ts":5}]})",
        R"({"forge":[{"plot":3,"level":2,"train_level":-7,"train_num":5,"train_ts":5}],"training_camp":[{"plot":-1,"level":0}]})"};
    const KeptPlayer kept;
    {
        PlayedGame game(kept.m_folder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
        game.StopServer();
        Mishap::MakeRich(kept.m_folder + "/server");
    }
    PlayedGame game(kept.m_folder, engine::ePicture::None);
    ASSERT_TRUE(game.Press("NewStrongholdDialog/Back")) << game.Where();
    game.GetWorld().GetLog().RemoveSinks();
    for (const char* base : BASES) {
        SCOPED_TRACE(base);
        for (const char* button : {"Plot03/Standing/Press", "Selected/Train"}) ASSERT_TRUE(game.Press(button)) << game.Where();
        const std::string before = engine::WriteJson(AccountOnServer()["base"]);
        ServerTransactionController::Instance()->ProcessClientCommand("setPlayerBase", base, nullptr);
        game.Play(2);
        ASSERT_TRUE(game.Press("TrainingCampScreen/Back")) << game.Where();
        game.Play(2);
        ServerTransactionController::Instance()->ProcessClientCommand("setPlayerBase", before, nullptr);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    }
}

INSTANTIATE_TEST_SUITE_P(
    Game, Mishap,
    testing::Values(
        Spending{
            "Learning", "levelUpHero", {"Crew", "Heroes/List/Tiles/1", "level_up", "Lower/List/Tiles/4", "Go/level_up", "Before/Confirm"}},
        Spending{"Ascending", "ascendHero", {"Crew", "Heroes/List/Tiles/0", "Buttons/Rise", "AscendLayer/Facts/Ascend"}},
        Spending{
            "Equipping", "editHeroEquipment", {"Crew", "Heroes/List/Tiles/1", "Wears/Open", "Slots/1", "Choice/List/Tiles/0", "Apply"}},
        Spending{"Summoning", "summonHero", {"Summons", "Content/1", "Ten", "ConfirmationDialogLayer/Yes"}},
        Spending{"Building", "createBuilding", {"Plot05/Empty/Press", "BuildOptionsLayer/List/0"}},
        Spending{"Training", "startTraining", {"Plot03/Standing/Press", "Selected/Train", "Make", "TrainingConfirmationScreen/train"}},
        Spending{"Crafting", "startCrafting", {"Plot04/Standing/Press", "Selected/Craft", "Make", "TrainingConfirmationScreen/train"}},
        Spending{"Driving", "startLevel", {"Campaign", "district_0", "mission_0", "CampaignEnemiesScreen/next", "EditTeamScreen/Start"}},
        Spending{"Raiding", "startRaid", {"Buttons/Raids", "RaidScreen/Find", "RaidBattleScreen/Attack"}},
        Spending{"Asking", "getRaidLeaderboard", {"Buttons/Raids", "RaidScreen/Leaderboard"}}), // for nothing, but as often as one looks
    [](const auto& info) { return info.param.m_name; });
