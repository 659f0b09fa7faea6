/*
 * Checks whom specials reach, what their effects do in a row and what happens when their visuals
 * come late. Learn gives an actor a special, TargetsOf only asks for its targets, and Cast
 * triggers it and waits a moment. An effect is decided when it is cast, which TargetHealth shows,
 * and carried out on contact, which CurrentHealth shows. The later tests pull these two moments
 * apart, with SlowVisuals or with DelayedEffects that they resolve by hand.
 */
#include "Battle.h"
#include "battle/actors/Actor.h"
#include "battle/actors/BattleActorData.h"
#include "gamedata/effects/SpecialKinds.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/HeroParams.h"
#include "player/roster/RosterCar.h"
#include "player/roster/RosterHero.h"
#include <gtest/gtest.h>

using eEffect = ActorSpecial::eSpecialEffect;
using eModifier = ActorSpecial::eSpecialModifier;
using eTarget = ActorSpecial::eSpecialTarget;
using enum eActorBuffType;
using enum eAttackStrength;
using Number = TestHud::Number;

// The 2 is the number of turns a buff lasts, so an Attack buff of -20 reads "Attack:-20:2," on its
// target.
static ActorSpecial::Effect Effect(eEffect effect, eTarget target, int power = 0, std::vector<ActorSpecial::SpecialModifier> modifiers = {},
                                   eActorBuffType buff = None)
{
    ActorSpecial::Effect result(target, effect, power, 2, buff);
    result.m_specialModifiers = std::move(modifiers);
    return result;
}

// Effects that never arrive by themselves.
class SlowVisuals : public engine::Component, public BattleVisuals {
public:
    Contact m_contact;
    BattleActors m_targets;
    void PlayFireEffect(const VisualDefinition&, BattleActor*, BattleActors targets, Contact contact) override
    {
        // The contact is kept and not called, so the effects stay open until the test calls it or
        // the game stops waiting.
        m_targets = std::move(targets), m_contact = std::move(contact);
    }
    static const bool g_described;
};
const bool SlowVisuals::g_described = engine::Describe<SlowVisuals>("SlowVisuals");

class Specials : public testing::Test {
protected:
    Specials()
    {
        const MissionEnemy foe{"DocksMob1_R", 100, 100, 1000};
        // The green one stands between two red ones, so colour, neighbours and flanks can each be
        // told apart by index.
        m_battle.Start({foe, {"DocksMob1_G", 100, 100, 1000}, foe});
        for (int i = 0; i < 3; ++i) m_enemies.push_back(m_battle.Enemy(i).GetBattleActor());
    }
    void Learn(BattleActor& actor, std::vector<ActorSpecial::Effect> effects)
    {
        actor.Data()->InitSpecial("TEXT_Special", effects, "foe_strike", {});
    }
    // Gives the targets of a single effect as text, in the order the game returns them. Each
    // target takes three characters, the first and last of its id and a space: ENEMY_1 becomes "E1
    // ".
    std::string TargetsOf(BattleActor& caster, eTarget target, BattleActor* selection = nullptr,
                          std::vector<ActorSpecial::SpecialModifier> modifiers = {})
    {
        Learn(caster, {Effect(eEffect::Damage, target, 100, std::move(modifiers))});
        const BattleActors heroes = m_game.HeroActors();
        const bool isHero = caster.ActorType() == eActorType::PLAYER;
        engine::Ref<BattleActor> focus;
        // The lists are passed as the caster sees them, own side first, so an enemy's "enemies"
        // are the heroes. There is one target list for each effect, and Learn gave only one.
        const BattleActors targets =
            m_game.GetSpecialTargets(caster, isHero ? heroes : m_enemies, isHero ? m_enemies : heroes, selection, focus).at(0);
        std::string text;
        for (const auto& actor : targets) text += {actor->GetActor()->ActorId().front(), actor->GetActor()->ActorId().back(), ' '};
        return text;
    }
    void Cast(BattleActor& hero, std::vector<ActorSpecial::Effect> effects)
    {
        Learn(hero, std::move(effects));
        m_game.TriggerSpecialAttack(hero);
        m_battle.Wait(0.1);
    }

    Battle m_battle;
    M3Game& m_game = m_battle.Game();
    BattleActors m_enemies;
};

