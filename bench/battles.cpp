// Whole battles by autoplay, without a picture, each with a seed of its own.
#include "../tests/battle/Battle.h"
#include <benchmark/benchmark.h>

static const MissionEnemy GANG[]{{"DocksMob1_R", 100, 100, 900}, {"DocksMob2_G", 100, 100, 900}, {"DocksMob1_B", 100, 100, 900}};

static void WholeBattles(benchmark::State& state)
{
    uint64_t seed = 1000 * uint64_t(state.thread_index());
    int64_t turns = 0, errors = 0, lost = 0;
    double seconds = 0;
    for (auto _ : state) {
        Battle battle(++seed);
        battle.Start({GANG[0], GANG[1], GANG[2]});
        M3Autoplay::Instance()->Toggle();
        while (battle.m_mission->m_ends.empty() && battle.m_world.Time() < 1000) battle.Wait(1);
        turns += battle.Game().TotalTurns();
        errors += battle.Errors();
        lost += battle.m_mission->m_ends.empty() || battle.m_mission->m_ends[0].first != eMissionState::Won;
        seconds += battle.m_world.Time();
        if (battle.m_mission->m_ends.empty()) printf("seed %d never ends\n", int(seed));
    }
    const auto mean = benchmark::Counter::kAvgIterations;
    state.counters["turns"] = benchmark::Counter(double(turns), mean);
    state.counters["seconds"] = benchmark::Counter(seconds, mean);
    state.counters["lost"] = benchmark::Counter(double(lost), mean);
    state.counters["errors"] = double(errors);
    state.SetItemsProcessed(state.iterations());
}
BENCHMARK(WholeBattles)->Unit(benchmark::kMillisecond)->Threads(1)->Threads(4)->UseRealTime();

BENCHMARK_MAIN();
