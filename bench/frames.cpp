// What a frame of the running game costs: the quiet home screen, and a battle that plays itself. Once without drawing, and once drawn as
// ./play does it on this machine. SAVE=folder keeps a picture of what was drawn.
#include "app/GameManager.h"
#include "app/GameRun.h"
#include "battle/rules/M3Autoplay.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/Json.h"
#include "engine/picture/Picture.h"
#include "engine/ui/pointer/Pointer.h"
#include "engine/ui/widgets/ScrollView.h"
#include "FirstMission.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/heroes/HeroParams.h"
#include "server/ServerTime.h"
#include "server/ServerTransactionController.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <benchmark/benchmark.h>

using engine::ePicture, engine::Picture, engine::Value;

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
            StartFirstMission();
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

static double ProcessorTime() // of this thread, in milliseconds: others use the machine too
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// The crew's list runs up and down through 300 heroes.
static void LongRoster(benchmark::State& state)
{
    constexpr int MANY = 300;
    constexpr float FAST = 6000; // units a second
    const auto game = GoHome(ePicture::None);
    const auto& kinds = HeroParams::Instance()->m_heroes;
    const engine::Value heroes = engine::Value::NewObject(MANY);
    for (int i = 0; i < MANY; ++i)
        heroes.Set(fmt::format("h{}", i), engine::Value::NewObject({{"d", kinds[size_t(i) % kinds.size()]->m_id}, {"x", i}}));
    const engine::Value roster = engine::Value::NewObject(
        {{"capacity", MANY}, {"heroes", heroes}, {"cars", engine::Value::NewObject()}, {"teams", engine::Value::NewObject()}});
    ServerTransactionController::Instance()->ProcessClientCommand("setRoster", engine::WriteJson(roster), nullptr);
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_ROSTER");
    game->PlayUntil([] { return ZT::FEScreenManager::Instance()->IsAtScreen("RosterScreen"); });
    game->Play(2);
    engine::ScrollView& list =
        *ZT::FEScreenManager::Instance()->FindLayer("RosterLayer")->Owner().Find("Heroes/List")->Get<engine::ScrollView>();
    double longest = 0;
    int frames = 0;
    for (auto _ : state) {
        list.SetVelocity({0, frames++ / 200 % 2 ? -FAST : FAST});
        const double start = ProcessorTime();
        game->Step(1 / 60.);
        longest = std::max(longest, ProcessorTime() - start);
    }
    state.counters["longest_ms"] = longest;
}
BENCHMARK(LongRoster)->Unit(benchmark::kMicrosecond)->Iterations(2000);

// The map of a war with 30 players a side, dragged about and zoomed all the time, while one of them after the other is attacked.
static void WarMap(benchmark::State& state, ePicture picture, double frame)
{
    constexpr int PLAYERS = 30;
    const auto game = GoHome(picture);
    const auto push = [](const char* command, const Value& data) {
        ServerTransactionController::Instance()->ProcessClientCommand(command, engine::WriteJson(data), nullptr);
    };
    const auto& kinds = HeroParams::Instance()->m_heroes;
    const auto fighter = [&](int clan, int place, int attacker) {
        const Value team = Value::NewList();
        for (int i = 0; i < 5; ++i)
            team.Add(Value::NewObject({{"i", fmt::format("{}", i)},
                                       {"d", kinds[size_t(place + i) % kinds.size()]->m_id},
                                       {"max_health", 900},
                                       {"max_points", 30}}));
        return Value::NewObject({{"player_id", clan * 100 + place},
                                 {"clan_id", clan},
                                 {"n", fmt::format("Player {}", place)},
                                 {"attacker", attacker},
                                 {"state_ts", attacker ? int(ServerTime::GetCurrentTimeInSeconds()) + 600 : 0},
                                 {"team", team}});
    };
    const auto side = [&](int clan) {
        const Value players = Value::NewList();
        for (int place = 0; place < PLAYERS; ++place) players.Add(fighter(clan, place, 0));
        return Value::NewObject(
            {{"clan_id", clan}, {"name", "The Kerbs"}, {"start_ts", ServerTime::GetCurrentTimeInSeconds() - 3600}, {"players", players}});
    };
    push("setWarData", Value::NewObject({{"state", "ACTIVE"}, {"clan", side(4)}, {"opponent_clan", side(5)}}));
    ZT::FEFlowController::Instance()->SetState("WarMap");
    game->PlayUntil([] { return ZT::FEScreenManager::Instance()->IsAtScreen("ClanWarScreen"); });
    game->Play(4);

    engine::Pointer finger;
    const engine::Vector2 middle = engine::Pointer::PlaceOf(ZT::FEScreenManager::Instance()->FindLayer("ClanWarLayer")->Owner());
    int frames = 0;
    const auto drag = [&] {
        if (frames % 60 == 0) push("updateWarPlayer", fighter(5, frames / 60 % PLAYERS, 401));
        const float angle = float(frames) / 8;
        const engine::Vector2 place = middle + engine::Vector2{std::cos(angle), std::sin(angle)} * 150;
        frames % 40 == 0 ? finger.Press(place) : frames % 40 == 39 ? finger.Release() : finger.MoveTo(place);
        if (frames % 4 == 0) engine::Pointer().Scroll(middle, {0, frames / 60 % 2 ? -1.f : 1.f});
        game->Step(frame);
        ++frames;
    };
    while (frames < 240) drag(); // the ground's pictures are drawn once for each zoom
    for (auto _ : state) drag();
    state.counters["calls"] = Picture::Instance().GetCounts().m_calls;
    Save("war-map");
}
BENCHMARK_CAPTURE(WarMap, not_drawn, ePicture::None, 1 / 60.)->Unit(benchmark::kMicrosecond)->Iterations(1200);

BENCHMARK_CAPTURE(QuietHome, not_drawn, ePicture::None, 1 / 60.)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Battle, not_drawn, ePicture::None, 1 / 60.)->Unit(benchmark::kMicrosecond)->Iterations(1500);

// Others use the machine too: the best of several rounds tells most.
static void Drawn(benchmark::internal::Benchmark* bench)
{
    const auto best = [](const std::vector<double>& rounds) { return *std::ranges::min_element(rounds); };
    bench->Unit(benchmark::kMillisecond)->Iterations(300)->Repetitions(5)->ComputeStatistics("best", best);
    bench->MeasureProcessCPUTime()->UseRealTime()->ReportAggregatesOnly();
}
BENCHMARK_CAPTURE(WarMap, drawn, ePicture::OffScreen, 1 / 30.)->Apply(Drawn);
BENCHMARK_CAPTURE(QuietHome, drawn, ePicture::OffScreen, 1 / 30.)->Apply(Drawn);
BENCHMARK_CAPTURE(Battle, drawn, ePicture::OffScreen, 1 / 30.)->Apply(Drawn);

BENCHMARK_MAIN();
