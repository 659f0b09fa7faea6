// What happens when a request has failed for good, when the connection comes and goes, and after a pause.
#include "app/ads/AdvertManager.h"
#include "app/boot/SocialManager.h"
#include "app/GameManager.h"
#include "app/ScreenshotManager.h"
#include "device/DeviceSettings.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/codecs/UrlEncode.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/ServerGameParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/Lessons.h"
#include "player/PlayerData.h"
#include "report/Analytics.h"
#include "requests/chat/KibChatController.h"
#include "requests/SessionRequests.h"
#include "server/buckets/ServerDataBucketController.h"
#include "server/http/HttpUtils.h"
#include "server/ServerScheduledTransactions.h"
#include "server/ServerTransactionController.h"
#include "server/socket/ClientSocketController.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"

using engine::NextFrame, engine::RealSeconds, engine::Task, engine::Until, engine::World;
using ZT::FEFlowController, ZT::FEScreenManager;

static double Now() { return World::Current().GetClock().RealTime(); }

void GameManager::Awake()
{
    SceneSingleton::Awake();
    Provide(this);
}

void GameManager::Start() { StartTask(Register()); }

Task GameManager::Register()
{
    co_await Until([] { return ServerController::Instance() && ServerTransactionController::Instance(); });
    ServerTransactionController::Instance()->m_transactionFailedEvent.Add({this, &GameManager::TransactionFailedCallback});
    ServerTransactionController::RegisterResponse("rebootPlayer", {this, &GameManager::RebootPlayerHandler});
    ServerTransactionController::RegisterResponse("clearAuthToken", {this, &GameManager::ClearAuthToken});
    ServerTransactionController::RegisterResponse("OpenURL", {this, &GameManager::OpenURL});
    ServerController::Instance()->RegisterStateChangedCallback({this, &GameManager::ConnectionStateChanged});
    ConnectionStateChanged(ServerController::Instance()->GetState(), {});
}

void GameManager::ConnectionStateChanged(ServerController::eConnectivityState state, const engine::Value&)
{
    using enum ServerController::eConnectivityState;
    const auto screens = FEScreenManager::Instance();
    if (state == TESTING || !screens) return;
    if (!screens->GetScreenStack("connection_issues")->empty()) screens->ClearScreenStack("connection_issues");
    if (state == FAILED_TO_CONNECT_TO_SERVER || state == NO_INTERNET_CONNECTION)
        screens->PushScreen("ConnectionIssuesScreen", "connection_issues");
    else if (state == NEEDS_UPDATE && m_level != eLevel::UPDATE_CLIENT)
        LoadUpdateClient();
}

// Beginning anew

void GameManager::TransactionFailedCallback(TransactionLogic&, const std::string& response) { StartReboot(response); }
void GameManager::RebootPlayer() { StartReboot({}); }
void GameManager::RebootPlayerHandler(const std::string& json, TransactionLogic*) { StartReboot(json); }

void GameManager::StartReboot(const std::string& response)
{
    std::string id; // under which the server noted what went wrong
    try {
        if (!response.empty()) id = ZT::DictReader(response).GetHashtable()["trans_id"].ToText();
    } catch (const std::exception& error) {
        Debug::LogError(std::string("TransactionFailedCallback ") + error.what());
    }
    if (const auto dialog = BusyTransactionDialog::Loaded()) dialog->Abandon();
    Lessons::Current().Deactivate();
    StopTasks();
    m_isLoading = false;                // nobody goes on with the level that was being loaded
    ZT::SendFlowEvent("ON_BEGIN_ANEW"); // or waits for it
    StartTask(TransactionFailedCo(std::move(id)));
}

Task GameManager::TransactionFailedCo(std::string transactionId)
{
    const auto tweaks = ClientTweakParams::Instance();
    if (tweaks && tweaks->m_uploadScreenshotOnTransactionError && DeviceSettings::ScreenshotUploads() && !transactionId.empty() &&
        ScreenshotManager::Instance()) {
        ScreenshotManager::Instance()->TakeScreenshot("TransError/" + ZT::UrlEncode(transactionId), ScreenshotManager::eLocation::S3);
        co_await NextFrame();
    }
    co_await ClearGameState();
    StartTask(DelayedLogin());
}