TEST_F(Specials, ReachWhomTheyAreFor)
{
    BattleActor& red = m_battle.Hero(0);
    EXPECT_EQ(TargetsOf(red, eTarget::Enemy, m_enemies[1]), "E1 ");
    EXPECT_EQ(TargetsOf(red, eTarget::EnemyAndAdjacent, m_enemies[0]), "E0 E1 ");
    // The chosen one comes first, then its neighbours from left to right.
    EXPECT_EQ(TargetsOf(red, eTarget::EnemyAndAdjacent, m_enemies[1]), "E1 E0 E2 ");
    EXPECT_EQ(TargetsOf(red, eTarget::AllEnemies), "E0 E1 E2 ");
    EXPECT_EQ(TargetsOf(red, eTarget::RedEnemies), "E0 E2 ");
    EXPECT_EQ(TargetsOf(red, eTarget::FlankEnemies), "E0 E2 ");
    // At the end of the row there is only one neighbour.
    EXPECT_EQ(TargetsOf(red, eTarget::SelfAndAdjacent), "P0 P1 ");
    EXPECT_EQ(TargetsOf(red, eTarget::OtherAllies), "P1 P2 P3 P4 ");
    EXPECT_EQ(TargetsOf(red, eTarget::GreenAllies), "P1 ");
    EXPECT_EQ(TargetsOf(*m_enemies[1], eTarget::FlankEnemies), "P0 P4 ");
    EXPECT_EQ(TargetsOf(red, eTarget::AllEnemies, nullptr, {{eModifier::NotRed, 0}}), "E1 ");
    EXPECT_EQ(TargetsOf(red, eTarget::AllEnemies, nullptr, {{eModifier::RedOnly, 0}}), "E0 E2 ");
    // Counted in characters: without repeats five shots find three enemies, 3 * 3 = 9; with
    // repeats all five are dealt out, 5 * 3 = 15.
    EXPECT_EQ(TargetsOf(red, eTarget::RandomEnemy, nullptr, {{eModifier::NumTargetsNoRepeat, 5}}).size(), 9u);
    EXPECT_EQ(TargetsOf(red, eTarget::RandomEnemy, nullptr, {{eModifier::NumTargets, 5}}).size(), 15u);

    // Leaves enemy 0 with 300 of 1000, exactly the 30 percent of the next check.
    m_game.InstantDamage(*m_enemies[0], nullptr, 700, eHitType::TILE, NORMAL, false);
    EXPECT_EQ(TargetsOf(red, eTarget::AllEnemies, nullptr, {{eModifier::IfHealthAbove, 30}}), "E0 E1 E2 ")
        << "who stands at the limit stays";
    EXPECT_EQ(TargetsOf(red, eTarget::AllEnemies, nullptr, {{eModifier::IfHealthBelow, 50}}), "E0 ");
    // Taunt draws area and single specials of the other side alike, but leaves those for the
    // caster's own side as they are.
    m_enemies[2]->Buffs().ApplyStaticBuff(Taunt, 0);
    EXPECT_EQ(TargetsOf(red, eTarget::AllEnemies), "E2 ");
    EXPECT_EQ(TargetsOf(red, eTarget::Enemy), "E2 ");
    EXPECT_EQ(TargetsOf(red, eTarget::AllAllies), "P0 P1 P2 P3 P4 ");

    // Taken off again, or it could still bear on the choice of targets below.
    m_enemies[2]->Buffs().CancelBuff(Taunt);
    for (const int enemy : {0, 2}) m_game.InstantDamage(*m_enemies[size_t(enemy)], nullptr, 2000, eHitType::TILE, NORMAL, false);
    EXPECT_EQ(TargetsOf(red, eTarget::RandomEnemy, nullptr, {{eModifier::NumTargetsNoRepeat, 5}}), "E1 ");
    // Fifty draws among three make it next to impossible that enemy 0 is missed by chance.
    EXPECT_TRUE(TargetsOf(red, eTarget::RandomEnemy, nullptr, {{eModifier::NumTargets, 50}}).find("E0") != std::string::npos)
        << "a wreck draws shots too";

    Cast(red, {Effect(eEffect::DamageExact, eTarget::RandomEnemy, 1, {{eModifier::NumTargets, 50}})});
    // Fifty shots of 1 would leave exactly 950 if all of them hit the last one standing; anything
    // above shows that some went to the wrecks.
    EXPECT_GT(m_enemies[1]->Health().CurrentHealth(), 950) << "which are lost";
    EXPECT_TRUE(m_enemies[0]->Health().IsDead() && m_enemies[0]->IsOutOfPlay());
    EXPECT_EQ(m_game.EnemiesRemaining(), 1);
    EXPECT_EQ(m_battle.Errors(), 0);
}

