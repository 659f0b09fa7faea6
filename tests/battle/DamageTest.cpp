/*
 * Checks how M3Game turns tile hits into damage, mana and messages. Three enemies, green, blue and
 * yellow, with 200 defence and 1000 health, face the crew of five. Some tests work out the
 * expected damage themselves from random numbers read ahead; others queue exact amounts, so that
 * luck plays no part and sharing, buffs and rounding can be checked to the point. Results are read
 * from health, mana and the numbers noted by TestHud.
 */
#include "Battle.h"
#include <gtest/gtest.h>

using enum eActorBuffType;
using enum eAttackStrength;
using Number = TestHud::Number;

// Heroes stand by colour: red, green, blue, purple, yellow.
class Damage : public testing::Test {
protected:
    Damage() { m_battle.Start({{"DocksMob1_G", 100, 200, 1000}, {"DocksMob1_B", 100, 200, 1000}, {"DocksMob1_Y", 100, 200, 1000}}); }
    void Hit(eElement colour, int enemy, Cell::eTileBuff buff = Cell::eTileBuff::None, int combo = 1)
    {
        m_game.DoGridAttack({}, colour, combo, 0.5f, {&m_battle.Enemy(enemy)}, {}, buff);
        // The hit does not land at once; this wait carries the battle past it, so that callers can
        // read the result.
        m_battle.Wait(0.6);
    }
    ActorHealth& Health(int enemy) { return m_battle.Enemy(enemy).Health(); }
    ActorBuffs& Buffs(int enemy) { return m_battle.Enemy(enemy).GetBattleActor()->Buffs(); }

    Battle m_battle;
    M3Game& m_game = m_battle.Game();
};

// The random numbers that the next hit will draw.
static std::vector<float> Foresee(int count)
{
    // This copies the generator, so reading ahead leaves the world's own numbers undrawn. Anything
    // that draws between this and the hit would make the forecast wrong.
    engine::Random future = engine::World::Current().GetRandom();
    std::vector<float> numbers;
    for (int i = 0; i < count; ++i) numbers.push_back(future.Value01());
    return numbers;
}

static double ThetaOf(double u)
{
    // For the middle 80% of u, t is 0 and the result stays within 0.1 of zero. The outer tenths
    // add a cubic tail: u = 0.95 gives 0.1125 + 0.0469 = 0.159, and u = 1 gives 0.125 + 0.375 =
    // 0.5.
    const double a = u - 0.5, t = std::copysign(std::clamp((std::abs(a) - 0.4) / 0.1, 0., 1.), a);
    return 0.25 * a + 0.375 * t * t * t;
}

TEST_F(Damage, OfTilesFollowsItsFormula)
{
    const float attack = float(m_battle.Hero(0).Data()->AttackStat());
    struct Case {
        eElement colour;
        int enemy;
        double factor;
    };
    for (const Case& one : {Case{eElement::Red, 0, 2}, {eElement::Red, 1, 0.5}, {eElement::Red, 2, 1}}) {
        const double theta = ThetaOf(double(Foresee(1)[0]));
        // With an attack of 200 and theta 0 the power is 1, so red does 66 to green, 16.5 to blue
        // and 33 to yellow before rounding up.
        const double expected = std::pow(double(attack) / 200 * std::exp(theta), 1.35) * 33 * one.factor;
        EXPECT_NEAR(m_game.TileToEnemyDamage(one.colour, m_battle.Enemy(one.enemy), 1), std::ceil(std::max(1., expected)), 1);
    }
    // A second red hero who always misses adds nothing; the dead one still strikes.
    m_battle.Hero(2).Buffs().ApplyStaticBuff(ChangeColour, 0);
    m_battle.Hero(2).Buffs().ApplyStaticBuff(Accuracy, -100);
    m_game.InstantDamage(m_battle.Hero(0), nullptr, 1'000'000, eHitType::TILE, NORMAL, false);
    // With the second hero in play, the luck of the striking one is the second number drawn, so
    // two are read ahead. The factor 66 is 33 doubled against green, for one hero and not two.
    const double theta = ThetaOf(double(Foresee(2)[1]));
    EXPECT_NEAR(m_game.TileToEnemyDamage(eElement::Red, m_battle.Enemy(0), 1),
                std::ceil(std::pow(double(attack) / 200 * std::exp(theta), 1.35) * 66), 1);
    EXPECT_EQ(m_game.GetAttackStrength(eElement::Blue, eElement::Green), NO_HERO) << "the blue one fights as a red one";

    // Such a defence pushes the formula to almost nothing, so the least damage of 1 applies; times
    // 1.4 and rounded up it is 2.
    m_battle.Enemy(0).GetBattleActor()->Buffs().ApplyStaticBuff(Defence, 100'000'000);
    EXPECT_EQ(m_game.TileToEnemyDamage(eElement::Red, m_battle.Enemy(0), 1.4f), 2) << "the least, by a combo of five";
    EXPECT_EQ(m_battle.Errors(), 0);
}

