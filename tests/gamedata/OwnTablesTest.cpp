// The game's own tables against the classes that read them: each gives back all that stands in its table, so no key and no name is misspelt
// on either side.
#include "engine/core/Json.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "gamedata/ServerGameParams.h"
#include "gamedata/ServerGameParamsEntry.h"
#include <filesystem>
#include <gtest/gtest.h>

using engine::Value;

// What a table leaves out when it writes.
static bool IsUsual(const Value& value)
{
    return value.IsNumber() ? value.ToDouble() == 0 : value.IsText() ? value.AsText().empty() : !value.Size();
}

static void ExpectHolds(const Value& written, const Value& own, const std::string& place)
{
    if (own.IsObject()) {
        for (const auto [key, value] : own.Entries()) {
            const std::string inner = fmt::format("{}/{}", place, key);
            if (key == "screen_data") continue; // only read
            if (written.Contains(key))
                ExpectHolds(written[key], value, inner);
            else
                EXPECT_TRUE(IsUsual(value)) << inner << " is unknown";
        }
    } else if (own.IsList()) {
        ASSERT_EQ(written.Size(), own.Size()) << place;
        for (size_t i = 0; i < own.Size(); ++i) ExpectHolds(written[i], own[i], fmt::format("{}/{}", place, i));
    } else if (own.IsNumber())
        EXPECT_EQ(written.ToFloat(), own.ToFloat()) << place;
    else
        EXPECT_EQ(written.AsText(), own.AsText()) << place;
}

TEST(OwnTables, AreReadWhole)
{
    const std::string built = std::filesystem::read_symlink("/proc/self/exe").replace_filename("content");
    engine::World world({.content = "content", .builtContent = built});
    engine::SceneObject& object = world.Create("GameParams", nullptr, false);
    object.Add<ServerGameParams>();
    for (const engine::Type* type : engine::Type::All())
        if (type->Is<ServerGameParamsEntry>()) object.Add(*type);
    object.SetActive(true);
    world.Step(0.1);

    EXPECT_EQ(world.GetLog().Count(engine::eLog::Error), 0);

    int count = 0;
    for (const auto& table : object.GetAll<ServerGameParamsEntry>()) {
        const std::string id(table->GetGameDataId()), file = fmt::format("content/tables/{}.json", id);
        if (!engine::FileExists(file)) continue;
        ExpectHolds(table->WriteGameData(0), engine::ReadJson(engine::ReadFile(file)), id);
        ++count;
    }
    EXPECT_GT(count, 0);
}
