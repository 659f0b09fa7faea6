// What a clan's titan and flags cost a player, and what they bring him.
#include "Asker.h"

using engine::Value;

static constexpr double HOUR = 3600, DAY = 24 * HOUR;

class LocalServerTitans : public LocalServerRules {
protected:
    void SetUp() override
    {
        m_player.m_host.GetWorld().GetRandom().Seed(5);
        LocalServerRules::SetUp();
        m_player.Known().SetNumber("level", 12);
        m_player.Ask("getRecruitingClans");
        m_player.Ask("joinClan", Object({{"clan_id", m_player.Pushed("setDataBucket")["data"]["clans"][size_t(0)]["clan_id"]}}));
    }
    const Value& Titan() { return m_player.Pushed("setTitanData"); }
    void AwaitTitan()
    {
        while (Titan()["state"].AsText() != "ACTIVE" || Titan()["finish_ts"].ToDouble() < m_player.m_host.Now() + HOUR) Pass(HOUR);
    }
    void Pass(double seconds)
    {
        m_player.m_host.LetPass(seconds);
        m_player.Ask("getPlayerClanData");
    }
    int Health(size_t stage)
    {
        int health = 0;
        for (const Value& enemy : Titan()["stages"][stage]["enemies"].Items()) health += enemy["health"].ToInt32();
        return health;
    }
    int Start(bool withBonus = false) { return m_player.Ask("startTitanBattle", Object({{"use_bonus_fuel", withBonus}})); }
    void Finish(int damage, const Value& titan)
    {
        m_player.Ask("finishTitanBattle", Object({{"titan_id", titan}, {"stage", 0}, {"damage", Value::NewList({damage})}}));
    }
    int OwnScore()
    {
        for (const Value& score : Titan()["scores"].Items())
            if (score["pid"] == Value(1)) return score["d"].ToInt32();
        return 0;
    }
};

