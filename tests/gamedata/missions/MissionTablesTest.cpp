/*
 * Fills the mission and enemy tables from short JSON texts and checks what is worked out from
 * them: enemy counts, district and locale lookups, written statistics and the keys of the assets
 * to load. The fixture puts both tables on one object in a world of its own, and each test reads
 * its texts through the same helper. Where an answer depends on the player or on the loader, the
 * test first puts lambdas into TableHooks, which record requests or name the current level, quest
 * or titan. Several tests read a table twice, to see what a new copy replaces and what it leaves.
 */
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "foundation/serialiser/DictWriter.h"
#include "gamedata/goals/QuestParams.h"
#include "gamedata/missions/EnemyParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/TableHooks.h"
#include <gtest/gtest.h>

using engine::ReadJson, engine::Value, engine::WriteJson;
using Keys = std::vector<std::string>;

class MissionTables : public testing::Test {
protected:
    // Takes the table by its base class, so that one helper fills missions, enemies and quests
    // alike. Exceptions pass through to the caller, which the test of a negative district relies
    // on.
    static void Read(ServerGameParamsEntry& table, const std::string& json) { table.ReadGameData(ReadJson(json)); }

    // Missions "m0", "m1" …, each with a prop of its own, so that its keys can be told from those of others.
    void ReadMissions(int count, const std::string& titans = "{}")
    {
        // The entries are joined here without their outer braces, while the titans must bring
        // their own, as the default "{}" does.
        std::string missions;
        // The comma goes before each entry but the first, so that the list never ends with one.
        // The prop of "m3" is later recognised by its key "Actors/m3".
        for (int i = 0; i < count; ++i)
            missions += fmt::format(R"({}"m{}": {{"id": "m{}", "index": {}, "props": [{{"prefab": "m{}"}}]}})", i ? "," : "", i, i, i, i);
        // Doubled braces are fmt's way to write a single one: the triple braces around the
        // missions are a literal pair with a placeholder inside.
        Read(m_missions, fmt::format(R"({{"missions": {{{}}}, "titans": {}}})", missions, titans));
    }

    engine::World m_world;
    // Members are set up in the order of their declaration. The world has to stand before the
    // missions and the missions before the enemies, because each one is made from the one above
    // it.
    MissionParams& m_missions = m_world.Create("tables").Add<MissionParams>();
    EnemyParams& m_enemies = m_missions.Owner().Add<EnemyParams>();
};

TEST_F(MissionTables, LayoutsTellTheirNumberOfEnemies)
{
    // The number is the first run of digits that directly follows an underscore with something in
    // front of it. So "front_3-x_7" gives 3 and not 7, "front_tutorial_3" passes over the word,
    // and "_5" gives 0. A number too large for an int, such as 99999999999, also counts as 0.
    for (const auto& [layout, count] : {std::pair("rear_5", 5),
                                        {"front_10_", 10},
                                        {"front_tutorial_3", 3},
                                        {"a_12", 12},
                                        {"front_3_far", 3},
                                        {"front_3-x_7", 3},
                                        {"front", 0},
                                        {"front5", 0},
                                        {"_5", 0},
                                        {"front_", 0},
                                        {"front_99999999999", 0},
                                        {"", 0}})
        EXPECT_EQ(MissionParams::GetNumEnemiesFromLayoutPrefix(layout), count) << layout;
}

