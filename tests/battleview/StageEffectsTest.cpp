#include "battle/actors/ActorHealth.h"
#include "battle/actors/IActorEffects.h"
#include "battleview/spare/EffectsController.h"
#include "battleview/spare/TargetedEffect.h"
#include "engine/core/World.h"
#include "engine/picture/Light.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/Picture.h"
#include "engine/ui/graphics/Polyline.h"
#include <gtest/gtest.h>

using namespace engine;

class StageEffects : public testing::Test {
protected:
    explicit StageEffects(ePicture picture = ePicture::None)
        : m_world({.content = "content", .builtContent = "tests/battleview/content", .picture = picture, .width = 108, .height = 192})
    {
        m_world.LoadScene("Effects");
    }
    ~StageEffects() override { EXPECT_EQ(m_world.Errors(), 0); }
    void Wait(double seconds)
    {
        for (double left = seconds; left > 0; left -= 0.05) m_world.Step(0.05);
    }
    World m_world;
};

TEST_F(StageEffects, LightsComeOnWithTheStage)
{
    const auto lamp = m_world.FindObject("Lamp")->Get<Light>();
    Wait(0.4);
    EXPECT_EQ(lamp->Intensity(), 0);
    Wait(0.6);
    EXPECT_NEAR(lamp->Intensity(), 1, 0.25);
    Wait(1);
    EXPECT_EQ(lamp->Intensity(), 2);
}

TEST_F(StageEffects, SparksAreUsedAgain)
{
    const auto play = [](float x) { EffectsController::Instance()->Play(EffectsController::eEffect::SPARKS, {x, 0, 0}, {}); };
    SceneObject& copies = *m_world.FindObject("VFX");
    play(1), play(2);
    EXPECT_EQ(copies.ChildCount(), 2u);
    Wait(0.6);
    play(3);
    EXPECT_EQ(copies.ChildCount(), 2u);
    EXPECT_EQ(copies.Child(0).GetTransform().Position().x, 3);
}

TEST_F(StageEffects, ABoltKeepsItsEndsAndChangesBetween)
{
    const auto line = m_world.FindObject("Canvas/Bolt")->Get<Polyline>();
    Wait(0.05);
    const std::vector<Vector2> before = line->Points();
    ASSERT_EQ(before.size(), 65u);
    EXPECT_EQ(before.front(), Vector2(0, 0));
    EXPECT_EQ(before.back(), Vector2(0, 300));
    Wait(0.1);
    EXPECT_NE(line->Points()[32], before[32]);
}

TEST_F(StageEffects, AStreakReachesFromPlaceToPlace)
{
    SceneObject &streak = *m_world.FindObject("Canvas/Streak"), &ray = streak.Child(0);
    streak.Get<TargetedEffect>()->Play(0.1f, {0.5f, 0.25f}, {0.5f, 0.75f});
    EXPECT_FALSE(ray.IsActive());
    Wait(0.3);
    EXPECT_TRUE(ray.IsActive());
    EXPECT_NEAR(ray.GetTransform().LossyScale().y * 1080, 96, 0.1) << "half of the screen";
    Wait(0.4);
    EXPECT_FALSE(streak.IsActive());
}

TEST_F(StageEffects, AnEnemyWhoseModelShowsNoHitsIsGivenWhatDoes) { EXPECT_TRUE(m_world.FindObject("Rival")->Get<IActorEffects>()); }

TEST_F(StageEffects, WhatHasNoColourForHitsGlows)
{
    m_world.Step(0.016);
    SceneObject& statue = *m_world.FindObject("Statue");
    const auto glow = [&] { return statue.Get<MeshRenderer>()->SharedMaterial()->GetColor("_EmissionColor"); };
    for (int i = 0; i < 2; ++i) m_world.Step(0.016); // a hit just after another isn't shown
    statue.Get<ActorHealth>()->DeductHealth(nullptr, 10, eHitType::TILE);
    EXPECT_FLOAT_EQ(glow().r, 10 / 11.f);
    EXPECT_NEAR(glow().g, 5 / 11.f, 0.01f);
    for (int i = 0; i < 9; ++i) m_world.Step(0.016);
    EXPECT_FLOAT_EQ(glow().r, 1 / 11.f);
    m_world.Step(0.016);
    EXPECT_EQ(glow().r, 0);
}

class ChosenColours : public StageEffects {
protected:
    ChosenColours() : StageEffects(ePicture::OffScreen) {}
};
TEST_F(ChosenColours, AreAllThatTheCameraShows)
{
    Wait(0.1);
    const Color32 seen = Picture::Instance().Capture().At(20, 40);
    EXPECT_GT(seen.r, 200);
    EXPECT_LT(seen.g, 10);
}
