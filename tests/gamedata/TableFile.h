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

// Whatever the file says arrived in the table: a key that is misspelt on either side doesn't. A table may leave out what is empty.
inline void ExpectHolds(const engine::Value& table, const engine::Value& file, const std::string& place)
{
    const bool isEmpty = file.IsNumber() ? file.AsDouble() == 0 : file == engine::Value(false) || (file.AsText().empty() && !file.Size());
    if (table.IsNull() && isEmpty) return;
    if (table.IsNull() && !file.IsNull()) {
        const size_t end = place.rfind('/');
        ADD_FAILURE() << place.substr(0, end) << ": nobody reads " << place.substr(end + 1);
        return;
    }
    if (file.IsObject()) {
        for (const auto [key, value] : file.Entries())
            if (key != "screen_data") ExpectHolds(table[key], value, fmt::format("{}/{}", place, key)); // the game only reads that one
    } else if (file.IsList()) {
        ASSERT_EQ(table.Size(), file.Size()) << place;
        for (size_t i = 0; i < file.Size(); ++i) ExpectHolds(table[i], file[i], fmt::format("{}/{}", place, i));
    } else
        EXPECT_TRUE(table.ToText() == file.ToText()) << place << ": \"" << file.ToText() << "\" arrives as \"" << table.ToText() << "\"";
}
