#include "battle/actors/Actor.h"
#include "Stage.h"
#include <gtest/gtest.h>

// Nine rivals in four lanes of ten points. The last one starts at the second point, four metres from one to the next.
TEST(Race, WhoeverIsHitAllComeNearerAndAreOvertaken)
{
    Battle battle;
    std::vector<M3Game::ActorData> rivals;
    for (int i = 0; i < 9; ++i) {
        MissionEnemy enemy{"DocksMob1_R"};
        enemy.m_health = 1000;
        rivals.push_back(std::make_shared<BattleEnemyData>(enemy, true));
    }
    ASSERT_TRUE(battle.Game().InitRace(rivals, "front_10"));
    battle.Wait(0.1);
    const auto distance = [&](int rival) { return (battle.Enemy(rival).NormalPosition().z - 22) / 4; };
    const auto hit = [&](int rival, int hp) {
        BattleActor& target = *battle.Enemy(rival).GetBattleActor();
        battle.Game().InstantDamage(target, nullptr, hp, eHitType::TILE, eAttackStrength::NORMAL, false);
    };
    std::vector<float> start;
    for (int i = 0; i < 9; ++i) {
        start.push_back(distance(i));
        EXPECT_NEAR(start.back(), 1 + i, i == 0 ? 0.001f : 0.401f);
    }

    hit(6, 500);
    for (int i = 0; i < 8; ++i) EXPECT_NEAR(distance(i), start[size_t(i)] - 0.5f, 0.001f) << i;
    EXPECT_EQ(battle.Enemy(6).Health().CurrentHealth(), 1000);

    hit(6, 1200); // more than it has, and still it drives on
    EXPECT_TRUE(battle.Enemy(6).Health().IsAlive());
    EXPECT_TRUE(battle.Enemy(6).GetBattleActor()->WillBeAlive());
    for (int i = 0; i < 9; ++i) EXPECT_EQ(battle.Enemy(i).Health().IsDead(), start[size_t(i)] <= 1.7f) << i;

    for (int i = 0; i < 8; ++i) hit(8, 1000);
    EXPECT_FALSE(battle.Game().AreEnemiesRemaining());
    EXPECT_EQ(battle.Errors(), 0);

    battle.Prepare(2); // the next race begins at its start
    ASSERT_TRUE(battle.Game().InitRace(rivals, "front_10"));
    EXPECT_NEAR(distance(0), 1, 0.001f);
}
