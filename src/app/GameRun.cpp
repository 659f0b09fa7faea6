/*
 * Starts the game and drives its frames. The constructor applies the settings, starts a server of
 * its own if no host is named, and only then loads the first scene, which thus finds both in
 * place. Step moves the world and notes its time for the server. PlayUntil repeats Step until a
 * condition holds or time runs out, on a virtual or a real clock, and Play uses it to let a
 * stretch of time pass.
 */
#include "app/GameRun.h"
#include "app/GameManager.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/TextNumbers.h"
#include "engine/device/OwnMemory.h"
#include "engine/net/HttpClient.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Credentials.h"
#include "engine/storage/Files.h"
#include "engine/storage/PlayerFolder.h"
#include "engine/storage/Settings.h"
#include "foundation/text/ByteReader.h"
#include "localserver/LocalServer.h"
#include "server/ServerController.h"
#include "ui/screens/FEScreenManager.h"
#include <random>

using engine::Settings;

static constexpr double FRAME = 1 / 60.;

engine::WorldOptions GameRun::UsualWorld()
{
    engine::WorldOptions options;
    options.content = engine::ProjectFolder() + "/content";
    options.builtContent = engine::BuiltContentFolder();
    options.playerFolder = engine::UserDataFolder();
    options.isClockVirtual = false;
    // A new seed for each run; who needs the same run twice sets his own in the options.
    options.seed = std::random_device()();
    return options;
}

// The example beside the file has all that can be set.
static Settings::Values ReadSettings()
{
    const std::string file = engine::ProjectFolder() + "/settings", example = file + ".example";
    // No settings file is no fault and sets nothing. Without the example the names go unchecked.
    if (!engine::FileExists(file)) return {};
    Settings::Values values = ZT::ByteReader::Open(file).ReadDictionary();
    if (!engine::FileExists(example)) return values;
    // A name is sought with a line break before it and "=" after it, so "speed" isn't found within
    // "server_speed=". The example's first line therefore can't be a setting.
    const std::string known = engine::ReadFile(example);
    for (const auto& [name, value] : values)
        if (known.find(fmt::format("\n{}=", name)) == known.npos)
            throw std::runtime_error(
                fmt::format("The file \"settings\" sets {}, which the game doesn't know. settings.example has all names.", name));
    return values;
}

GameRun::GameRun(engine::WorldOptions options, const std::string& host, ePlayer newPlayer)
    : m_world(std::move(options)), m_newPlayer(newPlayer)
{
    if (const std::string fault = engine::WhyNothingIsKept(); !fault.empty()) // or another game uses the folder, which throws
        throw std::runtime_error(
            fmt::format("The game can't keep anything in {}: {}. Make that possible, or name another place with --folder.",
                        m_world.Options().playerFolder, fault));
    engine::Picture::Instance();   // ends the start when no window can open
    engine::GiveBackLibraryCode(); // what loading them needed
    Settings::Current().SetAll(ReadSettings());
    // After the file's values, so a host given by the caller wins over the one in the file.
    if (!host.empty()) Settings::Current().Set("server_host", host);
    if (Settings::Current().Get("server_host").empty()) StartServer();
    m_world.LoadScene("BootGame");
}

GameRun::~GameRun() = default;

static double ServerSpeed()
{
    const std::string text = Settings::Current().Get("server_speed", "1");
    // A text that is no number becomes 0 and is refused below together with 0 and negative
    // numbers.
    const double speed = engine::ParseDouble(text).value_or(0);
    if (speed <= 0) throw std::runtime_error(fmt::format("The file \"settings\" says server_speed={}, which is no number above 0.", text));
    return speed;
}

void GameRun::StartServer(std::function<eMishap(std::string_view path)> mishap)
{
    Settings& settings = Settings::Current();
    std::random_device random;
    // A secret from the settings is kept; otherwise it is 16 random hex digits. Storing it gives
    // the game and the server options below the same one.
    settings.Set("app_secret", settings.Get("app_secret", fmt::format("{:08x}{:08x}", random(), random()))); // so nobody else is let in
    // Filled before the server starts, which may ask for it from then on.
    m_utc = m_world.GetClock().UtcSeconds();
    const std::string folder = engine::PlayerFolder() + "/server";
    // Who has lost his key but not his account gets it back: nobody else plays here.
    if (engine::Credentials& keys = engine::Credentials::Current(); keys.Get(ServerController::SECRET_KEY).empty())
        if (const std::string key = LocalServer::KeyOfLastPlayer(folder); !key.empty()) keys.Set(ServerController::SECRET_KEY, key);
    const engine::WorldOptions& world = m_world.Options();
    LocalServerOptions options{.folder = folder,
                               .content = world.content,
                               .builtContent = world.builtContent,
                               .secret = settings.Get("app_secret"),
                               .port = m_port,
                               .teachesNewcomers = m_newPlayer == ePlayer::Newcomer,
                               .speed = ServerSpeed(),
                               .mishap = std::move(mishap)};
    // With a virtual clock the server takes its time from the game, as of the last Step, so both
    // days pass at the same pace. The function holds this object, which must stay in place as long
    // as the server runs.
    if (world.isClockVirtual) options.utc = [this] { return m_utc.load(); };
    m_server = std::make_unique<LocalServer>(std::move(options));
    // Kept for the next StartServer, which then asks for the same port again.
    m_port = m_server->Port();
    settings.Set("server_host", m_server->Url());
}

void GameRun::StopServer() { m_server.reset(); }

void GameRun::Step(double seconds)
{
    m_world.Step(seconds);
    m_utc = m_world.GetClock().UtcSeconds();
}

// The condition is tested before the time, so one that already holds returns true without a step,
// even with 0 seconds. The limit is counted on the world's own clock.
bool GameRun::PlayUntil(const std::function<bool()>& isReached, double seconds)
{
    constexpr double PATIENCE = 0.5; // for an answer, of which a dead server gives none
    engine::Clock& clock = m_world.GetClock();
    double last = clock.RealTime();
    const double end = last + seconds;
    while (!isReached()) {
        const double now = clock.RealTime();
        if (now > end) return false;
        if (m_world.Options().isClockVirtual) {
            Step(FRAME);
            // Virtual time doesn't wait for the network by itself. Without this pause many frames
            // could pass before an answer arrives.
            engine::HttpClient::Current().Wait(PATIENCE);
        } else {
            // As long as the last pass took; the first step is close to 0.
            Step(now - last);
        }
        last = now;
    }
    return true;
}

void GameRun::Play(double seconds)
{
    const double end = m_world.GetClock().RealTime() + seconds;
    // The condition ends this, not the limit, which lies a second later on the same clock: for 2
    // seconds the condition holds at 2 and the limit would come at 3.
    PlayUntil([&] { return m_world.GetClock().RealTime() >= end; }, seconds + 1);
}

// The level is already FRONTEND while it loads, so loading and screen transitions must be over
// too.
bool GameRun::IsAtHome()
{
    const auto manager = GameManager::Instance();
    const auto screens = ZT::FEScreenManager::Instance();
    return manager && manager->CurrentLevel() == GameManager::eLevel::FRONTEND && !manager->IsLoading() &&
           screens->IsAtScreen("HomeScreen") && !screens->IsTransitioning();
}