TEST_F(MissionTables, DistrictsAreCountedAnewWithEachCopy)
{
    // A table that has read nothing answers with zero and null and does not throw.
    EXPECT_EQ(m_missions.GetNumDistricts(), 0);
    EXPECT_EQ(m_missions.GetDistrictDefinition(0), nullptr);

    // District 1 is left without missions and the second chapter without districts, to check the
    // gaps. Districts are numbered on through the chapters: 0 and 1 lie in the first, 2 in the
    // third.
    const std::string json = R"({"missions": {
            "a": {"id": "a", "index": 0, "district": 0}, "b": {"id": "b", "index": 1, "district": 0}, "c": {"id": "c", "index": 2, "district": 2}},
        "chapters": [{"districts": [{"path_start": [1, 10]}, {"path_start": [2, 20]}]}, {"districts": []}, {"districts": [{}]}],
        "district_api": [3, 5]})";
    // The same text is read twice. If the counts were carried over, district 0 would have four
    // missions in the second round and not two.
    for (int copy = 1; copy <= 2; ++copy) {
        Read(m_missions, json);
        ASSERT_EQ(m_missions.GetNumDistricts(), 3);
        EXPECT_EQ(m_missions.GetNumMissionsInDistrict(0), 2);
        EXPECT_EQ(m_missions.GetNumMissionsInDistrict(1), 0);
        // A district without missions answers with the largest int, which compares as later than
        // the index of each mission in the table.
        EXPECT_EQ(m_missions.GetDistrictFirstMissionIndex(1), 2147483647);
        EXPECT_EQ(m_missions.GetDistrictFirstMissionIndex(2), 2);
    }
    // Indices outside the table are drawn to its ends: -1 gets the district of the first mission,
    // 50 that of the last.
    for (const auto [mission, district] : {std::pair(-1, 0), {0, 0}, {1, 0}, {2, 2}, {50, 2}})
        EXPECT_EQ(m_missions.GetDistrict(mission), district) << mission;
    // Only two versions are given for three districts; from there on the last one holds, so even
    // district 7 gets 5.
    for (const auto [district, version] : {std::pair(0, 3), {1, 5}, {7, 5}}) EXPECT_EQ(m_missions.GetDistrictMinAPI(district), version);
    EXPECT_EQ(m_missions.GetDistrictDefinition(1)->m_missionPathStart.y, 20);
    // This district gives no path_start, and its y is then 1.
    EXPECT_EQ(m_missions.GetDistrictDefinition(2)->m_missionPathStart.y, 1) << "the first of the third chapter";
    EXPECT_EQ(m_missions.GetDistrictDefinition(3), nullptr);
    // The empty chapter 1 answers with 2, the number of districts before it, which is also the
    // first district of chapter 2.
    for (const auto [chapter, district] : {std::pair(0, 0), {1, 2}, {2, 2}})
        EXPECT_EQ(m_missions.GetChapterFirstDistrict(chapter), district);

    EXPECT_THROW(Read(m_missions, R"({"missions": {"a": {"id": "a", "district": -1}}})"), std::exception);
}

TEST_F(MissionTables, LocalesAreLitByTheirEnvironment)
{
    // A lighting that is given wins. Otherwise it is the environment up to its underscore plus
    // "_Lighting", so "Docks_Alt2" shares the light of "Docks". An underscore at the very start
    // cuts nothing off, since no name would be left.
    for (const auto& [fields, lighting] : {std::pair(R"("environment": "Docks")", "Docks_Lighting"),
                                           {R"("environment": "Docks_Alt2")", "Docks_Lighting"},
                                           {R"("environment": "_Alt2")", "_Alt2_Lighting"},
                                           {R"("environment": "Docks", "lighting": "Night")", "Night"}}) {
        Read(m_missions, fmt::format(R"({{"locales": [{{"id": "here", {}}}]}})", fields));
        EXPECT_EQ(m_missions.GetLocaleDefinition("here")->m_lightingScene, lighting);
    }
    EXPECT_EQ(m_missions.GetLocaleDefinition("there"), nullptr);
}

TEST_F(MissionTables, WritesWhatItReadWithStatistics)
{
    Read(m_enemies, R"({"enemies": {"r": {"id": "r", "element": "Red"}, "b": {"id": "b", "element": "Blue"}}})");
    // The least and the most enemies are summed over the stages of the structure: 3 + 1 = 4 and 5
    // + 1 = 6 for "plain". The structure of "paid" does not exist, which gives 0 and 0 in spite of
    // the stage in its override.
    Read(m_missions, R"({"structures": [{"id": "s", "stages": [{"layouts": ["f_4", "f_3", "f_5"]}, {"layouts": ["f_1"]}]}],
        "missions": {"plain": {"id": "plain", "structure": "s", "enemies": ["r", "r", "b"], "bosses": [{"id": "r", "a": 7}], "fuel": 2},
                     "paid": {"id": "paid", "structure": "none", "presentation": "Race", "completion_reward_type": "gems",
                              "completion_reward_num": 4, "override": {"stages": [{"layout": "f_1"}]}, "props": [{"prefab": "crate"}]}}})");
    // Counted beforehand, so that the comparison below sees only the errors logged while writing.
    int errors = engine::Log::Current().Count(engine::eLog::Error);
    const Value written = m_missions.WriteGameData();
    EXPECT_EQ(engine::Log::Current().Count(engine::eLog::Error), errors + 1) << "a structure is missing";
    // Each colour is listed once: "r" appears twice among the enemies of "plain", yet 0 stands
    // there a single time.
    EXPECT_EQ(WriteJson(written["mission_stats"]), R"({"plain":{"min_enemies":4,"max_enemies":6,"colors":[0,2]},)"
                                                   R"("paid":{"min_enemies":0,"max_enemies":0,"colors":[]}})");
    const Value plain = written["missions"]["plain"], paid = written["missions"]["paid"];
    // Keys without content are left out to keep the table short. "visible_rewards" is written for
    // "paid" although its input has none.
    for (const char* key : {"completion_reward_type", "completion_reward_num", "visible_rewards", "override", "props"}) {
        EXPECT_FALSE(plain.Contains(key)) << key;
        EXPECT_TRUE(paid.Contains(key)) << key;
    }
    // The fields "d" and "h" were not in the input and are written as 0, unlike the optional keys
    // above.
    EXPECT_EQ(WriteJson(plain["bosses"]), R"([{"id":"r","a":7,"d":0,"h":0}])");
    EXPECT_EQ(paid["presentation"].AsText(), "Race");

    // Reading back what was written and writing it again must change nothing, so the reader has to
    // understand each form that the writer chooses, keys left out included.
    m_missions.ReadGameData(written);
    EXPECT_EQ(m_missions.WriteGameData(), written);
}

