/*
 * Checks how preferences are kept: Prefs turns typed entries into a text file, and
 * OrvanePlayerPrefs is the static front that saves during a frame or at a pause and can ask a
 * cloud provider before the local values. The file is a count followed by one line per entry,
 * sorted by key, each with its own check value; one bad entry makes the whole load fail. The tests
 * often write through one object and read through a new one, so that they see what has reached the
 * disk.
 */
#include "platform/prefs/Prefs.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "platform/core/OrvaneCore.h"
#include "platform/prefs/OrvanePlayerPrefs.h"
#include <clocale>
#include <fmt/format.h>
#include <gtest/gtest.h>
#include <locale>
#include <sys/ptrace.h>
#include <sys/wait.h>
#include <unistd.h>

using engine::eLog, engine::World;

namespace {

class Preferences : public testing::Test {
protected:
    // Builds a line as Prefs writes it: key, '=', eight hex digits, ',', type letter, value. The
    // check value covers key and value but not the type letter, so a line with a wrong type can
    // still have a valid check value.
    static std::string Line(std::string_view key, char type, std::string_view value)
    {
        return fmt::format("{}={:08X},{}{}\n", key, Prefs::ComputeCheckValue(key, value), type, value);
    }
    static void Write(const std::string& text) { engine::WriteFile(Prefs::BuildPath("user"), text); }
    static std::string Read() { return engine::ReadFile(Prefs::BuildPath("user")); }
    World m_world;
};

// With this format a stream would write -1234567 as -1.234.567 and 0.75 as 0,75, neither of which
// may get into the file.
struct PointIsComma : std::numpunct<char> {
    char do_decimal_point() const override { return ','; }
    char do_thousands_sep() const override { return '.'; }
    std::string do_grouping() const override { return "\3"; }
};

}

TEST_F(Preferences, ComeBackWithTheirTypesWhateverTheDevicesNumberFormat)
{
    // The locale owns the facet and deletes it, so there is no delete to go with this new.
    const std::locale usual, other(usual, new PointIsComma);
    for (const auto& [writing, reading] : {std::pair(usual, other), std::pair(other, usual), std::pair(other, other)}) {
        std::locale::global(writing);
        // Has to follow locale::global, which sets the C locale too when it is given a named
        // locale and would undo this.
        std::setlocale(LC_ALL, "de_DE.UTF-8"); // where there is one
        {
            Prefs prefs("user");
            // Drops what the previous round has left in the same file.
            prefs.Clear();
            prefs.SetInt("count", -1234567);
            prefs.SetFloat("part", 0.75f);
            prefs.SetFloat("tiny", 0.00001f);
            prefs.SetBool("on", true);
            prefs.SetString("text", "a=b, c é🚗");
            prefs.SetString("empty", "");
            prefs.Save(false);
            EXPECT_FALSE(prefs.Dirty());
        }
        std::locale::global(reading);
        std::setlocale(LC_ALL, "C");
        const Prefs prefs("user");
        // The '=' and the comma in the text aren't escaped. Reading still works, because a key
        // can't contain '=' and so the first one on a line ends the key.
        EXPECT_EQ(Read(), "6\n" + Line("count", 'i', "-1234567") + Line("empty", 's', "") + Line("on", 'b', "True") +
                              Line("part", 'f', "0.75") + Line("text", 's', "a=b, c é🚗") + Line("tiny", 'f', "1E-05"));
        EXPECT_EQ(prefs.GetInt("count", 0), -1234567);
        EXPECT_EQ(prefs.GetFloat("part", 0), 0.75f);
        EXPECT_EQ(prefs.GetFloat("tiny", 0), 0.00001f);
        EXPECT_TRUE(prefs.GetBool("on", false));
        EXPECT_EQ(prefs.GetString("text", ""), "a=b, c é🚗");
        EXPECT_EQ(prefs.GetString("empty", "none"), "");
        EXPECT_EQ(prefs.GetInt("missing", 5), 5);
        // A missing key gives the default, but an entry of another type throws.
        EXPECT_THROW(prefs.GetInt("part", 0), engine::ValueError);
    }
    std::locale::global(usual);
}

