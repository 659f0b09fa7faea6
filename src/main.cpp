// Starts the game: makes a world out of what the command line asks for, and steps it until the player closes the window.
#include "engine/content/ProjectFolders.h"
#include "engine/input/InputSource.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "engine/storage/Settings.h"
#include "foundation/text/ByteReader.h"
#include "localserver/LocalServer.h"
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fmt/format.h>
#include <random>

using engine::ePicture, engine::Picture, engine::World;

static constexpr const char* HELP = R"(./play [options]
  --size 540x960    the window's size in pixels
  --host ADDRESS    the game server, as http://host:port; without one the game starts its own
  --folder PATH     where the player's files lie; usually {}
  --check           goes to the first screen without a window, and ends with 0 if nothing failed
  --help            shows this
)";

static constexpr const char* FIRST_SCENE = "BootGame";
static constexpr double FRAME = 1 / 60.; // of a clock that nobody watches
static constexpr double OPENING = 3;     // seconds until everything stands in its place

namespace {
struct Options {
    engine::WorldOptions world;
    std::string host;
    bool wantsHelp = false, isCheck = false;
};
}

static Options ReadOptions(std::span<char*> words)
{
    Options options;
    options.world.content = engine::ProjectFolder() + "/content";
    options.world.builtContent = engine::BuiltContentFolder();
    options.world.playerFolder = engine::UserDataFolder();
    options.world.isClockVirtual = false;
    options.world.seed = std::random_device()();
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

// Without another host the game brings its own server.
static std::unique_ptr<LocalServer> StartServer(const Options& options)
{
    engine::Settings& settings = engine::Settings::Current();
    if (!settings.Get("server_host").empty()) return nullptr;
    std::random_device random;
    settings.Set("app_secret", settings.Get("app_secret", fmt::format("{:08x}{:08x}", random(), random()))); // so nobody else is let in
    auto server = std::make_unique<LocalServer>(LocalServerOptions{.folder = engine::PlayerFolder() + "/server",
                                                                   .content = options.world.content,
                                                                   .builtContent = options.world.builtContent,
                                                                   .secret = settings.Get("app_secret"),
                                                                   .speed = engine::Value(settings.Get("server_speed", "1")).ToDouble()});
    settings.Set("server_host", server->Url());
    return server;
}

// Hands over the server, which has to end before the world.
[[nodiscard]] static std::unique_ptr<LocalServer> Begin(World& world, const Options& options)
{
    engine::PlayerFolder(); // tells at once when another game uses it
    const std::string file = engine::ProjectFolder() + "/settings";
    if (engine::FileExists(file)) engine::Settings::Current().SetAll(ZT::ByteReader::Open(file).ReadDictionary());
    if (!options.host.empty()) engine::Settings::Current().Set("server_host", options.host);
    auto server = StartServer(options);
    world.LoadScene(FIRST_SCENE);
    return server;
}

static void Step(World& world, double seconds)
{
    for (double time = 0; time < seconds; time += FRAME) world.Step(FRAME);
}

static int Check(Options options)
{
    options.world.playerFolder.clear(); // a passing one
    options.world.picture = ePicture::OffScreen;
    options.world.isClockVirtual = true;
    World world(options.world);
    const auto server = Begin(world, options);
    Step(world, OPENING);
    const int errors = world.Errors() + world.GetLog().Count(engine::eLog::Error);
    fmt::print("The first screen was drawn, with {} errors.\n", errors);
    return errors ? 1 : 0;
}

static int PlayOffScreen(Options options)
{
    constexpr int PICTURES = 4;
    options.world.picture = ePicture::OffScreen;
    options.world.isClockVirtual = true;
    World world(options.world);
    const auto server = Begin(world, options);
    const std::string folder = engine::PlayerFolder() + "/pictures";
    engine::MakeFolder(folder);
    for (int picture = 1; picture <= PICTURES; ++picture) {
        Step(world, OPENING / PICTURES);
        Picture::Instance().Capture().Save(fmt::format("{}/opening-{}.png", folder, picture));
    }
    fmt::print("There is no display, so the opening was played without one. Its pictures are in {}.\n", folder);
    return 0;
}

static int PlayInWindow(Options options)
{
    constexpr auto NAP = std::chrono::milliseconds(50); // between two looks whether a hidden window shows again
    options.world.picture = ePicture::Window;
    World world(options.world);
    const auto server = Begin(world, options);
    auto last = std::chrono::steady_clock::now();
    while (!world.WantsQuit()) {
        engine::InputSource::Poll();
        const auto now = std::chrono::steady_clock::now();
        world.Step(world.IsPaused() ? 0 : std::chrono::duration<double>(now - last).count());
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
    const Options options = ReadOptions(std::span(words, size_t(count)).subspan(1));
    if (options.wantsHelp) {
        fmt::print(HELP, engine::UserDataFolder());
        return 0;
    }
    if (options.isCheck) return Check(options);
    return HasDisplay() ? PlayInWindow(options) : PlayOffScreen(options);
} catch (const std::exception& fault) {
    fmt::print(stderr, "{}\n", fault.what());
    return 1;
}
