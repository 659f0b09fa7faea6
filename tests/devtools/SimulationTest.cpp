// Simulations of heroes and titans.
#include "app/GameRun.h"
#include "devtools/simulation/HeroTest.h"
#include "devtools/simulation/TitanTest.h"
#include "engine/storage/Files.h"
#include <gtest/gtest.h>

static const std::string FOLDER = "build/simulations-of-tests";

TEST(HeroSimulation, GivesTheSameTablesForTheSameSeed)
{
    std::atomic<int> played = 0;
    HeroTest test(played);
    test.m_testType = HeroTest::eTestType::ALL;
    test.m_numCombinations = 2;
    const std::string file = test.Run(GameRun::UsualWorld(), FOLDER), table = engine::ReadFile(file);
    EXPECT_EQ(played, 2 * int(test.Stats().size()));
    EXPECT_EQ(std::ranges::count(table, '\n'), int(test.Stats().size()) + 2);
    test.m_cores = 1;
    test.Run(GameRun::UsualWorld(), FOLDER);
    EXPECT_EQ(engine::ReadFile(file), table);
}

TEST(TitanSimulation, WritesARowForEachAttack)
{
    std::atomic<int> played = 0;
    TitanTest test(played);
    test.m_titanIds = {"towlord", "sweeper"};
    test.m_teamIndices = {4, 0};
    test.Run(GameRun::UsualWorld(), FOLDER);
    const std::string table = test.ToText();
    EXPECT_EQ(std::ranges::count(table, '\n'), 1 + 8 + 1);
    test.m_cores = 1;
    test.Run(GameRun::UsualWorld(), FOLDER);
    EXPECT_EQ(test.ToText(), table);
    test.m_testBalance = false;
    played = 0;
    EXPECT_EQ(test.Run(GameRun::UsualWorld(), FOLDER), "");
    EXPECT_EQ(played, 6) << "a look into each stage";
}