TEST_F(Preferences, RefuseWhatWouldBreakTheirFile)
{
    Prefs prefs("user");
    prefs.SetInt("good", 1);
    const int before = m_world.GetLog().Count(eLog::Error);
    int refused = 0;
    // An '=' would end the key too early and a line break would end the line; the last key would
    // even bring a second "good" line into the file.
    for (const char* key : {"", "=", "a=b", "a\nb", "a\rb", "\n", "3\ngood=00000000,i9"}) {
        prefs.SetInt(key, 2);
        ++refused;
    }
    for (const char* text : {"\n", "a\r\nb", "b\r"}) {
        prefs.SetString("text", text);
        ++refused;
    }
    for (const float number :
         {std::numeric_limits<float>::quiet_NaN(), std::numeric_limits<float>::infinity(), -std::numeric_limits<float>::infinity()}) {
        prefs.SetFloat("number", number);
        ++refused;
    }
    // 7 keys, 3 texts and 3 numbers are refused, so 13 errors are expected, one for each.
    EXPECT_EQ(m_world.GetLog().Count(eLog::Error), before + refused);
    prefs.SetInt("a,b [é] %s {} ../x", 3); // strange, but it can be stored
    prefs.Save(false);
    const Prefs loaded("user");
    EXPECT_EQ(loaded.Count(), 2);
    EXPECT_EQ(loaded.GetInt("good", 0), 1);
    EXPECT_EQ(loaded.GetInt("a,b [é] %s {} ../x", 0), 3);
}

TEST_F(Preferences, TakeNothingFromAFileThatWasTamperedWith)
{
    const std::string one = Line("a", 'i', "1"), two = Line("b", 's', "x");
    // m_message is how the parse error has to begin. Null means that the file loads, while an
    // empty text means that it is refused for a reason left open.
    struct Case {
        std::string m_text;
        size_t m_entries;
        const char* m_message;
    };
    std::string otherCheck = one, otherKey = one, otherValue = one;
    // The line reads a=XXXXXXXX,i1 and a line break, so index 2 is the first digit of the check
    // value and size() - 2 is the last character of the value.
    otherCheck[2] = otherCheck[2] == '0' ? '1' : '0';
    otherKey[0] = 'c';
    otherValue[otherValue.size() - 2] = '2';
    // Lines beyond the count are ignored, but a missing line refuses the file, and a bad entry
    // also costs the good ones before it, as with two + otherKey. 3000000000 has a valid check
    // value but doesn't fit into a 32-bit int.
    const Case cases[] = {
        {"2\n" + one + two, 2, nullptr},
        {"\xEF\xBB\xBF"
         "1\r\n" +
             one,
         1, nullptr},
        {"1\n" + one + two, 1, nullptr},
        {"1\n" + otherCheck, 0, "Check value error"},
        {"2\n" + two + otherKey, 0, "Check value error"},
        {"1\n" + otherValue, 0, "Check value error"},
        {"-1\n", 0, "Invalid count"},
        {"3\n" + one + two, 0, "Missing line"},
        {"", 0, "Missing line"},
        {"many\n", 0, "Invalid number"},
        {"99999999999999999999\n", 0, "Invalid number"},
        {"1\na=0000000,i1\n", 0, "Invalid pair format"},
        {"1\na=00000000,\n", 0, "Invalid pair format"},
        {"1\n=00000000,i1\n", 0, "Invalid pair format"},
        {"1\nnothing\n", 0, "Invalid pair format"},
        {"1\n" + Line("a", 'x', "1"), 0, "Invalid type code"},
        {"1\n" + Line("a", 'i', "1.5"), 0, "Invalid number"},
        {"1\n" + Line("a", 'i', "3000000000"), 0, ""},
        {"2\n" + one + one, 0, "Duplicate key"},
    };
    std::string said;
    OrvaneCore::LogEvent->Add([&](const std::string& line, const OrvaneCore::Channels&, bool) { said = line; });
    for (const Case& one : cases) {
        Write(one.m_text);
        const Prefs prefs("user");
        EXPECT_EQ(prefs.Count(), one.m_entries) << one.m_text;
        EXPECT_EQ(prefs.WasRefused(), one.m_message != nullptr) << one.m_text;
        if (one.m_message) EXPECT_TRUE(said.starts_with(std::string("Prefs: 'user.dat' parse error! ") + one.m_message)) << said;
    }
}

