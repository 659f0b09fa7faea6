#include "foundation/scene/SceneSingleton.h"
#include "engine/core/World.h"
#include "foundation/Assert.h"
#include <gtest/gtest.h>

namespace ZT {

class Manager : public SceneSingleton<Manager> {};
class Other : public SceneSingleton<Other> {};

TEST(SceneSingletons, AreFoundFromTheirWakingToTheirEnd)
{
    engine::World world;
    std::vector<std::string> reports;
    Assert::SetReporter([&](Assert::Parameters parameters) { reports.push_back(parameters[1].second); });
    EXPECT_FALSE(Manager::Instance());
    Manager& first = world.Create("first").Add<Manager>();
    EXPECT_EQ(Manager::Instance(), &first);
    EXPECT_FALSE(Other::Instance()) << "each class has its own";
    world.DestroyNow(first.Owner());
    EXPECT_FALSE(Manager::Instance());

    Manager& second = world.Create("second").Add<Manager>();
    EXPECT_TRUE(reports.empty()) << "the first had ended";
    Manager& third = world.Create("third").Add<Manager>();
    EXPECT_EQ(reports, std::vector<std::string>{"Singleton created twice - ZT.Manager"});
    EXPECT_EQ(Manager::Instance(), &third);
    world.DestroyNow(third.Owner());
    EXPECT_FALSE(Manager::Instance());
    EXPECT_TRUE(second.IsRunning());
}

}
