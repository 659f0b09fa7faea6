#pragma once
// The files of the game's own tables, and whether a table holds all that its file says.
#include "engine/content/ProjectFolders.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include <filesystem>
#include <gtest/gtest.h>

inline engine::Value ReadTableFile(const std::string& path)
{
    return engine::ReadJson(engine::ReadFile("content/tables/" + path + ".json"));
}

// Behind the value that begins there in the text of a table.
inline size_t EndOfValue(std::string_view text, size_t at)
{
    int depth = 0;
    for (bool isInText = false; at < text.size(); ++at) {
        const char c = text[at];
        if (isInText && c == '\\')
            ++at;
        else if (c == '"')
            isInText = !isInText;
        else if (!isInText && (c == '{' || c == '['))
            ++depth;
        else if (!isInText && !depth && (c == ',' || c == '}' || c == ']'))
            return at;
        else if (!isInText && (c == '}' || c == ']'))
            --depth;
    }
    return at;
}

// The value of a key, or a list's item by its number or its "id", in the value that begins there.
inline size_t FindInTable(std::string_view text, size_t at, std::string_view name)
{
    constexpr std::string_view BETWEEN = " \t\r\n,:";
    const bool isObject = text[at] == '{';
    if (!isObject && text[at] != '[') return text.npos;
    at = text.find_first_not_of(BETWEEN, at + 1);
    for (int index = 0; at < text.size() && text[at] != '}' && text[at] != ']'; ++index) {
        std::string_view key;
        if (isObject) {
            const size_t end = text.find('"', at + 1);
            key = text.substr(at + 1, end - at - 1);
            at = text.find_first_not_of(BETWEEN, end + 1);
        } else if (const size_t id = FindInTable(text, at, "id"); id != text.npos)
            key = text.substr(id + 1, text.find('"', id + 1) - id - 1);
        if (key == name || (!isObject && std::to_string(index) == name)) return at;
        at = text.find_first_not_of(BETWEEN, EndOfValue(text, at));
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
