/*
 * Feeds small JSON texts to the clan buff and raid tables and checks what their lookups answer,
 * above all at the edges of levels and tiers. Each test builds its own World and adds a fresh
 * table to it, so no data passes from one test to the next. A table is filled through ReadGameData
 * and then queried; some lookups are also tried before the first read. Descriptions are checked
 * against the game's own English texts.
 */
#include "../TableFile.h"
#include "foundation/text/Localization.h"
#include "gamedata/clan/ClanBuffParams.h"
#include "gamedata/clan/RaidParams.h"

using engine::ReadJson, engine::World, ZT::Localization;

TEST(ClanBuffs, TheTimeLeftSetsTheLevel)
{
    World world;
    ClanBuffParams& table = world.Create("table").Add<ClanBuffParams>();
    // The first titan level covers 0 to 3600 seconds, the second the 7200 after it, up to 10800.
    // The war category is left out, so that a category without levels can be asked too.
    table.ReadGameData(ReadJson(R"({"categories": {
        "titan": {"levels": [{"type": "titan_time", "active_time": 3600, "seconds_per_donation": 30, "tokens": 90},
                             {"type": "cash_van", "active_time": 7200, "seconds_per_donation": 20}]},
        "hq": {"levels": [{"type": "nothing"}]}}})"));
    const auto titan = table.GetCategoryDefinition(eClanBuffCategory::titan), war = table.GetCategoryDefinition(eClanBuffCategory::war);
    // A level includes its start and excludes its end: 3599.9 is still segment 0, 3600 is segment
    // 1. From 10800 on the segment is 2, one past the last level, while the seconds per donation
    // stay at the last level's 20. Code that indexes levels by segment has to allow for that.
    for (const auto& [seconds, segment, perDonation] :
         {std::tuple(0., 0, 30), {3599.9, 0, 30}, {3600, 1, 20}, {10'799, 1, 20}, {10'800, 2, 20}, {20'000, 2, 20}})
        EXPECT_EQ(std::pair(titan->GetLevelSegment(seconds), titan->GetSecondsPerDontation(seconds)),
                  std::pair(segment, float(perDonation)))
            << seconds;
    // The start is not in the JSON; it is the sum of the active times before this level.
    EXPECT_EQ(titan->GetLevel(eClanBuffType::cash_van)->StartTime, 3600);
    EXPECT_FALSE(titan->GetLevel(eClanBuffType::build_time));
    EXPECT_EQ(table.m_hqDefinition->m_levels[0].m_buffType, eClanBuffType::titan_extra_damage_tiles) << "an unknown effect";
    EXPECT_EQ(war->GetLevelSegment(5), 0);
    EXPECT_EQ(war->GetSecondsPerDontation(5), 0) << "there are no levels";
    EXPECT_EQ(table.GetCategoryDefinition(eClanBuffCategory::INVALID), nullptr);

    // The 30 that was read is not written back: 3600 seconds divided by 90 tokens give 40.
    const engine::Value level = table.WriteGameData()["categories"]["titan"]["levels"][size_t(0)];
    EXPECT_EQ(level["seconds_per_donation"].ToInt32(), 40) << "computed from time and tokens";

    // A second read puts a new definition in place instead of changing the old one, which the
    // pointer taken above still shows.
    table.ReadGameData(ReadJson(R"({"categories": {"titan": {"levels": []}}})"));
    EXPECT_EQ(table.GetCategoryDefinition(eClanBuffCategory::titan)->m_levels.size(), 0u);
    EXPECT_EQ(titan->m_levels.size(), 2u) << "whoever holds a definition keeps it";
}

TEST(ClanBuffs, EffectsHaveTheirNumbers)
{
    World world;
    ClanBuffParams& table = world.Create("table").Add<ClanBuffParams>();
    EXPECT_EQ(table.GetCashVanReward(2), 0);
    table.ReadGameData(ReadJson(R"({"cash_van": {"cash_per_hq": [10, 20, 30]}, "titan_attack_stat": 0.15, "extra_titan_time": 75})"));
    // Levels outside the list are held at its ends: 9 gives the last reward, -1 the first.
    for (const auto& [level, cash] : {std::pair(0, 10), {2, 30}, {9, 30}, {-1, 10}})
        EXPECT_EQ(table.GetCashVanReward(level), cash) << level;
    EXPECT_EQ(table.m_largeTokenValue, 5);

    // These expectations quote the content file, so rewording it means changing them as well. The
    // 75 seconds appear as 1 minute 15 seconds and 0.15 as +15%.
    Localization::Set("en", engine::ReadFile("content/texts/en.txt"), false);
    for (const auto& [type, text] :
         {std::pair(eClanBuffType::titan_extra_damage_tiles, "Every 3 moves against a titan a tile hits twice as hard."),
          {eClanBuffType::titan_time, "Titan battles last 1 minute 15 seconds longer."},
          {eClanBuffType::titan_attack_bonus, "+15% attack against titans."},
          {eClanBuffType::cash_van, "A van full of cash every 4 hours."},
          {eClanBuffType::training_xp, "+10% experience when heroes teach each other."},
          {eClanBuffType::ingame_hero_xp, "TEXT_BuffTypeDesc_ingame_hero_xp"}})
        EXPECT_EQ(table.GetBuffDescription(type), text);
    // Relies on the types being numbered from 0 without gaps, with INVALID last. Some descriptions
    // are still keys, hence the second lookup; a type without a text would keep its TEXT_ key and
    // fail.
    for (int type = 0; type < int(eClanBuffType::INVALID); ++type) {
        const std::string shown = Localization::Get(table.GetBuffDescription(eClanBuffType(type)));
        EXPECT_FALSE(shown.starts_with("TEXT_")) << shown;
    }
}

TEST(Raids, TrophiesOpenTiers)
{
    World world;
    RaidParams& table = world.Create("table").Add<RaidParams>();
    EXPECT_EQ(table.GetChestTier(100), 0);
    EXPECT_EQ(table.GetRerollCost(100), 0);
    table.ReadGameData(ReadJson(R"({"chest_tiers": [{"trophy_target": 0, "reroll_cash": 5}, {"trophy_target": 100, "reroll_cash": 7},
        {"trophy_target": 250, "reroll_cash": 9}], "bounty_tiers": [{"trophy_target": 50}, {"trophy_target": 100}]})"));
    // A tier opens when its target is reached: 99 trophies stay in chest tier 0, 100 give tier 1.
    // Bounty tier 0 is also the answer below its own target of 50. The reroll cost is that of the
    // chest tier, so 5000 trophies pay 9.
    for (const auto& [trophies, chest, bounty, reroll] : {std::tuple(10, 0, 0, 5), {99, 0, 0, 5}, {100, 1, 1, 7}, {5000, 2, 1, 9}}) {
        EXPECT_EQ(table.GetChestTier(trophies), chest) << trophies;
        EXPECT_EQ(table.GetBountyTier(trophies), bounty) << trophies;
        EXPECT_EQ(table.GetRerollCost(trophies), reroll) << trophies;
    }
}
