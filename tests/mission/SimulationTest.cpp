// Battles of every kind, played by nobody but the machine.
#include "Simulation.h"
#include <gtest/gtest.h>

struct Kind {
    const char* m_name;
    Rivals m_begin;
};
static void PrintTo(const Kind& kind, std::ostream* out) { *out << kind.m_name; }
static constexpr int POWER = 1000;

class Battles : public testing::TestWithParam<Kind> {};

TEST_P(Battles, ComeToAnEnd)
{
    Simulation simulation;
    const Crews crews;
    for (uint64_t seed = 1; seed <= 10; ++seed) {
        const auto result =
            simulation.Play(seed, crews.Make(POWER), [&](MissionController& mission) { GetParam().m_begin(mission, crews, POWER); });
        EXPECT_TRUE(result.m_end);
        EXPECT_GT(result.m_turns, 0);
        EXPECT_EQ(result.m_badBoards, 0) << "each move leaves a full board with another move and no match";
        EXPECT_EQ(result.m_errors, 0);
    }
}

TEST_P(Battles, AreTheSameForTheSameSeed)
{
    Simulation simulation;
    const Crews crews;
    engine::Random& random = simulation.m_battle.m_world.GetRandom();
    std::map<uint64_t, std::string> played;
    for (const uint64_t seed : {1, 2, 3, 4, 5, 5, 4, 3, 2, 1}) {
        random.Seed(seed);
        const auto result =
            simulation.Play(seed, crews.Make(POWER), [&](MissionController& mission) { GetParam().m_begin(mission, crews, POWER); });
        const std::string course = fmt::format("{} turns, {} left, then {}", result.m_turns, result.m_heroesLeft, random.Next());
        EXPECT_EQ(played.try_emplace(seed, course).first->second, course) << "whatever was played before";
    }
}

TEST(Bosses, DontFellAHealthyHeroByHisOwnSpecial)
{
    Simulation simulation;
    const Crews crews;
    int battles = 0, falls = 0;
    for (const auto& boss : MissionParams::Instance()->m_missions) {
        if (!boss->m_structure.ends_with("_Boss")) continue;
        const auto begin = [&](MissionController& mission) { mission.InitMission(boss->m_id, 0); };
        for (uint64_t seed = 1; seed <= 2; ++seed, ++battles)
            falls += simulation.Play(seed, crews.Make(boss->m_targetTeamPower), begin).m_ownFalls;
    }
    EXPECT_GT(battles, 0);
    EXPECT_LE(falls, 1) << "of " << battles << " battles: what they strike back with is too much";
}

static void BeginLateWar(MissionController& mission, const Crews& crews, int power) // others have been there before
{
    BeginWar(mission, crews, power);
    for (const size_t place : {0, 3}) M3PlayerTeam::Instance()->Enemies.at(place)->Health = 0;
}
static void BeginBoss(MissionController& mission, const Crews&, int) { mission.InitMission("Market_6", 0); }

INSTANTIATE_TEST_SUITE_P(All, Battles,
                         testing::Values(Kind{"Campaign", BeginBoss}, Kind{"Raid", BeginRaid}, Kind{"War", BeginWar},
                                         Kind{"LateWar", BeginLateWar}, Kind{"Titan", BeginTitan}, Kind{"Race", BeginRace}),
                         [](const auto& kind) { return kind.param.m_name; });
