#include "engine/motion/Spline.h"
#include "engine/core/World.h"
#include <gtest/gtest.h>

namespace engine {

class SplineTest : public testing::Test {
protected:
    Spline& Add(std::initializer_list<Vector3> nodes)
    {
        SceneObject& object = m_world.Create("Path");
        for (const Vector3 node : nodes) m_world.Create("Node", &object).GetTransform().SetPosition(node);
        return object.Add<Spline>();
    }
    World m_world;
};

TEST_F(SplineTest, RunsThroughItsNodesAtAnEvenPace)
{
    Spline& spline = Add({{0, 0, 0}, {10, 0, 0}, {40, 0, 0}, {50, 0, 0}});
    EXPECT_NEAR(spline.Length(), 50, 0.01);
    for (const float parameter : {-1.0f, 0.0f, 0.1f, 0.5f, 0.83f, 1.0f, 7.0f})
        EXPECT_NEAR(spline.Position(parameter).x, std::clamp(parameter, 0.0f, 1.0f) * 50, 0.1) << parameter;
    EXPECT_NEAR(spline.ClosestParameter({12.345f, 9, 0}), 0.2469f, 2e-3);
    EXPECT_EQ(spline.ClosestParameter({90, 0, 0}), 1);
}

TEST_F(SplineTest, FollowsNodesThatMove)
{
    Spline& spline = Add({{0, 0, 0}, {0, 0, 10}});
    EXPECT_NEAR(spline.Length(), 10, 1e-3);
    spline.Node(1).SetPosition({0, 0, 30});
    spline.Node(1).SetEulerAngles({0, 90, 0});
    EXPECT_NEAR(spline.Length(), 30, 1e-3);
    EXPECT_NEAR(spline.Position(1).z, 30, 1e-4);
    EXPECT_NEAR(spline.Rotation(0.5f).EulerAngles().y, 45, 0.1);
    EXPECT_NEAR(spline.Rotation(1).EulerAngles().y, 90, 0.01);
}

TEST_F(SplineTest, FewNodesAreNoTrouble)
{
    EXPECT_EQ(Add({}).Position(0.5f), Vector3());
    Spline& point = Add({{1, 2, 3}});
    EXPECT_EQ(point.Length(), 0);
    EXPECT_EQ(point.Position(0.5f), Vector3(1, 2, 3));
    EXPECT_EQ(point.ClosestParameter({5, 5, 5}), 0);
    EXPECT_EQ(Add({{1, 2, 3}, {1, 2, 3}}).Position(0.5f), Vector3(1, 2, 3)) << "without length";
}

}
