// A player in his clan's war, from the question whether he takes part to what it brings.
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "mission/MissionController.h"
#include "PlayedGame.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "player/versus/WarData.h"
#include "rules/WarClock.h"
#include "server/ServerTime.h"
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <thread>

using engine::Value;
using eState = WarData::eState;
using ePlayerState = WarData::WarPlayer::eState;

static constexpr double HOUR = 3600;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }
static WarData& War() { return Clan().GetWarData(); }

// Who has played for some weeks: old enough for wars, and stronger than the weakest of any clan. A common crew isn't: the rivals of some
// clans are all as strong as that, and then luck decides.
static void Grow(const std::string& playerFolder)
{
    {
        PlayedGame game(playerFolder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
    }
    const std::string path = playerFolder + "/server/account-1.json";
    const Value account = engine::ReadJson(engine::ReadFile(path));
    account.Set("level", 20);
    account.Set("tutorial", Value::NewList({255, 255, 255, 224}));
    constexpr const char* CREW[] = {"clutch", "gasket", "marina", "oskar", "jackie"};
    const Value& roster = account["roster"];
    for (size_t place = 0; place < std::size(CREW); ++place)
        roster["heroes"].Set(fmt::format("strong{}", place), Value::NewObject({{"d", CREW[place]}, {"a", 2}, {"x", 100'000}, {"s", 1}}));
    engine::WriteFile(path, engine::WriteJson(account));
}

struct PlayedWar : PlayedGame {
    using PlayedGame::PlayedGame;
    // The server tells of the war over the lasting connection, which runs in real time.
    void Live(double seconds)
    {
        Rest(seconds);
        Settle(5);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        Play(0.1);
    }
    bool WaitForWar(eState state)
    {
        for (int hour = 0; hour < 8 * 24 && War().State() != state; ++hour) Live(HOUR);
        return War().State() == state;
    }
    // Who joins the clan in the last minutes before the sides are chosen isn't asked any more.
    bool WaitForQuestion()
    {
        const bool isLate = War().State() == eState::PREPARE &&
                            ServerTime::GetCurrentTimeInSeconds() > WarClock::GetMatchmakingTs(War().PlayerWarClan.m_startTs) - HOUR;
        return (!isLate || WaitForWar(eState::INACTIVE)) && WaitForWar(eState::PREPARE);
    }
};

// With PICTURES set in the environment it is drawn, and saves what one sees on the way: that takes five minutes.
TEST(War, IsFoughtByThePlayerAndHisClan)
{
    const bool isDrawn = std::getenv("PICTURES");
    const KeptPlayer kept;
    Grow(kept.m_folder);
    PlayedWar player(kept.m_folder, isDrawn ? engine::ePicture::OffScreen : engine::ePicture::None);
    const auto save = [&](const char* name) {
        player.Play(1.5);
        if (isDrawn) player.Save(std::string("war-") + name);
    };
    if (isDrawn) player.DrawWell();
    ASSERT_TRUE(player.PlayUntil(&GameRun::IsAtHome) && player.Settle()) << player.Where();
    ASSERT_TRUE(player.Press("Buttons/Clan") && player.WaitFor("FindCreateClanScreen", 10)) << player.Where();
    player.Play(1);
    ASSERT_TRUE(player.Press("List/0") && player.Settle() && player.Press("Bottom/Join")) << player.Where();
    ASSERT_TRUE(player.WaitFor("ClanHomeScreen", 10) && player.WaitForQuestion()) << player.Where();

    // He says yes, and puts five on guard.
    ASSERT_TRUE(player.Press("ClanHomeScreen/Back")) << player.Where();
    save("question");
    ASSERT_TRUE(player.Press("ClanWarOptInDialog/In") && player.WaitFor("ClanWarHelpScreen", 5)) << player.Where();
    save("help");
    ASSERT_TRUE(player.Press("ClanWarHelpScreen/Next") && player.WaitFor("EditTeamScreen", 5)) << player.Where();
    save("guards");
    ASSERT_TRUE(player.Press("EditTeamScreen/Save") && player.WaitFor("ClanHomeScreen", 5) && player.Settle()) << player.Where();
    save("tab-before");
    ASSERT_TRUE(War().IsPlayerInWar());
    EXPECT_GT(War().GetLocalWarPlayer()->GetRemainingPoints(), 0) << "the server knows them";

    // The other side is found, and comes.
    ASSERT_TRUE(player.Press("War/Garage") && player.WaitFor("ClanWarScreen", 5)) << player.Where();
    save("map-before");
    ASSERT_TRUE(player.WaitForWar(eState::ACTIVE)) << player.Where();
    save("begins");
    const auto isAttacked = [] {
        return std::ranges::any_of(War().PlayerWarClan.m_players, [](const auto& one) { return one->State == ePlayerState::DEFENDING; });
    };
    for (int i = 0; i < 24 * 60 && !isAttacked(); ++i) player.Live(60);
    EXPECT_TRUE(isAttacked()) << "nobody comes";
    save("attacked");
    for (int i = 0; i < 20; ++i) player.Live(60);
    EXPECT_FALSE(War().OpponentWarClan.m_history.empty());

    // He goes visiting.
    ASSERT_TRUE(player.Press("ClanWarScreen/Find")) << player.Where();
    save("found");
    for (int i = 0; i < 10 && !(player.Press("ClanWarScreen/Attack", 1) && player.WaitFor("EditTeamScreen", 5)); ++i) {
        player.Press("Popup/Yes", 1); // somebody of his clan was quicker
        player.Live(60);
        player.Press("ClanWarScreen/Find", 1);
    }
    ASSERT_TRUE(player.WaitFor("EditTeamScreen", 5)) << player.Where();
    ASSERT_TRUE(player.Press("EditTeamScreen/Autofill")) << player.Where();
    save("team");
    ASSERT_TRUE(player.Press("EditTeamScreen/Start") && player.Fight() && player.WaitFor("ClanWarScreen")) << player.Where();
    save("points");
    const MissionController& mission = *MissionController::Instance();
    EXPECT_TRUE(mission.GetState() == eMissionState::Won) << "against somebody weak";
    EXPECT_GT(War().GetLocalWarPlayer()->m_score, 0);
    EXPECT_EQ(War().PlayerWarClan.m_history.back().m_points, War().GetLocalWarPlayer()->m_score);
    EXPECT_EQ(War().GetPlayerFuel(), 2);
    EXPECT_EQ(War().m_usedHeroes.size(), 5u) << "once in a war";

    // And what it has brought
    ASSERT_TRUE(player.WaitForWar(eState::FINISHED) && player.WaitFor("WarRewardScreen", 20)) << player.Where();
    save("reward");
    const int flags = PlayerData::GetResources()->GetResource(eResourceType::clan_buff_tokens);
    ASSERT_TRUE(player.Press("WarRewardScreen/Collect") && player.WaitFor("ClanWarScreen", 5) && player.Settle()) << player.Where();
    EXPECT_GT(PlayerData::GetResources()->GetResource(eResourceType::clan_buff_tokens), flags);
    ASSERT_TRUE(player.Press("ClanWarScreen/Back") && player.WaitFor("ClanHomeScreen", 5)) << player.Where();
    save("tab-after");
    if (Clan().HasWarChest()) {
        ASSERT_TRUE(player.Press("War/Chest")) << player.Where();
        save("chest");
        while (player.Press("CampaignRewardsScreen/Collect", 2)) player.Play(1); // perhaps the clan has filled two
        EXPECT_FALSE(Clan().HasWarChest());
        ASSERT_TRUE(player.WaitFor("ClanHomeScreen", 5)) << player.Where();
    }
    ASSERT_TRUE(player.Press("Buttons/Ranking") && player.WaitFor("ClanWarLeaderboardScreen", 5)) << player.Where();
    save("ranking");
    EXPECT_EQ(player.Errors(), 0);
}
