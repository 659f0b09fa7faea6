// The source folders stand on each other like the floors of a house: a file includes only headers of its own floor or one below. Who needs
// something from above owns a small interface that the later folder fills (foundation/Around.h).
#include "engine/storage/Files.h"
#include <algorithm>
#include <gtest/gtest.h>

static constexpr std::string_view FLOORS[] = {"engine",  "foundation", "sound",   "platform", "gamedata", "rules", "report",
                                              "device",  "server",     "player",  "requests", "ui",       "app",   "battle",
                                              "mission", "battleview", "screens", "tutorial", "devtools"};

// The game's own server is a peer: it knows the tables and the rules, and nothing of the game that talks to it.
static constexpr std::string_view BELOW_LOCALSERVER[] = {"engine", "foundation", "gamedata", "rules", "localserver"};

// And what may be included besides, with its reason.
struct Exception {
    std::string_view m_file, m_header, m_reason;
};
static constexpr Exception EXCEPTIONS[] = {
    {"app/GameRun.cpp", "localserver/LocalServer.h", "starts the server that the game brings along"},
    {"mission/AwayRaids.cpp", "localserver/AwayBattles.h", "fights for that server, which knows no battles"},
};

static bool IsException(std::string_view file, std::string_view header)
{
    return std::ranges::any_of(EXCEPTIONS, [&](const Exception& one) { return one.m_file == file && one.m_header == header; });
}

static bool MayInclude(std::string_view from, std::string_view to)
{
    if (from == "localserver") return std::ranges::count(BELOW_LOCALSERVER, to) > 0;
    const auto floor = std::ranges::find(FLOORS, from);
    return floor != std::end(FLOORS) && std::find(FLOORS, floor + 1, to) <= floor;
}

TEST(Floors, NobodyIncludesWhatLiesAbove)
{
    constexpr std::string_view INCLUDE = "#include \"";
    int files = 0;
    for (const char* kind : {"*.h", "*.cpp"})
        for (const std::string& path : engine::ListFiles("src", kind, engine::eFolders::AllBelow)) {
            const std::string_view file = std::string_view(path).substr(std::string_view("src/").size());
            const std::string_view folder = file.substr(0, file.find('/'));
            if (folder == file) continue; // the program itself sees all
            ++files;
            const std::string text = engine::ReadFile(path);
            for (size_t at = text.find(INCLUDE); at != std::string::npos; at = text.find(INCLUDE, at)) {
                at += INCLUDE.size();
                const std::string header = text.substr(at, text.find('"', at) - at);
                const std::string_view other = std::string_view(header).substr(0, header.find('/'));
                EXPECT_TRUE(MayInclude(folder, other) || IsException(file, header)) << file << " includes " << header;
            }
        }
    EXPECT_GT(files, 1000);
}