TEST_F(Specials, EffectsBuildOnEachOther)
{
    BattleActor& red = m_battle.Hero(0);
    m_enemies[1]->Buffs().ApplyStaticBuff(ImmuneToDebuff, 0);
    // Enemy 1 is immune to the first effect. The second multiplies 30 by the targets before it,
    // which gives at least 60, so the cap of 55 decides. The third deals its full 80 to enemy 0
    // and half of that, 40, to enemy 2.
    Cast(red, {Effect(eEffect::ApplyBuff, eTarget::AllEnemies, -20, {}, Attack),
               Effect(eEffect::DamageExact, eTarget::AllEnemies, 30,
                      {{eModifier::ScalePowerByPreviousTargetCount, 0}, {eModifier::CapDamage, 55}}),
               Effect(eEffect::DamageExact, eTarget::AllEnemies, 80, {{eModifier::MinorEffectToNonTarget, 50}})});
    EXPECT_EQ(m_enemies[0]->Buffs().GetDebugString(), "Attack:-20:2,");
    EXPECT_FALSE(m_enemies[1]->Buffs().HasBuff(Attack));
    EXPECT_EQ(m_enemies[0]->Health().CurrentHealth(), 1000 - 55 - 80);
    EXPECT_EQ(m_enemies[2]->Health().CurrentHealth(), 1000 - 55 - 40);
    EXPECT_EQ(red.Mana(), 0);

    m_enemies[0]->Buffs().ApplyStaticBuff(ReflectDebuff, 0);
    m_enemies[0]->Buffs().ApplyStaticBuff(CounterAttack, 50);
    // The poison bounces back to the caster. The piercing blow isn't countered; the last one is,
    // with 50 percent of 100. Two red enemies stand, so DoublePowerIfOneTarget leaves it at 100,
    // or the answer would be 100 too.
    Cast(red, {Effect(eEffect::ApplyBuff, eTarget::RedEnemies, 40, {}, Poison),
               Effect(eEffect::DamageExact, eTarget::RedEnemies, 100, {{eModifier::Piercing, 0}}),
               Effect(eEffect::DamageExact, eTarget::RedEnemies, 100, {{eModifier::DoublePowerIfOneTarget, 0}})});
    EXPECT_TRUE(red.Buffs().HasBuff(Poison));
    EXPECT_FALSE(m_enemies[0]->Buffs().HasBuff(Poison));
    EXPECT_EQ(red.Health().StartHealth() - red.Health().CurrentHealth(), 50) << "only the second blow can be answered";
    EXPECT_EQ(m_battle.Errors(), 0);
}

TEST_F(Specials, BringTheCarsOwnTrick)
{
    const auto car = std::make_shared<RosterCar>("branniganbullterrier");
    while (!car->IsMaxLevel()) ++car->m_level; // all its slots are open
    // Builds the same hero with or without a car, so the difference between two counts is what the
    // car adds to the special.
    const auto count = [&](const char* hero, const std::shared_ptr<RosterCar>& drives) {
        const auto roster = std::make_shared<RosterHero>();
        roster->m_defId = hero;
        return BattleHeroData(roster, drives, eActorVisual::HERO_CARD, 1, 1).GetSpecialEffects().size();
    };
    // The comparison counts as 0 or 1: one effect more for heroes who prefer this category, none
    // for the others.
    for (const auto& hero : HeroParams::Instance()->m_heroes)
        EXPECT_EQ(count(hero->m_id.c_str(), car), count(hero->m_id.c_str(), nullptr) + (hero->m_prefCarCategory == "Muscle")) << hero->m_id;
}

TEST_F(Specials, HappenOnceHoweverTheyAreSeen)
{
    SlowVisuals& visuals = m_battle.m_world.Create("visuals").Add<SlowVisuals>();
    BattleVisuals::Provide(&visuals);
    // This test causes an error on purpose. Without sinks nothing is passed on, but Errors still
    // counts it.
    m_battle.m_world.GetLog().RemoveSinks();
    Cast(m_battle.Hero(0), {Effect(eEffect::DamageExact, eTarget::AllEnemies, 100)});
    EXPECT_EQ(m_enemies[0]->Health().CurrentHealth(), 1000);
    EXPECT_EQ(m_enemies[0]->TargetHealth(), 900) << "it is decided";
    // Contact for one target settles that one alone; the others stay open.
    visuals.m_contact({m_enemies[0]});
    EXPECT_EQ(m_enemies[0]->Health().CurrentHealth(), 900);
    EXPECT_EQ(m_enemies[1]->Health().CurrentHealth(), 1000);
    // With the 0.1 seconds in Cast this is 4.1 after the shot and still within the wait; the next
    // step goes to 5.2, past its end.
    m_battle.Wait(4);
    EXPECT_TRUE(m_game.AreVisualsEffectsPlaying());
    m_battle.Wait(1.1);
    EXPECT_EQ(m_enemies[1]->Health().CurrentHealth(), 900) << "nobody waits longer";
    // The contact comes after all, but the damage is already done and must not be dealt twice.
    visuals.m_contact(m_enemies);
    EXPECT_EQ(m_enemies[1]->Health().CurrentHealth(), 900);
    EXPECT_EQ(m_battle.Errors(), 1) << "which is reported";
}

