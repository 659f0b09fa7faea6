/*
 * Runs seeded battles on autoplay and checks that one seed gives the same numbers with or without
 * a picture, and that seeds 1 to 5 end in a win over all three enemies.
 */
#include "Battle.h"
#include <gtest/gtest.h>

static const MissionEnemy RED{"DocksMob1_R", 100, 100, 300}, GREEN{"DocksMob2_G", 100, 100, 400};

// The numbers that a player sees, and when.
static std::string Watch(uint64_t seed, engine::ePicture picture)
{
    Battle battle(seed, picture, 90, 160);
    battle.ShowBoard();
    battle.Start({RED, GREEN, RED});
    M3Autoplay::Instance()->Toggle();
    std::string story;
    for (int i = 0; i < 15; ++i) {
        battle.Wait(0.2);
        // The step index is part of the story, so the same number arriving in another 0.2-second
        // step makes two stories differ.
        for (const auto& number : battle.TakeNumbers()) story += fmt::format("{} {} {}, ", i, number.m_actor, number.m_hp);
    }
    return story;
}

TEST(Autoplay, OneSeedIsOneBattleWithOrWithoutAPicture)
{
    const std::string story = Watch(4, engine::ePicture::None);
    EXPECT_GT(story.size(), 20u);
    EXPECT_EQ(Watch(4, engine::ePicture::None), story);
    EXPECT_EQ(Watch(4, engine::ePicture::OffScreen), story);
    EXPECT_NE(Watch(5, engine::ePicture::None), story);
}

TEST(Autoplay, PlaysBattlesToTheirEnd)
{
    for (uint64_t seed = 1; seed <= 5; ++seed) {
        Battle battle(seed);
        battle.Start({RED, GREEN, RED});
        M3Autoplay::Instance()->Toggle();
        for (int moves = 0; battle.m_mission->m_ends.empty(); ++moves) {
            ASSERT_LT(moves, 200) << "seed " << seed;
            ASSERT_TRUE(battle.WaitUntilReady());
            // The mission can end while the board comes to rest, and then the board need not be
            // playable.
            EXPECT_TRUE(!battle.m_mission->m_ends.empty() || battle.IsBoardPlayable());
            battle.Wait(0.6);
        }
        EXPECT_EQ(battle.m_mission->m_ends, (std::vector{std::pair(eMissionState::Won, 3)})) << "seed " << seed;
        EXPECT_EQ(battle.Errors(), 0) << "seed " << seed;
    }
}
