/*
 * Runs the enemies' half of a turn in a whole battle and checks who strikes, how buffs tick and
 * when the stage ends. A test fills the stage with Begin, sets counters, mana or buffs by hand and
 * then runs TakeTurn, which asks the game for the enemy attack and steps the battle until the
 * callback comes. The attack and special counts are running totals, so after a second TakeTurn
 * they hold the sum of both turns.
 */
#include "Battle.h"
#include "gamedata/effects/SpecialKinds.h"
#include <gtest/gtest.h>

using enum eActorBuffType;
using enum eAttackStrength;
using Number = TestHud::Number;

class EnemyPhase : public testing::Test {
protected:
    void Begin(int enemies)
    {
        m_battle.Start(std::vector<MissionEnemy>(size_t(enemies), {"DocksMob1_R", 100, 100, 1000}), enemies > 3 ? "front_5" : "front_3");
    }
    void TakeTurn()
    {
        bool isDone = false;
        m_game.CheckForEnemyAttack(engine::Action<>([&] { isDone = true; }));
        for (int frames = 0; !isDone; ++frames) {
            // A phase that never reports back fails after 3000 frames, 100 seconds of battle time,
            // where it would otherwise hang the run. ASSERT leaves only TakeTurn, so the test that
            // called it goes on.
            ASSERT_LT(frames, 3000);
            m_battle.Wait(1 / 30.);
        }
    }
    Battle m_battle;
    // Has to stay below m_battle: members are initialised in the order of their declaration, and
    // this one asks the battle for its game.
    M3Game& m_game = m_battle.Game();
};

TEST_F(EnemyPhase, NotAllStrikeAtOnce)
{
    Begin(5);
    for (int i = 0; i < 50; ++i) {
        m_game.AssignStartingMoves();
        std::vector<int> moves;
        for (const auto& enemy : m_game.GetEnemies()) moves.push_back(enemy->MovesUntilAttack());
        std::ranges::sort(moves);
        // unique returns the tail that is left over: sorted counters such as 1 2 2 3 4 leave one
        // element, so five enemies share four different numbers.
        EXPECT_EQ(std::ranges::unique(moves).size(), 1u) << "one of four numbers comes twice";
        EXPECT_GE(moves.front(), 1);
        EXPECT_LE(moves.back(), 4);
    }
    // 1000 is the full health of each, so only enemy 0 is left; a lone enemy gets a fixed 3.
    for (int i = 1; i < 5; ++i) m_game.InstantDamage(*m_battle.Enemy(i).GetBattleActor(), nullptr, 1000, eHitType::TILE, NORMAL, false);
    m_game.AssignStartingMoves();
    EXPECT_EQ(m_battle.Enemy(0).MovesUntilAttack(), 3);
}

TEST_F(EnemyPhase, WhoHasWaitedLongEnoughStrikes)
{
    Begin(3);
    // The first number is the moves left, the second where the counter starts again. Enemy 0
    // strikes in the first turn and goes back to 3, while the others drop from 2 to 1 and strike
    // in the second: 1 attack, then 3 in all.
    m_battle.Enemy(0).InitMoves(1, 3);
    m_battle.Enemy(1).InitMoves(2, 3);
    m_battle.Enemy(2).InitMoves(2, 3);
    m_game.QueueStandardDamage("PLAYER_0", {5, 5, 5});
    TakeTurn();
    EXPECT_EQ(m_game.TotalEnemyAttacks(), 1);
    EXPECT_EQ(m_battle.Enemy(0).MovesUntilAttack(), 3);
    EXPECT_EQ(m_battle.Enemy(1).MovesUntilAttack(), 1);
    EXPECT_EQ(m_game.TotalTurns(), 1);
    EXPECT_FALSE(m_game.IsEnemyAttacking());
    TakeTurn();
    EXPECT_EQ(m_game.TotalEnemyAttacks(), 3);
    EXPECT_EQ(m_battle.Errors(), 0) << "health is as it was foreseen";
}

