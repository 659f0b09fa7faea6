#include "app/boot/BootGame.h"
#include "app/boot/ObbManager.h"
#include "app/GameManager.h"
#include "app/HelpPages.h"
#include "device/DeviceSettings.h"
#include "engine/core/Asset.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "gamedata/ServerGameParams.h"
#include "platform/social/OrvaneSocial.h"
#include "report/Analytics.h"
#include "report/AnalyticsTracker.h"
#include "server/http/NetworkUtils.h"
#include "server/ServerController.h"
#include "server/ServerTime.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"

using engine::NextFrame, engine::RealSeconds, engine::Until, engine::World;

void BootGame::Awake()
{
    World::Current().GetClock().SetFixedStep(DeviceSettings::FixedDeltaTime());
    IHelpDesk::Use(std::make_shared<HelpPages>());
}

void BootGame::Start() { StartTask(StartGame()); }

engine::Task BootGame::StartGame()
{
    World& world = World::Current();
    m_timeTracker.Track("start");
    world.KeepThroughLoads(Owner());

    ObbManager& expansion = *Get<ObbManager>();
    expansion.DownloadObb();
    co_await Until([&] { return expansion.State() == ObbManager::eState::READY || expansion.State() == ObbManager::eState::ERROR; });
    if (expansion.State() == ObbManager::eState::ERROR) Debug::LogError("There is no expansion file; the game goes on without it");
    m_timeTracker.Track("ObbManager");

    ServerGameParams& tables = *world.Instantiate("GameParams").Get<ServerGameParams>();
    tables.m_preReadEvent.Add({this, &BootGame::PreReadGameParams});
    tables.m_postReadEvent.Add({this, &BootGame::PostReadGameParams});
    m_timeTracker.Track("GameParams");

    co_await Until([] { return ZT::FEScreenManager::Instance(); });
    m_timeTracker.Track("FEScreenManager");
    co_await NextFrame();
    m_timeTracker.Track("yield");
    DeviceSettings::ApplyResolutionCap();
    m_timeTracker.Track("DeviceSettings.ApplyResolutionCap");
    co_await NextFrame();
    m_timeTracker.Track("yield");

    NetworkUtils::GetPublicIP(false);
    m_timeTracker.Track("NetworkUtils.GetPublicIP");
    ZT::FEScreenManager::Instance()->PushScreen("LoadingScreen", "loading");
    m_timeTracker.Track("LoadingScreen");
    for (const char* scene : {"Management", "SharedScreens"}) {
        world.StartLoadingScene(scene);
        m_timeTracker.Track(scene);
    }

    co_await Until([] { return AnalyticsTracker::Instance(); });
    m_timeTracker.Track("AnalyticsTracker");
    OrvaneSocial::Create();
    m_timeTracker.Track("OrvaneSocial.Create");
    co_await NextFrame();
    m_timeTracker.Track("yield");

    co_await Until([] { return ServerController::Instance(); });
    m_timeTracker.Track("ServerController");
    world.Instantiate("PlayerData");
    m_timeTracker.Track("PlayerData");

    using enum ServerController::eConnectivityState;
    constexpr double PAUSE = 3; // seconds until a connection that failed is looked at again
    while (!ServerController::Instance()->IsConnected()) {
        const auto state = ServerController::Instance()->GetState();
        if (state == FAILED_TO_CONNECT_TO_SERVER || state == NO_INTERNET_CONNECTION || state == NEEDS_UPDATE) co_await RealSeconds(PAUSE);
        co_await NextFrame();
    }
    m_timeTracker.Track("ServerController.IsConnected");
    co_await Until([] { return ServerTime::Instance()->IsSynced(); });
    m_timeTracker.Track("ServerTime.IsSynced");
    co_await Until([] { return ZT::FEFlowController::Instance(); });
    m_timeTracker.Track("FEFlowController");
    co_await Until([] { return ServerGameParams::Instance()->IsInitialised(); });
    m_timeTracker.Track("ServerGameParams.IsInitialised");

    GameManager::Instance()->AttemptLogin();
    m_timeTracker.Track("GameManager.AttemptLogin");
    Analytics::Create();
    m_timeTracker.Track("Analytics.Create");
    co_await Until([] { return GameManager::Instance()->CurrentLevel() != GameManager::eLevel::NONE; });
    m_timeTracker.Track("GameManager.CurrentLevel");
    if (const auto opening = Owner().Find("Opening")) world.Destroy(*opening); // nobody sees it any more
    co_await NextFrame();
    engine::Assets::ReleaseUnused();
    m_timeTracker.Track("Resources.UnloadUnusedAssets");
    m_timeTracker.Log("boot_time");
    world.Destroy(Owner());
}

void BootGame::OnDestroy()
{
    const auto tables = ServerGameParams::Instance();
    if (!tables) return;
    tables->m_preReadEvent.Remove({this, &BootGame::PreReadGameParams});
    tables->m_postReadEvent.Remove({this, &BootGame::PostReadGameParams});
}

const bool BootGame::g_described = engine::Describe<BootGame>("BootGame").Requires<ObbManager>();
