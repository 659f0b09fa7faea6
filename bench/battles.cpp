// Whole battles by autoplay, without a picture, each with a seed of its own: first with a gang, then against other players, titans and in
// races.
#include "../tests/mission/Simulation.h"
#include <benchmark/benchmark.h>

static constexpr int MOST_TURNS = 300;
static const MissionEnemy GANG[]{{"DocksMob1_R", 100, 100, 900}, {"DocksMob2_G", 100, 100, 900}, {"DocksMob1_B", 100, 100, 900}};
static constexpr auto MEAN = benchmark::Counter::kAvgIterations;

// Each thread has a world of its own, and plays one battle after another in it.
static void WholeBattles(benchmark::State& state)
{
    Battle battle;
    uint64_t seed = 1'000'000 * uint64_t(state.thread_index());
    int64_t turns = 0, lost = 0;
    double seconds = 0;
    for (auto _ : state) {
        const double start = battle.m_world.Time();
        battle.Prepare(++seed);
        battle.Start({GANG[0], GANG[1], GANG[2]});
        M3Autoplay::Instance()->Toggle();
        while (battle.m_mission->m_ends.empty() && battle.Game().TotalTurns() < MOST_TURNS) battle.Wait(1);
        if (battle.m_mission->m_ends.empty()) fmt::print("seed {} never ends\n", seed);
        turns += battle.Game().TotalTurns();
        lost += battle.m_mission->m_ends.empty() || battle.m_mission->m_ends[0].first != eMissionState::Won;
        seconds += battle.m_world.Time() - start;
    }
    state.counters["turns"] = benchmark::Counter(double(turns), MEAN);
    state.counters["seconds"] = benchmark::Counter(seconds, MEAN);
    state.counters["lost"] = benchmark::Counter(double(lost), MEAN);
    state.counters["errors"] = double(battle.Errors());
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(WholeBattles)->Unit(benchmark::kMillisecond)->Threads(1)->Threads(8)->UseRealTime();

// Crews of all strengths, against rivals who are as strong as the argument says, in percent.
static void OtherBattles(benchmark::State& state, Rivals rivals)
{
    constexpr int WEAKEST = 800, STRONGEST = 3000;
    Simulation simulation;
    const Crews crews;
    uint64_t seed = 0;
    std::map<std::optional<eMissionState>, int64_t> ends;
    int64_t turns = 0, badBoards = 0;
    double damage = 0;
    for (auto _ : state) {
        simulation.m_battle.m_world.GetRandom().Seed(++seed);
        const int power = simulation.m_battle.m_world.GetRandom().Range(WEAKEST, STRONGEST);
        const auto result = simulation.Play(seed, crews.Make(power),
                                            [&](MissionController& mission) { rivals(mission, crews, power * int(state.range(0)) / 100); });
        ++ends[result.m_end];
        turns += result.m_turns;
        badBoards += result.m_badBoards;
        damage += double(simulation.m_battle.Game().GetTitanDamage()) / std::max(1, simulation.m_battle.Game().GetTitanStartHealth());
    }
    state.counters["turns"] = benchmark::Counter(double(turns), MEAN);
    state.counters["won"] = benchmark::Counter(double(ends[eMissionState::Won]), MEAN);
    state.counters["time_up"] = benchmark::Counter(double(ends[eMissionState::TimeUp]), MEAN);
    state.counters["damage"] = benchmark::Counter(damage, MEAN); // 1: all that the rivals had
    state.counters["endless"] = double(ends[std::nullopt]);
    state.counters["bad_boards"] = double(badBoards);
    state.counters["errors"] = double(simulation.m_battle.Errors());
}

#define OTHER_BATTLES(kind)                                                                                                                \
    BENCHMARK_CAPTURE(OtherBattles, kind, &Begin##kind)->Unit(benchmark::kMillisecond)->Iterations(300)->ArgName("rivals_%")
OTHER_BATTLES(Raid)->Arg(80)->Arg(100);
OTHER_BATTLES(War)->Arg(80)->Arg(100);
OTHER_BATTLES(Titan)->Arg(100);
OTHER_BATTLES(Race)->Arg(100);

BENCHMARK_MAIN();