TEST_F(EnemyPhase, SilenceKeepsTheChargedQuiet)
{
    Begin(1);
    BattleActor& enemy = *m_battle.Enemy(0).GetBattleActor();
    enemy.Data()->InitSpecial(
        "TEXT_Special",
        {ActorSpecial::Effect(ActorSpecial::eSpecialTarget::AllEnemies, ActorSpecial::eSpecialEffect::DamageExact, 10, 0, None)},
        "foe_strike", {});
    enemy.Data()->Mana = 1;
    enemy.Buffs().ApplyTestBuff(Silence, 0, 1);
    // At 0 the enemy is due as well, so a sum of zero shows that silence doesn't turn the special
    // into a plain attack. It lasts one turn; the next one brings the special.
    m_battle.Enemy(0).InitMoves(0, 3);
    TakeTurn();
    EXPECT_EQ(m_game.TotalEnemyAttacks() + m_game.TotalEnemySpecials(), 0);
    TakeTurn();
    EXPECT_EQ(m_game.TotalEnemySpecials(), 1);
    EXPECT_EQ(m_game.TotalEnemyAttacks(), 0);
    for (size_t i = 0; i < 5; ++i) EXPECT_EQ(m_battle.Hero(i).Health().StartHealth() - m_battle.Hero(i).Health().CurrentHealth(), 10);
    EXPECT_EQ(m_battle.Errors(), 0);
}

TEST_F(EnemyPhase, BuffsWorkAndRunOut)
{
    Begin(2);
    BattleActor &enemy = *m_battle.Enemy(0).GetBattleActor(), &hero = m_battle.Hero(0);
    // Nine moves away from striking, the enemies add no damage of their own to the numbers below.
    m_battle.Enemy(0).InitMoves(9, 9);
    m_battle.Enemy(1).InitMoves(9, 9);
    enemy.Buffs().ApplyBuff(true, Poison, 100, 1, 0, nullptr, &hero, &enemy);
    enemy.Buffs().ApplyBuff(true, DamageAfterTurns, 30, 1, 0, nullptr, &hero, &enemy);
    enemy.Buffs().ApplyBuff(true, StealManaPerTurn, 20, 2, 0, nullptr, &hero, &enemy);
    // Two turns at 20 percent would take 0.4, but only 0.3 is there: the enemy ends at 0 and the
    // hero gains no more than it lost.
    enemy.Data()->Mana = 0.3f;
    TakeTurn();
    EXPECT_EQ(m_battle.TakeNumbers(), (std::vector<Number>{{"ENEMY_0", 100, eAttackStrength::POISON}, {"ENEMY_0", 30, NORMAL}}));
    EXPECT_EQ(enemy.Buffs().GetDebugString(), "StealManaPerTurn:20:1,");
    EXPECT_EQ(hero.Buffs().GetDebugString(), "StealManaPerTurn:20:1,") << "both have it";
    TakeTurn();
    EXPECT_EQ(enemy.Mana(), 0);
    EXPECT_FLOAT_EQ(hero.Mana(), 0.3f);
    EXPECT_TRUE(hero.Buffs().GetBuffs().empty());
    EXPECT_EQ(m_battle.Errors(), 0);
}

TEST_F(EnemyPhase, TheStageEndsWithEitherSide)
{
    Begin(1);
    BattleActor& enemy = *m_battle.Enemy(0).GetBattleActor();
    enemy.Buffs().ApplyStaticBuff(ResurrectOnDeath, 50);
    const auto kill = [&](BattleActor& actor) { m_game.InstantDamage(actor, nullptr, 1000000, eHitType::SPECIAL, NORMAL, false); };
    kill(enemy);
    TakeTurn();
    EXPECT_TRUE(m_battle.m_mission->m_ends.empty()) << "it comes back";
    EXPECT_EQ(enemy.Health().CurrentHealth(), 500);
    for (size_t i = 0; i < 5; ++i) kill(m_battle.Hero(i));
    kill(enemy);
    TakeTurn();
    EXPECT_EQ(m_battle.m_mission->m_ends, (std::vector{std::pair(eMissionState::Lost, 1)})) << "who falls together loses";
}

TEST_F(EnemyPhase, TimeRunsOnlyWhileTheBattleIsSeen)
{
    Begin(1);
    m_game.InitTimeLimit(5, 2, -1);
    EXPECT_EQ(m_game.TimeRemaining(), 7);
    m_battle.m_hud->m_isReady = false;
    m_battle.Wait(3);
    EXPECT_EQ(m_game.TimeRemaining(), 7);
    m_battle.m_hud->m_isReady = true;
    // The clock stood still for the 3 seconds without the HUD, so 0.5 of the 7 are left here, and
    // the next second uses them up.
    m_battle.Wait(6.5);
    EXPECT_TRUE(m_battle.m_mission->m_ends.empty());
    EXPECT_FALSE(m_game.ShouldBlockPlayerActions());
    m_battle.Wait(1);
    EXPECT_TRUE(m_game.ShouldBlockPlayerActions());
    EXPECT_EQ(m_battle.m_mission->m_ends, (std::vector{std::pair(eMissionState::TimeUp, 0)}));
}
