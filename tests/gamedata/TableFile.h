#pragma once
// The files of the game's own tables, and whether a table holds all that its file says.
#include "engine/content/ProjectFolders.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "engine/storage/JsonFile.h"
#include <filesystem>
#include <gtest/gtest.h>

inline engine::Value ReadTableFile(const std::string& path) { return engine::ReadJsonFile("content/tables/" + path + ".json"); }

// Where the value of a key, or a list's item by its number or its "id", begins in the value that begins there.
inline size_t FindInTable(const std::string& text, size_t at, std::string_view name)
{
    const bool isObject = text[at] == '{';
    if (!isObject && text[at] != '[') return text.npos;
    const auto goOn = [&](size_t from) { at = text.find_first_not_of(" \t\r\n,:", from); };
    const auto read = [&] {
        size_t length;
        const engine::Value value = engine::ReadJson(text.substr(at), &length);
        goOn(at + length);
        return value;
    };
    goOn(at + 1);
    for (int index = 0; text[at] != '}' && text[at] != ']'; ++index) {
        const std::string key = isObject ? read().ToText() : std::to_string(index);
        const size_t start = at;
        const engine::Value value = read();
        if (key == name || (!isObject && value["id"].AsText() == name)) return start;
    }
    return text.npos;
}

// "content/tables/hero.json:4: " for "hero/heroes/pepper/id"; the nearest row around it when that place isn't there, and nothing for what is
// no table.
inline std::string LineOf(std::string_view place)
{
    size_t end = std::min(place.find('/'), place.size());
    for (const char* folder : {"content/tables", "content/tables/server"}) {
        const std::string file = fmt::format("{}/{}.json", folder, place.substr(0, end));
        if (!std::filesystem::exists(file)) continue;
        const std::string text = engine::ReadFile(file);
        size_t at = text.find('{');
        while (end < place.size()) {
            const size_t next = std::min(place.find('/', end + 1), place.size());
            const size_t found = FindInTable(text, at, place.substr(end + 1, next - end - 1));
            if (found == text.npos) break;
            at = found;
            end = next;
        }
        return fmt::format("{}:{}: ", file, 1 + std::count(text.begin(), text.begin() + ptrdiff_t(at), '\n'));
    }
    return {};
}

// Whatever the file says arrived in the table: a key that is misspelt on either side doesn't. A table may leave out what is empty.
inline void ExpectHolds(const engine::Value& table, const engine::Value& file, const std::string& place)
{
    const bool isEmpty = file.IsNumber() ? file.AsDouble() == 0 : file == engine::Value(false) || (file.AsText().empty() && !file.Size());
    if (table.IsNull() && isEmpty) return;
    if (table.IsNull() && !file.IsNull()) {
        const size_t end = place.rfind('/');
        ADD_FAILURE() << LineOf(place) << place.substr(0, end) << ": nobody reads " << place.substr(end + 1);
        return;
    }
    if (file.IsObject()) {
        for (const auto [key, value] : file.Entries())
            if (key != "screen_data") ExpectHolds(table[key], value, fmt::format("{}/{}", place, key)); // the game only reads that one
    } else if (file.IsList()) {
        ASSERT_EQ(table.Size(), file.Size()) << place;
        for (size_t i = 0; i < file.Size(); ++i) ExpectHolds(table[i], file[i], fmt::format("{}/{}", place, i));
    } else
        EXPECT_TRUE(table.ToText() == file.ToText())
            << LineOf(place) << place << ": \"" << file.ToText() << "\" arrives as \"" << table.ToText() << "\"";
}
