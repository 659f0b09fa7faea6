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
    m_timeTracker.Track("start");
    World::Current().KeepThroughLoads(Owner());
    co_await LoadTables();
    co_await ShowLoadingScreen();
    co_await Connect();
    co_await LogIn();
    m_timeTracker.Log("boot_time");
    World::Current().Destroy(Owner());
}

engine::Task BootGame::LoadTables()
{
    ObbManager& expansion = *Get<ObbManager>();
    expansion.DownloadObb();
    co_await Until([&] { return expansion.State() == ObbManager::eState::READY || expansion.State() == ObbManager::eState::ERROR; });
    if (expansion.State() == ObbManager::eState::ERROR) Debug::LogError("There is no expansion file; the game goes on without it");
    m_timeTracker.Track("ObbManager");

    ServerGameParams& tables = *World::Current().Instantiate("GameParams").Get<ServerGameParams>();
    tables.m_preReadEvent.Add({this, &BootGame::PreReadGameParams});
    tables.m_postReadEvent.Add({this, &BootGame::PostReadGameParams});
    m_timeTracker.Track("GameParams");
}

engine::Task BootGame::ShowLoadingScreen()
{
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
        World::Current().StartLoadingScene(scene);
        m_timeTracker.Track(scene);
    }
}

engine::Task BootGame::Connect()
{
    co_await Until([] { return AnalyticsTracker::Instance(); });
    m_timeTracker.Track("AnalyticsTracker");
    OrvaneSocial::Create();
    m_timeTracker.Track("OrvaneSocial.Create");
    co_await NextFrame();
    m_timeTracker.Track("yield");

    co_await Until([] { return ServerController::Instance(); });
    m_timeTracker.Track("ServerController");
    World::Current().Instantiate("PlayerData");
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
}

engine::Task BootGame::LogIn()
{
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
    if (const auto opening = Owner().Find("Opening")) World::Current().Destroy(*opening); // nobody sees it any more
    co_await NextFrame();
    engine::Assets::ReleaseUnused();
    m_timeTracker.Track("Resources.UnloadUnusedAssets");
}

void BootGame::OnDestroy()
{
    const auto tables = ServerGameParams::Instance();
    if (!tables) return;
    tables->m_preReadEvent.Remove({this, &BootGame::PreReadGameParams});
    tables->m_postReadEvent.Remove({this, &BootGame::PostReadGameParams});
}

const bool BootGame::g_described = engine::Describe<BootGame>("BootGame").Requires<ObbManager>();
