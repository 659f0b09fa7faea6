// The longest frame when a screen opens for the first time, and when it opens again: what the first takes longer wasn't made ahead. Told are
// the milliseconds of the clock and, of these, what the game made, what was sent to the card, and how long the card, or the processor in its
// place, painted on.
//
//     bench_openings [seconds of rest before each opening, in which the game may prepare what comes]
#include "../tests/play/PlayedGame.h"
#include "battle/rules/M3Autoplay.h"
#include "engine/device/Machine.h"
#include "engine/device/OwnMemory.h"
#include "engine/picture/Picture.h"
#include "FirstMission.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <epoxy/gl.h>
#include <fmt/format.h>

using engine::ePhase, engine::ePicture, engine::Picture, ZT::FEScreenManager;

static double Milliseconds(clockid_t clock)
{
    timespec time{};
    clock_gettime(clock, &time);
    return double(time.tv_sec) * 1e3 + double(time.tv_nsec) / 1e6;
}

// The longest of some frames. Others use the machine too: their work lengthens what the clock says, hardly the processor time of the game's
// own thread.
struct Longest {
    double m_clock = 0, m_own = 0, m_making = 0, m_drawing = 0;
    std::string ToText() const { return fmt::format("{:9.1f}{:7.1f} ({:5.1f} {:5.1f})", m_clock, m_own, m_making, m_drawing); }
};

class Openings {
public:
    explicit Openings(double rest) : m_rest(rest), m_game({}, std::getenv("DISPLAY") ? ePicture::Window : ePicture::OffScreen)
    {
        engine::World& world = m_game.GetWorld();
        m_game.PlayUntil(&GameRun::IsAtHome);
        world.AddToFrame(ePhase::Begin, [this] { m_start = Milliseconds(CLOCK_MONOTONIC); });
        world.AddToFrame(ePhase::Layout, [this] { m_made = Milliseconds(CLOCK_THREAD_CPUTIME_ID); });
        world.AddToFrame(ePhase::Draw, [this] { End(); }); // after the picture's own
        fmt::print("{:16}{:>9}{:>7} ({:>5} {:>5}){:>9}{:>7} ({:>5} {:>5}){:>6}\n", "longest, ms", "first", "own", "make", "draw", "again",
                   "own", "make", "draw", "MB");
    }

    void Open(const char* name, std::initializer_list<const char*> way, std::initializer_list<const char*> back)
    {
        const Longest first = Go(way);
        Go(back);
        Tell(name, first, Go(way));
    }

    Longest Go(std::initializer_list<const char*> way)
    {
        m_game.Play(m_rest);
        m_longest = {};
        for (const std::string button : way)
            if (button.starts_with("ON_"))
                ZT::SendFlowEvent(button);
            else if (!m_game.Press(button))
                throw std::runtime_error(fmt::format("{} can't be pressed at {}", button, m_game.Where()));
        m_game.Settle();
        m_game.Play(0.4); // what comes in has come
        return m_longest;
    }

    // Its first seconds, once the loading screen has gone.
    Longest Fight()
    {
        m_game.Play(m_rest);
        m_longest = {};
        StartFirstMission();
        m_game.PlayUntil([] { return M3Autoplay::Instance() && M3Autoplay::CanMove(); });
        if (!M3Autoplay::Instance()->IsActive()) M3Autoplay::Instance()->Toggle();
        m_game.Play(8);
        return m_longest;
    }

    Longest ReturnHome()
    {
        m_longest = {};
        ZT::SendFlowEvent("ON_RETURN_TO_FRONTEND");
        m_game.PlayUntil([] { return !GameRun::IsAtHome(); });
        m_game.PlayUntil(&GameRun::IsAtHome);
        m_game.Play(1);
        return m_longest;
    }

    static void Tell(const char* name, const Longest& first, const Longest& again)
    {
        fmt::print("{:16}{}{}{:6}\n", name, first.ToText(), again.ToText(), engine::Machine::Current().UsedMemory() >> 20);
        std::fflush(stdout);
    }

private:
    void End()
    {
        glFinish();
        const double end = Milliseconds(CLOCK_MONOTONIC), drawn = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        m_longest.m_clock = std::max(m_longest.m_clock, end - m_start);
        m_longest.m_making = std::max(m_longest.m_making, m_made - m_last);
        m_longest.m_drawing = std::max(m_longest.m_drawing, drawn - m_made);
        m_longest.m_own = std::max(m_longest.m_own, drawn - m_last);
        if (FEScreenManager::Instance()->IsScreenOnStack("LoadingScreen")) m_longest = {}; // it hides long frames, this one too
        constexpr double FRAME = 1000 / 60.;
        std::this_thread::sleep_for(std::chrono::duration<double, std::milli>(m_start + FRAME - end)); // as a screen makes the game wait
        m_last = Milliseconds(CLOCK_THREAD_CPUTIME_ID);
        engine::Quality quality = Picture::Instance().GetQuality();
        if (quality.m_vsyncCount == 0 && quality.m_targetFrameRate < 0) return;
        quality.m_vsyncCount = 0, quality.m_targetFrameRate = -1;
        Picture::Instance().SetQuality(quality); // else it waits while the frame is measured
    }

    const double m_rest;
    PlayedGame m_game;
    Longest m_longest;
    double m_start = 0, m_made = 0, m_last = Milliseconds(CLOCK_THREAD_CPUTIME_ID); // of this frame
};

int main(int count, char** words)
try {
    engine::TakeMemoryInLargePages(); // as the game does
    Openings game(count > 1 ? std::atof(words[1]) : 4);
    game.Open("settings", {"More", "Settings"}, {"SettingsScreen/Back"});
    game.Go({"SettingsScreen/Back"});
    for (const auto& [name, event] : std::initializer_list<std::pair<const char*, const char*>>{{"shop", "ON_ENTER_SHOP"},
                                                                                                {"profile", "ON_PROFILE"},
                                                                                                {"summons", "ON_SUMMON_SELECT"},
                                                                                                {"goals", "ON_ENTER_ACHIEVEMENTS"},
                                                                                                {"inbox", "ON_ENTER_INBOX"},
                                                                                                {"market", "ON_BLACKMARKET"},
                                                                                                {"build", "ON_ENTER_BUILD"},
                                                                                                {"quests", "ON_ENTER_QUESTS"}}) {
        game.Open(name, {event}, {"ON_BACK"});
        game.Go({"ON_BACK"});
    }
    game.Open("crew", {"Crew"}, {"RosterLayer/Bar/Back"});
    game.Open("hero card", {"Heroes/List/Tiles/0"}, {"HeroCardLayer/Bar/Back"});
    game.Go({"HeroCardLayer/Bar/Back", "RosterLayer/Bar/Back"});
    const Longest map = game.Go({"Campaign"}), enemies = game.Go({"district_0", "mission_0"});
    game.Go({"ON_BACK"});
    Openings::Tell("enemies", enemies, game.Go({"mission_0"}));
    game.Go({"ON_HOME"});
    Openings::Tell("map", map, game.Go({"Campaign"}));
    game.Go({"ON_HOME"});
    const Longest battle = game.Fight(), home = game.ReturnHome();
    Openings::Tell("battle", battle, game.Fight());
    Openings::Tell("home after it", home, game.ReturnHome());
    return 0;
} catch (const std::exception& fault) {
    fmt::print(stderr, "{}\n", fault.what());
    return 1;
}
