#include "engine/input/Input.h"
#include "engine/core/World.h"
#include <gtest/gtest.h>

namespace engine {

using enum InputEvent::eKind;

TEST(Input, ShowsEachChangeInAFrameOfItsOwn)
{
    World world;
    Input& input = Input::Instance();
    input.Feed({MouseDown, {10, 20}});
    input.Feed({MouseUp, {30, 20}});
    input.Feed({KeyDown, {}, int(eKey::Escape)});
    world.Step(0.03);
    EXPECT_TRUE(input.IsDown(eMouse::Left) && input.WentDown(eMouse::Left));
    EXPECT_EQ(input.MousePosition(), Vector2(10, 20));
    EXPECT_FALSE(input.WentDown(eKey::Escape)) << "nothing overtakes";
    world.Step(0.03);
    EXPECT_TRUE(!input.IsDown(eMouse::Left) && input.WentUp(eMouse::Left));
    EXPECT_TRUE(input.WentDown(eKey::Escape));
    world.Step(0.03);
    EXPECT_FALSE(input.WentUp(eMouse::Left));
    EXPECT_TRUE(input.IsDown(eKey::Escape) && !input.WentDown(eKey::Escape));
}

TEST(Input, ShowsAPressWhereItHappenedHoweverSlowTheFrameIs)
{
    for (const auto& [down, move] : {std::pair(MouseDown, MouseMove), std::pair(TouchDown, TouchMove)}) {
        World world;
        Input& input = Input::Instance();
        input.Feed({down, {10, 20}});
        input.Feed({move, {60, 20}});
        world.Step(0.3);
        EXPECT_EQ(input.MousePosition(), Vector2(10, 20));
        world.Step(0.3);
        EXPECT_EQ(input.MousePosition(), Vector2(60, 20));
    }
}

TEST(Input, FollowsFingersAndLetsTheFirstActAsTheMouse)
{
    World world;
    Input& input = Input::Instance();
    input.Feed({TouchDown, {10, 10}, 3});
    input.Feed({TouchDown, {50, 50}, 4});
    world.Step(0.03);
    ASSERT_EQ(input.Touches().size(), 2u);
    EXPECT_TRUE(input.WentDown(eMouse::Left));
    input.Feed({TouchMove, {15, 10}, 3});
    input.Feed({TouchMove, {20, 10}, 3});
    input.Feed({TouchUp, {50, 50}, 4});
    world.Step(0.03);
    EXPECT_EQ(input.Touches()[0].m_delta, Vector2(10, 0));
    EXPECT_EQ(input.Touches()[1].m_phase, Touch::ePhase::Ended);
    EXPECT_EQ(input.MousePosition(), Vector2(20, 10));
    EXPECT_TRUE(input.IsDown(eMouse::Left));
    input.Feed({TouchUp, {20, 10}, 3});
    world.Step(0.03);
    EXPECT_TRUE(input.WentUp(eMouse::Left));
    world.Step(0.03);
    EXPECT_TRUE(input.Touches().empty());
}

}
