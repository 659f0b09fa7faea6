// The raids' screens, as the server's news make them.
#include "engine/core/Json.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/clan/RaidParams.h"
#include "Home.h"
#include "player/clan/PlayerClanData.h"
#include "player/versus/PlayerRaidData.h"
#include "screens/base/resources/FuelWidget.h"
#include "screens/clan/raid/RaidBattleScreen.h"
#include "screens/clan/raid/RaidHistoryWidget.h"
#include "screens/clan/raid/RaidScreen.h"
#include "screens/clan/raid/RaidTrophyRoadWidget.h"
#include "server/buckets/ServerDataBucketController.h"
#include "ui/lists/UIMultiGridTypePopulator.h"
#include <gtest/gtest.h>

using engine::Value;

class RaidScreens : public testing::Test {
protected:
    RaidScreens()
    {
        m_game.m_world.Create("Buckets").Add<ServerDataBucketController>();
        ServerTransactionController::SetLogMethod([this](std::string_view label, std::string_view name) {
            if (label.ends_with("SendTransaction")) m_sent += std::string(name) + " ";
        });
        m_game.Push("setPlayerLevel", R"({"level":9})");
        m_game.Push("setRoster", R"({"capacity":0,"heroes":{"h1":{"d":"pepper","a":0,"x":0,"s":0}},"cars":{},
            "teams":{"1":["h1"],"2":[],"def":"1","items":{},"cars":{}}})");
    }
    void Send(const char* event, int frames = 30)
    {
        ZT::SendFlowEvent(event);
        m_game.Step(frames);
    }
    void Meet(const char* team)
    {
        m_game.Push("setPlayerRaidOpponent",
                    fmt::format(R"({{"opponent":{{"name":"Ann","player_id":5,"win_points":28,"lose_points":-9,"team":{}}}}})", team));
    }
    std::string Sent() { return std::exchange(m_sent, ""); }

    Home m_game;
    std::string m_sent;
};

TEST_F(RaidScreens, AnOpponentStaysForAMinute)
{
    Meet(R"([{"d":"moss"}])");
    Send("ON_ENTER_RAID");
    Sent();
    const auto hub = m_game.m_world.FindAll<RaidScreen>().front();
    const auto look = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) m_game.m_world.Step(1);
        hub->OnFindOpponent();
        m_game.Step(30);
    };
    look(50);
    EXPECT_EQ(m_game.Shown("RaidBattleScreen").GetString("state"), "SHOW");
    EXPECT_EQ(Sent(), "");
    Send("ON_BACK");
    look(15);
    EXPECT_EQ(m_game.Shown("RaidBattleScreen").GetString("state"), "BUSY");
    EXPECT_EQ(Sent(), "getRaidOpponent ");
    RaidBattleScreen::Instance()->OnAttackClicked();
    EXPECT_EQ(Sent(), "") << "nobody knows yet whom";
    Send("ON_BACK");
    RaidBattleScreen::InitScreen({});
    Send("ON_REVENGE");
    EXPECT_EQ(Sent(), "getRevengeRaidOpponent ") << "that goes before";
}

TEST_F(RaidScreens, WhoFindsNobodyAtHomeWinsAtOnce)
{
    Meet("[]");
    Send("ON_ENTER_RAID");
    Send("ON_FIND_OPPONENT");
    Sent();
    RaidBattleScreen::Instance()->OnAttackClicked();
    RaidBattleScreen::Instance()->OnAttackClicked();
    m_game.Step(5);
    EXPECT_EQ(Sent(), "startRaid finishRaid ");
}

TEST_F(RaidScreens, WhoIsCalledOffCantBeAttacked)
{
    Meet(R"([{"d":"moss"}])");
    Send("ON_ENTER_RAID");
    Send("ON_FIND_OPPONENT");
    Sent();
    m_game.Push("clearPlayerRaidOpponent", "{}");
    RaidBattleScreen::Instance()->OnAttackClicked();
    EXPECT_EQ(Sent(), "getRaidOpponent ");
}

TEST_F(RaidScreens, WhoWaitsForFuelCanGoIn)
{
    Meet(R"([{"d":"moss"}])");
    PlayerData::GetResources()->_EmptyFuel(PlayerResources::eFuelType::raid_fuel, true);
    Send("ON_ENTER_RAID");
    Send("ON_FIND_OPPONENT");
    const ZT::Variables& shown = m_game.Shown("RaidBattleScreen");
    EXPECT_FALSE(shown.GetBool("can_afford_fuel"));
    float wait = 0;
    PlayerData::GetResources()->GetFuel(PlayerResources::eFuelType::raid_fuel, wait);
    for (float second = 0; second < wait + 2; ++second) m_game.m_world.Step(1);
    EXPECT_TRUE(shown.GetBool("can_afford_fuel"));
}

