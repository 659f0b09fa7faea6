// An evening on a line that cuts, delays, repeats and swaps what goes over it.
#include "Agreement.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "engine/ui/pointer/Pointer.h"
#include "gamedata/missions/MissionParams.h"
#include "localserver/LocalServer.h"
#include "PlayedGame.h"
#include "player/Mailbox.h"
#include "player/PlayerResources.h"
#include "report/Analytics.h"
#include <gtest/gtest.h>
#include <random>

using engine::Value;

namespace {

// Somebody for whom much lies ready
void Prepare(const std::string& folder)
{
    {
        PlayedGame game(folder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    }
    const std::string file = folder + "/server/account-1.json";
    const Value account = engine::ReadJson(engine::ReadFile(file));
    account.Set("level", 15);
    account.Set("campaign", 5);
    account["resources"].Set("keys", 30);
    account["chests"]["enemy_chest"].Set("count", 60);
    engine::WriteFile(file, engine::WriteJson(account));
}

// The same for the same seed, whatever is asked.
std::function<eMishap(std::string_view)> BadLine(unsigned seed)
{
    return [dice = std::mt19937(seed)](std::string_view) mutable {
        using enum eMishap;
        constexpr eMishap ALL[] = {RequestIsLost, AnswerIsLost, AnswerIsLate, ComesTwice, ComesAgainLater};
        const unsigned thrown = dice() % 10;
        return thrown < std::size(ALL) ? ALL[thrown] : None;
    };
}

// From wherever it is: by the back key, and by what has to be taken first.
bool GoHome(PlayedGame& game)
{
    for (int step = 0; step < 12; ++step) {
        if (!game.Settle()) return false;
        if (game.IsAtHome()) return true;
        engine::Pointer::PressKey(engine::eKey::Escape);
        game.Play(1);
        for (const char* button :
             {"ResultsScreen/Bottom/Next", "Skip", "Claim", "CampaignRewardsScreen/Collect", "ConfirmationDialogLayer/Yes"}) // the terms
            if (!game.IsAtHome()) game.Press(button, 0.1);
    }
    return false;
}

}

class BadLineEvening : public testing::TestWithParam<unsigned> {};

TEST_P(BadLineEvening, CreditsEverythingOnce)
{
    static const std::vector<const char*> DEEDS[] = {
        {"Drop"},
        {"DailyReward", "DailyRewardScreen/Collect"},
        {"EnemyChest/Press", "CampaignRewardsScreen/Collect"},
        {"More", "Inbox", "List/0", "Message/Claim"},
        {"Shop", "ForGems/Buy"},
        {"Summons", "Free", "One/Free", "Skip", "Claim"},
    };
    constexpr int GEMS = 50 + 15 + 10, PACK = 80, METAL = 1500; // with the drop's and the letter's
    const KeptPlayer kept;
    Prepare(kept.m_folder);
    PlayedGame game(kept.m_folder, engine::ePicture::None);
    game.GetWorld().GetLog().RemoveSinks();
    game.StopServer();
    game.StartServer(BadLine(GetParam()));
    for (int round = 0; round < 2; ++round) { // what didn't get through in the first does in the second
        for (const auto& deed : DEEDS) {
            ASSERT_TRUE(GoHome(game)) << game.Where();
            for (const char* button : deed)
                if (!game.Press(button, 3)) break;
        }
        ASSERT_TRUE(GoHome(game)) << game.Where();
        const char* const way[] = {"Campaign", "district_0", "mission_0", "CampaignEnemiesScreen/next", "EditTeamScreen/Start"};
        if (std::ranges::all_of(way, [&](const char* button) { return game.Press(button, 5); })) game.Fight();
    }
    ASSERT_TRUE(GoHome(game)) << game.Where();
    game.StopServer();
    game.StartServer();
    ASSERT_TRUE(GoHome(game)) << game.Where();

    EXPECT_EQ(WhereTheyDiffer(), "");
    const Value account = AccountOnServer(), held = account["resources"];
    EXPECT_EQ(held["gems"].ToInt32(), GEMS + PACK * (30 - held["keys"].ToInt32()));
    EXPECT_EQ(account["daily_reward"]["daily_reward"], Value(1));
    EXPECT_EQ(account["counters"]["heroes_summoned"], Value(1));
    EXPECT_GT(account["chests"]["enemy_chest"]["ts"].ToDouble(), 0) << "it rests";
    EXPECT_FALSE(PlayerData::GetMailbox()->HasMail("chest_collect")) << "all was shown";
    const int wins = Analytics::GetMissionWinCount(0, false) - 1; // as the game counts them; the first was before this evening
    EXPECT_EQ(account["counters"]["missions_lifetime"].ToInt32(), wins);
    EXPECT_EQ(held["metal"].ToInt32(), METAL + wins * int(MissionParams::Instance()->m_missions[0]->m_metal));
    EXPECT_GT(wins, 0);
}

INSTANTIATE_TEST_SUITE_P(Evening, BadLineEvening, testing::Range(1u, 5u));
