// What the game in its window costs this machine, screen by screen: processor time of all threads for a frame and for a second, and the
// longest frame of the game's own thread on the way there. A software driver is part of it. Without a display it draws off screen.
//
//     bench_window [seconds for each screen]
#include "../tests/play/PlayedGame.h"
#include "battle/rules/M3Autoplay.h"
#include "engine/device/Machine.h"
#include "engine/device/OwnMemory.h"
#include "engine/input/InputSource.h"
#include "engine/picture/Picture.h"
#include "ui/screens/FEScreenManager.h"
#include <ctime>
#include <fmt/format.h>

using engine::ePicture, engine::Machine, engine::Picture;
using RealClock = std::chrono::steady_clock;

// Plays the game in real time from its start to the results of a battle and prints a row of costs
// for each screen. Tour holds the game: GoHome waits for the home screen, Go presses its way to
// the next one, Fight lets the autoplay move, and Measure takes the numbers. A hook at the start
// of each frame notes the longest one. The order of calls in main matters, since each way of
// buttons starts where the one before it ended; a button that can't be pressed ends the run.
static double Milliseconds(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

static double Since(RealClock::time_point start) { return std::chrono::duration<double>(RealClock::now() - start).count(); }

class Tour {
public:
    explicit Tour(double seconds)
        : m_seconds(seconds), m_game({}, std::getenv("DISPLAY") ? ePicture::Window : ePicture::OffScreen),
          m_isWithWindow(Picture::Instance().Window())
    {
        m_game.GetWorld().AddToFrame(engine::ePhase::Begin, [this] { NoteFrame(); });
    }

    // As the player's machine starts it: all in real time.
    void GoHome()
    {
        while (!GameRun::IsAtHome()) Step();
        fmt::print("home after {:.2f} s, with {} MB\n", Since(m_start), UsedMegabytes());
        fmt::print("{:12}{:>12}{:>12}{:>12}{:>16}{:>8}\n", "", "frames/s", "ms a frame", "% of a core", "longest ms", "MB");
        m_game.Play(2);
        Measure("home");
    }

    // An empty way is allowed and measures the screen that is already there, as for the results.
    void Go(const char* name, std::initializer_list<const char*> way)
    {
        Start();
        for (const char* button : way)
            if (!m_game.Press(button)) throw std::runtime_error(fmt::format("{} can't be pressed at {}", button, m_game.Where()));
        m_game.Settle();
        m_game.Play(2); // what comes in has come
        Measure(name);
    }

    void Fight(const char* name)
    {
        Start();
        // The autoplay is asked for first because there may be none until the battle has come.
        m_game.PlayUntil([] { return M3Autoplay::Instance() && M3Autoplay::CanMove(); });
        // Toggle flips the state, so it is called only when the autoplay is off.
        if (!M3Autoplay::Instance()->IsActive()) M3Autoplay::Instance()->Toggle();
        Measure(name);
        while (!ZT::FEScreenManager::Instance()->IsScreenOnStack("ResultsScreen")) m_game.Step(0.1);
        M3Autoplay::Instance()->Toggle();
    }

private:
    // Forgets the longest frame and starts the current one now, so that what was spent since the
    // last frame, such as on saving a picture, isn't taken for a long frame.
    void Start()
    {
        m_longest = 0;
        m_frameStart = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
    }

    static int UsedMegabytes() { return int(Machine::Current().UsedMemory() >> 20); }

    void Step()
    {
        if (m_isWithWindow) engine::InputSource::Poll();
        const auto now = RealClock::now();
        // Hands the game the real time since the last call and keeps the new moment in the same
        // go.
        m_game.Step(std::chrono::duration<double>(now - std::exchange(m_last, now)).count());
    }

    // Runs as a frame begins, so it measures from one beginning to the next, whatever the thread
    // did in between. Time spent waiting doesn't count, as this is the thread's processor time.
    void NoteFrame()
    {
        const double now = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        m_longest = std::max(m_longest, now - std::exchange(m_frameStart, now));
    }

    void Measure(const char* name)
    {
        // Copied before anything else, since the frames below go on raising the member, and the
        // column is about the way to this screen.
        const double longest = m_longest;
        // Steps that went straight to the game didn't touch m_last. Without this the first step
        // here would be given all the time since then.
        m_last = RealClock::now();
        // Half a second that isn't counted, before the measured stretch begins.
        for (const auto start = RealClock::now(); Since(start) < 0.5;) Step();
        const auto start = RealClock::now();
        const double before = Milliseconds(CLOCK_PROCESS_CPUTIME_ID);
        int frames = 0;
        for (; Since(start) < m_seconds; ++frames) Step();
        // Taken again, because the last frame ends a little after the wanted time.
        const double spent = Milliseconds(CLOCK_PROCESS_CPUTIME_ID) - before, seconds = Since(start);
        // A core that is busy all the time spends 1000 ms a second, so dividing by 10 gives
        // percent: 500 ms spent in 2 s are 25 %. Several threads together can go above 100.
        fmt::print("{:12}{:12.1f}{:12.2f}{:12.1f}{:16.1f}{:8}\n", name, frames / seconds, spent / frames, spent / seconds / 10, longest,
                   UsedMegabytes());
        std::fflush(stdout);
        if (const char* folder = std::getenv("SAVE")) Picture::Instance().Capture().Save(fmt::format("{}/{}.png", folder, name));
    }

    const double m_seconds;
    // Stands before m_game, so the time until home includes the making of the game.
    const RealClock::time_point m_start = RealClock::now();
    RealClock::time_point m_last = m_start;
    double m_frameStart = Milliseconds(CLOCK_THREAD_CPUTIME_ID), m_longest = 0;
    PlayedGame m_game;
    // Must stay below m_game: members are initialised in this order, and the picture is asked for
    // its window after the game was made.
    const bool m_isWithWindow;
};

int main(int count, char** words)
try {
    engine::TakeMemoryInLargePages(); // as the game does
    Tour tour(count > 1 ? std::atof(words[1]) : 4);
    tour.GoHome();
    tour.Go("settings", {"More", "Settings"});
    tour.Go("shop", {"SettingsScreen/Back", "Shop"});
    tour.Go("crew", {"ShopScreen/Bar/Back", "Crew"});
    tour.Go("hero card", {"Heroes/List/Tiles/0"});
    tour.Go("map", {"HeroCardLayer/Bar/Back", "RosterLayer/Bar/Back", "Campaign"});
    tour.Go("enemies", {"district_0", "mission_0"});
    tour.Go("team", {"CampaignEnemiesScreen/next"});
    tour.Go("cut scene", {"EditTeamScreen/Start"});
    tour.Go("battle", {"Skip"});
    tour.Fight("fight");
    tour.Go("results", {});
    return 0;
} catch (const std::exception& fault) {
    fmt::print(stderr, "{}\n", fault.what());
    return 1;
}
