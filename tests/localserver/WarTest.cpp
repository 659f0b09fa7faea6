// Wars between the clans of the city: how they go by themselves, and what the player's part in them brings.
#include "Asker.h"
#include "engine/storage/JsonFile.h"
#include "localserver/city/City.h"
#include "localserver/city/ClanWar.h"

using engine::Value;

static constexpr double MINUTE = 60, HOUR = 3600, DAY = 24 * HOUR, MONDAY = 1'767'571'200;
static constexpr int MILA = 1;

class CityWars : public ::testing::Test {
protected:
    CityWars() : m_world({.content = "content", .builtContent = engine::BuiltContentFolder()})
    {
        m_world.Instantiate("GameParams");
        m_world.Step(0);
        m_book.people = engine::ReadJsonFile("content/tables/server/people.json");
        m_book.text = [](const std::string& key) { return key; };
        m_book.everybody = "city";
    }
    City Join(int clan, int seed = 5) const
    {
        City city(m_book, City::NewState(seed, m_book, MONDAY));
        city.Meet({.id = MILA, .name = "Mila", .avatar = -4, .level = 12});
        city.Join(clan, MILA);
        return city;
    }
    engine::World m_world;
    City::Book m_book;
};

// Large clans and small ones, for two months: they fight, but within the rules, and mostly neither side runs away with it.
TEST_F(CityWars, AreFairAndLively)
{
    int wars = 0, won = 0, close = 0, chests = 0;
    for (const int clan : {20, 21, 17, 12, 3}) {
        City city = Join(clan);
        std::string phase;
        for (double now = MONDAY; now < MONDAY + 56 * DAY; now += 2 * HOUR) {
            city.LiveUntil(now);
            city.TakeNews();
            ClanWar war(city);
            for (const Value& letter : war.TakeLetters()) chests += letter["kind"].AsText() == "chest";
            const Value told = war.Describe();
            if (const std::string before = std::exchange(phase, told["state"].ToText()); phase != "FINISHED" || before == phase) continue;
            ++wars;
            int score[2] = {};
            std::map<int, int> attacks;
            for (const int side : {0, 1}) {
                const Value& one = told[side ? "opponent_clan" : "clan"];
                for (const Value& player : one["players"].Items()) score[side] += player["score"].ToInt32();
                for (const Value& attack : one["history"].Items()) {
                    ++attacks[attack["pid"].ToInt32()];
                    EXPECT_GE(attack["p"].ToInt32(), 0);
                    const double at = attack["t"].ToDouble() - one["start_ts"].ToDouble();
                    EXPECT_TRUE(at > 0 && at <= 2 * DAY + 5 * MINUTE) << at;
                }
            }
            for (const auto& [id, count] : attacks) EXPECT_LE(count, 6) << id;
            EXPECT_GT(attacks.size(), told["clan"]["players"].Size()) << "both sides fight";
            won += told["result"].AsText() == "WON";
            EXPECT_EQ(score[0] > score[1], told["result"].AsText() == "WON");
            close += std::min(score[0], score[1]) * 10 > std::max(score[0], score[1]) * 6;
        }
    }
    EXPECT_GE(wars, 35);
    EXPECT_NEAR(double(won) / wars, 0.5, 0.2);
    EXPECT_GT(double(close) / wars, 0.6);
    EXPECT_GT(chests, 20);
}

class LocalServerWars : public LocalServerRules {
protected:
    void SetUp() override
    {
        m_player.m_host.GetWorld().GetRandom().Seed(5);
        LocalServerRules::SetUp();
        m_player.Known().SetNumber("level", 12);
        m_player.Ask("joinClan", Object({{"clan_id", 20}}));
        for (const auto& [uid, hero] : m_player.Known().Heroes().Entries())
            if (m_heroes.Size() < 5) m_heroes.Add(uid);
    }
    const Value& War() { return m_player.Pushed("setWarData"); }
    bool WaitFor(std::string_view state)
    {
        for (int hour = 0; hour < 8 * 24; ++hour) {
            m_player.Ask("getWarState");
            if (War()["state"].AsText() == state) return true;
            m_player.m_host.LetPass(HOUR);
        }
        return false;
    }
    Value Find(int id, const char* side = "clan")
    {
        m_player.Ask("getWarState");
        for (const Value& player : War()[side]["players"].Items())
            if (player["player_id"] == Value(id)) return player;
        return {};
    }
    // Whoever can be attacked right now
    int FindOpponent()
    {
        m_player.Ask("getWarState");
        for (const Value& player : War()["opponent_clan"]["players"].Items())
            if (!player["is_dead"].ToBool() && player["attacker"].ToInt32() <= 0) return player["player_id"].ToInt32();
        return 0;
    }
    std::string Attack(const char* step, int opponent, const Value& more = Value::NewObject())
    {
        const Value body = more.Copy();
        body.Set("opponent_id", opponent);
        EXPECT_EQ(m_player.Ask(step, body), 200);
        return m_player.Pushed(step)["result"].ToText();
    }
    int MailAt(const char* location)
    {
        int count = 0;
        for (const Value& mail : m_player.Known().State()["mail"].Items()) count += mail["locations"][size_t(0)] == Value(location);
        return count;
    }
    Value m_heroes = Value::NewList();
};

