// What the frames of a battle cost in the whole game, from the first swap of its first battle on: processor time of the game's own thread and
// allocations. A driver that draws nothing stands for the graphics card.
//
//     bench_battlescreen [battles] [runs]
//
// A busy machine makes single frames look long. So the same battles are played several times, and each frame counts with its best time.
#include "../tests/battle/CountedAllocations.h"
#include "app/GameRun.h"
#include "battle/board/Match3Controller.h"
#include "battle/rules/M3Autoplay.h"
#include "battle/rules/M3Game.h"
#include "engine/content/ProjectFolders.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/hud/Match3HUD.h"
#include "mission/MissionController.h"
#include "player/roster/RosterData.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <ctime>
#include <fmt/format.h>

enum ePart { Thinking, Chain, WaveChange, NUM_PARTS };
static constexpr std::array PART_NAMES{"player thinks", "chains, attacks", "wave changes"};

struct Frame {
    ePart m_part;
    double m_seconds;
    size_t m_allocations;
};
using Frames = std::vector<Frame>;

static double ThreadSeconds()
{
    timespec time{};
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) * 1e-9;
}

static bool IsOnStack(const char* screen) { return ZT::FEScreenManager::Instance()->IsScreenOnStack(screen); }

static bool IsReady()
{
    return IsOnStack("Match3GridScreen") && MissionController::Instance()->IsStageReady() && Match3HUD::Instance() &&
           Match3HUD::Instance()->IsHudReady();
}

// A wave changes until the next one can be attacked.
static ePart NextPart(ePart part, int stage)
{
    const M3Game& game = *M3Game::Instance();
    if (!IsReady() || game.IsStageFinished() || MissionController::Instance()->GetCurrentStageIndex() != stage) return WaveChange;
    if (!M3Autoplay::CanMove()) return part == WaveChange ? WaveChange : Chain;
    return Match3Controller::Instance()->IsBusy() ? Chain : Thinking;
}

static void StartMission()
{
    const RosterData& roster = *PlayerData::GetRoster();
    const std::string team = roster.GetAttackTeamId(RosterData::eAttackTeam::DEFAULT);
    MissionController& mission = *MissionController::Instance();
    // The first draw with five enemies in the first wave, the same in every run.
    uint64_t seed = 0;
    do {
        engine::World::Current().GetRandom().Seed(++seed);
        mission.InitMission(MissionParams::Instance()->m_missions[0]->m_id, 0);
    } while (mission.GetNumEnemiesInStage(0) < 5);
    mission.IntroCutscene.clear(); // nobody would listen
    mission.InitMissionTeam(team, roster.GetTeamHeroes(team), roster.GetTeamCars(team), roster.GetItemsForTeam(team));
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_START_MISSION");
}

static Frames Fight(GameRun& game)
{
    Frames frames;
    game.GetWorld().GetRandom().Seed(1);
    if (!M3Autoplay::Instance()->IsActive()) M3Autoplay::Instance()->Toggle();
    ePart part = Thinking;
    while (MissionController::Instance()->GetState() == eMissionState::Active) {
        const size_t allocations = g_allocations;
        const int stage = MissionController::Instance()->GetCurrentStageIndex();
        const double begin = ThreadSeconds();
        game.Step(1 / 60.);
        const double seconds = ThreadSeconds() - begin;
        const ePart next = NextPart(part, stage);
        frames.push_back({std::max(part, next), seconds, g_allocations - allocations}); // what ends a chain belongs to it
        part = next;
    }
    return frames;
}

// The frames of each battle; none when one couldn't be played.
static std::vector<Frames> Play(size_t battles)
{
    engine::WorldOptions options{.content = "content", .builtContent = engine::BuiltContentFolder()};
    options.picture = engine::ePicture::OffScreen;
    GameRun game(options);
    if (!game.PlayUntil(&GameRun::IsAtHome)) return {};
    std::vector<Frames> played;
    while (played.size() < battles) {
        StartMission();
        if (!game.PlayUntil(&IsReady)) return {};
        played.push_back(Fight(game));
        if (!game.PlayUntil([] { return IsOnStack("ResultsScreen"); })) return {};
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_NEXT");
        game.Play(5);
    }
    return played;
}

static void KeepBest(Frames& best, const Frames& again)
{
    if (best.size() != again.size()) return fmt::print("A battle of {} frames took {} in another run\n", best.size(), again.size());
    for (size_t i = 0; i < best.size(); ++i) {
        best[i].m_seconds = std::min(best[i].m_seconds, again[i].m_seconds);
        best[i].m_allocations = std::min(best[i].m_allocations, again[i].m_allocations);
    }
}

static void Print(const Frames& frames)
{
    for (size_t part = 0; part < NUM_PARTS; ++part) {
        size_t count = 0, allocations = 0, quiet = 0;
        double sum = 0, longest = 0;
        for (const Frame& frame : frames) {
            if (frame.m_part != ePart(part)) continue;
            ++count;
            allocations += frame.m_allocations;
            quiet += frame.m_allocations == 0;
            sum += frame.m_seconds;
            longest = std::max(longest, frame.m_seconds);
        }
        if (count == 0) continue;
        const auto share = [count](auto value) { return double(value) / double(count); };
        fmt::print("{:18}{:8}{:11.2f}{:11.2f}{:13.2f}{:9.1f} %\n", PART_NAMES[part], count, share(sum) * 1000, longest * 1000,
                   share(allocations), share(quiet) * 100);
    }
}

int main(int argc, char** argv)
{
    setenv("GALLIUM_NOOP", "1", 1);
    const size_t battles = argc > 1 ? size_t(atoi(argv[1])) : 2;
    const int runs = argc > 2 ? atoi(argv[2]) : 5;
    std::vector<Frames> best = Play(battles);
    for (int run = 1; run < runs; ++run) {
        const std::vector<Frames> again = Play(battles);
        for (size_t i = 0; i < std::min(best.size(), again.size()); ++i) KeepBest(best[i], again[i]);
    }
    for (size_t i = 0; i < best.size(); ++i) {
        fmt::print("\nBattle {:<11}{:>8}{:>11}{:>11}{:>13}{:>11}\n", i + 1, "frames", "mean ms", "longest", "allocations", "without");
        Print(best[i]);
    }
    return best.empty();
}
