#include "foundation/SceneSingleton.h"
#include "engine/core/World.h"
#include <gtest/gtest.h>

namespace ZT {

class Manager : public SceneSingleton<Manager> {};
class Other : public SceneSingleton<Other> {};

TEST(SceneSingletons, AreFoundFromTheirWakingToTheirEnd)
{
    engine::World world;
    EXPECT_FALSE(Manager::Instance());
    Manager& first = world.Create("first").Add<Manager>();
    EXPECT_EQ(Manager::Instance(), &first);
    EXPECT_FALSE(Other::Instance()) << "each class has its own";
    world.DestroyNow(first.Owner());
    EXPECT_FALSE(Manager::Instance());

    Manager& second = world.Create("second").Add<Manager>();
    EXPECT_EQ(world.Errors(), 0) << "the first had ended";
    Manager& third = world.Create("third").Add<Manager>();
    EXPECT_EQ(world.Errors(), 1);
    EXPECT_EQ(Manager::Instance(), &third);
    world.DestroyNow(third.Owner());
    EXPECT_FALSE(Manager::Instance());
    EXPECT_TRUE(second.IsRunning());
}

}
