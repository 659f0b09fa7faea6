// Raids as the server sees them: whom one meets, what it brings, and who comes while one is away.
#include "Asker.h"
#include "localserver/AwayBattles.h"
#include "localserver/Call.h"
#include "localserver/city/Teams.h"

using engine::Value;

static constexpr double MINUTE = 60, HOUR = 60 * MINUTE, DAY = 24 * HOUR;

class LocalServerRaids : public LocalServerRules {
protected:
    void SetUp() override
    {
        m_player.m_host.GetWorld().GetRandom().Seed(7);
        LocalServerRules::SetUp();
        m_player.Known().SetNumber("level", 5);
        m_player.Known().State()["resources"].Set("cash", 1000);
    }
    int Trophies() { return m_player.Pushed("setPlayerRaidData")["score"].ToInt32(); }
    void SetTrophies(int score) { m_player.Known().State()["raid"].Set("score", score); }
    const Value& Opponent() { return m_player.Pushed("setPlayerRaidOpponent")["opponent"]; }
    const Value& Raids() { return m_player.Pushed("addPlayerRaidHistory")["history"]; }
    int Finish(const std::string& result, int killed)
    {
        return m_player.Ask("finishRaid", Object({{"won", result.starts_with("WON")}, {"result", result}, {"enemies_killed", killed}}));
    }
    Value Crew()
    {
        const Value heroes = Value::NewList();
        for (const auto [uid, hero] : m_player.Known().Heroes().Entries())
            if (heroes.Size() < 5) heroes.Add(hero);
        return Object({{"team", heroes}, {"cars", Value::NewList()}});
    }
};

TEST_F(LocalServerRaids, MoveTrophiesAndPayForEachRival)
{
    const engine::UseWorld tables(&m_player.m_host.GetWorld());
    m_player.Ask("getRaidOpponent", Object({{"is_reroll", false}}));
    const int first = Opponent()["player_id"].ToInt32();
    EXPECT_LT(PowerOf(Opponent()), PowerOf(Crew()));
    EXPECT_EQ(Opponent()["lose_points"], Value(0)) << "who has nothing can lose nothing";
    m_player.Ask("getRaidOpponent", Object({{"is_reroll", false}}));
    EXPECT_EQ(Opponent()["player_id"], Value(first)) << "another one is not for nothing";
    m_player.Ask("getRaidOpponent", Object({{"is_reroll", true}}));
    EXPECT_NE(Opponent()["player_id"], Value(first));
    EXPECT_EQ(m_player.Held("cash"), 950);
    m_player.Ask("getGamerCard", Object({{"profile_id", Opponent()["player_id"]}}));
    EXPECT_EQ(m_player.Pushed("setDataBucket")["data"]["team"], Opponent()["team"]) << "his card shows who is at his door";

    const int rivals = int(Opponent()["team"].Size());
    const int won = Opponent()["win_points"].ToInt32(), rival = Opponent()["player_id"].ToInt32(), metal = m_player.Held("metal");
    ASSERT_EQ(m_player.Ask("startRaid"), 200);
    ASSERT_EQ(Finish("WON", 5), 200);
    EXPECT_EQ(Trophies(), won);
    EXPECT_EQ(m_player.m_host.GetDocuments().Get("city-1")["trophies"][std::to_string(rival)], Value(-won)) << "they come from somebody";
    const Value results = m_player.Pushed("setDataBucket")["data"];
    EXPECT_EQ(results["mission_state"].AsText(), "Won");
    EXPECT_EQ(m_player.Held("metal"), metal + results["rewards"]["metal"].ToInt32());
    EXPECT_GT(results["rewards"]["metal"].ToInt32(), 0);
    EXPECT_EQ(m_player.Pushed("setPlayerStats")["hero_chest"]["count"], Value(rivals));
    EXPECT_EQ(m_player.Pushed("setPlayerStats")["raids_won"], Value(1));
    EXPECT_EQ(Raids()[size_t(0)]["points"], Value(won));
    ASSERT_EQ(Finish("WON", 5), 200);
    EXPECT_EQ(Trophies(), won) << "nobody can be beaten twice";
}

