#include "Battle.h"
#include "battle/actors/Actor.h"
#include "battle/actors/ActorController.h"
#include "battle/actors/ActorSpawnPoint.h"
#include "battle/spare/FillEnemyPositionWithLaterEnemy.h"
#include "engine/picture/ParticleEffect.h"
#include "gamedata/effects/SpecialKinds.h"
#include <gtest/gtest.h>

using enum eActorBuffType;
using eBuffModifier = ActorSpecial::eBuffModifier;

static const MissionEnemy FOE{"DocksMob1_R", 100, 100, 1000};

static void Kill(BattleActor& actor)
{
    M3Game::Instance()->InstantDamage(actor, nullptr, 1'000'000, eHitType::TILE, eAttackStrength::NORMAL, false);
}

TEST(Health, ArmourTakesTheBlowFirst)
{
    Battle battle;
    battle.Start({FOE});
    ActorHealth& health = battle.Enemy(0).Health();
    struct Case {
        float health, armour, damage, healthAfter, armourAfter;
    };
    const Case cases[] = {{50, 30, 40, 40, 0}, {60, 20, -30, 60, 50}, {10, 0, 25, -15, 0}, {50, 0, -20, 70, 0}};
    for (const Case& one : cases) {
        health.SetHealth(one.health);
        health.SetArmor(one.armour);
        health.DeductHealth(nullptr, one.damage, eHitType::SPECIAL);
        EXPECT_EQ(health.CurrentHealth(), one.healthAfter);
        EXPECT_EQ(health.CurrentArmor(), one.armourAfter);
    }
    EXPECT_EQ(health.NormalisedArmor(), 0) << "it began without any";
    health.SetHealth(0);
    health.DeductHealth(nullptr, -100, eHitType::SPECIAL);
    EXPECT_EQ(health.CurrentHealth(), 0) << "the dead feel nothing";
    health.Revive(nullptr, 5000, eHitType::SPECIAL);
    EXPECT_EQ(health.CurrentHealth(), 1000);
}

TEST(BattleActor, KeepsWithinItsLimits)
{
    Battle battle;
    battle.Start({FOE});
    BattleActor& hero = battle.Hero(0);
    for (int i = 0; i < 2; ++i) hero.AddMana(0.6f);
    EXPECT_EQ(hero.Mana(), 1);
    hero.DeductMana(-0.2f);
    EXPECT_FLOAT_EQ(hero.Mana(), 1.2f) << "specials may give more than full";
    hero.DeductMana(2);
    battle.Game().CanEarnMana = false;
    hero.AddTileMana(3);
    EXPECT_EQ(hero.Mana(), 0);
    hero.DeductTargetHealth(-50);
    EXPECT_EQ(hero.TargetHealth(), hero.Health().StartHealth());

    hero.Buffs().ApplyTestBuff(Poison, 10, 2);
    hero.Buffs().ApplyStaticBuff(ResurrectPending, 120);
    hero.Buffs().ApplyStaticBuff(Attack, 20);
    Kill(hero);
    EXPECT_EQ(hero.Buffs().GetDebugString(), "ResurrectPending:120:-1,") << "death takes all others";
    EXPECT_FALSE(hero.IsOutOfPlay());
}

class Buffs : public testing::Test {
protected:
    static BattleActor& Begin(Battle& battle)
    {
        battle.Start({FOE, FOE});
        return battle.Hero(0);
    }
    static ActorBuffs::Modifiers With(eBuffModifier kind, std::vector<int> values = {})
    {
        return std::make_shared<std::vector<ActorSpecial::BuffModifier>>(
            std::vector<ActorSpecial::BuffModifier>{{kind, std::move(values)}});
    }
    Battle m_battle;
    BattleActor &m_hero = Begin(m_battle), &m_enemy = *m_battle.Enemy(0).GetBattleActor();
    ActorBuffs& m_buffs = m_hero.Buffs();
};

TEST_F(Buffs, RefreshOrAddUp)
{
    int changes = 0;
    m_buffs.m_onBuffsChanged.Add(engine::Action<>([&] { ++changes; }));
    m_buffs.ApplyTestBuff(Attack, 20, 2);
    m_buffs.ApplyTestBuff(Attack, 20, 3);
    EXPECT_EQ(changes, 1);
    EXPECT_EQ(m_buffs.GetDebugString(), "Attack:20:3,");
    m_buffs.ApplyBuff(true, Attack, 10, 2, 0, With(eBuffModifier::Undispellable), nullptr, &m_hero);
    EXPECT_FLOAT_EQ(m_buffs.GetBuffFactor(Attack), 0.3f);
    m_buffs.ApplyStaticBuff(Defence, -5);
    m_buffs.DispelAllBuffs();
    EXPECT_EQ(m_buffs.GetBuffIcons().ToText(), R"(["Attack_Up_Undispellable","Defence_Down"])");
}

TEST_F(Buffs, WhatIsUsedUpComesBackWithTheTurn)
{
    m_buffs.ApplyBuff(false, GainManaForCounterAttack, 20, 3, 1, With(eBuffModifier::ActivationsPerTurn, {1, 1}), nullptr, &m_hero);
    EXPECT_TRUE(m_buffs.UseActivation(GainManaForCounterAttack));
    EXPECT_FALSE(m_buffs.UseActivation(GainManaForCounterAttack));
    engine::Scratch<ActorBuffs::BuffPtr> expired;
    m_buffs.EndOfTurn(false, expired);
    EXPECT_FALSE(m_buffs.UseActivation(GainManaForCounterAttack)) << "an enemy's buff counts the player's turns";
    m_buffs.EndOfTurn(true, expired);
    EXPECT_TRUE(m_buffs.UseActivation(GainManaForCounterAttack));
    m_buffs.ApplyBuff(true, Poison, 50, 2, 0, With(eBuffModifier::IncreaseWhenHit, {7}), nullptr, &m_hero);
    m_hero.OnAttacked();
    EXPECT_EQ(m_buffs.GetBuffPower(Poison), 57);
}

