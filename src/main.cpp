// Starts the game: reads what the command line asks for, and steps it until the player closes the window.
#include "app/GameRun.h"
#include "engine/device/Machine.h"
#include "engine/device/Notices.h"
#include "engine/device/OwnMemory.h"
#include "engine/input/InputSource.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#ifdef WITH_DEVTOOLS
#include "devtools/DevTools.h"
#endif
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fmt/format.h>

using engine::ePicture, engine::Picture, engine::World;

static constexpr const char* HELP = R"(./play [options]
  --size 540x960    the window's size in pixels
  --host ADDRESS    the game server, as http://host:port; without one the game starts its own
  --folder PATH     where the player's files lie; usually {}
  --check           goes to the home screen without a window, and ends with 0 if nothing failed
  --help            shows this
)";

namespace {
struct Options {
    engine::WorldOptions world;
    std::string host, battle;
    bool wantsHelp = false, isCheck = false;
};
}

static Options ReadOptions(std::span<char*> words)
{
    Options options;
    options.world = GameRun::UsualWorld();
    for (size_t at = 0; at < words.size(); ++at) {
        const std::string_view name = words[at];
        const auto value = [&] {
            if (at + 1 == words.size()) throw std::invalid_argument(fmt::format("{} needs a value", name));
            return words[++at];
        };
        if (name == "--help") {
            options.wantsHelp = true;
        } else if (name == "--check") {
            options.isCheck = true;
        } else if (name == "--host") {
            options.host = value();
        } else if (name == "--folder") {
            options.world.playerFolder = std::filesystem::absolute(value());
#ifdef WITH_DEVTOOLS
        } else if (name == "--battle") {
            options.battle = value();
#endif
        } else if (name == "--size") {
            int end = 0;
            const std::string size = value();
            if (std::sscanf(size.c_str(), "%5dx%5d%n", &options.world.width, &options.world.height, &end) != 2 || end != int(size.size()) ||
                options.world.width < 1 || options.world.height < 1)
                throw std::invalid_argument(fmt::format("{} is no size like 540x960", size));
        } else {
            throw std::invalid_argument(fmt::format("what is {}? --help tells the options", name));
        }
    }
    return options;
}

static int Check(Options options)
{
    constexpr int MEGABYTE = 1 << 20;
    options.world.playerFolder.clear(); // a passing one
    options.world.picture = ePicture::OffScreen;
    const auto start = std::chrono::steady_clock::now();
    GameRun game(options.world, options.host);
    auto isThere = &GameRun::IsAtHome;
    const char* goal = "home screen";
#ifdef WITH_DEVTOOLS
    if (!options.battle.empty()) {
        DevTools::AddTo(game.GetWorld(), options.battle);
        isThere = &DevTools::IsInBattle;
        goal = "battle";
    }
#endif
    const bool hasArrived = game.PlayUntil(isThere);
    const double seconds = std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
    const int errors = game.GetWorld().Errors() + game.GetWorld().GetLog().Count(engine::eLog::Error);
    fmt::print("{} {}{} after {:.2f} s, with {} errors. The game takes {} MB of memory.\n", hasArrived ? "The" : "There is no", goal,
               hasArrived ? " was there" : "", seconds, errors, engine::Machine::Current().UsedMemory() / MEGABYTE);
    return hasArrived && !errors ? 0 : 1;
}

static int PlayOffScreen(Options options)
{
    options.world.picture = ePicture::OffScreen;
    options.world.isClockVirtual = true;
    GameRun game(options.world, options.host);
    const std::string folder = engine::PlayerFolder() + "/pictures";
    engine::MakeFolder(folder);
#ifdef WITH_DEVTOOLS
    if (!options.battle.empty()) {
        DevTools::AddTo(game.GetWorld(), options.battle);
        const bool isThere = game.PlayUntil(&DevTools::IsInBattle);
        Picture::Instance().Capture().Save(folder + "/battle.png");
        fmt::print("There is no display, so the game went {} without one. Its picture is in {}.\n",
                   isThere ? "into the battle" : "as near to the battle as it could", folder);
        return isThere ? 0 : 1;
    }
#endif
    game.Play(1);
    Picture::Instance().Capture().Save(folder + "/start.png");
    game.PlayUntil(&GameRun::IsAtHome);
    Picture::Instance().Capture().Save(folder + "/home.png");
    fmt::print("There is no display, so the game went to its home screen without one. Its pictures are in {}.\n", folder);
    return 0;
}

static int PlayInWindow(Options options)
{
    constexpr auto NAP = std::chrono::milliseconds(50); // between two looks whether a hidden window shows again
    options.world.picture = ePicture::Window;
    GameRun game(options.world, options.host, GameRun::ePlayer::Newcomer);
    World& world = game.GetWorld();
#ifdef WITH_DEVTOOLS
    DevTools::AddTo(world, options.battle);
#endif
    auto last = std::chrono::steady_clock::now();
    while (!world.WantsQuit()) {
        engine::InputSource::Poll();
        const auto now = std::chrono::steady_clock::now();
        game.Step(world.IsPaused() ? 0 : std::chrono::duration<double>(now - last).count());
        last = now;
        if (world.IsPaused()) std::this_thread::sleep_for(NAP);
    }
    world.SetPaused(true); // whoever keeps something when the game goes to sleep keeps it now too
    return 0;
}

static bool HasDisplay()
{
    return std::ranges::any_of(std::array{"DISPLAY", "WAYLAND_DISPLAY"}, [](const char* name) {
        const char* value = std::getenv(name);
        return value && *value;
    });
}

int main(int count, char** words)
try {
    if (count == 3 && words[1] == std::string_view(engine::Notices::OPTION)) {
        engine::Notices::ShowPlanned(words[2]);
        return 0;
    }
#ifdef WITH_DEVTOOLS
    if (DevTools::Simulate({words + 1, words + count})) return 0;
#endif
    const Options options = ReadOptions(std::span(words, size_t(count)).subspan(1));
    if (options.wantsHelp) {
        fmt::print(HELP, engine::UserDataFolder());
#ifdef WITH_DEVTOOLS
        fmt::print("  --battle WHICH    begins with a battle, also with --check: Docks_1, Docks_1:2, hero_test:pepper:5 or titan_test\n"
                   "  simulate          fights without a picture and writes tables; alone it tells what it can\n");
#endif
        return 0;
    }
    engine::TakeMemoryInLargePages();
    if (options.isCheck) return Check(options);
    return HasDisplay() ? PlayInWindow(options) : PlayOffScreen(options);
} catch (const std::exception& fault) {
    fmt::print(stderr, "{}\n", fault.what());
    return 1;
}
