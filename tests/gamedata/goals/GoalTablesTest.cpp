/*
 * Checks the tables that give players goals: achievements, periodic tasks and quests. The tables
 * treat a read differently: achievements merge new data into what they hold, periodic tasks refuse
 * it and report, and quests drop entries meant for a newer server version. TableHooks supplies the
 * version and the open quests, and has to be set before the call that asks for them. The last test
 * takes the game's own task file through the definitions and back.
 */
#include "../TableFile.h"
#include "foundation/Assert.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/goals/AchievementParams.h"
#include "gamedata/goals/PeriodicTaskParams.h"
#include "gamedata/goals/QuestParams.h"
#include "gamedata/missions/EnemyParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/TableHooks.h"

using engine::ReadJson, engine::World, engine::WriteJson;
using eAchievementId = AchievementParams::eAchievementId;

TEST(Achievements, KeepWhatACopyLeavesOut)
{
    World world;
    int reports = 0;
    // Counting the reports tells a silent fallback from one that is announced.
    ZT::Assert::SetReporter([&](auto) { ++reports; });
    AchievementParams& table = world.Create("table").Add<AchievementParams>();
    table.ReadGameData(ReadJson(R"({"hq_upg": {"image": "hq", "targets": [{"target": 1, "reward": {"gems": 10}}, {"target": 2}]},
        "raids_won": {"image": "raid", "targets": [{"target": 3}]},
        "tutorial_goals": [{"id": "raids_won", "index": 1}, {"id": "HQ_UPG", "index": 2}, {"index": 3}]})"));
    const auto tier = table.GetAchievement(eAchievementId::hq_upg).m_targets.at(0);
    // Only what the second text names is changed. The empty target list clears the targets of
    // hq_upg, while its image and the whole of raids_won stay as first read.
    table.ReadGameData(ReadJson(R"({"hq_upg": {"targets": []}})"));

    const auto& upgrades = table.GetAchievement(eAchievementId::hq_upg);
    EXPECT_EQ(upgrades.m_image, "hq");
    EXPECT_TRUE(upgrades.m_targets.empty());
    EXPECT_EQ(tier->m_rewards.GetResourceCost(eResourceType::gems), 10) << "whoever holds a tier keeps it";
    EXPECT_EQ(table.GetAchievement(eAchievementId::raids_won).m_targets.at(0)->m_target, 3);
    // Ids are compared with their case, so "HQ_UPG" is unknown and becomes NUM, just like a
    // missing id. Neither is reported. The list also outlives the second read, which did not
    // mention it.
    EXPECT_EQ(WriteJson(table.WriteGameData()["tutorial_goals"]),
              R"([{"id":"raids_won","index":1},{"id":"NUM","index":2},{"id":"NUM","index":3}])");
    EXPECT_EQ(reports, 0);
    // NUM has no achievement: asking for it reports once and then throws. Goals whose id fell back
    // to NUM must not be looked up unchecked.
    EXPECT_THROW(table.GetAchievement(eAchievementId::NUM), std::out_of_range);
    EXPECT_EQ(reports, 1);
}

TEST(PeriodicTasks, AreWrittenByTypeForTheServer)
{
    World world;
    std::string report;
    // The second parameter of a report carries its message.
    ZT::Assert::SetReporter([&](auto parameters) { report = parameters[1].second; });
    PeriodicTaskParams& table = world.Create("table").Add<PeriodicTaskParams>();
    using enum eTaskType;
    // The order is mixed on purpose, with the earn_cash task for player level 10 ahead of the one
    // for level 2. Writing groups the tasks by type and sorts each group by level, so target 100
    // comes out before 500.
    table.m_dailyDefinitions = {{earn_cash, 500, 10}, {complete_all}, {earn_cash, 100, 2}, {train_crew}};
    const engine::Value written = table.WriteGameData();
    std::string types;
    for (const auto [type, definitions] : written["daily_tasks"].Entries()) types += fmt::format("{} {}, ", type, definitions.Size());
    EXPECT_EQ(types, "complete_all 1, earn_cash 2, train_crew 1, ");
    EXPECT_EQ(written["daily_tasks"]["earn_cash"][size_t(0)]["target"].ToInt32(), 100) << "the lowest player level comes first";
    // The order names each type once, however many definitions it has, and leaves out
    // complete_all.
    EXPECT_EQ(WriteJson(written["daily_tasks_order"]), R"(["earn_cash","train_crew"])");
    EXPECT_EQ(WriteJson(written["weekly_tasks"]), "{}");

    // The refused read leaves all four definitions alone, although the text is one that the table
    // wrote itself.
    table.ReadGameData(written);
    EXPECT_EQ(report, "Cant read PeriodicTaskParams. Server only!");
    EXPECT_EQ(table.m_dailyDefinitions.size(), 4u);
}

