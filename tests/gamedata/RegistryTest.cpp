#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "engine/storage/Preferences.h"
#include "foundation/codecs/Encryption.h"
#include "foundation/serialiser/DictWriter.h"
#include "gamedata/GameTable.h"
#include "gamedata/ServerGameParams.h"
#include "gamedata/TableHooks.h"
#include <gtest/gtest.h>

using engine::Preferences, engine::Value, engine::World;

struct Economy : GameTable<Economy> {
    int m_price = 10;
    std::string_view GetGameDataId() const override { return "economy"; }
    void Serialise(ZT::DictSerialiser& serialiser) override { serialiser.Serialise("price", m_price); }
};
struct Hero : GameTable<Hero> {
    int m_power = 1;
    std::string_view GetGameDataId() const override { return "hero"; }
    void Serialise(ZT::DictSerialiser& serialiser) override { serialiser.Serialise("power", m_power); }
};

static std::string Entry(int version, const std::string& data)
{
    return engine::WriteJson(Value::NewObject({{"version", version}, {"data", Encryption::Compress(data)}}));
}

// A game with two tables, built-in copies of its own, and a transport that remembers who handles which command.
class Registry : public testing::Test {
protected:
    Registry() : m_files(engine::PlayerFolder() + "/built"), m_world({.builtContent = m_files, .playerFolder = engine::PlayerFolder()}) {}

    void BuiltIn(const std::string& name, const std::string& text)
    {
        engine::MakeFolder(m_files + "/Params");
        engine::WriteFile(m_files + "/Params/" + name + ".txt", text);
    }
    void Cached(const std::string& id, const std::string& entry) { Preferences::Current().SetText("GameData:" + id, entry); }
    std::string Cached(const std::string& id) { return Preferences::Current().GetText("GameData:" + id); }

    void Start()
    {
        engine::SceneObject& object = m_world.Create("GameParams", nullptr, false);
        m_registry = &object.Add<ServerGameParams>();
        object.Add<Economy>();
        m_world.Create("More", &object).Add<Hero>();
        m_registry->m_preReadEvent.Add([this] { m_events += "pre "; });
        m_registry->m_gameDataUpdatedEvents.Add([this] { m_events += "updated "; });
        m_registry->m_postReadEvent.Add([this] { m_events += "post "; });
        object.SetActive(true);
        m_world.Step(0.1);
        EXPECT_FALSE(m_registry->IsInitialised()) << "pushes would get lost without a transport";
        TableHooks::Current().m_registerResponse = [this](const std::string& command, TableHooks::Response response) {
            m_commands[command] = response;
        };
        m_world.Step(0.1);
        EXPECT_TRUE(m_registry->IsInitialised());
    }
    void Push(const std::string& command, const std::string& json)
    {
        m_events.clear();
        m_commands.at(command)(json, nullptr);
    }
    std::string Versions() const
    {
        ZT::DictWriter writer;
        m_registry->SerialiseDataVersions("v", writer);
        return writer.ToJSON();
    }

    World m_outer;
    std::string m_files;
    World m_world;
    engine::Ref<ServerGameParams> m_registry;
    std::map<std::string, TableHooks::Response> m_commands;
    std::string m_events;
};

TEST_F(Registry, ReadsTheNewestCopyAtTheStart)
{
    struct Case {
        int cached, builtIn, price, version;
        const char* what;
    };
    for (const Case& one : {Case{7, 5, 70, 7, "the cached one is newer"},
                            {5, 7, 50, 7, "the built-in one is newer"},
                            {5, 5, 70, 5, "the same version: the cached one"},
                            {-1, -1, 10, -1, "none"}}) {
        SCOPED_TRACE(one.what);
        World world({.builtContent = m_files});
        const std::string cached = Entry(one.cached, R"({"price": 70, "segment": 0, "cohort": "a"})");
        const std::string builtIn = Entry(one.builtIn, R"({"price": 50, "segment": 0, "cohort": ""})");
        if (one.cached > 0) Cached("economy", cached);
        BuiltIn("economy", "[" + builtIn + "]");
        Economy& table = world.Create("table").Add<Economy>();
        table.ReadFromCache(0, one.builtIn);
        EXPECT_EQ(table.m_price, one.price);
        EXPECT_EQ(table.GetGameDataVersion(), one.version);
        EXPECT_EQ(Cached("economy"), one.price == 50 ? builtIn : one.price == 70 ? cached : "") << "the next start finds it";
    }
}

