// How much memory the game takes at home, with each screen that opens, at home again, in battle, and at home after it. "own" is what no other
// program shares: without the code of libraries.
//
//     bench_memory [folder of a player, who stays as he is]
#include "../tests/play/PlayedGame.h"
#include "battle/rules/M3Autoplay.h"
#include "engine/device/Machine.h"
#include "engine/device/OwnMemory.h"
#include "engine/storage/Files.h"
#include "FirstMission.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <filesystem>
#include <fmt/format.h>

static void Tell(const char* name)
{
    const std::string status = engine::ReadFile("/proc/self/status");
    const auto megabytes = [&](std::string_view line) { return std::atof(status.c_str() + status.find(line) + line.size()) / 1024; };
    fmt::print("{:16}{:8.1f}{:8.1f}\n", name, megabytes("VmRSS:"), megabytes("RssAnon:"));
    std::fflush(stdout);
}

static bool IsAt(const char* screen)
{
    const auto screens = ZT::FEScreenManager::Instance();
    return screens && screens->IsAtScreen(screen);
}

static void Fight(PlayedGame& game)
{
    StartFirstMission();
    game.PlayUntil([] { return M3Autoplay::Instance() && M3Autoplay::CanMove(); });
    Tell("battle");
    if (!M3Autoplay::Instance()->IsActive()) M3Autoplay::Instance()->Toggle();
    game.Play(10);
    Tell("later in it");
    ZT::SendFlowEvent("ON_RETURN_TO_FRONTEND");
    game.PlayUntil([] { return !GameRun::IsAtHome(); });
    game.PlayUntil(&GameRun::IsAtHome);
}

int main(int count, char** words)
{
    constexpr double REST = 8;        // seconds, in which the game may prepare what comes
    engine::TakeMemoryInLargePages(); // as the game does
    const KeptPlayer player;
    if (count > 1) std::filesystem::copy(words[1], player.m_folder, std::filesystem::copy_options::recursive);
    PlayedGame game(player.m_folder, std::getenv("DISPLAY") ? engine::ePicture::Window : engine::ePicture::OffScreen);
    fmt::print("{:16}{:>8}{:>8}\n", "MB", "all", "own");
    game.PlayUntil([] { return GameRun::IsAtHome() || IsAt("DailyRewardScreen"); });
    if (IsAt("DailyRewardScreen")) ZT::SendFlowEvent("ON_BACK");
    Tell("start");
    game.Play(REST);
    Tell("home");
    for (const char* screen : {"ENTER_SHOP", "PROFILE", "SUMMON_SELECT", "ENTER_ACHIEVEMENTS", "ENTER_INBOX", "BLACKMARKET", "ENTER_BUILD",
                               "ENTER_QUESTS", "ROSTER", "GARAGE", "CAMPAIGN"}) {
        ZT::SendFlowEvent(fmt::format("ON_{}", screen));
        game.Settle();
        game.Play(2);
        Tell(screen);
        ZT::SendFlowEvent("ON_BACK");
        game.Settle();
    }
    game.Play(REST);
    Tell("home again");
    for (int battle = 0; battle < 2; ++battle) {
        Fight(game);
        game.Play(REST);
        Tell("home after it");
    }
    return 0;
}