TEST(Quests, AreThoseThatThisVersionKnows)
{
    World world;
    QuestParams& table = world.Create("table").Add<QuestParams>();
    // Quests are filtered while they are read, so the version must be known by then. With version
    // 3, a quest for api 4 is dropped, one for api 3 stays, and so does one that names no api.
    TableHooks::Current().m_serverApiVersion = [] { return 3; };
    table.ReadGameData(ReadJson(
        R"({"quests": {"new": {"api": 4, "id": "new", "missions": [{"rewards": {"moon_dust": 5}}]}, "now": {"api": 3, "id": "now", "rarity": "RARE"},
        "old": {"id": "old", "type": "GOLD"}}})"));
    EXPECT_EQ(table.m_quests.size(), 2u);
    EXPECT_FALSE(table.GetQuestDef("new"));
    EXPECT_EQ(table.GetQuestDef("now")->m_rarity, QuestParams::QuestDefinition::eRarity::RARE);
    // The unknown type "GOLD" falls back to METAL, which is also what a quest without a type gets.
    EXPECT_EQ(table.GetQuestDef("old")->m_type, QuestParams::QuestDefinition::eType::METAL);
    // Fields that were not in the text are written too, with their defaults.
    EXPECT_EQ(
        WriteJson(table.WriteGameData()["quests"]["now"]),
        R"({"api":3,"id":"now","rarity":"RARE","sequence_type":"METAL","type":"METAL","missions":[],"show_early":false,"button_state":""})");
}

TEST(Quests, FetchTheMissionsOfOpenOnes)
{
    World world;
    // A quest names its missions only by id, so the missions table must stand in the same world
    // for their props to be found.
    MissionParams& missions = world.Create("missions").Add<MissionParams>();
    world.Create("enemies").Add<EnemyParams>();
    missions.ReadGameData(ReadJson(R"({"quest_missions": {"a": {"id": "a", "props": [{"prefab": "Crate"}]},
        "b": {"id": "b", "props": [{"prefab": "Cone"}]}, "c": {"id": "c", "props": [{"prefab": "Barrel"}]}}})"));
    QuestParams& table = world.Create("table").Add<QuestParams>();
    table.ReadGameData(
        ReadJson(R"({"quests": {"run": {"id": "run", "missions": [{"mission_id": "a"}, {"mission_id": "gone"}, {"mission_id": "b"}]},
        "closed": {"id": "closed", "missions": [{"mission_id": "c"}]}, "empty": {"id": "empty"}}})"));
    // Each open quest tries another gap: one has no definition, one has no missions, and "run"
    // names a mission that does not exist. All are passed over, and the rest of "run" still
    // counts. "closed" is not open, so its Barrel is not asked for.
    TableHooks::Current().m_openQuests = [] { return std::vector<std::string>{"unknown", "empty", "run"}; };
    AssetKeys keys;
    table.GetRequiredAssetBundles(keys);
    EXPECT_EQ(keys, (AssetKeys{"Actors/Cone", "Actors/Crate"}));
}

TEST(PeriodicTasks, OfOurOwnStayTheSameWhenWrittenAgain)
{
    World world;
    PeriodicTaskParams& tasks = world.Create("table").Add<PeriodicTaskParams>();
    // ReadGameData refuses this table, so the definitions are read one by one from the file, which
    // holds a list for each task type.
    const engine::Value file = ReadTableFile("server/periodic_tasks");
    for (const auto& [id, definitions] :
         {std::pair("daily_tasks", &tasks.m_dailyDefinitions), {"weekly_tasks", &tasks.m_weeklyDefinitions}})
        for (const auto [type, group] : file[id].Entries())
            for (const engine::Value& definition : group.Items())
                definitions->push_back(ZT::DictReader::GenericRead<PeriodicTaskParams::TaskDefinition>(definition));
    ExpectHolds(static_cast<ServerGameParamsEntry&>(tasks).WriteGameData(0), file, "periodic_tasks");
}
