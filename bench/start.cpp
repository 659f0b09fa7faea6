// How long a new player's game takes from its start to the home screen, and what of it: each frame that takes long, with the time of the
// clock, of its own thread and of all threads, and the scenes that are loaded by then.
//
//     bench_start [milliseconds from which on a frame is told]
#include "app/boot/LoadTimeTracker.h"
#include "app/GameRun.h"
#include "engine/device/Machine.h"
#include "engine/device/OwnMemory.h"
#include <ctime>
#include <fmt/format.h>

struct Times {
    double m_clock, m_own, m_all; // milliseconds

    static Times Now() { return {Read(CLOCK_MONOTONIC), Read(CLOCK_THREAD_CPUTIME_ID), Read(CLOCK_PROCESS_CPUTIME_ID)}; }
    Times operator-(const Times& other) const { return {m_clock - other.m_clock, m_own - other.m_own, m_all - other.m_all}; }

private:
    static double Read(clockid_t clock)
    {
        timespec time{};
        clock_gettime(clock, &time);
        return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
    }
};

static void Tell(const Times& at, const Times& took, std::string_view what)
{
    fmt::print("{:8.0f}{:8.1f}{:8.1f}{:8.1f}  {}\n", at.m_clock, took.m_clock, took.m_own, took.m_all, what);
}

int main(int count, char** words)
{
    const double shortest = count > 1 ? std::atof(words[1]) : 5;
    engine::TakeMemoryInLargePages();
    const Times start = Times::Now();
    fmt::print("{:>8}{:>8}{:>8}{:>8}\n", "ms", "clock", "own", "all");
    engine::WorldOptions options = GameRun::UsualWorld();
    options.playerFolder.clear(); // a passing one
    options.picture = engine::ePicture::OffScreen;
    GameRun game(options);
    Times last = Times::Now();
    Tell(last - start, last - start, "the picture and the server");
    const bool isHome = game.PlayUntil([&] {
        const Times now = Times::Now(), took = now - last;
        std::string scenes;
        for (const auto& scene : game.GetWorld().Scenes()) scenes += " " + scene->Name();
        if (took.m_clock >= shortest) Tell(now - start, took, fmt::format("step {}{}", LoadTimeTracker::StepsSoFar(), scenes));
        last = now;
        return GameRun::IsAtHome();
    });
    Tell(Times::Now() - start, Times::Now() - start, isHome ? "home" : "home was not reached");
    fmt::print("{} MB\n", engine::Machine::Current().UsedMemory() >> 20);
    return isHome ? 0 : 1;
}
