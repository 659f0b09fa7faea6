// What the server tells of raids and titans.
#include "engine/core/Json.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/TableHooks.h"
#include "Player.h"
#include "player/clan/PlayerClanData.h"
#include "player/versus/PlayerRaidData.h"
#include "player/versus/WarData.h"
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
    const RosterData& m_roster = *PlayerData::GetRoster();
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

// The fighting lasts 48 hours, a day of looking for an opponent before it.
TEST_F(Versus, AWarIsFollowedByTheClock)
{
    using enum WarData::eState;
    constexpr double HOUR = 3600;
    WarData& war = PlayerData::GetClanData()->GetWarData();
    const auto push = [&](double start, const char* state, int flipped) {
        m_player.Push("setWarData", fmt::format(R"({{"state":"{}","result":"NOT_FINISHED","clan":{{"clan_id":4,"start_ts":{},"flipped":{},
            "players":[{{"player_id":9,"clan_id":4,"num_attacks":2,"team":[null,{{"i":"h","d":"pepper","max_health":50}},{{}}],"cars":[{{}},{{"i":"c",
            "d":"pomelozest"}}]}},{{"player_id":-1,"clan_id":4,"num_attacks":2}}]}},"opponent_clan":{{"clan_id":5}}}})",
                                                state, start, flipped));
    };
    struct Case {
        double hours; // since the start
        WarData::eState state;
        int fuel;
    };
    for (const Case& one :
         {Case{-30, PREPARE, -2}, Case{-10, MATCHMAKE, -2}, Case{1, ACTIVE, 1}, Case{25, ACTIVE, 4}, Case{49, PROCESSING, 4}}) {
        push(Player::START - one.hours * HOUR, "PREPARE", 0);
        EXPECT_EQ(war.State(), PREPARE) << "as the server says";
        war.Update();
        EXPECT_EQ(war.State(), one.state) << one.hours;
        EXPECT_EQ(war.GetPlayerFuel(), one.fuel) << one.hours;
    }
    const auto player = war.FindWarPlayer(9);
    ASSERT_EQ(player->m_team.size(), 3u);
    ASSERT_EQ(player->m_cars.size(), 5u);
    EXPECT_FALSE(player->m_team[0] || player->m_team[2] || player->m_cars[0]);
    EXPECT_EQ(war.GetWarHeroCar(*player->m_team[1]), player->m_cars[1]);
    EXPECT_EQ(war.GetWarHero(*player->m_cars[1]), player->m_team[1]);
    EXPECT_GT(player->GetTeamPower(), player->m_team[1]->GetPower());
    player->m_cars[1]->m_id = "-1";
    EXPECT_EQ(player->GetTeamPower(), player->m_team[1]->GetPower()) << "a car that anybody can have adds nothing";

    // Whoever missed how the last one fell sees it before all rise again.
    push(Player::START - HOUR, "ACTIVE", 1);
    EXPECT_TRUE(war.PlayerWarClan.PendingFlip);
    EXPECT_TRUE(war.FindWarPlayer(9)->m_team[1]->IsDead());
    war.PlayerWarClan.AcknowledgeFlip();
    EXPECT_EQ(war.FindWarPlayer(9)->m_team[1]->Health(), 50);
    push(Player::START - HOUR, "ACTIVE", 1);
    EXPECT_FALSE(war.PlayerWarClan.PendingFlip);

    const char* attack = R"({"clan_id":5,"history":{"pid":9,"p":12,"t":5.5}})";
    m_player.Push("addWarAttack", attack);
    m_player.Push("addWarAttack", attack);
    EXPECT_EQ(war.OpponentWarClan.m_history.size(), 1u);
    m_player.Push("updateWarPlayer", R"({"player_id":9,"is_dead":true,"state_ts":1800000100})");
    EXPECT_EQ(war.FindWarPlayer(9)->State, WarData::WarPlayer::eState::DEAD);
    m_player.Push("removeWarPlayer", R"({"player_id":9,"clan_id":4})");
    EXPECT_FALSE(war.FindWarPlayer(9));
}

TEST_F(Versus, TheTeamThatDefendsInWarsIsRemembered)
{
    m_player.Push("setRoster", R"({"heroes":{"h1":{"d":"pepper"},"h2":{"d":"moss"}},"cars":{"c1":{"d":"pomelozest"}},
        "teams":{"1":["h2","h1","","",""],"def":"1"}})");
    const WarData& war = PlayerData::GetClanData()->GetWarData();
    using Uids = RosterData::Uids;
    EXPECT_EQ(war.UpdateAndGetPlayerWarTeam()->m_heroes, (Uids{"h2", "h1", "", "", ""})) << "until there is one: who defends at home";
    const auto stored = [&](const char* text) {
        ZT::PerPlayerPrefs::SetString("war_team", text);
        return war.UpdateAndGetPlayerWarTeam();
    };
    const std::string other = m_roster.GetHero("h1")->GetElement() == m_roster.GetCar("c1")->GetElement() ? "h2" : "h1";
    EXPECT_EQ(stored((other + ",gone:c1").c_str())->m_heroes, (Uids{other, "", "", "", ""}));
    EXPECT_EQ(stored((other + ",gone:c1").c_str())->m_cars, (Uids{"", "", "", "", ""})) << "a car of another colour";
}