TEST_F(LocalServerRaids, GuestsComeWhileOneIsAwayButNotTooOften)
{
    SetTrophies(400);
    m_player.Login();
    EXPECT_EQ(Raids().Size(), 0u);
    m_player.m_host.LetPass(2 * HOUR);
    m_player.Login();
    EXPECT_EQ(Raids().Size(), 0u) << "there is peace for some hours";
    m_player.m_host.LetPass(30 * DAY);
    m_player.Login();
    EXPECT_LE(Raids().Size(), 10u);
    EXPECT_GE(Raids().Size(), 6u);
    int lost = 0;
    for (const Value& raid : Raids().Items()) lost += raid["points"].ToInt32();
    EXPECT_EQ(Trophies(), 400 - lost);
    EXPECT_LE(lost, 100);
    const auto robbed = std::ranges::find_if(Raids().Items(), [](const Value& raid) { return raid["points"].ToInt32() > 0; });
    ASSERT_NE(robbed, Raids().Items().end());
    const Value raid = robbed->Copy();
    const auto avenge = [&] {
        m_player.Ask("getRevengeRaidOpponent", Object({{"attacker_id", raid["attacker_id"]}, {"attack_ts", raid["ts"]}}));
    };
    avenge();
    EXPECT_EQ(Opponent()["player_id"], raid["attacker_id"]);
    EXPECT_GE(Opponent()["win_points"].ToInt32(), raid["points"].ToInt32());
    Finish("WON", 5);
    const Value& known = Raids();
    EXPECT_TRUE(
        std::ranges::any_of(known.Items(), [&](const Value& one) { return one["ts"] == raid["ts"] && one["is_revenged"].ToBool(); }));
    EXPECT_TRUE(known[known.Size() - 1]["is_revenge"].ToBool());
    avenge();
    EXPECT_EQ(m_player.m_order[0], "clearPlayerRaidOpponent") << "once is enough";
}

TEST_F(LocalServerRaids, PayForWhoWasBeatenBeforeTheTimeRanOut)
{
    m_player.Ask("getRaidOpponent", Object({{"is_reroll", false}}));
    m_player.Ask("startRaid");
    const int metal = m_player.Held("metal");
    m_player.Ask(
        "finishRaid",
        Object({{"won", false}, {"result", "TIMED_OUT"}, {"enemies_killed", 0}, {"colors_killed", Value::NewList({1, 0, 1, 0, 0})}}));
    EXPECT_GT(m_player.Held("metal"), metal);
    EXPECT_EQ(m_player.Pushed("setDataBucket")["data"]["mission_state"].AsText(), "TimeUp");
}

// Both sides fight by the battle's own rules, and nobody plays well. A season of four weeks takes three times as long.
TEST_F(LocalServerRaids, KeepTheBalance)
{
    constexpr int DAYS = 28, RAIDS = 5;
    const engine::UseWorld tables(&m_player.m_host.GetWorld());
    const auto battles = AwayBattles::Make();
    for (const auto [uid, hero] : m_player.Known().Heroes().Entries()) hero.Set("a", 1), hero.Set("x", 1500);
    int won = 0;
    for (int day = 0; day < DAYS; ++day) {
        const int before = Trophies();
        m_player.m_host.LetPass(DAY);
        m_player.Login();
        EXPECT_GE(Trophies(), before - 20) << "nobody is raided into misery";
        for (int raid = 0; raid < RAIDS; ++raid) {
            m_player.m_host.LetPass(2 * MINUTE);
            m_player.Ask("getRaidOpponent", Object({{"is_reroll", false}}));
            const bool isWon = battles->AreWonByAttackers(Crew(), Opponent(), uint64_t(day * RAIDS + raid));
            won += isWon;
            Finish(isWon ? "WON" : "LOST", isWon ? 5 : 2);
        }
    }
    EXPECT_NEAR(double(won) / (DAYS * RAIDS), 0.6, 0.12);
    EXPECT_GT(Trophies(), 200);
}
