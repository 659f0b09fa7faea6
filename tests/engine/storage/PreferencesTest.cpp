/*
 * Checks that stored settings survive being closed and opened again, and what happens to files
 * that are damaged or cannot be read. The pattern is to change values through one object, let it
 * go out of scope or call Save, and look at the same path through a second object. Preferences
 * also write when they are destroyed, so the inner scopes and the temporaries decide when the file
 * is complete. Credentials differ: they are read back while the first object is still alive.
 */
#include "engine/storage/Preferences.h"
#include "engine/core/Log.h"
#include "engine/storage/Credentials.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include <gtest/gtest.h>

namespace engine {

TEST(Preferences, ComeBackWithTheirKinds)
{
    World world;
    const std::string path = PlayerFolder() + "/p";
    // The odd text holds a line break, a null, a space, digits and a byte that is not UTF-8, used
    // as key and as value, so the format cannot depend on separators. Its length of 9 takes in the
    // null that closes the literal.
    const std::string table(3'000'000, 'x'), odd("a\n\0 12=\xff", 9);
    {
        Preferences preferences(path);
        // The smallest int is written as a difference because 2147483648 does not fit an int
        // before the minus is applied.
        preferences.SetInt("int", -2147483647 - 1);
        preferences.SetFloat("float", 0.1f);
        preferences.SetText("table", table);
        preferences.SetText(odd, odd);
        preferences.SetText("", "");
        preferences.SetInt("gone", 1);
        preferences.Save();
        // Both changes come after Save, so only the destructor at the end of the scope can bring
        // them into the file.
        preferences.Delete("gone");
        preferences.SetInt("late", 5);
    }
    Preferences preferences(path);
    EXPECT_EQ(preferences.GetInt("int"), -2147483647 - 1);
    EXPECT_EQ(preferences.GetFloat("float"), 0.1f);
    EXPECT_EQ(preferences.GetText("table"), table);
    EXPECT_EQ(preferences.GetText(odd), odd);
    EXPECT_TRUE(preferences.Has(""));
    EXPECT_FALSE(preferences.Has("gone"));
    EXPECT_EQ(preferences.GetInt("late"), 5);
    EXPECT_EQ(preferences.GetInt("float", 7), 7) << "another kind";
    EXPECT_EQ(preferences.GetFloat("int", 7), 7);
    EXPECT_EQ(preferences.GetText("int", "none"), "none");
}

TEST(Preferences, StartEmptyFromADamagedFileAndKeepIt)
{
    World world;
    Log::Current().RemoveSinks();
    const std::string path = PlayerFolder() + "/p";
    {
        // The temporary is destroyed at the end of this statement, which writes the file before it
        // is read below.
        Preferences(path).SetText("key", "text");
    }
    const std::string whole = ReadFile(path);
    // Each cut is tried, from the empty file to the one that lacks just its last byte; even that
    // one must count as damaged.
    for (size_t length = 0; length < whole.size(); ++length) {
        WriteFile(path, whole.substr(0, length));
        EXPECT_FALSE(Preferences(path).Has("key")) << length;
        EXPECT_EQ(ReadFile(path + ".broken"), whole.substr(0, length));
        // Without this a copy from an earlier round could stand in for one that was not made.
        DeleteFile(path + ".broken");
    }
    // The number is 2^64 - 1, the largest of 64 bits: adding 1 to it gives 0, so a bounds check by
    // a plain sum would let it pass.
    WriteFile(path, "values 1 1\ni 1 18446744073709551615\nk1\n");
    EXPECT_FALSE(Preferences(path).Has("k"));
}

TEST(Preferences, LeaveAloneWhatTheyCouldNotRead)
{
    World world;
    Log::Current().RemoveSinks();
    const std::string path = PlayerFolder() + "/p";
    MakeFolder(path); // reading a folder fails without a word about what it holds
    {
        Preferences preferences(path);
        preferences.SetInt("new", 1);
    }
    // The listing leaves out folders, so p itself does not count; any file here would have been
    // written in spite of the failed reading.
    EXPECT_TRUE(ListFiles(PlayerFolder(), "*").empty());
}

TEST(Preferences, AreSavedWhenPausedAndOnceAMinute)
{
    World outer;
    // The argument is worked out before the new World exists, so this folder lies within that of
    // the outer one.
    World world({.playerFolder = PlayerFolder() + "/player"});
    // Polls for about a second or longer, opening the file anew each time. Asking FileExists first
    // avoids opening Preferences on a path that is not there yet.
    const auto isSaved = [&](int value) {
        for (int i = 0; i < 1000; ++i) { // a thread of their own writes them
            if (FileExists(PlayerFolder() + "/preferences") && Preferences(PlayerFolder() + "/preferences").GetInt("a") == value)
                return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    };
    Preferences::Current().SetInt("a", 1);
    world.Step(61);
    EXPECT_TRUE(isSaved(1));
    Preferences::Current().SetInt("a", 2);
    world.SetPaused(true);
    // No time passes in this step, so the minute cannot be the reason for the second save.
    world.Step(0);
    EXPECT_TRUE(isSaved(2));
}

TEST(Credentials, AreStoredAtOnce)
{
    World world;
    const std::string path = PlayerFolder() + "/c";
    Credentials credentials(path);
    credentials.Set("account", "first");
    credentials.Set("account", "secret");
    credentials.Set("other", "secret");
    credentials.Delete("other");
    // The first object still lives here, so its destructor cannot have done the storing.
    EXPECT_EQ(Credentials(path).Get("account"), "secret");
    EXPECT_EQ(Credentials(path).Get("other"), "");
}

}