TEST_F(Buffs, DrainsEndOnBothSides)
{
    const auto drain = [&] { m_enemy.Buffs().ApplyBuff(true, StealHealthPerTurn, 10, 3, 0, nullptr, &m_hero, &m_enemy); };
    drain();
    EXPECT_EQ(m_buffs.GetBuffIcons().ToText(), R"(["StealHealthPerTurn_Source"])");
    EXPECT_EQ(m_enemy.Buffs().GetBuffIcons().ToText(), R"(["StealHealthPerTurn_Target"])");
    m_buffs.DistributeBuffs({&m_enemy});
    EXPECT_TRUE(m_buffs.GetBuffs().empty() && m_enemy.Buffs().GetBuffs().empty()) << "stolen back";
    drain();
    m_enemy.Buffs().DispelNegativeBuffs();
    EXPECT_TRUE(m_buffs.GetBuffs().empty() && m_enemy.Buffs().GetBuffs().empty());
    drain();
    BattleActor& other = m_battle.Hero(1);
    m_buffs.DistributeBuffs({&other});
    EXPECT_EQ(other.Buffs().GetBuffs().front()->m_caster, &other) << "it feeds whoever stole it";
    other.Buffs().DistributeBuffs({});
    EXPECT_TRUE(other.Buffs().GetBuffs().empty() && m_enemy.Buffs().GetBuffs().empty()) << "nobody takes it";
    drain();
    Kill(m_enemy);
    EXPECT_TRUE(m_buffs.GetBuffs().empty());
}

TEST(EnemyActor, CountsItsMovesByItsStyle)
{
    Battle battle;
    battle.Start({FOE, {"Titan_towlord", 100, 100, 1000}});
    EnemyActor &usual = battle.Enemy(0), &titan = battle.Enemy(1);
    usual.InitMoves(2, 3);
    usual.OnPlayerRoundFinished();
    EXPECT_EQ(usual.MovesUntilAttack(), 1);
    usual.DelayMoves(2);
    EXPECT_EQ(usual.MovesUntilAttack(), 3);

    EXPECT_FALSE(titan.IsWeakpointAttackReady());
    for (int turn = 0; turn < 2; ++turn) titan.OnPlayerRoundFinished();
    EXPECT_TRUE(titan.IsWeakpointAttackReady());
    EXPECT_GT(titan.TriggerAttack(), 0);
    titan.ResetMovesUntilAttack();
    EXPECT_FALSE(titan.IsWeakpointAttackReady()) << "it has closed";
    titan.PostEnemyAttackPhase();
    const int first = titan.M3Position().m_minColumn;
    for (int hit = 0; hit < 3; ++hit)
        for (int column = first; column < first + 5; ++column) titan.HitOnColumn(column);
    EXPECT_EQ(GameplayTracker::Instance()->TitanStuns(), 1) << "one was open";
    EXPECT_EQ(battle.Errors(), 0);
}

TEST(EnemyActor, EveryShotOfAWeakPointIsSeen)
{
    Battle battle;
    battle.Start({{"Titan_towlord", 100, 100, 1000}});
    EnemyActor& titan = battle.Enemy(0);
    const auto isShotSeen = [&titan] {
        return std::ranges::any_of(titan.Owner().GetAllBelow<engine::ParticleEffect>(),
                                   [](const auto& effect) { return effect->Name() == "Shot" && effect->IsPlaying(); });
    };
    for (int shot = 0; shot < 6; ++shot) { // from five places: one of them shoots again
        for (int turn = 0; turn < 2; ++turn) titan.OnPlayerRoundFinished();
        titan.TriggerAttack();
        EXPECT_TRUE(isShotSeen()) << shot;
        titan.ResetMovesUntilAttack();
        titan.PostEnemyAttackPhase();
        battle.Wait(1);
        EXPECT_FALSE(isShotSeen());
    }
}

TEST(EnemyActor, OthersTakeThePlaceOfTheFallen)
{
    Battle battle;
    const auto fill = [](const char* place, const char* from) {
        auto& filler = ActorController::Instance()->GetSpawnPoint(place)->Owner().Add<FillEnemyPositionWithLaterEnemy>();
        filler.m_fillSources = {ActorController::Instance()->GetSpawnPoint(from)->Get<M3EnemyPosition>()};
    };
    fill("front_3_0", "front_3_2"); // each names the other
    fill("front_3_2", "front_3_0");
    battle.Start({FOE, {}, FOE, FOE}); // nobody stands in the middle
    EXPECT_EQ(battle.Game().EnemiesRemaining(), 3);
    const M3EnemyPosition& place = battle.Enemy(0).M3Position();
    Kill(*battle.Enemy(0).GetBattleActor());
    battle.Wait(0.1); // by an item, say: the enemies' turn is far
    EXPECT_EQ(&battle.Enemy(1).M3Position(), &place) << "the neighbour";
    ASSERT_EQ(battle.Game().GetEnemies().size(), 3u) << "and who waited takes the neighbour's";
    EXPECT_EQ(battle.Enemy(2).M3Position().Name(), "front_3_2");
    EXPECT_NE(&battle.Enemy(2), &battle.Enemy(1));
    EXPECT_EQ(battle.Game().GetEnemyDamage(), (std::vector{1000, 0, 0, 0}));
    EXPECT_EQ(battle.Errors(), 0);
}