Task GameManager::ClearGameState()
{
    ShowLoadingScreen();
    co_await Until([] { return !FEScreenManager::Instance()->IsTransitioning(); });
    FEScreenManager::Instance()->ClearScreenStack("game");
    co_await PrepareToLoadLevel(eLevel::LOGIN);
    ServerGameParams::Instance()->Clear();
    if (const auto scheduled = ServerScheduledTransactions::Instance()) scheduled->Clear();
    ServerDataBucketController::Instance()->ClearAll();
    if (const auto chat = KibChatController::Instance()) chat->DestroyAllRooms();
    if (const auto socket = ClientSocketController::Instance()) socket->Disconnect();
    FEFlowController::Instance()->RemoveAllChildFsms();
    // Within one frame, so that nobody on a screen that is still there asks for a player in vain.
    if (const auto player = PlayerData::Instance()) World::Current().DestroyNow(player->Owner());
    World::Current().Instantiate("PlayerData");
    FinishLoading();
}

Task GameManager::DelayedLogin()
{
    constexpr double BETWEEN_LOGINS = 5; // seconds
    co_await RealSeconds(BETWEEN_LOGINS - (Now() - m_lastTransactionFailedTime));
    m_lastTransactionFailedTime = Now();
    AttemptLogin();
}

// Whoever waits for a request that is forgotten here would wait for ever. A reply that says so leads on by itself.
void GameManager::ClearAuthToken(const std::string&, TransactionLogic* logic)
{
    const bool isAwaited = !logic && ServerTransactionController::Instance()->IsBusy(true);
    ServerTransactionController::Instance()->ClearTransactions();
    ServerController::Instance()->ClearAuthToken();
    if (isAwaited) StartReboot({});
}

void GameManager::OpenURL(const std::string& json, TransactionLogic*) { HttpUtils::OpenWebPage(json); }

// Pauses

void GameManager::OnApplicationPause(bool paused) { paused ? Pause() : Resume(); }

void GameManager::Pause()
{
    m_pauseStartTime = Now();
    const auto adverts = AdvertManager::Instance();
    const auto social = SocialManager::Instance();
    m_showingAdvertOrIap = (adverts && adverts->IsShowingAdvert()) || (social && social->IsSigningIn());
}

void GameManager::Resume()
{
    constexpr double SHORT_PAUSE = 10; // seconds, after which nothing is asked for anew
    const auto server = ServerController::Instance();
    const double away = Now() - m_pauseStartTime;
    if (m_showingAdvertOrIap || !server || !server->HasAuth() || Lessons::Current().IsLessonRunning() || m_level != eLevel::FRONTEND ||
        away < SHORT_PAUSE || !m_resumeLogic.expired())
        return;
    server->TestConnection();
    FEFlowController::Instance()->RemoveAllChildFsms();
    ZT::SendFlowEvent("ON_RESUME_GAME");
    const auto logic = std::make_shared<ResumeGameLogic>(float(away), std::string(engine::EnumText(eLevel::FRONTEND)));
    m_resumeLogic = logic;
    logic->Submit({this, &GameManager::OnResumed});
}

void GameManager::OnResumed(TransactionLogic&)
{
    m_resumeLogic.reset();
    const FEScreenManager::Screens screens = *FEScreenManager::Instance()->GetScreenStack();
    for (const auto& screen : screens)
        if (screen) screen->Owner().Send("OnApplicationResume");
    Analytics::UpdateSessionBuckets();
}

void GameManager::SimulateUnpause()
{
    Pause();
    m_pauseStartTime = 0;
    Resume();
}

const bool GameManager::g_described = engine::Describe<GameManager>("GameManager");