TEST_F(RaidScreens, TheRankingLeavesOutThoseBetween)
{
    Send("ON_ENTER_RAID");
    const auto hub = m_game.m_world.FindAll<RaidScreen>().front();
    Sent();
    hub->OnLeaderboardClicked();
    hub->OnLeaderboardClicked();
    EXPECT_EQ(Sent(), "getRaidLeaderboard ");
    const Value scores = Value::NewList();
    for (const int rank : {0, 1, 2, 3, 40, 41}) scores.Add(Value::NewObject({{"player_id", rank}, {"score", 900 - rank}, {"rank", rank}}));
    m_game.Push("setRaidLeaderboard", engine::WriteJson(Value::NewObject({{"scores", scores}})));
    m_game.Step(5);
    const auto list = m_game.Find("RaidLayer", "Leaderboard/List/Rows").Get<ZT::UIMultiGridTypePopulator>();
    ASSERT_EQ(list->DataCount(), 6) << "the last one isn't listed, and there is a gap";
    EXPECT_FALSE(list->GetItem(4).Get<ZT::Variables>());
    EXPECT_EQ(list->GetItem(5).Get<ZT::Variables>()->GetInt("rank"), 40);
    hub->OnLeaderboardClicked();
    EXPECT_EQ(Sent(), "") << "it is known for five minutes";
}

TEST_F(RaidScreens, TheRoadIsDrivenOnceForEachChange)
{
    const auto shown = [&] {
        const auto road = m_game.m_world.FindAll<RaidTrophyRoadWidget>().front();
        return std::pair(road->Get<ZT::Variables>()->GetInt("trophies"), road->Get<ZT::Variables>()->GetInt("chest_tier"));
    };
    m_game.Push("setPlayerRaidData", R"({"score":90})");
    Send("ON_ENTER_RAID", 60);
    EXPECT_EQ(shown(), std::pair(90, 0));
    Send("ON_HOME");
    m_game.Push("setPlayerRaidData", R"({"score":300})");
    Send("ON_ENTER_RAID", 20);
    EXPECT_EQ(shown(), std::pair(90, 0)) << "it waits until the player looks";
    m_game.Step(150);
    EXPECT_EQ(shown(), std::pair(300, 2));
    RaidParams::Instance()->m_chestTiers.resize(1);
    const auto road = m_game.m_world.FindAll<RaidTrophyRoadWidget>().front();
    road->Init();
    EXPECT_FALSE(road->Owner().IsActive()) << "one chest makes no road";
}

TEST_F(RaidScreens, OnlyWhoTookSomethingCanBeVisitedBack)
{
    const double now = ServerTime::GetCurrentTimeInSeconds();
    const struct {
        int attacker, points;
        bool isRevenge, isRevenged;
        const char* state;
        bool isWon, canRevenge;
    } cases[] = {{5, 12, false, false, "ENEMY_RAID", false, true}, {5, -4, false, false, "ENEMY_RAID", true, false},
                 {5, 12, false, true, "ENEMY_RAID", false, false}, {5, 12, true, false, "ENEMY_REVENGE", false, false},
                 {-1, 28, false, false, "YOUR_RAID", true, false}, {-1, -9, true, false, "YOUR_REVENGE", false, false}};
    RaidHistoryItem& row = *m_game.m_world.Instantiate("Frontend/Raid/HistoryRow").Get<RaidHistoryItem>();
    const ZT::Variables& shown = *row.Get<ZT::Variables>();
    for (const auto& one : cases) {
        const auto raid = std::make_shared<PlayerRaidData::RaidHistory>();
        raid->m_attackerId = one.attacker;
        raid->m_defenderId = one.attacker == 5 ? -1 : 5;
        raid->m_points = one.points;
        raid->m_isRevenge = one.isRevenge;
        raid->m_isRevenged = one.isRevenged;
        raid->m_ts = int64_t((now - 125) * 1000);
        row.OnInitItem(Value(std::shared_ptr<const PlayerRaidData::RaidHistory>(raid)));
        EXPECT_EQ(shown.GetString("state"), one.state) << one.points;
        EXPECT_EQ(shown.GetBool("won"), one.isWon) << one.points;
        EXPECT_EQ(shown.GetBool("can_revenge"), one.canRevenge) << one.state << one.points;
        EXPECT_EQ(shown.GetInt("player_id"), 5);
        EXPECT_EQ(shown.GetInt("ts"), 120) << "whole minutes";
    }
}

// A full tank needs no clock, but the attack that the clan gives comes back all the same.
TEST_F(RaidScreens, TheClansBonusComesBackToAFullTank)
{
    m_game.Push("setClanData", R"({"clan_id":4,"members":[{"player_id":-1}]})");
    m_game.Push("setClanMemberData", R"({"clan_id":4,"player_id":-1})");
    PlayerClanData& clan = *PlayerData::GetClanData();
    for (int tokens = 0; tokens < 200 && !clan.IsBuffEffectActive(eClanBuffCategory::titan, eClanBuffType::titan_fuel_bonus); ++tokens)
        clan._DonateToBuff(eClanBuffCategory::titan, true);
    m_game.Push("updatePlayerBuffData", fmt::format(R"({{"titan_fuel":{:.0f}}})", ServerTime::GetCurrentTimeInSeconds() - 86'370));
    FuelWidget& fuel = m_game.m_world.Create("fuel").Add<FuelWidget>();
    engine::Type::Of<FuelWidget>().FindField("type")->Set(&fuel, "titan_fuel");
    fuel.Refresh();
    const auto state = [&] { return fuel.Get<ZT::Variables>()->GetString("bonus_fuel_state"); };
    EXPECT_TRUE(fuel.Get<ZT::Variables>()->GetBool("is_full"));
    EXPECT_EQ(state(), "COOLDOWN");
    for (int second = 0; second < 35; ++second) m_game.m_world.Step(1);
    EXPECT_EQ(state(), "AVAILABLE");
}
