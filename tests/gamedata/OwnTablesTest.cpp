// The game's own tables on each of their roads into the game: as they were built, from the device's cache, and pushed by the server. Each
// gives back all that stands in its file, so no key and no name is misspelt on either side.
#include "engine/storage/PlayerFolder.h"
#include "foundation/Assert.h"
#include "foundation/codecs/Encryption.h"
#include "gamedata/ServerGameParams.h"
#include "gamedata/ServerGameParamsEntry.h"
#include "gamedata/TableHooks.h"
#include "TableFile.h"

using engine::Value, engine::World;

// Those that a player's game reads; the others are the server's.
static std::vector<std::string> TableFiles()
{
    std::vector<std::string> ids;
    for (const std::string& file : engine::ListFiles("content/tables", "*.json")) ids.push_back(std::filesystem::path(file).stem());
    return ids;
}

static std::string PushOfAll()
{
    const Value tables = Value::NewObject();
    for (const std::string& id : TableFiles()) {
        const std::string data = engine::WriteJson(ReadTableFile(id));
        tables.Set(id, Value::NewObject({{"version", 1}, {"data", Encryption::Compress(data)}}));
    }
    return engine::WriteJson(Value::NewObject({{"segment", 0}, {"data", tables}}));
}

TEST(ContentTables, AreReadWholeOnEachRoad)
{
    World player;
    struct {
        const char* road;
        engine::WorldOptions options;
        std::string push;
    } cases[] = {
        {"built", {.content = "content", .builtContent = engine::BuiltContentFolder(), .playerFolder = engine::PlayerFolder()}, ""},
        {"cached", {.content = "content", .playerFolder = engine::PlayerFolder()}, ""},
        {"pushed", {.content = "content"}, PushOfAll()},
    };
    for (const auto& [road, options, push] : cases) {
        SCOPED_TRACE(road);
        World world(options);
        int reports = 0;
        ZT::Assert::SetReporter([&reports](auto) { ++reports; });
        std::string faults;
        world.GetLog().AddSink([&faults](engine::eLog, std::string_view line) { faults.append(line).append("\n"); });
        TableHooks::Current().m_registerResponse = [&push](const std::string& command, TableHooks::Response response) {
            if (command == "setGameData" && !push.empty()) response(push, nullptr);
        };
        const engine::SceneObject& object = world.Instantiate("GameParams");
        world.Step(0.1);
        EXPECT_TRUE(ServerGameParams::Instance()->IsInitialised());
        EXPECT_EQ(object.GetAllBelow<ServerGameParamsEntry>().size(), 35u);
        EXPECT_EQ(world.GetLog().Count(engine::eLog::Error) + reports, 0) << faults;
        for (const std::string& id : TableFiles()) {
            const auto table = ServerGameParams::Instance()->GetParams(id);
            ASSERT_TRUE(table) << id;
            EXPECT_GT(table->GetGameDataVersion(), 0) << id;
            ExpectHolds(table->WriteGameData(0), ReadTableFile(id), id);
        }
        if (HasFailure()) break; // the other roads would tell the same
    }
}

TEST(ContentTables, OfTheServerAreReadWhole)
{
    World world({.content = "content"});
    world.Instantiate("GameParams");
    for (const char* id : {"loot", "black_market_slots", "war_bots"}) {
        const engine::Value file = ReadTableFile(fmt::format("server/{}", id));
        const auto table = ServerGameParams::Instance()->GetParams(id);
        table->ReadGameData(file);
        ExpectHolds(table->WriteGameData(0), file, id);
    }
    EXPECT_EQ(world.GetLog().Count(engine::eLog::Error), 0);
}
