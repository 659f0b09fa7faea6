// What the server tells of raids and titans.
#include "engine/core/Json.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/TableHooks.h"
#include "Player.h"
#include "player/clan/PlayerClanData.h"
#include "player/versus/PlayerRaidData.h"
#include <gtest/gtest.h>

class Versus : public testing::Test {
protected:
    Versus()
    {
        ZT::PerPlayerPrefs::SetPlayerIdSource([] { return 7; });
    }
    Player m_player;
    PlayerRaidData& m_raids = *PlayerData::GetRaidData();
    const TitanData& m_titan = PlayerData::GetClanData()->GetTitanData();
};

// Nobody is logged in, so that the player's id is -1.
TEST_F(Versus, RaidsAreNewsOnce)
{
    const auto push = [this](int attacker, int defender, int64_t time, int points) {
        m_player.Push("addPlayerRaidHistory", fmt::format(R"({{"history":[{{"attacker_id":{},"defender_id":{},"ts":{},"points":{}}}]}})",
                                                          attacker, defender, time, points));
    };
    constexpr int64_t START = int64_t(Player::START) * 1000;
    push(5, -1, START + 5000, 10);
    EXPECT_FALSE(m_raids.HasUnseenRaids()) << "nobody has looked before";
    push(5, -1, START + 6000, 10);
    push(-1, 5, START + 7000, 10);
    push(5, -1, START + 6000, 0);
    ASSERT_EQ(m_raids.UnseenRaids().size(), 2u);
    EXPECT_EQ(m_raids.GetHistory().size(), 3u);
    EXPECT_FALSE(m_raids.UnseenRaids()[0].CanRevenge()) << "there is nothing to win back";
    EXPECT_TRUE(m_raids.UnseenRaids()[1].CanRevenge());
    EXPECT_EQ(m_raids.GetHistory()[0].GetAttackType(), PlayerRaidData::RaidHistory::eAttackType::YOUR_RAID);
    m_raids.SetAllRaidsSeen();
    push(-1, 5, START + 8000, 10);
    EXPECT_FALSE(m_raids.HasUnseenRaids());

    const engine::Value body = engine::Value::NewObject();
    ServerTransactionController::Instance()->m_addGlobalTransactionData(body);
    EXPECT_EQ(body["last_raid_ts"].AsInt(), START + 8000);
}

TEST_F(Versus, EqualPlayersShareTheirPlace)
{
    m_player.Push("setRaidLeaderboard", R"({"scores":[{"player_id":1,"score":900,"rank":0,"n":"Ann"},{"player_id":-1,"score":900,"rank":1},
        {"player_id":3,"score":800,"rank":2}]})");
    std::string places;
    for (const auto& score : m_raids.RaidLeaderboardScores()) places += score.m_data["rank_string"].ToText() + " ";
    EXPECT_EQ(places, "=1 =1 3 ");
    EXPECT_EQ(m_raids.RaidLeaderboardScores()[0].m_data["n"].ToText(), "Ann");
    EXPECT_EQ(m_raids.Score(), 900) << "the player's own";
    m_player.Wait(299);
    EXPECT_TRUE(m_raids.IsLeaderboardValid());
    m_player.Wait(1);
    EXPECT_FALSE(m_raids.IsLeaderboardValid());
}

TEST_F(Versus, AnOpponentBringsATeam)
{
    m_player.Push("setPlayerRaidOpponent",
                  R"({"opponent":{"name":"Bo","team":[{"d":"pepper"},{"d":"moss"}],"car_ids":["c7"],"cars":[{"d":"pomelozest"},{}]}})");
    const auto opponent = m_raids.Opponent();
    ASSERT_TRUE(opponent);
    EXPECT_EQ(opponent->m_team.at(1)->m_id, "1");
    EXPECT_EQ(opponent->m_cars.at(0)->m_id, "c7");
    EXPECT_FALSE(opponent->m_cars.at(1));
    m_player.Push("clearPlayerRaidOpponent", "{}");
    EXPECT_FALSE(m_raids.Opponent());
}

TEST_F(Versus, ATitanIsFoughtByAll)
{
    EXPECT_EQ(TableHooks::Current().m_currentTitan(), "");
    auto definition = std::make_shared<TitanDefinition>();
    definition->m_id = "big";
    definition->m_minionBuffs = {{TitanDefinition::eTitanBuff::ARMOR, 50}, {TitanDefinition::eTitanBuff::ARMOR, 30}};
    MissionParams::Instance()->m_titanDefinitions.push_back(definition);
    m_player.Push("setTitanData", R"({"state":"ACTIVE","mode":"KILL_ALL","titan_id":"big","stages":[{"enemies":[{"health":500}]},
        {"enemies":[{"health":0},{"health":-3}]},{"enemies":[{"health":5}]}],"scores":[{"pid":1,"d":40}]})");
    EXPECT_EQ(TableHooks::Current().m_currentTitan(), "big");
    float armour = 0, most = 0;
    m_titan.GetArmorBuff(armour, most);
    EXPECT_EQ(armour, 30);
    EXPECT_EQ(most, 80);
    EXPECT_EQ(m_titan.m_modeData->GetTotalRemainingHealth(), 502);

    const auto titan = m_titan.m_modeData;
    const char* attack = R"({"titan":{"stages":[{"enemies":[{"health":-1}]}]},"player_id":2,"score":{"pid":2,"d":60},
        "history":{"pid":2,"d":60,"t":5.5}})";
    m_player.Push("addTitanAttack", attack);
    m_player.Push("addTitanAttack", attack);
    EXPECT_EQ(m_titan.m_modeData, titan) << "in place";
    EXPECT_TRUE(titan->IsDefeated());
    ASSERT_EQ(m_titan.m_scores.size(), 2u);
    EXPECT_EQ(m_titan.m_scores[0].m_totalDamage, 60);
    EXPECT_EQ(m_titan.m_history.size(), 1u);
}
