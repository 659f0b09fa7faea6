// What the engine's core costs: updates, copies of templates, sleeping tasks, singletons.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include <benchmark/benchmark.h>

using namespace engine;

class Adder : public Component {
public:
    int m_sum = 0;
    void Update() override { ++m_sum; }
};

static void Updates(benchmark::State& state)
{
    World world;
    for (int i = 0; i < state.range(0); ++i) world.Create("o").Add<Adder>();
    world.Step(0.01);
    for (auto _ : state) world.Step(0.01);
    state.counters["frames/s"] = benchmark::Counter(double(state.iterations()), benchmark::Counter::kIsRate);
}
BENCHMARK(Updates)->Arg(100000)->Unit(benchmark::kMillisecond);

static void TemplateCopies(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        auto world = std::make_unique<World>();
        SceneObject& original = world->Create("car", nullptr, false);
        for (int i = 1; i < 20; ++i) world->Create("part", &original).Add<Adder>();
        state.ResumeTiming();
        for (int i = 0; i < state.range(0); ++i) world->Instantiate(original).SetActive(true);
        state.PauseTiming();
        world.reset();
        state.ResumeTiming();
    }
}
BENCHMARK(TemplateCopies)->Arg(1000)->Unit(benchmark::kMillisecond);

class Sleeper : public Component {
public:
    Task Sleep() { co_await Seconds(1e9); }
};

static void SleepingTasks(benchmark::State& state)
{
    World world;
    Sleeper& sleeper = world.Create("o").Add<Sleeper>();
    for (int i = 0; i < state.range(0); ++i) sleeper.StartTask(sleeper.Sleep());
    for (auto _ : state) world.Step(0.01);
}
BENCHMARK(SleepingTasks)->Arg(0)->Arg(10000)->Unit(benchmark::kMicrosecond);

static const WorldLocal<Ref<Adder>> g_instance;

static void SingletonLookUp(benchmark::State& state)
{
    World world;
    *g_instance = &world.Create("o").Add<Adder>();
    for (auto _ : state) benchmark::DoNotOptimize(g_instance->Get());
}
BENCHMARK(SingletonLookUp);

BENCHMARK_MAIN();