TEST_F(Damage, LuckHasItsBounds)
{
    float lowest = 0, highest = 0, sum = 0;
    for (int i = 0; i < 20000; ++i) {
        // The forecast must be made first, as Theta moves the world's generator on.
        const float expected = float(ThetaOf(double(Foresee(1)[0]))), theta = M3Game::Theta();
        ASSERT_NEAR(theta, expected, 1e-4f);
        lowest = std::min(lowest, theta), highest = std::max(highest, theta), sum += theta;
    }
    EXPECT_NEAR(lowest, -0.5f, 0.02f);
    EXPECT_NEAR(highest, 0.5f, 0.02f);
    EXPECT_NEAR(sum / 20000, 0, 0.005f);
}

TEST_F(Damage, LandsAndIsTold)
{
    // Each hit takes the next amount in the queue: 100 lands, 0 is a miss, 50 is shared by three
    // as 17 each after rounding up, and 40 is doubled to 80 by the tile's buff.
    m_game.QueueTileDamage("ENEMY_0", {100, 0, 50, 40});
    Hit(eElement::Red, 0);
    EXPECT_EQ(Health(0).CurrentHealth(), 900);
    Hit(eElement::Red, 0);
    EXPECT_EQ(m_battle.TakeNumbers(), (std::vector<Number>{{"ENEMY_0", 100, STRONG}, {"ENEMY_0", 0, MISS}}));

    Buffs(0).ApplyStaticBuff(ShareDamage, 0);
    Hit(eElement::Red, 0);
    EXPECT_EQ(m_battle.TakeNumbers(), (std::vector<Number>{{"ENEMY_0", 17, STRONG}, {"ENEMY_1", 17, NORMAL}, {"ENEMY_2", 17, NORMAL}}));
    Buffs(0).CancelBuff(ShareDamage);
    Hit(eElement::Red, 0, Cell::eTileBuff::ExtraDamage);
    EXPECT_EQ(m_battle.TakeNumbers(), (std::vector<Number>{{"ENEMY_0", 80, BUFFED}}));

    m_battle.Hero(0).Buffs().ApplyStaticBuff(ChangeColour, 0); // nobody is red any more
    // Having no hero of the colour outranks the tile's buff, so the message is NO_HERO and not
    // BUFFED.
    m_game.QueueTileDamage("ENEMY_0", {0});
    Hit(eElement::Red, 0, Cell::eTileBuff::ExtraDamage);
    EXPECT_EQ(m_battle.TakeNumbers(), (std::vector<Number>{{"ENEMY_0", 0, NO_HERO}}));
    EXPECT_EQ(m_battle.Errors(), 0);
}

