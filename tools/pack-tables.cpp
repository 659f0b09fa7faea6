// pack-tables FROM TO: packs the design tables (FROM/hero.json) into the form in which the game reads them (TO/hero.txt), and lists their
// versions. A table's version is the time of its file's last change, so that it always wins over an older copy that a device has cached.
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "engine/storage/JsonFile.h"
#include "foundation/codecs/Encryption.h"
#include <cstdio>
#include <filesystem>
#include <fmt/format.h>

using engine::Value;

static constexpr double FIRST_VERSION = 1577836800; // 2020 began, in UTC seconds since 1970

static void PackTables(const std::string& from, const std::string& to)
{
    const Value versions = Value::NewObject();
    for (const std::string& path : engine::ListFiles(from, "*.json")) {
        const std::string id = std::filesystem::path(path).stem();
        const int version = int(engine::FileWritten(path) - FIRST_VERSION);
        const Value table = engine::ReadJsonFile(path);
        table.Set("segment", 0);
        table.Set("cohort", "");
        const Value entry = Value::NewObject({{"version", version}, {"data", Encryption::Compress(engine::WriteJson(table))}});
        engine::WriteFile(fmt::format("{}/{}.txt", to, id), engine::WriteJson(Value::NewList({entry})));
        versions.Set(id, Value::NewObject({{"v", version}}));
    }
    engine::WriteFile(to + "/versions.txt", engine::WriteJson(versions));
}

int main(int count, char** arguments)
{
    if (count != 3) {
        std::puts("pack-tables FROM TO");
        return 1;
    }
    try {
        engine::MakeFolder(arguments[2]);
        PackTables(arguments[1], arguments[2]);
    } catch (const std::exception& error) {
        fmt::print(stderr, "{}\n", error.what());
        return 1;
    }
    return 0;
}
