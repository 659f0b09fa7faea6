#include "Battle.h"
#include <gtest/gtest.h>

static const MissionEnemy WEAK{"DocksMob1_R", 100, 100, 300}, OTHER{"DocksMob2_G", 100, 100, 400};

TEST(Autoplay, PlaysABattleToItsEnd)
{
    Battle battle(3);
    battle.Start({WEAK, OTHER, WEAK});
    M3Autoplay::Instance()->Toggle();
    for (int seconds = 0; seconds < 300 && battle.m_mission->m_ends.empty(); ++seconds) battle.Wait(1);
    ASSERT_EQ(battle.m_mission->m_ends.size(), 1u);
    EXPECT_EQ(battle.m_mission->m_ends[0].first, eMissionState::Won);
    EXPECT_EQ(battle.m_mission->m_ends[0].second, 3);
    EXPECT_EQ(battle.Errors(), 0);
    printf("%d turns, %.1f s, %d moves\n", battle.Game().TotalTurns(), battle.m_world.Time(), M3Autoplay::Instance()->NumAutoMovesMade());
}
