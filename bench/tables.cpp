// Reading all design tables when the game starts, which must take less than 100 ms: as they were built, and from the device's cache.
#include "engine/content/ProjectFolders.h"
#include "engine/core/World.h"
#include "engine/storage/PlayerFolder.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/TableHooks.h"
#include <benchmark/benchmark.h>

using engine::World;

// Times nothing but the loading of the tables, in a new world for each pass. It must be called
// with the timer paused and returns with it paused: the world is built before the timer resumes,
// and the checks and the world's end come after it stops. The two benchmarks differ in the player
// folder: one names none, the other hands the same one to all passes.
static void ReadTables(benchmark::State& state, const engine::WorldOptions& options)
{
    World world(options);
    TableHooks::Current().m_registerResponse = [](auto&, auto) {};
    state.ResumeTiming();
    world.Instantiate("GameParams");
    world.Step(0.01);
    state.PauseTiming();
    // Tables without a version, or an error in the log, make the run a failure instead of a good
    // time.
    if (MissionParams::Instance()->GetGameDataVersion() <= 0 || world.GetLog().Count(engine::eLog::Error))
        state.SkipWithError("tables failed");
}

static void FirstStart(benchmark::State& state)
{
    for (auto _ : state) {
        state.PauseTiming();
        ReadTables(state, {.content = "content", .builtContent = engine::BuiltContentFolder()});
        state.ResumeTiming();
    }
}
BENCHMARK(FirstStart)->Unit(benchmark::kMillisecond);

static void LaterStart(benchmark::State& state)
{
    // Made before the player folder is asked for, and alive until the last pass is over.
    World player;
    const engine::WorldOptions options{
        .content = "content", .builtContent = engine::BuiltContentFolder(), .playerFolder = engine::PlayerFolder()};
    for (auto _ : state) {
        state.PauseTiming();
        ReadTables(state, options);
        state.ResumeTiming();
    }
}
BENCHMARK(LaterStart)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
