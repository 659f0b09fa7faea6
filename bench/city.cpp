// What it costs to work out what the people of the city did since the player last looked: a refresh may take 50 ms, whatever he missed.
#include "localserver/city/City.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/Json.h"
#include "engine/core/World.h"
#include "engine/storage/Files.h"
#include <benchmark/benchmark.h>

static constexpr double MONDAY = 1'767'571'200;

static void LookAfterHours(benchmark::State& state)
{
    engine::World world({.content = "content", .builtContent = engine::BuiltContentFolder()});
    world.Instantiate("GameParams");
    world.Step(0);
    const City::Book book{.people = engine::ReadJson(engine::ReadFile(engine::ProjectFolder() + "/content/tables/server/people.json")),
                          .text = [](const std::string& key) { return key; },
                          .everybody = "city"};
    const engine::Value before = City::NewState(5, book, MONDAY);
    for (auto _ : state) {
        City city(book, before.Copy());
        city.Meet({.id = 1, .name = "Mila"});
        city.Join(20, 1);
        city.LiveUntil(MONDAY + double(state.range(0)) * 3600);
        benchmark::DoNotOptimize(city.TakeNews());
    }
}
BENCHMARK(LookAfterHours)->Arg(0)->Arg(24)->Arg(24 * 7)->Arg(24 * 365)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