TEST_F(Registry, PicksItsSegmentAndSurvivesADamagedTable)
{
    BuiltIn("versions", R"({"economy": {"v": 3}, "hero": {"v": 2}})");
    std::string entries;
    for (int price : {20, 21, 22})
        entries += (entries.empty() ? "[" : ",") + Entry(3, fmt::format(R"({{"price": {}, "segment": 1, "cohort": "b"}})", price));
    BuiltIn("economy", entries + "]");
    BuiltIn("hero", "[" + Entry(2, R"({"power": 9, "segment": 0})") + "]");
    Preferences::Current().SetInt("GameDataSegment", 4);
    Start();
    EXPECT_EQ(Economy::Instance()->m_price, 21);
    EXPECT_EQ(Versions(), R"({"v":{"economy":3,"hero":-1}})") << "a table without a cohort doesn't count";
    EXPECT_EQ(Cached("hero"), "");
    EXPECT_EQ(m_events, "pre post ");
}

TEST_F(Registry, ADamagedPushLeavesNoHalfTable)
{
    BuiltIn("versions", R"({"economy": {"v": 3}})");
    BuiltIn("economy", "[" + Entry(3, R"({"price": 20, "segment": 0, "cohort": ""})") + "]");
    Start();
    Push("setGameData", R"({"data": {"economy": )" + Entry(8, R"({"price": 80, "segment": 0})") + "}}");
    EXPECT_EQ(Economy::Instance()->m_price, 20);
    EXPECT_EQ(Versions(), R"({"v":{"economy":3,"hero":-1}})") << "so the server sends it again";
}

TEST_F(Registry, TakesPushes)
{
    Start();
    const std::string economy = Entry(8, R"({"price": 80, "segment": 2, "cohort": "a"})");
    const std::string hero = Entry(9, R"({"power": 90, "segment": 2, "cohort": "b"})");
    Push("setGameData", R"({"segment": 2, "data": {"hero": )" + hero + R"(, "unknown": 5, "economy": )" + economy + "}}");
    EXPECT_EQ(m_events, "pre updated post ");
    EXPECT_EQ(Economy::Instance()->m_price, 80);
    EXPECT_EQ(Hero::Instance()->m_power, 90);
    EXPECT_EQ(Cached("economy"), economy);
    EXPECT_EQ(Preferences::Current().GetInt("GameDataSegment"), 2);

    Push("setGameDataSegment", R"({"segment": 5})");
    EXPECT_EQ(Preferences::Current().GetInt("GameDataSegment"), 5);
    EXPECT_EQ(m_events, "");

    const Value parameters = Value::NewObject();
    ServerGameParams::AddCohortParams(parameters);
    EXPECT_EQ(engine::WriteJson(parameters), R"({"cohort_economy":"a","cohort_hero":"b","cohorts_all":"economy=a,hero=b"})");
    m_registry->SetCohort("economy", "");
    m_registry->SetCohort("hero", "");
    parameters.Clear();
    ServerGameParams::AddCohortParams(parameters);
    EXPECT_EQ(parameters.Size(), 0u);

    m_registry->Clear();
    EXPECT_EQ(Versions(), R"({"v":{"economy":-1,"hero":-1}})");
    EXPECT_EQ(Cached("economy"), "");
    EXPECT_EQ(Economy::Instance()->m_price, 80) << "the tables keep what they hold";
}
