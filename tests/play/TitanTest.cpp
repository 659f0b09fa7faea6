// A player and his clan bring down a titan, by pointer alone; flags help them.
#include "battle/rules/M3Game.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "localserver/LocalServer.h"
#include "PlayedGame.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerResources.h"
#include "screens/crew/heroes/HeroLeveledUpScreen.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include "ui/dd/Variables.h"
#include <gtest/gtest.h>

using engine::Value;

static constexpr double HOUR = 3600;
static constexpr int FLAGS = 30;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }
static const TitanData& Titan() { return Clan().GetTitanData(); }

// Who has played for some days, and has flags to give.
static void Grow(const std::string& playerFolder)
{
    {
        PlayedGame game(playerFolder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
    }
    const std::string path = playerFolder + "/server/account-1.json";
    const Value account = engine::ReadJson(engine::ReadFile(path));
    account.Set("level", 12);
    account.Set("tutorial", Value::NewList({255, 255, 255, 224}));
    account["resources"].Set("clan_buff_tokens", FLAGS);
    account["resources"].Set("clan_buff_tokens_lg", FLAGS);
    account["resources"].Set("cash", 0);
    for (const auto& [uid, hero] : account["roster"]["heroes"].Entries()) hero.Set("a", 1), hero.Set("x", uid == "h5" ? 0 : 20'000);
    engine::WriteFile(path, engine::WriteJson(account));
}

struct Hunter : PlayedGame {
    using PlayedGame::PlayedGame;
    static bool CanHit()
    {
        return Titan().m_state == TitanData::eState::ACTIVE && ServerTime::GetCurrentTimeInSeconds() < Titan().m_finishTS &&
               PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::titan_fuel) > 0;
    }
    bool JoinClan()
    {
        return PlayUntil(&GameRun::IsAtHome) && Settle() && Press("Buttons/Clan") && WaitFor("FindCreateClanScreen", 10) && Settle() &&
               Press("List/0") && Settle() && Press("Bottom/Join") && WaitFor("ClanHomeScreen", 10);
    }
    static const char* ChooseStage()
    {
        const auto& stages = Titan().m_modeData->m_stages;
        return stages[0].IsAlive() ? "Low/Fight" : stages[1].IsAlive() ? "1/Fight" : "2/Fight";
    }
    bool Hit(const std::string& button)
    {
        if (!Press(button)) return false;
        Press("Popup/Yes", 1); // it wears armour
        return Press("EditTeamScreen/Start") && Fight() && WaitFor("TitanResultsScreen", 10);
    }
};

TEST(Titan, IsTowedAwayByPlayerAndClan)
{
    const KeptPlayer kept;
    Grow(kept.m_folder);
    Hunter player(kept.m_folder, engine::ePicture::None);
    ASSERT_TRUE(player.JoinClan() && player.Press("Tabs/Titan")) << player.Where();
    int ownDamage = 0;
    for (int steps = 0; !Clan().HasTitanChest() && steps < 500; ++steps) {
        if (!player.CanHit()) {
            player.Rest(HOUR / 4); // the others go on
            player.Settle(5);
            continue;
        }
        const int before = Titan().m_modeData->GetTotalRemainingHealth();
        ASSERT_TRUE(player.Hit(player.ChooseStage())) << player.Where();
        ASSERT_TRUE(player.Press("TitanResultsScreen/Next") && player.WaitFor("ClanHomeScreen", 30)) << player.Where();
        ownDamage += before - Titan().m_modeData->GetTotalRemainingHealth();
    }
    EXPECT_GT(ownDamage, 0);
    const int gems = PlayerData::GetResources()->GetResource(eResourceType::gems);
    ASSERT_TRUE(player.Press("Low/Chest") && player.WaitFor("TitanRewardScreen", 10)) << player.Where();
    ASSERT_TRUE(player.Press("Low/Collect") && player.WaitFor("ClanHomeScreen", 10) && player.Settle()) << player.Where();
    EXPECT_GT(PlayerData::GetResources()->GetResource(eResourceType::gems), gems);
    EXPECT_FALSE(Clan().HasTitanChest());
    EXPECT_EQ(player.Errors(), 0);
}

TEST(Titan, IsLeftWhenTheServerNeverAnswers)
{
    const KeptPlayer kept;
    Grow(kept.m_folder);
    Hunter player(kept.m_folder, engine::ePicture::None);
    ASSERT_TRUE(player.JoinClan() && player.Press("Tabs/Titan")) << player.Where();
    for (int i = 0; i < 100 && !player.CanHit(); ++i) player.Rest(HOUR / 4), player.Settle(5);
    std::atomic<int> lost = 0;
    player.StopServer();
    player.StartServer(
        [&](std::string_view path) { return path == "/api/startTitanBattle" && ++lost ? eMishap::RequestIsLost : eMishap::None; });
    ASSERT_TRUE(player.Press(player.ChooseStage())) << player.Where();
    player.Press("Popup/Yes", 1);
    ASSERT_TRUE(player.Press("EditTeamScreen/Start") && player.PlayUntil([&] { return lost > 1; })) << player.Where();
    EXPECT_TRUE(player.PlayUntil(&GameRun::IsAtHome) && player.Settle()) << player.Where();
    player.StopServer();
}

TEST(Titan, IsLeftWhenTheLoginIsForgottenOnTheWayThere)
{
    const KeptPlayer kept;
    Grow(kept.m_folder);
    Hunter player(kept.m_folder, engine::ePicture::None);
    ASSERT_TRUE(player.JoinClan() && player.Press("Tabs/Titan")) << player.Where();
    for (int i = 0; i < 100 && !player.CanHit(); ++i) player.Rest(HOUR / 4), player.Settle(5);
    std::atomic<bool> isLost = false;
    player.StopServer();
    player.StartServer([&](std::string_view path) {
        return path == "/api/startTitanBattle" && !isLost.exchange(true) ? eMishap::RequestIsLost : eMishap::None;
    });
    ASSERT_TRUE(player.Press(player.ChooseStage())) << player.Where();
    player.Press("Popup/Yes", 1);
    ASSERT_TRUE(player.Press("EditTeamScreen/Start") && player.PlayUntil([&] { return bool(isLost); })) << player.Where();
    ServerTransactionController::Instance()->ProcessClientCommand("clearAuthToken", "{}", nullptr);
    EXPECT_TRUE(player.PlayUntil(&GameRun::IsAtHome) && player.Settle()) << player.Where();
    player.StopServer();
}

// On his second day, when they work for him too.
TEST(Flags, AreSeenInBattleAndAtHome)
{
    const KeptPlayer kept;
    Grow(kept.m_folder);
    Hunter player(kept.m_folder, engine::ePicture::None);
    ASSERT_TRUE(player.JoinClan()) << player.Where();
    for (int hour = 0; hour < 25; ++hour) player.Rest(HOUR), player.Settle(5);
    const auto give = [&](const char* button, eClanBuffCategory category, int level) {
        bool isGiven = player.Press(button);
        for (int i = 0; i < 25 && isGiven && Clan().GetPlayerClan()->GetBuff(category)->GetLevel() < level; ++i)
            isGiven = player.Press(button);
        return isGiven && Clan().GetPlayerClan()->GetBuff(category)->GetLevel() >= level;
    };
    ASSERT_TRUE(player.Press("Tabs/Buff")) << player.Where();
    ASSERT_TRUE(give("Titan/Give/Large", eClanBuffCategory::titan, 1)) << player.Where();
    ASSERT_TRUE(give("Base/Give/Large", eClanBuffCategory::hq, 2)) << player.Where();
    EXPECT_LT(PlayerData::GetResources()->GetResource(eResourceType::clan_buff_tokens_lg), FLAGS);

    ASSERT_TRUE(player.Press("Tabs/Titan")) << player.Where();
    for (int i = 0; i < 100 && !player.CanHit(); ++i) player.Rest(HOUR / 4), player.Settle(5);
    ASSERT_TRUE(player.Press(player.ChooseStage())) << player.Where();
    player.Press("Popup/Yes", 1);
    ASSERT_TRUE(player.Press("EditTeamScreen/Start")) << player.Where();
    ASSERT_TRUE(player.PlayUntil([] { return M3Game::Instance() && M3Game::Instance()->TimeRemaining() > 0; })) << player.Where();
    EXPECT_GT(M3Game::Instance()->TimeRemaining(), 100) << "there is more time";
    ASSERT_TRUE(player.Fight() && player.WaitFor("TitanResultsScreen", 10)) << player.Where();
    EXPECT_GT(M3Game::Instance()->TotalDamageBuffTileHits(), 0) << "and some tiles hit harder";
    ASSERT_TRUE(player.Press("TitanResultsScreen/Next") && player.WaitFor("ClanHomeScreen", 30)) << player.Where();

    ASSERT_TRUE(player.Press("Bar/Back") && player.PlayUntil(&GameRun::IsAtHome, 10)) << player.Where();
    const int cash = PlayerData::GetResources()->GetResource(eResourceType::cash);
    ASSERT_TRUE(player.Press("CashVan/Here") && player.Settle()) << player.Where();
    EXPECT_GT(PlayerData::GetResources()->GetResource(eResourceType::cash), cash);
    EXPECT_FALSE(player.Press("CashVan/Here", 1)) << "it is on its way";

    // A lesson gives more, and the wheel tells only its own part.
    for (const char* button : {"Crew", "Heroes/List/Tiles/4", "level_up", "Lower/List/Tiles/0", "Go/level_up", "Popup/Yes"})
        ASSERT_TRUE(player.Press(button)) << button << ": " << player.Where();
    ASSERT_TRUE(player.WaitFor("HeroLeveledUpScreen")) << player.Where();
    const ZT::Variables& lesson = *HeroLeveledUpScreen::Instance()->Get<ZT::Variables>();
    const int learned = lesson.GetInt("xp_change") + lesson.GetInt("buff_xp_delta");
    EXPECT_GT(lesson.GetInt("buff_xp_delta"), 0);
    ASSERT_TRUE(player.Press("Before/Confirm")) << player.Where();
    const auto hasTurned = [&] {
        const std::string state = lesson.GetString("bonus_xp_state");
        return state == "choice" || state == "accept_only"; // where nothing better can come
    };
    ASSERT_TRUE(player.PlayUntil(hasTurned, 30)) << player.Where();
    EXPECT_NEAR(lesson.GetInt("bonus_xp_amount"), learned * lesson.GetInt("bonus_xp_percent") / 100, 1);
    EXPECT_EQ(player.Errors(), 0);
}
