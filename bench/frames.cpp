// What a frame of the running game costs: the quiet home screen, and a battle that plays itself. Once without drawing, and once drawn as
// ./play does it on this machine. SAVE=folder keeps a picture of what was drawn.
#include "app/GameManager.h"
#include "app/GameRun.h"
#include "battle/rules/M3Autoplay.h"
#include "engine/content/ProjectFolders.h"
#include "engine/picture/Picture.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <benchmark/benchmark.h>

using engine::ePicture, engine::Picture;

static std::unique_ptr<GameRun> GoHome(ePicture picture)
{
    auto game = std::make_unique<GameRun>(
        engine::WorldOptions{.content = "content", .builtContent = engine::BuiltContentFolder(), .picture = picture});
    if (!game->PlayUntil(&GameRun::IsAtHome)) throw std::runtime_error("there is no home screen");
    game->Play(2);
    return game;
}

static void Save(const std::string& name)
{
    const char* folder = std::getenv("SAVE");
    if (folder && Picture::Instance().IsReal()) Picture::Instance().Capture().Save(fmt::format("{}/{}.png", folder, name));
}

static void QuietHome(benchmark::State& state, ePicture picture, double frame)
{
    const auto game = GoHome(picture);
    for (auto _ : state) game->Step(frame);
    state.counters["calls"] = Picture::Instance().GetCounts().m_calls;
    Save("home");
}

static void StartMission()
{
    const RosterData& roster = *PlayerData::GetRoster();
    const std::string team = roster.GetAttackTeamId(RosterData::eAttackTeam::DEFAULT);
    MissionController& mission = *MissionController::Instance();
    mission.InitMission(MissionParams::Instance()->m_missions.front()->m_id, 0);
    mission.InitMissionTeam(team, roster.GetTeamHeroes(team), roster.GetTeamCars(team), roster.GetItemsForTeam(team));
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_START_MISSION");
}

static void Battle(benchmark::State& state, ePicture picture, double frame)
{
    const auto game = GoHome(picture);
    const auto isFighting = [] { return ZT::FEScreenManager::Instance()->IsScreenOnStack("Match3GridScreen"); };
    double longest = 0;
    for (auto _ : state) {
        if (!isFighting()) {
            state.PauseTiming();
            if (GameManager::Instance()->CurrentLevel() == GameManager::eLevel::MISSION)
                ZT::FEFlowController::Instance()->SendFlowEvent("ON_NEXT");
            game->PlayUntil(&GameRun::IsAtHome);
            StartMission();
            game->PlayUntil(isFighting);
            if (!M3Autoplay::Instance()->IsActive()) M3Autoplay::Instance()->Toggle();
            state.ResumeTiming();
        }
        const auto start = std::chrono::steady_clock::now();
        game->Step(frame);
        longest = std::max(longest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    state.counters["longest_ms"] = longest;
    state.counters["calls"] = Picture::Instance().GetCounts().m_calls;
    Save("battle");
}

BENCHMARK_CAPTURE(QuietHome, not_drawn, ePicture::None, 1 / 60.)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Battle, not_drawn, ePicture::None, 1 / 60.)->Unit(benchmark::kMicrosecond)->Iterations(1500);

// Others use the machine too: the best of several rounds tells most.
static void Drawn(benchmark::internal::Benchmark* bench)
{
    const auto best = [](const std::vector<double>& rounds) { return *std::ranges::min_element(rounds); };
    bench->Unit(benchmark::kMillisecond)->Iterations(300)->Repetitions(5)->ComputeStatistics("best", best);
    bench->MeasureProcessCPUTime()->UseRealTime()->ReportAggregatesOnly();
}
BENCHMARK_CAPTURE(QuietHome, drawn, ePicture::OffScreen, 1 / 30.)->Apply(Drawn);
BENCHMARK_CAPTURE(Battle, drawn, ePicture::OffScreen, 1 / 30.)->Apply(Drawn);

BENCHMARK_MAIN();