TEST_F(Damage, StrikesBackAndBringsMana)
{
    BattleActor& red = m_battle.Hero(0);
    const float health = red.Health().CurrentHealth();
    Buffs(0).ApplyStaticBuff(CounterAttack, 50);
    red.Buffs().ApplyStaticBuff(HealDamageDealt, 10);
    m_game.QueueTileDamage("ENEMY_0", {101});
    Hit(eElement::Red, 0);
    EXPECT_EQ(red.Health().CurrentHealth(), health - 50 + 10) << "half of 101 goes to the even number, a tenth comes back";
    // The damage has landed, but the mana is still on its way and arrives within the next second.
    EXPECT_EQ(red.Mana(), 0);
    m_battle.Wait(1);
    EXPECT_FLOAT_EQ(red.Mana(), red.Data()->ManaPerTile);
    EXPECT_FALSE(m_game.IsAttackInProgress());
    m_game.DoGridAttack({}, eElement::Red, 1, 0.1f, {}, {}, Cell::eTileBuff::None);
    m_battle.Wait(1.2);
    // One share from the first hit and two from this one make three.
    EXPECT_FLOAT_EQ(red.Mana(), red.Data()->ManaPerTile * 3) << "twice as much from a tile that hits nobody";
    // A cut of more than 100% would make the gain negative; it must stop at zero.
    red.Buffs().ApplyStaticBuff(Mana, -150);
    m_game.TriggerHeroMana(eElement::Red, false, false);
    EXPECT_FLOAT_EQ(red.Mana(), red.Data()->ManaPerTile * 3) << "no tile takes any";
}

TEST_F(Damage, TheFallenComeBack)
{
    BattleActor& enemy = *m_battle.Enemy(0).GetBattleActor();
    enemy.Buffs().ApplyStaticBuff(ResurrectOnDeath, 40);
    enemy.Buffs().ApplyStaticBuff(Attack, 10);
    m_game.InstantDamage(enemy, nullptr, 1000, eHitType::SPECIAL, NORMAL, false);
    EXPECT_TRUE(enemy.Health().IsDead());
    EXPECT_FALSE(enemy.IsOutOfPlay());
    // 40% of 1000 health is kept as the pending 400. The Attack buff is missing from the text, so
    // death has removed it.
    EXPECT_EQ(enemy.Buffs().GetDebugString(), "ResurrectPending:400:-1,");

    BattleActor& hero = m_battle.Hero(1);
    m_game.ApplyBuffHeal(eHitType::SPECIAL, hero, 100, true);
    // Without the pending return the enemy is simply dead, and the heal below must neither wake it
    // nor show a number. The unhurt hero does get one, a 0.
    enemy.Buffs().CancelBuff(ResurrectPending);
    m_game.ApplyBuffHeal(eHitType::SPECIAL, enemy, 100, true);
    EXPECT_TRUE(enemy.Health().IsDead()) << "no heal wakes the dead";
    EXPECT_EQ(m_battle.TakeNumbers(), (std::vector<Number>{{"ENEMY_0", 1000, NORMAL}, {"PLAYER_1", 0, REGEN}}));
}

TEST_F(Damage, NumbersWithoutSenseHarmNobodyMuch)
{
    // The errors are provoked on purpose; without sinks they are not written out, but the log
    // still counts them.
    m_battle.m_world.GetLog().RemoveSinks();
    BattleActor &hero = m_battle.Hero(0), &enemy = *m_battle.Enemy(0).GetBattleActor();
    enemy.Buffs().ApplyStaticBuff(Defence, -100);
    EXPECT_LT(m_game.StandardDamage(hero, enemy, 1, false), 200);
    hero.Buffs().ApplyStaticBuff(Attack, -300);
    EXPECT_EQ(m_game.StandardDamage(hero, enemy, 1, true), 1);
    // Each senseless buff is reported once, and the damage still comes out within bounds.
    EXPECT_EQ(m_battle.m_world.GetLog().Count(engine::eLog::Error), 2);
}