TEST_F(LocalServerWars, AreFoughtByThePlayerToo)
{
    const Value team = Object({{"team", m_heroes}, {"cars", Value::NewList({"", "", "", "", ""})}});
    ASSERT_TRUE(WaitFor("PREPARE"));
    m_player.Ask("setWarTeam", team.Copy());
    const Value own = m_player.Pushed("updateWarPlayer");
    EXPECT_EQ(own["player_id"], Value(MILA));
    for (const Value& hero : own["team"].Items()) {
        EXPECT_GT(hero["max_health"].ToInt32(), 100);
        EXPECT_EQ(hero["points"], hero["max_points"]);
        EXPECT_GT(hero["points"].ToInt32(), 0);
    }
    m_player.Ask("optOutOfWar");
    EXPECT_EQ(m_player.Pushed("removeWarPlayer")["player_id"], Value(MILA));
    EXPECT_TRUE(Find(MILA).IsNull());
    m_player.Ask("setWarTeam", team.Copy());
    ASSERT_TRUE(WaitFor("MATCHMAKE"));
    m_player.Ask("optOutOfWar");
    EXPECT_FALSE(Find(MILA).IsNull()) << "the others count on him by now";

    ASSERT_TRUE(WaitFor("ACTIVE"));
    const int opponent = FindOpponent();
    ASSERT_GT(opponent, 0);
    EXPECT_EQ(Attack("reserveWarOpponent", opponent), "SUCCESS");
    EXPECT_EQ(Find(opponent, "opponent_clan")["attacker"], Value(MILA));
    Attack("releaseWarOpponent", opponent);
    EXPECT_EQ(Find(opponent, "opponent_clan")["attacker"], Value(0));

    EXPECT_EQ(Attack("reserveWarOpponent", opponent), "SUCCESS");
    EXPECT_EQ(Attack("startWarAttack", opponent, Object({{"attack_team", m_heroes}})), "SUCCESS");
    EXPECT_EQ(Find(MILA)["num_attacks"], Value(1));
    m_player.m_host.LetPass(3 * MINUTE);
    Attack("finishWarAttack", opponent, Object({{"damage", Value::NewList({99'999, 99'999, 99'999, 99'999, -5})}}));
    const Value attack = m_player.Pushed("addWarAttack");
    const int points = attack["history"]["p"].ToInt32();
    EXPECT_EQ(attack["history"]["pid"], Value(MILA));
    EXPECT_GT(points, 0);
    EXPECT_EQ(Find(MILA)["score"], Value(points));
    const Value target = Find(opponent, "opponent_clan");
    EXPECT_FALSE(target["is_dead"].ToBool()) << "one stands";
    EXPECT_EQ(target["team"][size_t(0)]["points"], Value(0));
    Attack("finishWarAttack", opponent, Object({{"damage", Value::NewList({9, 9, 9, 9, 99'999})}}));
    EXPECT_EQ(Find(MILA)["score"], Value(points)) << "once";

    EXPECT_EQ(Attack("startWarAttack", opponent, Object({{"attack_team", m_heroes}})), "OPPONENT_UPDATED") << "they have fought";
    EXPECT_EQ(Attack("startWarAttack", opponent), "SUCCESS");
    const int chest = War()["clan"]["war_chest"].ToInt32();
    Attack("finishWarAttack", opponent, Object({{"damage", Value::NewList({0, 0, 0, 0, 99'999})}}));
    const Value beaten = Find(opponent, "opponent_clan");
    EXPECT_TRUE(beaten["is_dead"].ToBool());
    EXPECT_NEAR(beaten["state_ts"].ToDouble(), m_player.m_host.Now() + 6 * HOUR, 10 * HOUR);
    EXPECT_EQ(War()["clan"]["war_chest"], Value(chest + 1));
    EXPECT_EQ(Attack("reserveWarOpponent", opponent), "OPPONENT_UPDATED");

    ASSERT_TRUE(WaitFor("FINISHED"));
    EXPECT_EQ(Attack("startWarAttack", opponent), "TIME_UP");
    EXPECT_EQ(MailAt("war"), 1);
    ASSERT_TRUE(WaitFor("INACTIVE"));
    EXPECT_EQ(War()["opponent_clan"]["clan_id"], Value(0));
}
