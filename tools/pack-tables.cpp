// pack-tables FROM TO: packs the design tables (FROM/hero.json) into the form in which the game reads them (TO/hero.txt), and lists their
// versions. A table's version is the time of its file's last change, so that it always wins over an older copy that a device has cached.
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "foundation/codecs/Encryption.h"
#include <cstdio>
#include <filesystem>
#include <fmt/format.h>

using engine::Value;

static constexpr double FIRST_VERSION = 1577836800; // 2020 began, in UTC seconds since 1970

static std::string PlaceIn(const std::string& text, size_t at)
{
    const auto line = 1 + std::count(text.begin(), text.begin() + ptrdiff_t(at), '\n');
    return fmt::format("line {}", line);
}

static Value ReadTable(const std::string& path)
{
    const std::string text = engine::ReadFile(path);
    size_t stoppedAt = 0;
    Value table = engine::ReadJson(text, &stoppedAt);
    const bool isWhole = text.find_first_not_of(" \t\r\n", stoppedAt) == std::string::npos;
    if (!table.IsObject() || !isWhole) throw std::runtime_error(fmt::format("{}: {} is no JSON", path, PlaceIn(text, stoppedAt)));
    return table;
}

static void PackTables(const std::string& from, const std::string& to)
{
    const Value versions = Value::NewObject();
    for (const std::string& path : engine::ListFiles(from, "*.json")) {
        const std::string id = std::filesystem::path(path).stem();
        const int version = int(engine::FileWritten(path) - FIRST_VERSION);
        const Value table = ReadTable(path);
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
