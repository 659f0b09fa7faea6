/*
 * Plays attack effects on a battle that is really shown and checks that each target is reported as
 * reached, once and in time. The tests pass a contact to the visuals controller, step the world
 * and look at what it was called with. Others look at the clock and the materials, as a kill slows
 * time and a hit colours the car, and both have to return to normal.
 */
#include "../mission/BattleScreen.h"
#include "battle/actors/Actor.h"
#include "battleview/visuals/AttackVisualsController.h"
#include "battleview/visuals/AttackVisualsEffectPool.h"
#include "engine/picture/MeshRenderer.h"
#include <gtest/gtest.h>
#include <map>

using AttackVisuals::AttackVisualsController, AttackVisuals::AttackVisualsEffectPool;
using engine::World;

class Visuals : public testing::Test {
protected:
    struct Reached {
        double m_time;
        BattleActors m_actors;
    };
    Visuals()
    {
        m_battle.Show({{"DocksMob1_R", 100, 100, 1000}, {"DocksMob2_G", 100, 100, 1000}, {"DocksMob1_B", 100, 100, 1000}});
        for (int i = 0; i < 3; ++i) m_enemies.push_back(m_battle.Enemy(i).GetBattleActor());
        m_battle.Wait(1);
        m_start = World::Current().Time();
    }
    // The contact keeps a reference to the list, so the list has to outlive the effects. Times
    // count from the end of the fixture's first second.
    BattleVisuals::Contact Note(std::vector<Reached>& reached)
    {
        return {[&](const BattleActors& actors) { reached.push_back({World::Current().Time() - m_start, actors}); }};
    }
    static AttackVisualsParams::VisualDefinition Landing(const std::string& effect)
    {
        // Only the landing is set, so PlayFireEffect finds nothing to fire with such a definition.
        AttackVisualsParams::VisualDefinition definition;
        definition.m_vehicleLandEffect = effect;
        return definition;
    }

    BattleScreen m_battle;
    BattleActors m_enemies;
    double m_start = 0;
    AttackVisualsController& m_visuals = *AttackVisualsController::Instance();
};

TEST_F(Visuals, WhatCantBeShownArrivesAtOnce)
{
    std::vector<Reached> reached;
    m_visuals.PlayFireEffect(Landing("chilli"), &m_battle.Hero(0), {}, Note(reached)); // nobody to hit
    EXPECT_EQ(reached.size(), 1u);
    m_visuals.PlayFireEffect(Landing("chilli"), &m_battle.Hero(0), m_enemies, Note(reached)); // no effect to fire
    EXPECT_EQ(reached.size(), 2u);
    // An unknown effect takes no time, and all targets are reported together in one call.
    EXPECT_EQ(m_visuals.PlayLandEffect(Landing("no_such_thing"), nullptr, m_enemies, Note(reached)), 0);
    EXPECT_EQ(reached.size(), 3u);
    EXPECT_EQ(reached.back().m_actors, m_enemies);
    // Here firing and landing differ: a landing without targets reports nothing.
    EXPECT_EQ(m_visuals.PlayLandEffect(Landing("chilli"), nullptr, {}, Note(reached)), 0);
    EXPECT_EQ(reached.size(), 3u);
}

TEST_F(Visuals, LandsOnOneAfterTheOther)
{
    std::vector<Reached> reached;
    // The result is the time until the last one is hit: 0.34 for the first and 0.08 more for each
    // of the other two, 0.5 in all.
    EXPECT_FLOAT_EQ(m_visuals.PlayLandEffect(Landing("chilli"), &m_battle.Hero(0), m_enemies, Note(reached)), 0.34f + 2 * 0.08f);
    m_battle.Wait(0.7);
    ASSERT_EQ(reached.size(), 3u);
    for (size_t i = 0; i < 3; ++i) {
        EXPECT_EQ(reached[i].m_actors.size(), 1u);
        EXPECT_NEAR(reached[i].m_time, 0.34 + 0.08 * double(i), 0.07);
    }
}

// Effects start after the frame's clips have moved: it is drawn all the same.
TEST_F(Visuals, NothingBurstsBeforeTheShotArrives)
{
    m_visuals.PlayLandEffect(Landing("chilli"), &m_battle.Hero(0), {m_enemies[1]}, {});
    const auto flash = World::Current().FindObject("chilli/Way/Target/Burst/Flash");
    // No frame has been stepped since the start, so the flash is already active and only its zero
    // size keeps it from being seen.
    ASSERT_TRUE(flash && flash->IsActive());
    EXPECT_EQ(flash->GetTransform().LocalScale().x, 0);
}

