// A player and his clan bring down a titan, by pointer alone; flags help them.
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "PlayedGame.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "server/ServerTime.h"
#include <gtest/gtest.h>

using engine::Value;

static constexpr double HOUR = 3600;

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
    account["resources"].Set("clan_buff_tokens", 30);
    account["resources"].Set("clan_buff_tokens_lg", 30);
    account["resources"].Set("cash", 0);
    for (const auto& [uid, hero] : account["roster"]["heroes"].Entries()) hero.Set("a", 1), hero.Set("x", 20'000);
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
        const TitanData::KillAllTitansMode& titan = *Titan().m_modeData;
        const int before = titan.GetTotalRemainingHealth();
        ASSERT_TRUE(player.Hit(titan.m_stages[0].IsAlive()   ? "Low/Fight"
                               : titan.m_stages[1].IsAlive() ? "1/Fight"
                                                             : "2/Fight"))
            << player.Where();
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
