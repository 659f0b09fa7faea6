/*
 * Checks how tweeners turn the time of a world into the scale of an object. Each test adds them to
 * one card, moves the clock in uneven steps and compares the scale with values worked out by hand.
 * Since New() runs from 0 to 1, the x scale is the eased factor itself.
 */
#include "engine/core/World.h"
#include "ui/tween/Tweens.h"
#include <gtest/gtest.h>

namespace ZT {

using engine::World;

class Tweeners : public testing::Test {
protected:
    TweenScale& New(UITweener::Style style, float duration = 1)
    {
        TweenScale& tween = m_object.Add<TweenScale>();
        // Switched off at once, so that nothing runs before a test calls Play() or Sample().
        tween.SetEnabled(false);
        tween.from = {0, 0, 0}, tween.to = {1, 1, 1};
        tween.style = style, tween.duration = duration;
        return tween;
    }
    float Shown() const { return m_object.GetTransform().LocalScale().x; }
    World m_world;
    engine::SceneObject& m_object = m_world.Create("card");
};

TEST_F(Tweeners, RunOnceAndTell)
{
    TweenScale& tween = New(UITweener::Style::Once);
    int finished = 0;
    tween.AddOnFinished({&tween, [&] {
                             EXPECT_EQ(UITweener::current(), &tween);
                             ++finished;
                         }});
    tween.delay = 0.5f;
    tween.Play();
    m_world.Step(0.4);
    EXPECT_EQ(Shown(), 1) << "not yet begun";
    m_world.Step(0.2);
    // The step that passes the delay of 0.5 s counts in full: 0.2 + 0.3 = 0.5. Turned round, 0.25
    // s lead back to 0.25, and the next 0.3 s stop at 0 and finish.
    m_world.Step(0.3);
    EXPECT_NEAR(Shown(), 0.5f, 1e-5f);
    tween.Toggle();
    m_world.Step(0.25);
    EXPECT_NEAR(Shown(), 0.25f, 1e-5f);
    m_world.Step(0.3);
    EXPECT_EQ(Shown(), 0);
    EXPECT_EQ(finished, 1);
    EXPECT_FALSE(tween.IsEnabled());
}

TEST_F(Tweeners, TurnAndStayInStep)
{
    TweenScale& pingPong = New(UITweener::Style::PingPong);
    pingPong.Play();
    // 1.2 s are one way there and 0.2 back, so 0.8.
    m_world.Step(1.2);
    EXPECT_NEAR(Shown(), 0.8f, 1e-5f);
    m_world.Step(0.3);
    EXPECT_NEAR(Shown(), 0.5f, 1e-5f);
    pingPong.SetEnabled(false);
    m_world.Step(4);
    // Follows the world's time rather than its own start: 5.5 / 2 = 2.75, so it stands at 0.75
    // without a step.
    New(UITweener::Style::LoopSynced, 2).Play(); // at 5.5 s
    EXPECT_NEAR(Shown(), 0.75f, 1e-5f);
}

TEST_F(Tweeners, EaseAsTheirMethodSays)
{
    TweenScale& tween = New(UITweener::Style::Once);
    const std::tuple<UITweener::Method, bool, float, float> cases[] = {
        {UITweener::Method::Linear, false, 0.25f, 0.25f},       {UITweener::Method::EaseIn, false, 0.5f, 0.29289f},
        {UITweener::Method::EaseIn, true, 0.5f, 0.085786f},     {UITweener::Method::EaseOut, false, 0.5f, 0.70711f},
        {UITweener::Method::EaseInOut, false, 0.25f, 0.09085f}, {UITweener::Method::BounceIn, false, 0.36f, 0.98088f},
    };
    for (const auto& [method, isSteep, factor, eased] : cases) {
        tween.method = method, tween.steeperCurves = isSteep;
        tween.Sample(factor, false);
        EXPECT_NEAR(Shown(), eased, 1e-4f) << engine::EnumText(method);
    }
}

TEST_F(Tweeners, BeginFromWhatIsThere)
{
    TweenScale& other = New(UITweener::Style::Loop);
    other.tweenGroup = 1;
    TweenScale& tween = TweenScale::Begin(m_object, 1, {3, 3, 3});
    EXPECT_NE(&tween, &other);
    m_world.Step(0.1);
    m_world.Step(0.5);
    // Begins at the scale of 1 that is there: 1 + (3 - 1) * 0.6 = 2.2. The tweener of group 1 is
    // left alone.
    EXPECT_NEAR(Shown(), 2.2f, 1e-5f);
    EXPECT_EQ(&TweenScale::Begin(m_object, 0, {5, 5, 5}), &tween);
    EXPECT_EQ(Shown(), 5);
}

}