TEST_F(MissionTables, AsksForWhatAMissionNeeds)
{
    Keys scenes, templates;
    // The hooks append in the order of the requests and hold the two lists by reference. The lists
    // below therefore also fix the order and that nothing is asked for twice.
    TableHooks::Current().m_requestScene = [&](const std::string& key) { scenes.push_back(key); };
    TableHooks::Current().m_requestTemplate = [&](const std::string& key) { templates.push_back(key); };
    Read(m_enemies, R"({"enemies": {"both": {"id": "both", "vehicle_prefab": "Van", "character_prefab": "Man"},
                                    "walker": {"id": "walker", "character_prefab": "Woman"}, "boss": {"id": "boss", "vehicle_prefab": "Lorry"}}})");
    Read(m_missions, R"({"locales": [{"id": "A", "environment": "Docks", "lighting": "Night", "is_vehicle": true},
                                     {"id": "B", "environment": "Pier", "logic": "Stage", "lighting": "Night", "is_onfoot": true},
                                     {"id": "C", "environment": "Sky", "lighting": "Night"}],
        "tutorial": [{"stages": [{"locale": "A", "enemies": [{"id": "both"}]}, {"locale": "A", "enemies": [{"id": "boss"}, {"id": "nobody"}]},
                                 {"locale": "B", "enemies": [{"id": "walker"}]}, {"locale": "A"}], "props": [{"prefab": "Crate"}]}],
        "structures": [{"id": "s", "stages": [{"scene": "A"}, {"scene": "C"}, {"scene": "nowhere"}, {"scene": "B"}]}],
        "missions": {"m": {"id": "m", "structure": "s", "enemies": ["both", "walker"], "boss_mob_enemies": ["walker"], "bosses": [{"id": "boss"}],
                           "props": [{"prefab": "Cone"}]}}})");

    struct Case {
        int stage;
        Keys scenes, templates;
    };
    // Loading covers the stage and those after it while the locale stays the same. Stage 0 thus
    // also brings the Lorry of stage 1, but not the Woman of stage 2, who is at B. Stage 3 is at A
    // again and does not look back to the Van. The props of the mission come with each stage, and
    // the unknown "nobody" adds nothing.
    for (const Case& one : {Case{0, {"Docks", "Night"}, {"Actors/Crate", "Actors/Lorry", "Actors/Van"}},
                            {2, {"Night", "Pier", "Stage"}, {"Actors/Crate", "Actors/Woman"}},
                            {3, {"Docks", "Night"}, {"Actors/Crate"}}}) {
        // The hooks only append, so without this each case would also see the requests of the one
        // before.
        scenes.clear();
        templates.clear();
        m_missions.m_tutorialMissions[0]->LoadRequiredAssetBundles(one.stage);
        EXPECT_EQ(scenes, one.scenes) << one.stage;
        EXPECT_EQ(templates, one.templates) << one.stage;
    }

    // A campaign mission takes its scenes from all stages of its structure, and the unknown
    // "nowhere" adds none. "both" brings its vehicle but not "Man", although the last stage is on
    // foot.
    AssetKeys sceneKeys, templateKeys;
    m_missions.m_missions[0]->GetRequiredAssetBundles(sceneKeys, templateKeys);
    EXPECT_EQ(sceneKeys, (AssetKeys{"Docks", "Night", "Pier", "Sky", "Stage"}));
    EXPECT_EQ(templateKeys, (AssetKeys{"Actors/Cone", "Actors/Van", "Actors/Woman"}))
        << "the last stage is on foot, where the boss has no look";
}

