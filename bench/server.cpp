// How fast requests go through the whole road: queue, JSON, signature, HTTP on this machine, pushed commands, callback.
#include "../tests/engine/net/LoopbackServer.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/World.h"
#include "engine/net/HttpClient.h"
#include "engine/storage/Settings.h"
#include "server/GenericServerTransactionLogic.h"
#include "server/ServerTransactionController.h"
#include <benchmark/benchmark.h>

using engine::ServerAnswer, engine::ServerAsked, engine::World;

// Times requests one after the other, from their making to their callback, against an HTTP server
// on this machine. Answer plays the server's part: a ping gets a status, and whatever else is
// asked gets two commands and two headers. Each pass submits one request and steps the world until
// its callback has set a flag.
static ServerAnswer Answer(const ServerAsked& asked)
{
    if (asked.target == "/ping") return {.body = R"({"status":"OK","api":1,"sts":1800000000})"};
    return {.body = R"([{"ID":"updatePlayerResources","data":"{\"cash\":1200,\"update\":true}"},{"ID":"collectFarm","data":"{}"}])",
            .headers = {{"ZT-SetServerTime", "1800000000"}, {"ZT-ExecuteTime", "1"}}};
}

static void StepUntil(World& world, const bool& isReached)
{
    constexpr double FRAME = 0.001, PATIENCE = 1;
    while (!isReached) {
        world.Step(FRAME);
        // Asked again after the step, so that no pass waits for the network once its own answer
        // has come.
        if (!isReached) engine::HttpClient::Current().Wait(PATIENCE);
    }
}

static void Requests(benchmark::State& state)
{
    engine::LoopbackServer server(Answer);
    World world({.content = engine::ProjectFolder() + "/content"});
    engine::Settings::Current().Set("server_host", server.Url("http"));
    engine::Settings::Current().Set("app_secret", "secret");
    world.Instantiate("Server");
    for (auto _ : state) {
        bool isAnswered = false;
        const auto request = std::make_shared<GenericServerTransactionLogic>("collectFarm");
        request->AddData("collect_amount", 200);
        // The callback holds a reference to a local flag, which works because the pass doesn't go
        // on before the flag is set.
        request->Submit([&](TransactionLogic&) { isAnswered = true; });
        StepUntil(world, isAnswered);
    }
    state.SetItemsProcessed(state.iterations());
}
// By the clock on the wall, since time spent waiting for the server uses no processor time here.
BENCHMARK(Requests)->UseRealTime();

BENCHMARK_MAIN();
