#include "Battle.h"
#include <gtest/gtest.h>

static const MissionEnemy RED{"DocksMob1_R", 100, 100, 300}, GREEN{"DocksMob2_G", 100, 100, 400};

TEST(Autoplay, PlaysBattlesToTheirEnd)
{
    for (uint64_t seed = 1; seed <= 5; ++seed) {
        Battle battle(seed);
        battle.Start({RED, GREEN, RED});
        M3Autoplay::Instance()->Toggle();
        for (int moves = 0; battle.m_mission->m_ends.empty(); ++moves) {
            ASSERT_LT(moves, 200) << "seed " << seed;
            battle.WaitUntilReady();
            if (battle.m_mission->m_ends.empty()) battle.ExpectPlayableBoard();
            battle.Wait(0.6);
        }
        EXPECT_EQ(battle.m_mission->m_ends, (std::vector{std::pair(eMissionState::Won, 3)})) << "seed " << seed;
        EXPECT_EQ(battle.Errors(), 0) << "seed " << seed;
    }
}
