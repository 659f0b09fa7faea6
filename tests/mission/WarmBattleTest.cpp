// A battle that has run for a while asks the system for no more memory: it would stutter.
#include "../battle/CountedAllocations.h"
#include "BattleScreen.h"
#include <gtest/gtest.h>

static double AllocationsPerFrame(BattleScreen& battle, int frames)
{
    const size_t before = g_allocations;
    for (int i = 0; i < frames; ++i) battle.m_world.Step(1 / 60.);
    return double(g_allocations - before) / frames;
}

TEST(WarmBattle, KeepsItsMemory)
{
    BattleScreen battle;
    const MissionEnemy enemy{"DocksMob1_G", 10, 100, 100000};
    battle.Show({enemy, enemy, enemy, enemy, enemy}, "front_5");
    battle.Board().HintsEnabled = false;
    battle.Wait(2);
    EXPECT_EQ(AllocationsPerFrame(battle, 60), 0) << "while the player thinks";

    M3Autoplay::Instance()->Toggle();
    AllocationsPerFrame(battle, 60 * 60); // until all pools are warm
    EXPECT_LT(AllocationsPerFrame(battle, 60 * 20), 0.4) << "while chains run; a special may take some";
}
