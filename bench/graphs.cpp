// What state machines cost: a thousand that wait in a frame, and starting them.
#include "engine/core/Type.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include <benchmark/benchmark.h>
#include <filesystem>
#include <fstream>

using namespace engine;

static constexpr int GRAPHS = 1000;

static std::string WriteGraphs()
{
    const std::string folder = std::filesystem::temp_directory_path().string() + "/sevenlanes-bench-graphs";
    std::filesystem::create_directories(folder + "/graphs");
    auto write = [&](const char* name, const char* start) {
        std::ofstream(folder + "/graphs/" + name + ".xml") << R"(<graph start="A"><variable name="state" type="string"/>)" << start
                                                           << R"(<state name="B"><on event="X" to="A"/></state></graph>)";
    };
    write("Event", R"(<state name="A"><SetActive/><on event="X" to="B"/></state>)");
    write("Time", R"(<state name="A"><Wait seconds="100000"/><on event="X" to="B"/></state>)");
    write("Watch", R"(<state name="A"><Compare value="$state" with="ON" equal="X" every_frame="true"/><on event="X" to="B"/></state>)");
    return folder;
}

static std::vector<Graph*> Start(World& world, const char* name)
{
    std::vector<Graph*> graphs;
    for (int i = 0; i < GRAPHS; ++i) {
        SceneObject& object = world.Create("object", nullptr, false);
        graphs.push_back(&object.Add<Graph>());
        Type::Of<Graph>().FindField("graph")->m_read(graphs.back(), name, {});
        object.SetActive(true);
    }
    world.Step(0.01);
    return graphs;
}

static void Waiting(benchmark::State& state, const char* name)
{
    World world({.content = WriteGraphs()});
    if (*name) Start(world, name);
    for (auto _ : state) world.Step(0.001);
}
BENCHMARK_CAPTURE(Waiting, none_there, "")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Waiting, for_an_event, "Event")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Waiting, for_a_time, "Time")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Waiting, for_a_variable, "Watch")->Unit(benchmark::kMicrosecond);

static void Starting(benchmark::State& state)
{
    for (auto _ : state) {
        World world({.content = WriteGraphs()});
        Start(world, "Time");
    }
}
BENCHMARK(Starting)->Unit(benchmark::kMillisecond);

static void Events(benchmark::State& state)
{
    World world({.content = WriteGraphs()});
    const std::vector<Graph*> graphs = Start(world, "Event");
    for (auto _ : state)
        for (Graph* graph : graphs) graph->SendEvent("X");
}
BENCHMARK(Events)->Unit(benchmark::kMicrosecond);

BENCHMARK_MAIN();
