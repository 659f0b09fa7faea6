/*
 * Checks reading, writing and listing of files, the JSON reader's fault messages, and who may hold
 * a player folder. Where files are touched, a World comes first, because PlayerFolder() answers
 * for the World that is current and its folder is the scratch space of the test. Most tests write
 * through WriteFile and then judge by what ReadFile, ListFiles or an exception gives back.
 * Failures of the file system are expected as std::system_error, and a folder that is already
 * taken as std::runtime_error.
 */
#include "engine/storage/Files.h"
#include "engine/storage/JsonFile.h"
#include "engine/storage/PlayerFolder.h"
#include <gtest/gtest.h>
#include <sys/stat.h>
#include <system_error>

namespace engine {

TEST(Files, AWriteReplacesTheWholeFileOrNothing)
{
    World world;
    const std::string path = PlayerFolder() + "/a";
    // Nine bytes go in first, so that remains of them would show behind the three bytes written
    // next.
    WriteFile(path, "long text");
    // With an empty mask the process takes no permission bits away, so the 0600 found below can
    // only come from eWrite::Secret.
    const mode_t mask = umask(0);
    WriteFile(path, std::string_view("a\0b", 3), eWrite::Secret);
    umask(mask);
    EXPECT_EQ(ReadFile(path), std::string("a\0b", 3));
    struct stat facts;
    stat(path.c_str(), &facts);
    EXPECT_EQ(facts.st_mode & 0777, 0600u);

    // A folder that holds something cannot be replaced by a file, which makes the write fail at
    // its end. The listing afterwards shows that no half-finished file stays behind; the folders
    // themselves are not listed.
    MakeFolder(PlayerFolder() + "/full/inner");
    EXPECT_THROW(WriteFile(PlayerFolder() + "/full", "text"), std::system_error);
    EXPECT_EQ(ListFiles(PlayerFolder(), "*", eFolders::AllBelow), std::vector<std::string>{path}) << "nothing is left beside";
    EXPECT_THROW(ReadFile(PlayerFolder() + "/none"), std::system_error);
    EXPECT_EQ(FileSize(PlayerFolder() + "/none"), -1);
    // Files under /proc report a size of 0 though they have content, so ReadFile has to read up to
    // the end and not trust the size.
    EXPECT_FALSE(ReadFile("/proc/self/status").empty()) << "a file without a size";
}

TEST(Files, AreListedByPattern)
{
    World world;
    const std::string folder = PlayerFolder();
    MakeFolder(folder + "/in");
    for (const char* name : {"/shot0007.png", "/shot0001.png", "/shot[1].png", "/s.etc", "/in/t.png"}) WriteFile(folder + name, "");
    // Brackets in a pattern stand for themselves: as a shell's set of characters, shot[1].png
    // would ask for shot1.png. Upper and lower case differ, and with AllBelow the pattern is held
    // against the last part of a path, so ?.* finds /in/t.png.
    const struct {
        std::string pattern;
        eFolders folders;
        std::vector<std::string> names;
    } cases[] = {
        {"shot*.png", eFolders::ThisOne, {"/shot0001.png", "/shot0007.png", "/shot[1].png"}},
        {"shot[1].png", eFolders::ThisOne, {"/shot[1].png"}},
        {"?.*", eFolders::AllBelow, {"/in/t.png", "/s.etc"}},
        {"*.PNG", eFolders::AllBelow, {}},
    };
    for (const auto& one : cases) {
        // The names must come back sorted: shot0007 was written before shot0001 but is expected
        // behind it.
        std::vector<std::string> names = ListFiles(folder, one.pattern, one.folders);
        for (std::string& name : names) name.erase(0, folder.size());
        EXPECT_EQ(names, one.names) << one.pattern;
    }
    EXPECT_THROW(ListFiles(folder + "/none", "*"), std::system_error);
}

TEST(Files, NamesFromOutsideStayInTheirFolder)
{
    // An empty result means refused. What counts is whether the name climbs above its start:
    // a/../b goes one down and one up and is kept as /f/b, while a/../../b ends one above and is
    // refused. A leading slash does not lead out either, it only starts below /f.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"avatars/a.png", "/f/avatars/a.png"},
        {"/etc/passwd", "/f/etc/passwd"},
        {"a/../b", "/f/b"},
        {"..", ""},
        {"a/../../b", ""},
        {"a\\..\\..\\b", ""},
        {"", ""},
        {std::string_view("a\0b", 3), ""},
    };
    for (const auto& [name, path] : cases) EXPECT_EQ(PathInside("/f", name), path) << name;
}

TEST(JsonFile, TellsWhereAndWhatIsMissing)
{
    World world;
    const std::string path = PlayerFolder() + "/a.json";
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"{\"a\": 1,\n \"b\": [2]} \n", ""},
        {"{\n\"a\": {}\n\n\"b\": 1}", ":2: a comma or a colon is missing behind \"a\": {}"},
        {"{\n\"a\": [1 2]}", ":2: a comma or a colon is missing behind \"a\": [1"},
        {"{\"a\": [1,\n]}", ":1: there is a comma too many behind {\"a\": [1,"},
        {"{\n\"a\": \"b,\n\"c\": 1}", ":2: a quotation mark is missing behind \"a\": \"b,"},
        {"{\"a\": 1\n", ":1: the file ends too early behind {\"a\": 1"},
        {"{\"a\": 1}\n}", ":1: something stands behind {\"a\": 1}"},
        {"", ":1: the file ends too early behind "},
    };
    for (const auto& [text, told] : cases) {
        WriteFile(path, text);
        std::string fault;
        try {
            // A faulty text has to throw inside ReadJsonFile; the lookup of b is meant for the one
            // good text.
            EXPECT_EQ(ReadJsonFile(path)["b"][0].ToInt32(), 2);
        } catch (const std::runtime_error& error) {
            fault = error.what();
        }
        EXPECT_EQ(fault, told.empty() ? "" : path + std::string(told)) << text;
    }
}

TEST(PlayerFolder, BelongsToOneGameAtATime)
{
    World outer;
    const std::string chosen = PlayerFolder() + "/player";
    MakeFolder(chosen);
    // A leftover with the ending .new has to be gone once the next World uses the folder.
    WriteFile(chosen + "/preferences.7-1.new", "left by a kill");
    World first({.playerFolder = chosen});
    EXPECT_TRUE(ListFiles(PlayerFolder(), "*").empty());
    // Making the second World is allowed while the first one still holds the folder; the refusal
    // comes when the folder is asked for.
    World second({.playerFolder = chosen});
    EXPECT_THROW(PlayerFolder(), std::runtime_error);
}

TEST(PlayerFolder, OfAWorldWithoutOneEndsWithIt)
{
    std::string folder;
    {
        World world;
        folder = PlayerFolder();
        WriteFile(folder + "/a", "text");
    }
    EXPECT_FALSE(FileExists(folder + "/a"));
    World outer;
    const std::string chosen = PlayerFolder() + "/new/one";
    {
        // Neither new nor one exists yet, so the chosen folder is made with its parents, and the
        // slash at its end must do no harm. Unlike a folder of the World's own, it outlives the
        // World.
        World world({.playerFolder = chosen + "/"});
        WriteFile(PlayerFolder() + "/a", "text");
    }
    EXPECT_EQ(ReadFile(chosen + "/a"), "text");
}

}
