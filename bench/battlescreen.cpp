// What a battle with its screen costs a frame, without drawing it: while the player thinks, and while a chain of matches runs.
#include "../tests/mission/BattleScreen.h"
#include "battle/rules/M3Autoplay.h"
#include "CountedAllocations.h"
#include <benchmark/benchmark.h>

static void ShowFight(BattleScreen& battle)
{
    const MissionEnemy enemy{"DocksMob1_G", 0, 100, 100000};
    battle.Show({enemy, enemy, enemy, enemy, enemy}, "front_5");
}

static void Measure(benchmark::State& state, BattleScreen& battle)
{
    g_allocations = 0;
    for (auto _ : state) battle.m_world.Step(1 / 60.);
    state.counters["allocations"] = benchmark::Counter(double(g_allocations), benchmark::Counter::kAvgIterations);
}

static void PlayerThinks(benchmark::State& state)
{
    BattleScreen battle;
    ShowFight(battle);
    battle.Board().HintsEnabled = false;
    battle.Wait(2);
    Measure(state, battle);
}
BENCHMARK(PlayerThinks)->Unit(benchmark::kMicrosecond);

static void ChainsRun(benchmark::State& state)
{
    BattleScreen battle;
    ShowFight(battle);
    M3Autoplay::Instance()->Toggle();
    battle.Wait(20); // until all pools are warm
    Measure(state, battle);
}
BENCHMARK(ChainsRun)->Unit(benchmark::kMicrosecond)->Iterations(3000);

BENCHMARK_MAIN();
