// The source folders stand on each other like the floors of a house: a file includes only headers of its own floor or one below. Who needs
// something from above owns a small interface that the later folder fills (foundation/Around.h).
#include "engine/storage/Files.h"
#include <algorithm>
#include <gtest/gtest.h>

static constexpr std::string_view FLOORS[] = {"engine", "foundation", "platform",   "gamedata", "rules",    "report",
                                              "device", "server",     "player",     "requests", "ui",       "app",
                                              "battle", "mission",    "battleview", "screens",  "tutorial", "devtools"};

// The game's own server is a peer: it knows the tables and the rules, and nothing of the game that talks to it.
static constexpr std::string_view BELOW_LOCALSERVER[] = {"engine", "foundation", "gamedata", "rules", "localserver"};

struct Exception {
    std::string_view m_file, m_reason;
};
static constexpr Exception EXCEPTIONS[] = {
    {"requests/MissionRequests.cpp", "tells what the battle itself has counted"},
    {"requests/VersusRequests.cpp", "likewise"},
    {"requests/VersusRequests.h", "likewise"},
    {"requests/BattleNumbers.cpp", "likewise"},
    {"mission/MissionControllerLoading.cpp", "lets go of the effects that the last stage has used"},
    {"mission/MissionControllerEnd.cpp", "tells a lesson that its wave has ended"},
    {"screens/crew/team/EditTeamScreen.cpp", "begins a lesson"},
};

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
            if (folder == file || std::ranges::count(EXCEPTIONS, file, &Exception::m_file)) continue; // the program itself sees all
            ++files;
            const std::string text = engine::ReadFile(path);
            for (size_t at = text.find(INCLUDE); at != std::string::npos; at = text.find(INCLUDE, at)) {
                at += INCLUDE.size();
                const std::string header = text.substr(at, text.find('"', at) - at);
                EXPECT_TRUE(MayInclude(folder, header.substr(0, header.find('/')))) << file << " includes " << header;
            }
        }
    EXPECT_GT(files, 1000);
}