TEST_F(Visuals, TheNextStageEndsAllThatFlies)
{
    std::vector<Reached> reached;
    m_visuals.PlayLandEffect(Landing("chilli"), &m_battle.Hero(0), m_enemies, Note(reached));
    // None of the three has arrived yet, and their contacts must not fire later, not even when the
    // same objects are used again for the next shot.
    AttackVisualsEffectPool::Instance()->StopAll();
    m_visuals.PlayLandEffect(Landing("chilli"), &m_battle.Hero(0), {m_enemies[1]}, Note(reached)); // with what was just given back
    m_battle.Wait(1);
    ASSERT_EQ(reached.size(), 1u);
    EXPECT_EQ(reached[0].m_actors, BattleActors{m_enemies[1]});
}

// Fired and landed, by heroes, enemies and nobody: each target feels every visual of the table, and time runs on as it did.
TEST_F(Visuals, AllOfTheTableArriveInTime)
{
    std::map<std::string, int> missing;
    for (const auto& row : AttackVisualsParams::Instance()->m_visuals) {
        for (const auto& visual : row->m_visuals) {
            BattleActor &hero = m_battle.Hero(0), &other = m_battle.Hero(3);
            const std::pair<BattleActor*, BattleActors> plays[] = {{&hero, m_enemies}, {m_enemies[0], {&hero, &other}}, {nullptr, {&hero}}};
            for (const auto& [owner, targets] : plays) {
                // The counts rise before anything plays, by 3 + 2 + 1 for each visual. References
                // into a std::map stay valid while it grows, so callbacks can still count down
                // after the loops.
                int& left = missing[row->m_id] += int(targets.size());
                // The owner is captured by value, as the loop variable is gone when the contact
                // comes; the landing starts only for those the shot has reached.
                m_visuals.PlayFireEffect(visual, owner, targets, {[&, owner](const BattleActors& reached) {
                                             m_visuals.PlayLandEffect(visual, owner, reached,
                                                                      {[&](const BattleActors& landed) { left -= int(landed.size()); }});
                                         }});
            }
        }
    }
    m_battle.Wait(3);
    for (const auto& [id, count] : missing) EXPECT_EQ(count, 0) << id;
    EXPECT_EQ(World::Current().GetClock().TimeScale(), 1);
}

// Time stands for a moment at each kill; whoever ends it all just then doesn't leave the game standing.
TEST_F(Visuals, TimeGoesOnWhenAKillIsCutOff)
{
    const engine::Clock& clock = World::Current().GetClock();
    m_enemies[0]->Health().DeductHealth(nullptr, 2000, eHitType::TILE);
    // The slowdown needn't begin in the frame of the kill, so up to 20 frames are stepped until it
    // does.
    for (int frame = 0; frame < 20 && clock.TimeScale() == 1; ++frame) World::Current().Step(0.016);
    EXPECT_LT(clock.TimeScale(), 0.1);
    // Switching the car off cuts the effect short in the middle; the clock must be back at once,
    // without another step.
    m_enemies[0]->Owner().SetActive(false);
    EXPECT_EQ(clock.TimeScale(), 1);
}

// Two hits at once are one flash; the next follows it.
TEST_F(Visuals, AHitMakesTheCarFlash)
{
    // Takes the strongest alpha of the hit colour among all meshes of the car, so one lit part is
    // enough.
    const auto strength = [&] {
        float most = 0;
        for (const auto& mesh : m_enemies[0]->Owner().GetAllBelow<engine::MeshRenderer>())
            if (const auto& material = mesh->SharedMaterial()) most = std::max(most, material->GetColor("_HitColor").a);
        return most;
    };
    ActorHealth& health = m_enemies[0]->Health();
    EXPECT_EQ(strength(), 0);
    health.DeductHealth(nullptr, 10, eHitType::TILE);
    health.DeductHealth(nullptr, 10, eHitType::TILE);
    EXPECT_EQ(strength(), 1);
    std::string course;
    for (int frame = 0; frame < 9; ++frame) {
        World::Current().Step(0.016);
        course += fmt::format("{:.2f} ", strength());
    }
    // Two frames at full strength, four that lose 0.15 each, then straight from 0.40 to nothing.
    // The zeros at the end show that the second hit doesn't start a flash of its own.
    EXPECT_EQ(course, "1.00 1.00 0.85 0.70 0.55 0.40 0.00 0.00 0.00 ");
}
