// What moving things costs a frame: timelines and clips that play, and players that idle. Run from the project's folder.
#include "engine/core/World.h"
#include "engine/motion/ClipPlayer.h"
#include "engine/motion/TimelinePlayer.h"
#include <benchmark/benchmark.h>

using namespace engine;

static SceneObject& MakeCar(World& world)
{
    SceneObject& car = world.Create("Car");
    world.Create("Body", &car);
    return car;
}

static void PlayingTimelines(benchmark::State& state)
{
    World world({.content = "bench/content"});
    for (int i = 0; i < state.range(0); ++i) {
        TimelinePlayer& player = MakeCar(world).Add<TimelinePlayer>();
        player.SetTimeline(Assets::Load<Timeline>("attack"));
        player.Play();
    }
    for (auto _ : state) world.Step(1 / 60.0);
}
BENCHMARK(PlayingTimelines)->Arg(200)->Unit(benchmark::kMicrosecond);

static void ClipPlayers(benchmark::State& state)
{
    World world({.content = "bench/content"});
    for (int i = 0; i < 1000; ++i) {
        ClipPlayer& player = MakeCar(world).Add<ClipPlayer>();
        player.AddClip(Assets::Load<Clip>("lunge"));
        if (i < state.range(0)) player.Play("lunge");
    }
    for (auto _ : state) world.Step(1 / 60.0);
}
BENCHMARK(ClipPlayers)->ArgName("playing")->Arg(0)->Arg(200)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
