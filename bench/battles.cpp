// Whole battles by autoplay, without a picture, each with a seed of its own.
#include "../tests/battle/Battle.h"
#include <benchmark/benchmark.h>

static constexpr int MOST_TURNS = 300;
static const MissionEnemy GANG[]{{"DocksMob1_R", 100, 100, 900}, {"DocksMob2_G", 100, 100, 900}, {"DocksMob1_B", 100, 100, 900}};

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
    const auto mean = benchmark::Counter::kAvgIterations;
    state.counters["turns"] = benchmark::Counter(double(turns), mean);
    state.counters["seconds"] = benchmark::Counter(seconds, mean);
    state.counters["lost"] = benchmark::Counter(double(lost), mean);
    state.counters["errors"] = double(battle.Errors());
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(WholeBattles)->Unit(benchmark::kMillisecond)->Threads(1)->Threads(8)->UseRealTime();

BENCHMARK_MAIN();