TEST_F(Specials, ComeTooLateForTheDead)
{
    SlowVisuals& visuals = m_battle.m_world.Create("visuals").Add<SlowVisuals>();
    BattleVisuals::Provide(&visuals);
    Cast(m_battle.Hero(0), {Effect(eEffect::DamageExact, eTarget::AllEnemies, 500), Effect(eEffect::HealExact, eTarget::AllEnemies, 100)});
    // Kills enemy 0 between decision and contact, so both the blow and the heal arrive at a wreck.
    // The heal must not bring it back to life.
    m_game.InstantDamage(*m_enemies[0], nullptr, 1000, eHitType::TILE, NORMAL, false);
    visuals.m_contact(m_enemies);
    EXPECT_TRUE(m_enemies[0]->Health().IsDead());
    EXPECT_TRUE(m_enemies[0]->IsOutOfPlay()) << "or the stage could never be won";
    const int remaining = m_game.EnemiesRemaining();
    m_enemies[0]->Revive(m_enemies[0]->ForeseeRevival(), 10, eHitType::SPECIAL);
    EXPECT_EQ(m_game.EnemiesRemaining(), remaining + 1) << "who comes back counts again";

    // Without visuals the effects arrive by themselves, so the casts below need no contact.
    BattleVisuals::Provide(nullptr);
    // The revival comes first and finds the hero alive, so it doesn't save him from the blow after
    // it.
    Cast(m_battle.Hero(1), {Effect(eEffect::Revive, eTarget::Self, 50), Effect(eEffect::DamageExact, eTarget::Self, 10'000)});
    // Now he is down and casts two revivals on himself. Only one may count, in the health he has
    // and in the health foreseen.
    Learn(m_battle.Hero(1), {Effect(eEffect::Revive, eTarget::Self, 50), Effect(eEffect::Revive, eTarget::Self, 50)});
    m_battle.Hero(1).Data()->Mana = 1;
    m_game.TriggerSpecialAttack(m_battle.Hero(1));
    m_battle.Wait(0.1);
    EXPECT_EQ(m_battle.Hero(1).Health().CurrentHealth(), 50);
    EXPECT_EQ(m_battle.Hero(1).TargetHealth(), 50) << "once is enough";
    EXPECT_EQ(m_battle.Errors(), 0);
}

// Two items thrown at a fallen hero, and the blow that would still have hit him before.
TEST_F(Specials, WaitForTheLifeThatTheyAreFor)
{
    BattleActor& hero = m_battle.Hero(1);
    // Decides an effect on the hero and hands it back unresolved, so the test can choose the order
    // in which things arrive.
    const auto decide = [&](eEffect effect, int power) {
        DelayedEffects effects;
        m_game.ApplySpecialEffects(eHitType::BATTLE_ITEM, effects, nullptr,
                                   {std::make_shared<ActorSpecial::Effect>(Effect(effect, eTarget::Self, power))}, {{&hero}}, true);
        return effects;
    };
    DelayedEffects late = decide(eEffect::DamageExact, 10);
    m_game.InstantDamage(hero, nullptr, 1'000'000, eHitType::TILE, NORMAL, false);
    // These three are decided after the fall, in this order; the heal and the blow are meant for
    // the life that the revival will bring.
    DelayedEffects revival = decide(eEffect::Revive, 50), heal = decide(eEffect::HealExact, 30), blow = decide(eEffect::DamageExact, 5);
    // The heal arrives before the revival and has to wait for it. The older blow of 10 belongs to
    // the life that has ended and is lost: 50 from the revival and 30 from the heal make 80, then
    // the last blow takes 5.
    heal.Resolve();
    late.Resolve();
    EXPECT_TRUE(hero.Health().IsDead());
    revival.Resolve();
    EXPECT_EQ(hero.Health().CurrentHealth(), 80);
    blow.Resolve();
    EXPECT_EQ(hero.Health().CurrentHealth(), 75);
    EXPECT_EQ(hero.TargetHealth(), 75);
}

TEST_F(Specials, NeedACasterOnlyWhereSomebodyMustGain)
{
    m_battle.m_world.GetLog().RemoveSinks();
    DelayedEffects effects;
    SpecialEffects list;
    for (const eEffect effect : {eEffect::Damage, eEffect::StealMana, eEffect::StealBuffs, eEffect::DamageExact})
        list.push_back(std::make_shared<ActorSpecial::Effect>(Effect(effect, eTarget::AllEnemies, 10)));
    // No caster is given. The outer list needs one entry for each of the four effects, here the
    // same enemy each time.
    m_game.ApplySpecialEffects(eHitType::BATTLE_ITEM, effects, nullptr, list, SpecialTargets(std::vector<BattleActors>(4, {m_enemies[0]})),
                               true);
    effects.Resolve();
    EXPECT_EQ(m_enemies[0]->Health().CurrentHealth(), 990);
    // Damage and the two thefts need a caster and report an error each; DamageExact brings its own
    // number and takes 10 of 1000.
    EXPECT_EQ(m_battle.Errors(), 3);
}
