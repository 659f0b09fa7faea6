#include "engine/input/Input.h"
#include "engine/core/World.h"
#include "engine/input/BoxCollider.h"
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

TEST(BoxCollider, IsHitWhereItStandsNow)
{
    World world;
    SceneObject &near = world.Create("near"), &far = world.Create("far"), &aside = world.Create("aside"), &other = world.Create("other");
    for (SceneObject* object : {&far, &near, &aside, &other}) object->Add<BoxCollider>();
    near.GetTransform().SetPosition({0, 0, 5});
    far.GetTransform().SetPosition({0, 0, 10});
    aside.GetTransform().SetPosition({0.8f, 0, 7});
    other.GetTransform().SetPosition({0, 0, 2});
    other.SetLayer(5);
    const Ray ray{{0, 0, 0}, {0, 0, 1}};
    std::vector<BoxCollider::Hit> hits = BoxCollider::RaycastAll(ray, 1);
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0].m_collider->Name(), "near");
    EXPECT_FLOAT_EQ(hits[0].m_distance, 4.5f);
    EXPECT_EQ(hits[1].m_point, Vector3(0, 0, 9.5f));
    aside.GetTransform().SetEulerAngles({0, 0, 45}); // its corner reaches further
    aside.GetTransform().SetLocalScale({2, 2, 2});
    near.SetActive(false);
    hits = BoxCollider::RaycastAll(ray, 1);
    ASSERT_EQ(hits.size(), 2u);
    EXPECT_EQ(hits[0].m_collider->Name(), "aside");
    EXPECT_FLOAT_EQ(hits[0].m_distance, 6);
    EXPECT_EQ(BoxCollider::RaycastAll(ray, 1, 6.5f).size(), 1u);
}

}
