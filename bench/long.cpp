// What eight hours of play, in which the same things happen again and again, leave in memory. Without a picture; it takes less than a minute.
#include "../tests/play/PlayedGame.h"
#include "engine/device/Machine.h"
#include "FirstMission.h"
#include "player/WhoPlays.h"
#include "ui/flow/FEFlowController.h"
#include <fmt/format.h>
#include <malloc.h>

static void LookAround(PlayedGame& game)
{
    for (const char* event : {"ON_ROSTER", "ON_ENTER_QUESTS", "ON_ENTER_INBOX", "ON_SUMMON_SELECT", "ON_CAMPAIGN"}) {
        for (const char* step : {event, "ON_BACK"}) {
            ZT::SendFlowEvent(step);
            game.Settle();
            game.Play(1);
        }
    }
}

static void Fight(PlayedGame& game)
{
    StartFirstMission();
    game.Play(5);
    game.Fight();
    ZT::SendFlowEvent("ON_RETURN_TO_FRONTEND");
    game.PlayUntil(&GameRun::IsAtHome);
}

int main()
{
    constexpr double HOUR = 3600, BETWEEN_BATTLES = 300; // seconds
    PlayedGame game({}, engine::ePicture::None);
    game.PlayUntil(&GameRun::IsAtHome);
    game.Settle();
    const auto time = [&] { return game.GetWorld().GetClock().RealTime(); };
    const double start = time();
    fmt::print("{:>5}{:>10}{:>8}{:>8}\n", "hours", "battles", "MB", "in use");
    for (int hour = 0, battles = 0; hour <= 8; ++hour) {
        for (; time() < start + hour * HOUR; ++battles) {
            LookAround(game);
            Fight(game);
            game.Rest(BETWEEN_BATTLES);
        }
        const auto heap = mallinfo2();
        fmt::print("{:5}{:10}{:8}{:8}\n", hour, battles, engine::Machine::Current().UsedMemory() >> 20,
                   (heap.uordblks + heap.hblkhd) >> 20);
        std::fflush(stdout);
    }
    return 0;
}