// The child that saves is stopped before and after each of its system calls: what lies on the disk then is what a kill would leave.
TEST_F(Preferences, SurviveAKillAtEveryStepOfASave)
{
    Prefs prefs("user");
    prefs.SetString("state", "old");
    prefs.Save(true);
    const std::string before = Read();
    prefs.SetString("state", "new");
    const std::string after = prefs.ToString();

    // The child gets a copy of prefs with the change still unsaved, and it alone writes. It leaves
    // with _exit, so that the test's clean-up and report don't run twice.
    const pid_t child = fork();
    if (child == 0) {
        if (ptrace(PTRACE_TRACEME, 0, nullptr, nullptr)) _exit(2);
        // Gives the parent a first stop before the save begins; from there PTRACE_SYSCALL lets the
        // child run up to the next entry to or exit from a system call.
        raise(SIGSTOP);
        prefs.Save(true);
        _exit(0);
    }
    int status = 0, found[2] = {};
    while (waitpid(child, &status, 0) == child && WIFSTOPPED(status)) {
        const std::string text = Read();
        EXPECT_TRUE(text == before || text == after) << text;
        // The comparison serves as the index: found[0] counts stops with the old text, found[1]
        // those with the new one.
        ++found[text == after];
        EXPECT_EQ(Prefs("user").GetString("state", "lost"), text == after ? "new" : "old");
        ptrace(PTRACE_SYSCALL, child, nullptr, nullptr);
    }
    EXPECT_TRUE(WIFEXITED(status) && WEXITSTATUS(status) == 0);
    EXPECT_GT(found[0], 5) << "stopped before the new file was in place";
    EXPECT_GT(found[1], 2) << "and after that";
}

TEST_F(Preferences, KeepWhatCouldNotBeSavedAndTryAgain)
{
    Prefs prefs("gone/user"); // in a folder that doesn't exist yet
    prefs.SetInt("a", 1);
    for (int frame = 0; frame < 100; ++frame) {
        m_world.Step(0.01);
        prefs.Save(false);
        EXPECT_TRUE(prefs.Dirty());
    }
    EXPECT_EQ(m_world.GetLog().Count(eLog::Error), 1) << "it doesn't fill the log";
    engine::MakeFolder(engine::PlayerFolder() + "/gone");
    // The failed saves have dropped neither the value nor the Dirty mark, so once the folder is
    // there and time has passed, the same call succeeds.
    m_world.Step(10);
    prefs.Save(false);
    EXPECT_FALSE(prefs.Dirty());
    EXPECT_EQ(Prefs("gone/user").GetInt("a", 0), 1);
}

TEST_F(Preferences, AreWrittenOncePerChangedFrameAndAtAPause)
{
    const std::string path = Prefs::BuildPath("user");
    OrvanePlayerPrefs::SetInt("a", 1);
    OrvanePlayerPrefs::SetBool("b", true);
    EXPECT_FALSE(engine::FileExists(path));
    m_world.Step(0.1);
    EXPECT_EQ(Prefs("user").Count(), 2);
    // With the file gone, any write can be seen: a frame without changes doesn't bring it back,
    // but a pause does.
    engine::DeleteFile(path);
    m_world.Step(0.1);
    EXPECT_FALSE(engine::FileExists(path)) << "nothing has changed";
    m_world.SetPaused(true);
    EXPECT_EQ(Prefs("user").Count(), 2);
}

