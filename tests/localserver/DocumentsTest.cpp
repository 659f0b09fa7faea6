// Documents are kept together, whatever happens to the machine or the disk.
#include "localserver/Documents.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include <filesystem>
#include <gtest/gtest.h>

using engine::Value;

// The text is read from the folder, not from an open Documents, so it shows what has really been
// kept. Each document gives its name, its JSON and a space; line them up and two folders can be
// compared as strings.
static std::string Describe(const std::string& folder)
{
    std::string all;
    for (const auto& [name, tree] : Documents::ReadAll(folder, "")) all += name + engine::WriteJson(tree) + " ";
    return all;
}

// Two accounts pay a clan, again and again; the machine stops at every byte that is written.
TEST(Documents, AreKeptTogetherOrNotAtAll)
{
    engine::World world;
    const std::string folder = engine::PlayerFolder() + "/server", stopped = engine::PlayerFolder() + "/stopped";
    // states[n] is the folder as described after n gifts, with index 0 for the time before the
    // first.
    std::vector<std::string> states{""};
    Documents documents(folder);
    for (int gift = 1; gift <= 3; ++gift) {
        for (const char* name : {"account-1", "account-2", "clan-7"}) documents.Get(name).Set("gifts", gift);
        // The value holds a line break and quotes, so it has to survive being escaped on its way
        // to the disk and back.
        documents.Get("account-1").Set(fmt::format("gift {}", gift), "\n\"flag\"");
        if (gift == 2) documents.Get("account-2").Clear(); // who goes is gone
        documents.Keep();
        states.push_back(Describe(folder));
        // Neither the change to clan-7 nor the new clan-8 has been kept, so GoBack must drop both;
        // a clan-8 left behind would turn up in the next round's state.
        documents.Get("clan-7").Set("gifts", 99), documents.Get("clan-8").Set("gifts", 1), documents.GoBack();
        EXPECT_EQ(documents.Get("clan-7")["gifts"], Value(gift));
    }
    EXPECT_EQ(
        states[3],
        R"(account-1{"gifts":3,"gift 1":"\n\"flag\"","gift 2":"\n\"flag\"","gift 3":"\n\"flag\""} account-2{"gifts":3} clan-7{"gifts":3} )");
    const std::string changes = engine::ReadFile(folder + "/changes");
    size_t latest = 0;
    // Steps of 9 bytes, then single bytes near the end, so that the full length is tried too: a
    // file of 100 bytes is cut at 0, 9, 18 and so on to 99, then at 100.
    for (size_t length = 0; length <= changes.size(); length += length + 9 < changes.size() ? 9 : 1) {
        std::filesystem::remove_all(stopped);
        engine::MakeFolder(stopped);
        // Nothing but the beginning of the changes is carried over, so whatever is found
        // afterwards was won back from it.
        engine::WriteFile(stopped + "/changes", changes.substr(0, length));
        {
            Documents again(stopped);
        }
        // A half-finished mixture is not in the list and gives states.size(), which is 4.
        const size_t state = size_t(std::ranges::find(states, Describe(stopped)) - states.begin());
        // A longer beginning may add one whole gift but may not lose one that a shorter beginning
        // already had.
        ASSERT_TRUE(state == latest || state == latest + 1) << "after byte " << length << ": " << Describe(stopped);
        latest = state;
        EXPECT_FALSE(engine::FileExists(stopped + "/changes"));
    }
    EXPECT_EQ(latest, 3u);
}

// The changes are sorted when there are many of them, and those that come after are as safe.
TEST(Documents, AreAllThereAfterManyChanges)
{
    engine::World world;
    const std::string folder = engine::PlayerFolder() + "/server", stopped = engine::PlayerFolder() + "/stopped";
    Documents documents(folder);
    for (int i = 0; i < 12; ++i) {
        // Twelve rounds of two texts of 200,000 letters make 4.8 million bytes, so the limit of
        // 2,000,000 below holds only if the changes are cleared away in between.
        for (const char* name : {"clan-1", "clan-2"}) documents.Get(name).Set("news", std::string(200'000, char('a' + i)));
        documents.Keep();
        // The copy is taken while the documents are still open, as a sudden stop would leave them.
        // The old copy goes first, because copy() fails on files that exist.
        std::filesystem::remove_all(stopped);
        std::filesystem::copy(folder, stopped);
        EXPECT_EQ(Describe(stopped), Describe(folder));
        for (const auto& [name, clan] : Documents::ReadAll(stopped, "clan-")) EXPECT_EQ(clan["news"].AsText()[0], 'a' + i) << name;
    }
    EXPECT_LT(engine::FileSize(folder + "/changes"), 2'000'000);
}

TEST(Documents, WaitForRoomAndWriteOnlyWhatChanged)
{
    engine::World world;
    const std::string folder = engine::PlayerFolder() + "/server";
    Documents documents(folder);
    const Value clan = documents.Get("clan-7");
    // The long flag makes the cost visible: writing the whole clan again for a new name would take
    // over 5000 bytes, while the check below allows fewer than 150.
    clan.Set("name", "Lamps"), clan.Set("flag", std::string(5000, 'f'));
    documents.Keep();
    const auto written = [&] { return engine::FileSize(folder + "/changes"); };
    const int64_t before = written();
    // This change alone leaves the file as it is, but it isn't lost: the end of the test finds it
    // on the disk, taken along by a later write.
    documents.Get("clan-7").Set("last_active", 5), documents.Keep();
    EXPECT_EQ(written(), before) << "that is no reason to write";
    documents.Get("clan-7").Set("name", "Lanterns"), documents.Keep();
    EXPECT_LT(written(), before + 150);

    std::filesystem::rename(folder, folder + "-away");
    documents.Get("clan-7").Set("name", "Nobody");
    EXPECT_THROW(documents.Keep(), std::system_error);
    // Without this the name that couldn't be written would still be waiting, and would be kept
    // together with the owls.
    documents.GoBack();
    std::filesystem::rename(folder + "-away", folder);
    documents.Get("clan-9").Set("name", "Owls"), documents.Keep();
    EXPECT_EQ(Documents::ReadAll(folder, "clan-").at("clan-7")["name"].AsText(), "Lanterns");
    EXPECT_EQ(Documents::ReadAll(folder, "clan-").at("clan-7")["last_active"], Value(5));
    EXPECT_EQ(Documents::ReadAll(folder, "clan-").size(), 2u);
}