TEST_F(LocalServerTitans, CostFuelAndFeelEachHit)
{
    AwaitTitan();
    const Value titan = Titan()["titan_id"];
    const int before = Health(0);
    ASSERT_GT(before, 100);
    ASSERT_EQ(Start(), 200);
    Finish(100, titan);
    EXPECT_EQ(Health(0), before - 100);
    EXPECT_EQ(OwnScore(), 100);
    Finish(100, titan);
    EXPECT_EQ(Health(0), before - 100) << "that battle is over";
    ASSERT_EQ(Start(), 200);
    Finish(100, "another");
    EXPECT_EQ(Health(0), before - 100) << "that titan is gone";
    ASSERT_EQ(Start(), 200);
    Finish(2'000'000'000, titan);
    EXPECT_EQ(Health(0), 0);
    EXPECT_EQ(OwnScore(), before) << "no more than there was";
    ASSERT_EQ(Start(), 200);
    EXPECT_EQ(Start(), 400) << "the tank is empty";
}

TEST_F(LocalServerTitans, CountForWhoHasHitThem)
{
    AwaitTitan();
    const auto counted = [&](const char* what) { return m_player.Pushed("setPlayerStats")[what].ToInt32(); };
    const Value titan = Titan()["titan_id"], stages = Titan()["stages"];
    for (size_t stage = stages.Size(); stage-- > 0;) {
        EXPECT_EQ(counted("titans_defeated"), 0);
        m_player.Known().State()["resources"].Set("titan_fuel", 0);
        ASSERT_EQ(Start(), 200);
        const std::vector<Value> damage(stages[stage]["enemies"].Size(), 2'000'000'000);
        m_player.Ask("finishTitanBattle", Object({{"titan_id", titan}, {"stage", stage}, {"damage", Value::NewList(damage)}}));
    }
    EXPECT_EQ(counted("titans_completed"), int(stages.Size()));
    EXPECT_EQ(counted("titans_defeated"), 1);
}

TEST_F(LocalServerTitans, FeelWhatIsToldAfterTheGameHasEnded)
{
    AwaitTitan();
    const Value titan = Titan()["titan_id"];
    const int before = Health(0);
    ASSERT_GT(before, 100);
    ASSERT_EQ(Start(), 200);
    m_player.Login();
    for (int times = 0; times < 2; ++times) {
        m_player.Ask("finishTitanBattle", Object({{"titan_id", titan}, {"stage", 0}, {"damage", Value::NewList({100})}, {"resent", true}}));
        EXPECT_EQ(Health(0), before - 100) << "once";
    }
}

TEST_F(LocalServerTitans, FlagsWorkFromTheSecondDayOn)
{
    const Value& resources = m_player.Known().State()["resources"];
    resources.Set("clan_buff_tokens_lg", 60);
    const auto give = [&](const char* category) {
        return m_player.Ask("donateToClanBuff", Object({{"category", category}, {"is_small", false}}));
    };
    const auto collect = [&] {
        m_player.Known().State()["resources"].Set("cash", 0);
        m_player.Ask("collectCashVanBuff");
        return m_player.Held("cash");
    };
    for (int i = 0; i < 20; ++i) ASSERT_EQ(give("hq"), 200);
    const int lock = m_player.Pushed("updateClanBuff")["lock"].ToInt32();
    EXPECT_GE(m_player.Pushed("updateClanBuff")["level"].ToInt32(), 2);
    EXPECT_EQ(collect(), 0) << "not for who has just come";
    Pass(DAY + HOUR);
    for (int i = 0; i < 40; ++i) ASSERT_EQ(give(i < 10 ? "hq" : "titan"), 200);
    EXPECT_GT(m_player.Pushed("updateClanBuff")["lock"].ToInt32(), lock);
    EXPECT_EQ(give("hq"), 400) << "he has none left";
    EXPECT_GT(collect(), 0);
    EXPECT_EQ(collect(), 0) << "the van is on its way";
    m_player.m_host.LetPass(4 * HOUR);
    EXPECT_GT(collect(), 0);

    const auto fuel = [&] { return m_player.Known().State()["resources"]["titan_fuel"].ToDouble(); };
    const double tank = fuel();
    ASSERT_EQ(Start(true), 200);
    EXPECT_EQ(fuel(), tank) << "the clan's goes first";
    EXPECT_GT(m_player.Pushed("updatePlayerBuffData")["titan_fuel"].ToDouble(), 0);
    ASSERT_EQ(Start(true), 200);
    EXPECT_GT(fuel(), tank) << "once a day";
}

TEST_F(LocalServerTitans, TheForgeMakesFlags)
{
    const Value& state = m_player.Known().State();
    state["base"].Set("forge", Value::NewList({Object({{"plot", 3}, {"level", 0}})}));
    for (const char* part : {"c1_1", "c1_4"}) state["resources"].Set(part, 1);
    const Value forge = Object({{"building_index", 0}, {"research_level", 10}, {"train_level", 10}, {"train_num", 1}});
    ASSERT_EQ(m_player.Ask("startCraftingResearch", forge.Copy()), 200);
    ASSERT_EQ(m_player.Ask("finishCraftingResearch", forge.Copy()), 200);
    ASSERT_EQ(m_player.Ask("startCrafting", forge.Copy()), 200);
    m_player.m_host.LetPass(HOUR);
    m_player.Ask("collectCrafting", forge.Copy());
    EXPECT_EQ(m_player.Held("clan_buff_tokens"), 1);
}

TEST_F(LocalServerTitans, AreTheSameForWhoComesBack)
{
    AwaitTitan();
    const Value clan = m_player.Pushed("setClanMemberData")["clan_id"];
    ASSERT_EQ(Start(), 200);
    Finish(100, Titan()["titan_id"]);
    const int health = Health(0);
    const Value scores = Titan()["scores"].Copy();
    m_player.Ask("leaveClan", Object({{"clan_id", clan}}));
    m_player.Ask("joinClan", Object({{"clan_id", clan}}));
    EXPECT_EQ(Health(0), health);
    EXPECT_EQ(Titan()["scores"], scores);
}