TEST_F(Preferences, ComeBackFromABackupAndStayWithoutOne)
{
    OrvanePlayerPrefs::SetInt("a", 1);
    OrvanePlayerPrefs::BackupTo("backup");
    OrvanePlayerPrefs::SetInt("a", 2);
    OrvanePlayerPrefs::SetInt("b", 2);
    // A backup that is missing or broken leaves one error and the present values as they are.
    OrvanePlayerPrefs::RestoreFrom("missing");
    engine::WriteFile(Prefs::BuildPath("broken"), "1\nno\n");
    OrvanePlayerPrefs::RestoreFrom("broken");
    EXPECT_EQ(OrvanePlayerPrefs::GetInt("a"), 2);
    EXPECT_EQ(m_world.GetLog().Count(eLog::Error), 2);
    // Restoring replaces the entries and doesn't merge them, so b, which was set after the backup,
    // is gone.
    OrvanePlayerPrefs::RestoreFrom("backup");
    EXPECT_EQ(OrvanePlayerPrefs::GetInt("a"), 1);
    EXPECT_FALSE(OrvanePlayerPrefs::HasKey("b"));
    EXPECT_EQ(Prefs("user").GetInt("a", 0), 1) << "written at once";
}

namespace {

// Keeps ints in memory and ignores the other types. It turns down the key "local", which gives the
// test a value that exists on the device alone.
struct Cloud : OrvanePlayerPrefs::ICloudPrefsProvider {
    std::map<std::string, int> m_values;
    bool IsAvailable() const override { return true; }
    bool IsSignedIn() const override { return true; }
    bool IsValidKey(const std::string& key) const override { return key != "local"; }
    bool HasKey(const std::string& key) const override { return m_values.contains(key); }
    void SetInt(const std::string& key, int value) override { m_values[key] = value; }
    void SetBool(const std::string&, bool) override {}
    void SetFloat(const std::string&, float) override {}
    void SetString(const std::string&, const std::string&) override {}
    int GetInt(const std::string& key, int defaultValue) const override { return HasKey(key) ? m_values.at(key) : defaultValue; }
    bool GetBool(const std::string&, bool defaultValue) const override { return defaultValue; }
    float GetFloat(const std::string&, float defaultValue) const override { return defaultValue; }
    std::string GetString(const std::string&, const std::string& defaultValue) const override { return defaultValue; }
    void Delete(const std::string& key) override { m_values.erase(key); }
    void DeleteAll() override { m_values.clear(); }
    void Sync() override {}
    void ResolveConflictTakeCloudPrefs() override {}
    void ResolveConflictTakeLocalPrefs() override {}
};

}

TEST_F(Preferences, AskTheCloudFirstUnlessThereIsAConflict)
{
    const auto cloud = std::make_shared<Cloud>();
    // The provider is handed over when the prefs ask for it, so the handler must be in place
    // before the first SetInt.
    OrvanePlayerPrefs::RequestCloudPrefsInstance->Add([&] { OrvanePlayerPrefs::SetCloudPrefsInstance(cloud); });
    OrvanePlayerPrefs::SetInt("a", 1);
    OrvanePlayerPrefs::SetInt("local", 2);
    EXPECT_EQ(cloud->m_values, (std::map<std::string, int>{{"a", 1}}));
    // Changed behind the prefs' back, so that the cloud's 5 can be told from the local 1.
    cloud->m_values["a"] = 5;
    EXPECT_EQ(OrvanePlayerPrefs::GetInt("a"), 5);
    EXPECT_EQ(OrvanePlayerPrefs::GetInt("a", 0, false), 1);
    EXPECT_EQ(OrvanePlayerPrefs::GetInt("local"), 2);
    // Without the fall-through a key that the cloud doesn't hold gives the default, although 2 is
    // still stored locally.
    OrvanePlayerPrefs::UseLocalFallThru(false);
    EXPECT_EQ(OrvanePlayerPrefs::GetInt("local", 9), 9);
    // While the conflict is open the local 1 counts; taking the cloud's side ends it and brings
    // back the 5.
    OrvanePlayerPrefs::MarkUnresolved();
    EXPECT_EQ(OrvanePlayerPrefs::GetInt("a"), 1);
    OrvanePlayerPrefs::ResolveConflictTakeCloudPrefs();
    EXPECT_EQ(OrvanePlayerPrefs::GetInt("a"), 5);
}
