#include "engine/core/Describe.h"
#include "engine/motion/Animator.h"
#include "engine/motion/ClipPlayer.h"
#include "Noter.h"
#include <gtest/gtest.h>

namespace engine {

const WorldLocal<std::string> g_notes;
const bool Noter::g_described = Describe<Noter>("Noter").On<&Noter::OnNote>("Note");

class ClipTest : public testing::Test {
protected:
    ClipTest() : m_object(m_world.Create("Car")), m_icon(m_world.Create("Icon", &m_object))
    {
        m_object.Add<Noter>();
        m_player = &m_object.Add<ClipPlayer>();
        m_player->AddClip(Assets::Load<Clip>("bounce"));
        m_player->AddClip(Assets::Load<Clip>("turn"));
        m_player->AddClip(Assets::Load<Clip>("twice"));
    }
    float Height() const { return m_object.GetTransform().LocalPosition().y; }
    World m_world{MotionContent()};
    SceneObject& m_object;
    SceneObject& m_icon;
    Ref<ClipPlayer> m_player;
};

TEST_F(ClipTest, MarksAreCalledOnceAndInOrder)
{
    const struct {
        const char* m_clip;
        float m_speed;
        std::vector<double> m_steps;
        const char* m_notes;
    } cases[] = {
        {"bounce", 1, {0.25, 0.25, 0.25, 0.25, 0.25}, "a b c"},
        {"bounce", 1, {0.4, 0, 0.4, 5, 1}, "a b c"},
        {"bounce", 1000, {0.1, 0.1}, "a b c"},
        {"turn", 1, {0.5, 0.5, 0.5}, "1 2 1"},
        {"turn", 1, {0.5, 1.0}, "1 2 1"},
        {"turn", 1, {0.5, 10.0, 0.3}, "1 2 1 2"}, // ten rounds at once call each mark once
        {"twice", 1, {0.5, 1.0, 1.0, 1.0}, "1 1"},
    };
    for (const auto& one : cases) {
        m_player->PlayAlone(one.m_clip);
        m_player->Find(one.m_clip)->SetSpeed(one.m_speed);
        for (const double step : one.m_steps) m_world.Step(step);
        EXPECT_EQ(TakeNotes(), one.m_notes) << one.m_clip << " at speed " << one.m_speed;
        m_player->Stop();
    }
}

TEST_F(ClipTest, TheEndPoseShowsWhileTheClipStillCountsAsPlaying)
{
    m_player->Play("bounce");
    m_world.Step(0.5);
    EXPECT_FLOAT_EQ(Height(), 5);
    EXPECT_FLOAT_EQ(m_icon.GetTransform().LocalScale().z, 2);
    m_world.Step(0.7);
    EXPECT_FLOAT_EQ(Height(), 10);
    EXPECT_TRUE(m_player->IsPlaying());
    m_world.Step(0.1);
    EXPECT_FALSE(m_player->IsPlaying());

    m_object.GetTransform().SetLocalPosition({1, 2, 3});
    m_world.Step(0.1);
    EXPECT_EQ(m_object.GetTransform().LocalPosition(), Vector3(1, 2, 3)) << "an idle player writes nothing";
    m_player->Play("bounce");
    m_world.Step(0.1);
    EXPECT_FLOAT_EQ(Height(), 1) << "it starts anew";
}

TEST_F(ClipTest, PosesByHand)
{
    const auto pose = [&](std::string_view name, float normalisedTime) {
        ClipState& state = *m_player->Find(name);
        state.SetNormalisedTime(normalisedTime);
        state.SetEnabled(true);
        m_player->Sample();
        state.SetEnabled(false);
    };
    pose("bounce", 0.25f);
    EXPECT_FLOAT_EQ(Height(), 2.5f);
    pose("turn", 1);
    EXPECT_NEAR(m_object.GetTransform().LocalEulerAngles().z, 90, 1e-3) << "the end of a round, not its start";
    pose("bounce", 1);
    m_player->Play("bounce"); // its end was shown
    m_world.Step(0.1);
    EXPECT_FLOAT_EQ(Height(), 1);
    m_player->Stop();
    m_player->Find("bounce")->SetTime(0.5f);
    m_player->Play("bounce"); // a chosen time is kept
    m_player->Sample();
    EXPECT_FLOAT_EQ(Height(), 5);
    EXPECT_EQ(TakeNotes(), "a");
}

TEST_F(ClipTest, APooledObjectPlaysItsClipAnewWheneverItIsActivated)
{
    m_player->SetDefaultClip(Assets::Load<Clip>("bounce"));
    for (int i = 0; i < 3; ++i) {
        m_object.SetActive(false);
        EXPECT_FALSE(m_player->IsPlaying());
        m_object.SetActive(true);
        m_world.Step(0.6);
        EXPECT_FLOAT_EQ(Height(), 6);
        EXPECT_EQ(TakeNotes(), "a b");
    }
    m_object.SetActive(false);
    m_player->Play("turn");
    m_object.SetActive(true);
    m_world.Step(0.3);
    EXPECT_EQ(TakeNotes(), "1") << "what was asked for while it slept";
}

TEST_F(ClipTest, ShowsItsFirstMomentUntilItsDelayIsOver)
{
    SceneObject& late = m_world.Instantiate("Late");
    late.GetTransform().SetLocalPosition({0, 7, 0});
    m_world.Step(0.25);
    EXPECT_FLOAT_EQ(late.GetTransform().LocalPosition().y, 0);
    EXPECT_EQ(TakeNotes(), "");
    m_world.Step(0.85);
    EXPECT_FLOAT_EQ(late.GetTransform().LocalPosition().y, 6);
    EXPECT_EQ(TakeNotes(), "a b");
}

TEST_F(ClipTest, AFaultInAFileIsNamedWithItsLine)
{
    try {
        Assets::Load<Clip>("wrong");
        FAIL();
    } catch (const ContentError& error) {
        EXPECT_STREQ(error.what(), "tests/engine/motion/content/clips/wrong.xml:3: colour is nothing that moves");
    }
}

class ForgetHit : public AnimatorBehaviour {
    void OnEnter(Animator&) override { Note("open"); }
    void OnExit(Animator& animator) override { animator.ResetTrigger("hit"); }
    static const bool g_described;
};
const bool ForgetHit::g_described = Describe<ForgetHit>("ForgetHit");

TEST_F(ClipTest, AnimatorsFollowTheirParameters)
{
    SceneObject& object = m_world.Instantiate("Guard");
    Animator& animator = *object.Get<Animator>();
    EXPECT_TRUE(animator.HasParameter("hit") && !animator.HasParameter("Mirror"));
    animator.SetBool("is_active", true); // while it sleeps
    object.SetActive(true);
    const auto step = [&](double seconds) {
        m_world.Step(seconds);
        return animator.StateName();
    };
    EXPECT_EQ(step(0.1), "Open");
    animator.SetBool("is_active", false);
    EXPECT_EQ(step(0.1), "Idle");
    animator.SetTrigger("hit");
    EXPECT_EQ(step(0.6), "Hit");
    animator.SetTrigger("hit");
    EXPECT_EQ(step(0.6), "Hit");
    EXPECT_FLOAT_EQ(object.GetTransform().LocalPosition().y, 6) << "hit again";
    EXPECT_EQ(step(0.6), "Hit") << "the end pose shows";
    EXPECT_FLOAT_EQ(object.GetTransform().LocalPosition().y, 10);
    EXPECT_EQ(step(0.1), "Idle") << "through a state without a clip";
    EXPECT_EQ(object.GetTransform().LocalPosition(), Vector3()) << "back in its place: this clip only turns it";
    EXPECT_EQ(TakeNotes(), "open a b a b c");

    animator.ReplaceClip("turn", Assets::Load<Clip>("bounce"));
    EXPECT_EQ(step(0.2), "Idle");
    EXPECT_FLOAT_EQ(object.GetTransform().LocalPosition().y, 3);
    animator.SetFloat("speed", 9);
    animator.SetBool("is_active", true);
    EXPECT_EQ(step(0.1), "Idle") << "all conditions must hold";
    object.SetActive(false);
    object.SetActive(true);
    EXPECT_EQ(step(0.1), "Idle") << "parameters are back at their first values";
}

}
