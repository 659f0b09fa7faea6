// What a frame of the running game costs without its drawing: the quiet home screen, and a battle that plays itself.
#include "app/GameManager.h"
#include "app/GameRun.h"
#include "battle/rules/M3Autoplay.h"
#include "engine/content/ProjectFolders.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <benchmark/benchmark.h>

static constexpr double FRAME = 1 / 60.;

static std::unique_ptr<GameRun> GoHome()
{
    auto game = std::make_unique<GameRun>(engine::WorldOptions{.content = "content", .builtContent = engine::BuiltContentFolder()});
    if (!game->PlayUntil(&GameRun::IsAtHome)) throw std::runtime_error("there is no home screen");
    game->Play(2);
    return game;
}

static void QuietHome(benchmark::State& state)
{
    const auto game = GoHome();
    for (auto _ : state) game->Step(FRAME);
}
BENCHMARK(QuietHome)->Unit(benchmark::kMicrosecond);

static void StartMission()
{
    const RosterData& roster = *PlayerData::GetRoster();
    const std::string team = roster.GetAttackTeamId(RosterData::eAttackTeam::DEFAULT);
    MissionController& mission = *MissionController::Instance();
    mission.InitMission(MissionParams::Instance()->m_missions.front()->m_id, 0);
    mission.InitMissionTeam(team, roster.GetTeamHeroes(team), roster.GetTeamCars(team), roster.GetItemsForTeam(team));
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_START_MISSION");
}

static void Battle(benchmark::State& state)
{
    const auto game = GoHome();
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
        game->Step(FRAME);
        longest = std::max(longest, std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count());
    }
    state.counters["longest_ms"] = longest;
}
BENCHMARK(Battle)->Unit(benchmark::kMicrosecond)->Iterations(1500);

BENCHMARK_MAIN();
