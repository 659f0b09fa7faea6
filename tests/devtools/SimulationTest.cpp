// Simulations of heroes and titans.
#include "app/GameRun.h"
#include "devtools/simulation/HeroTest.h"
#include "devtools/simulation/TitanTest.h"
#include "engine/storage/Files.h"
#include "gamedata/heroes/HeroParams.h"
#include <gtest/gtest.h>

static const std::string FOLDER = "build/simulations-of-tests";

TEST(HeroSimulation, GivesTheSameTablesForTheSameSeed)
{
    std::atomic<int> played = 0;
    HeroTest test(played);
    test.m_testType = HeroTest::eTestType::ALL;
    test.m_numCombinations = 2;
    // The order counts: file is set first, and the run that sets it writes the table which is then
    // read.
    const std::string file = test.Run(GameRun::UsualWorld(), FOLDER), table = engine::ReadFile(file);
    // Two combinations for each hero make two battles for each row of the statistics.
    EXPECT_EQ(played, 2 * int(test.Stats().size()));
    // One line for each hero, one for the headings and an empty one at the end.
    EXPECT_EQ(std::ranges::count(table, '\n'), int(test.Stats().size()) + 2);
    // The same work on one core must give the same text, so the result can't depend on how battles
    // are shared out. The run writes over the file, which is why the first table was read before.
    test.m_cores = 1;
    test.Run(GameRun::UsualWorld(), FOLDER);
    EXPECT_EQ(engine::ReadFile(file), table);
}

TEST(HeroSimulation, PlaysEveryChoiceOfSomeHeroes)
{
    // Made first, because the heroes and the team below are taken from the game's shared
    // instances.
    FastBattle battle(GameRun::UsualWorld());
    const auto& heroes = HeroParams::Instance()->m_heroes;
    std::atomic<int> played = 0;
    HeroTest test(played);
    // Pairs from the first three heroes give three choices: 0 and 1, 0 and 2, 1 and 2. The fourth
    // hero must not turn up.
    test.printCombination({heroes[0]->m_id, heroes[1]->m_id, heroes[2]->m_id, heroes[3]->m_id}, 3, 2);
    std::vector<std::string> teams;
    for (size_t i = 0; i < 3; ++i) {
        Mission mission;
        // Puts choice i into the player's team, where its two heroes are read.
        test.SetupMission(mission, i);
        const auto& team = M3PlayerTeam::Instance()->Heroes;
        teams.push_back(team[0]->Hero->m_defId + "," + team[1]->Hero->m_defId);
    }
    const auto pair = [&](size_t a, size_t b) { return heroes[a]->m_id + "," + heroes[b]->m_id; };
    EXPECT_EQ(teams, (std::vector{pair(0, 1), pair(0, 2), pair(1, 2)}));
}

TEST(TitanSimulation, WritesARowForEachAttack)
{
    std::atomic<int> played = 0;
    TitanTest test(played);
    test.m_titanIds = {"towlord", "sweeper"};
    test.m_teamIndices = {4, 0};
    test.Run(GameRun::UsualWorld(), FOLDER);
    const std::string table = test.ToText();
    // Headings, eight rows for two titans and two teams, and the empty line at the end.
    EXPECT_EQ(std::ranges::count(table, '\n'), 1 + 8 + 1);
    test.m_cores = 1;
    test.Run(GameRun::UsualWorld(), FOLDER);
    EXPECT_EQ(test.ToText(), table);
    test.m_testBalance = false;
    // Set back to 0 so that the count below covers the last run alone.
    played = 0;
    // Without the balance test no table is written, so there is no file to name.
    EXPECT_EQ(test.Run(GameRun::UsualWorld(), FOLDER), "");
    EXPECT_EQ(played, 6) << "a look into each stage";
}