TEST_F(MissionTables, FetchesWhatThePlayerMayPlayNext)
{
    // The end is exclusive. With 5 next, the keys reach from m0 to m15, ten beyond the next one;
    // with 25 they stop at m29, the last there is. With 30, which is past the table, they end at
    // m28.
    for (const auto [next, first, end] : {std::tuple(0, 0, 11), {25, 0, 30}, {30, 0, 29}, {5, 0, 16}}) {
        ReadMissions(30);
        // Captured by value, because the hook stays in place after the loop, when the variable is
        // gone.
        TableHooks::Current().m_nextCampaignLevel = [next] { return next; };
        AssetKeys keys, expected;
        m_missions.GetRequiredPrecacheAssetBundles(keys);
        for (int i = first; i < end; ++i) expected.insert(fmt::format("Actors/m{}", i));
        EXPECT_EQ(keys, expected) << next;
    }

    QuestParams& quests = m_missions.Owner().Add<QuestParams>();
    Read(
        quests,
        R"({"quests": {"open": {"id": "open", "missions": [{"mission_id": "q1"}]}, "other": {"id": "other", "missions": [{"mission_id": "q2"}]}}})");
    // This copy has no campaign missions, and the thirty read before add nothing more, so only the
    // mission of the open quest is left.
    Read(m_missions,
         R"({"quest_missions": {"q1": {"id": "q1", "props": [{"prefab": "q1"}]}, "q2": {"id": "q2", "props": [{"prefab": "q2"}]}}})");
    TableHooks::Current().m_openQuests = [] { return std::vector<std::string>{"open"}; };
    AssetKeys ofQuests;
    m_missions.GetRequiredPrecacheAssetBundles(ofQuests);
    EXPECT_EQ(ofQuests, AssetKeys{"Actors/q1"});

    // Environment and lighting share the name of their titan, so each titan shows up as a single
    // key.
    std::string titans, locales;
    for (int i = 1; i <= 5; ++i) {
        titans +=
            fmt::format(R"({}"t{}": {{"id": "t{}", "difficulty": {}, "stages": [{{"locale": "t{}"}}]}})", i > 1 ? "," : "", i, i, i, i);
        locales += fmt::format(R"({}{{"id": "t{}", "environment": "t{}", "lighting": "t{}"}})", i > 1 ? "," : "", i, i, i);
    }
    Read(m_missions, fmt::format(R"({{"titans": {{{}}}, "locales": [{}]}})", titans, locales));
    // Wanted are the current titan and its neighbours in difficulty: "t3" brings t2 to t4, while
    // "t1" has nobody below it. Without a current titan nothing is fetched.
    for (const auto& [current, expected] : {std::pair("t3", AssetKeys{"t2", "t3", "t4"}), {"t1", {"t1", "t2"}}, {"", {}}}) {
        TableHooks::Current().m_currentTitan = [current] { return std::string(current); };
        AssetKeys keys;
        m_missions.GetRequiredPrecacheAssetBundles(keys);
        EXPECT_EQ(keys, expected);
    }
}

TEST_F(MissionTables, EnemiesAreReplacedAndTimingsKept)
{
    // Both entries have the same id under different keys. Both are kept, but a search finds the
    // first.
    Read(m_enemies, R"({"enemies": {"a": {"id": "same", "image": "first"}, "b": {"id": "same", "large_on_enemies_screen": true}},
                        "anim_timings": [{"clip_name": "Attack", "vfx_delay": 0.2, "contact_delay": 0.45}]})");
    // The definition is held across the next read, which empties the list, and must stay readable
    // until the holder lets go of it.
    const auto held = m_enemies.FindEnemyDefinition("same");
    EXPECT_EQ(held->m_image, "first");
    EXPECT_EQ(m_enemies.m_enemies.size(), 2u);
    // An empty table removes the enemies, while the timings stay when their key is absent.
    Read(m_enemies, "{}");
    EXPECT_EQ(m_enemies.FindEnemyDefinition("same"), nullptr);
    EXPECT_EQ(held->m_image, "first") << "a battle goes on with what it has";
    EXPECT_EQ(m_enemies.m_animationTimings.size(), 1u);
}
