#include "foundation/storage/PerPlayerPrefs.h"
#include "engine/storage/Preferences.h"
#include "foundation/Assert.h"
#include <gtest/gtest.h>

namespace ZT {

TEST(PerPlayerPrefs, BelongToThePlayer)
{
    engine::World world;
    int reports = 0, player = -1;
    Assert::SetReporter([&](Assert::Parameters parameters) {
        EXPECT_EQ(parameters[1].second, "Player ID not yet set");
        ++reports;
    });
    PerPlayerPrefs::SetPlayerIdSource([&] { return player; });
    engine::Preferences& store = engine::Preferences::Current();
    store.SetInt("key", 1);
    PerPlayerPrefs::SetInt("key", 5);
    EXPECT_EQ(PerPlayerPrefs::GetInt("key"), 1);
    EXPECT_FALSE(PerPlayerPrefs::HasKey("key"));
    EXPECT_EQ(reports, 3);

    player = 7;
    store.SetInt("key:7", 3);
    EXPECT_EQ(PerPlayerPrefs::GetInt("key"), 3);
    EXPECT_FALSE(PerPlayerPrefs::HasKey("key"));
    PerPlayerPrefs::SetInt("key", 2);
    EXPECT_EQ(store.GetInt("7:key"), 2);
    EXPECT_EQ(PerPlayerPrefs::GetInt("key"), 2);
    PerPlayerPrefs::DeleteKey("key");
    EXPECT_EQ(PerPlayerPrefs::GetInt("key"), 3);
    player = 8;
    EXPECT_EQ(PerPlayerPrefs::GetInt("key"), 1);

    PerPlayerPrefs::SetDouble("double", 1.5);
    EXPECT_EQ(store.GetText("8:double"), "1.5");
    EXPECT_EQ(PerPlayerPrefs::GetDouble("double"), 1.5);
    PerPlayerPrefs::SetString("double", "none");
    EXPECT_EQ(PerPlayerPrefs::GetDouble("double", 4), 4);
    EXPECT_EQ(reports, 3);
}

}
