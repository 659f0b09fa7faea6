#include "app/bundles/AssetBundleManager.h"
#include "engine/core/Describe.h"
#include "engine/core/Utf8.h"
#include "engine/core/World.h"
#include "engine/device/Machine.h"
#include "engine/storage/Settings.h"
#include "foundation/Assert.h"
#include "foundation/codecs/hmac.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/goals/QuestParams.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/ServerGameParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/TableHooks.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "report/Analytics.h"
#include "server/http/HttpRequest.h"
#include "server/ServerSettings.h"
#include "server/ServerTransactionController.h"

using engine::Task, engine::TaskHandle, engine::Until, engine::World;

static bool Contains(const std::vector<std::string>& keys, const std::string& key) { return std::ranges::find(keys, key) != keys.end(); }

static void LogError(const std::string& message) { Debug::LogError("AssetBundles: Error: " + message); }

static void LogVerbose(const std::string& message)
{
    constexpr int AS_EVENTS = 1;
    const auto tweaks = ClientTweakParams::Instance();
    if (tweaks && tweaks->m_verboseAddressableLogs & AS_EVENTS)
        Analytics::Log("addressables_verbose", engine::Value::NewObject({{"message", message}}), Analytics::k_eNone);
}

void AssetBundleManager::DumpLoadedTemplates(std::string_view place) const
{
    LogVerbose(fmt::format("Loaded templates: {}", place));
    for (const auto& [key, original] : m_loadedTemplates) LogVerbose(fmt::format("    {}: {}", key, original ? original->Name() : "gone"));
}

void AssetBundleManager::Awake()
{
    SceneSingleton::Awake();
    Provide(this);
}

void AssetBundleManager::Start() { StartTask(Register()); }

Task AssetBundleManager::Register()
{
    co_await Until([] { return ServerGameParams::Instance() && ServerGameParams::Instance()->IsInitialised(); });
    ServerTransactionController::RegisterResponse("updateAddressables", {this, &AssetBundleManager::UpdateAssetBundles});
    ServerGameParams::Instance()->m_gameDataUpdatedEvents.Add({this, &AssetBundleManager::UpdateAndPrecache});
    TableHooks::Current().m_requestScene = [](const std::string& key) { Instance()->AddSceneForDownloading(key); };
    TableHooks::Current().m_requestTemplate = [](const std::string& key) { Instance()->AddTemplateForDownloading(key); };
    UpdateCatalog();
}

void AssetBundleManager::OnDestroy()
{
    ServerTransactionController::UnregisterResponse("updateAddressables", {this, &AssetBundleManager::UpdateAssetBundles});
    if (const auto tables = ServerGameParams::Instance())
        tables->m_gameDataUpdatedEvents.Remove({this, &AssetBundleManager::UpdateAndPrecache});
}

// The package and its catalogue

// The game server keeps the bundles; without one, the tables may name a place. Empty when nobody has any.
static std::string CatalogueUrl()
{
    if (!engine::Settings::Current().Get("server_host").empty()) return ServerSettings::GetServerURL() + "bundles/catalog_109.json";
    const auto tweaks = ClientTweakParams::Instance();
    return tweaks ? tweaks->m_catalogUrlAndroid : std::string();
}

static std::string FolderOf(const std::string& url) { return url.substr(0, url.rfind('/') + 1); }
static std::string HashFileOf(const std::string& url) { return url.substr(0, url.rfind(".json")) + ".hash"; }

static void LogFailure(std::string_view operation, std::string_view exception)
{
    LogError(fmt::format("{} failed, status = Failed, exception = {}", operation, exception.empty() ? "null" : exception));
}

void AssetBundleManager::Init(bool retry)
{
    m_retryInit = retry;
    if (m_state != eState::UNINITIALISED) return;
    m_state = eState::INITIALISING;
    try {
        if (const std::string url = CatalogueUrl(); !url.empty()) m_package.Initialise(url);
    } catch (const std::exception& fault) {
        LogError(fmt::format("InitializeAsync threw exception: {}", fault.what()));
        StartTask(InitializeFallback());
        return;
    }
    m_state = eState::READY;
    UpdateCatalog();
}

// The catalogue on this device is spoiled: a new copy is fetched.
Task AssetBundleManager::InitializeFallback()
{
    const std::string url = CatalogueUrl();
    co_await CacheFile(HashFileOf(url));
    co_await CacheFile(url);
    try {
        m_package.Initialise(url);
        m_state = eState::READY;
        UpdateCatalog();
    } catch (const std::exception& fault) {
        m_state = eState::UNINITIALISED;
        LogFailure("LoadContentCatalogAsync", fault.what());
        if (m_retryInit) StartTask(InitAgain());
    }
}

Task AssetBundleManager::InitAgain()
{
    co_await engine::RealSeconds(1);
    Init(m_retryInit);
}

// Until it is there
Task AssetBundleManager::CacheFile(std::string remotePath)
{
    constexpr double PAUSE = 2;
    for (;; co_await engine::RealSeconds(PAUSE)) {
        const auto request = std::make_shared<HttpRequest>(remotePath);
        request->Send();
        co_await Until([&] { return request->isDone(); });
        const std::string& body = request->Bytes();
        if (!request->error().empty() || body.empty()) continue;
        const std::string* length = request->GetResponseHeader("Content-Length");
        if (length && *length != std::to_string(body.size())) {
            LogError(fmt::format("Detected truncated download, got {}b, expected {}b", body.size(), *length));
            continue;
        }
        try {
            BundlePackage::CacheFile(remotePath, body);
            co_return;
        } catch (const std::system_error& fault) { // there is no room
            LogError(fault.what());
        }
    }
}

void AssetBundleManager::UpdateCatalog()
{
    const std::string url = CatalogueUrl();
    if (m_state != eState::READY || url.empty()) return;
    m_state = eState::UPDATING_CATALOG;
    StartTask(UpdateCatalogCo(url));
}

Task AssetBundleManager::UpdateCatalogCo(std::string remotePath)
{
    constexpr int PATIENCE = 5000; // milliseconds; a level may be waiting
    constexpr int NOT_FOUND = 404; // of a server without bundles
    const auto check = std::make_shared<HttpRequest>(HashFileOf(remotePath));
    check->connectTimeout(PATIENCE);
    check->Send();
    co_await Until([&] { return check->isDone(); });
    m_state = eState::READY;
    if (check->status() == NOT_FOUND) co_return;
    if (!check->error().empty()) {
        LogFailure("CheckForCatalogUpdates", check->error());
        co_return;
    }
    const std::string hash(engine::Trimmed(check->Bytes()));
    if (hash == m_package.CatalogueHash()) co_return;
    const auto update = std::make_shared<HttpRequest>(remotePath);
    update->Send();
    co_await Until([&] { return update->isDone(); });
    try {
        if (!update->error().empty()) throw std::runtime_error(update->error());
        if (ZT::hmac::Digest(update->Bytes()) != hash) throw std::runtime_error("the catalogue isn't the one that was announced");
        m_package.UseCatalogue(update->Bytes());
        m_pendingPrecacheKeys.assign(m_precachedKeys.begin(), m_precachedKeys.end()); // each may have got something new
    } catch (const std::exception& fault) {
        LogFailure("UpdateCatalogs", fault.what());
    }
}

// What the next level needs

void AssetBundleManager::AddTemplateForDownloading(const std::string& key)
{
    if (Contains(m_requiredTemplates, key)) return;
    if (IsLoaded(key)) return LogError("Template already loaded? " + key);
    m_requiredTemplates.push_back(key);
    AddKeyForDownload(key);
    LogVerbose("Template needed: " + key);
}

void AssetBundleManager::AddKeyForDownload(const std::string& key)
{
    if (!Contains(m_requiredKeys, key)) m_requiredKeys.push_back(key);
}

void AssetBundleManager::StartDownloads() { StartTask(DownloadAssetsCo()); }

Task AssetBundleManager::DownloadAssetsCo()
{
    ZT::Assert::Test(!m_isDownloadingAssets, "Download assets called twice");
    co_await Until([this] { return !m_isDownloadingAssets; });
    m_downloadingAssetProgress = 0;
    m_downloadingAssetSize = 0;
    m_isDownloadingAssets = true;
    const std::vector<std::string> keys = std::exchange(m_requiredKeys, {}), templates = m_requiredTemplates;
    Init(true);
    co_await DownloadDependencies(keys);
    for (const std::string& key : templates) {
        if (IsLoaded(key)) continue;
        engine::SceneObject* original = World::Current().FindTemplate(key);
        ZT::Assert::TestFormat(original, "Failed to load template {}", key);
        m_loadedTemplates[key] = original;
        co_await engine::NextFrame(); // a file for each frame, so that the loading screen moves
    }
    m_isDownloadingAssets = false;
    m_downloadingAssetProgress = 1;
    if (!m_requiredKeys.empty()) StartDownloads();
}

static void LogFailedDownload(engine::Value parameters)
{
    parameters.Set("action", "precache_failed");
    Analytics::Log("addressables", parameters, Analytics::k_eNone);
}

// The level goes on with what came with the game when a server is away or sends rubbish.
Task AssetBundleManager::DownloadDependencies(std::vector<std::string> keys)
{
    constexpr double PATIENCE = 6, PAUSE = 1; // seconds
    constexpr int ATTEMPTS = 2;
    const engine::Clock& clock = World::Current().GetClock();
    co_await Until([&, end = clock.RealTime() + PATIENCE] { return m_state == eState::READY || clock.RealTime() > end; });
    if (m_state != eState::READY) co_return;
    if (const auto tweaks = ClientTweakParams::Instance(); tweaks && tweaks->m_clearAddressableCache) m_package.Clear(keys);
    for (const auto& file : m_package.GetMissing(keys)) m_downloadingAssetSize += file.size;
    if (m_downloadingAssetSize == 0) co_return;
    for (int attempt = 1; attempt <= ATTEMPTS; ++attempt) {
        BundleDownload download(m_package, keys, FolderOf(CatalogueUrl()));
        if (!download.IsDone()) {
            m_totalDownloadedOnDemand += m_downloadingAssetSize;
            Analytics::Log("addressables_get",
                           engine::Value::NewObject({{"size", m_downloadingAssetSize},
                                                     {"progress", download.PercentComplete()},
                                                     {"total_on_demand", m_totalDownloadedOnDemand},
                                                     {"total_prefetch", m_totalDownloadedPrefetch}}),
                           Analytics::k_eNone);
        }
        while (!download.IsDone()) {
            m_downloadingAssetProgress = download.PercentComplete();
            co_await engine::NextFrame();
        }
        if (download.Error().empty()) break;
        LogVerbose("Download failed: " + download.Error());
        m_downloadingAssetProgress = 0;
        LogFailedDownload(engine::Value::NewObject({{"progress", 0.f}}));
        if (attempt < ATTEMPTS) co_await engine::RealSeconds(PAUSE);
    }
    m_downloadingAssetProgress = 1;
}

float AssetBundleManager::GetDownloadProgress(int64_t& totalBytes) const
{
    totalBytes = m_downloadingAssetSize;
    return m_downloadingAssetProgress;
}

engine::SceneObject* AssetBundleManager::GetTemplate(const std::string& key, bool checkIfDownloading) const
{
    ZT::Assert::Test(!checkIfDownloading || !m_isDownloadingAssets, "Requesting template while still loading");
    ZT::Assert::Test(Contains(m_requiredTemplates, key), "Template not requested " + key);
    const auto found = m_loadedTemplates.find(key);
    if (found != m_loadedTemplates.end()) {
        if (found->second) return found->second;
        LogError("Handle.Result null key=" + key);
    }
    LogError("Failed loading from asset bundle " + key);
    return nullptr;
}

TaskHandle AssetBundleManager::LoadScene(const std::string& key, engine::eLoad mode) { return StartTask(LoadSceneCo(key, mode)); }
TaskHandle AssetBundleManager::UnloadScene(const std::string& key) { return StartTask(UnloadSceneCo(key)); }

Task AssetBundleManager::LoadSceneCo(std::string key, engine::eLoad mode)
{
    auto& change = m_loadedSceneInstances[key];
    if (!change) change = World::Current().StartLoadingScene(key, mode);
    co_await Until([load = change] { return load->IsDone(); });
    if (World::Current().IsSceneLoaded(key)) co_return;
    m_loadedSceneInstances.erase(key);
    LogError("Scene not in asset bundles " + key);
}

Task AssetBundleManager::UnloadSceneCo(std::string key)
{
    const auto found = m_loadedSceneInstances.find(key);
    if (found == m_loadedSceneInstances.end()) {
        LogError("Scene not in asset bundles " + key);
        co_return;
    }
    co_await Until([load = found->second] { return load->IsDone(); });
    m_loadedSceneInstances.erase(key);
    const auto unload = World::Current().StartUnloadingScene(key);
    co_await Until([&] { return unload->IsDone(); });
}

engine::Scene* AssetBundleManager::GetScene(const std::string& key) const
{
    if (!IsSceneLoaded(key)) LogError("Scene not in asset bundles " + key);
    return World::Current().FindScene(key);
}

TaskHandle AssetBundleManager::UnloadAllAssets()
{
    for (const std::string& key : m_requiredTemplates) LogVerbose("Template is unloaded: " + key);
    return StartTask(UnloadAllAssetsCo());
}

Task AssetBundleManager::UnloadAllAssetsCo()
{
    while (!m_loadedSceneInstances.empty()) co_await UnloadSceneCo(m_loadedSceneInstances.begin()->first);
    m_requiredTemplates.clear();
    m_loadedTemplates.clear();
    m_requiredKeys.clear();
    LogVerbose("All templates are unloaded");
}

// What the player may need soon

void AssetBundleManager::UpdateAndPrecache()
{
    UpdateCatalog();
    if (!PlayerData::Instance()) return;
    std::set<std::string> keys;
    MissionParams::Instance()->GetRequiredPrecacheAssetBundles(keys);
    QuestParams::Instance()->GetRequiredAssetBundles(keys);
    PlayerData::GetRoster()->GetRequiredAssetBundles(keys);
    CarParams::Instance()->GetRequiredAssetBundles(keys);
    CheckAssetBundles(keys);
}

void AssetBundleManager::CheckAssetBundles(const std::set<std::string>& keys)
{
    if (std::exchange(m_isCheckingAssetBundles, true)) return;
    StartTask(CheckAssetBundlesCo({keys.begin(), keys.end()}));
}

Task AssetBundleManager::CheckAssetBundlesCo(std::vector<std::string> keys)
{
    co_await Until([] { return ServerTransactionController::Instance(); });
    Init(true);
    co_await Until([this] { return m_state == eState::READY; });
    for (const std::string& key : keys) PrecacheAsset(key);
    m_isCheckingAssetBundles = false;
}

void AssetBundleManager::PrecacheAsset(const std::string& key)
{
    if (m_precachedKeys.insert(key).second) m_pendingPrecacheKeys.push_back(key);
}

void AssetBundleManager::CheckNextMissionAssetBundles()
{
    constexpr int AHEAD = 5;
    const auto& missions = MissionParams::Instance()->m_missions;
    const size_t index = size_t(PlayerData::GetNextCampaignLevel() + AHEAD);
    if (index >= missions.size()) return;
    std::set<std::string> keys;
    missions[index]->GetRequiredAssetBundles(keys, keys);
    for (const std::string& key : keys) PrecacheAsset(key);
}

// One at a time, while nothing else needs the connection
void AssetBundleManager::Update()
{
    if (m_state != eState::READY || (m_pendingPrecacheKeys.empty() && !m_precacheHandle)) return;
    const auto transport = ServerTransactionController::Instance();
    if (!transport || transport->IsBusy(false) || engine::Machine::Current().Reach() != engine::eReach::LocalNetwork) return;
    if (ClientTweakParams::Instance()->m_precacheAddressables) PrecacheNext();
}

void AssetBundleManager::PrecacheNext()
{
    constexpr double COOLDOWN = 10; // seconds
    const double now = World::Current().GetClock().RealTime();
    if (!m_precacheHandle) {
        if (m_precacheCooldownTime > now) return;
        m_currentPrecacheAssetKey = m_pendingPrecacheKeys.front();
        m_precacheHandle.emplace(m_package, std::vector{m_currentPrecacheAssetKey}, FolderOf(CatalogueUrl()));
    }
    if (!m_precacheHandle->IsDone()) return;
    std::erase(m_pendingPrecacheKeys, m_currentPrecacheAssetKey);
    if (!m_precacheHandle->Error().empty()) {
        LogFailedDownload(
            engine::Value::NewObject({{"key", m_currentPrecacheAssetKey}, {"progress", m_precacheHandle->PercentComplete()}}));
        m_pendingPrecacheKeys.push_back(m_currentPrecacheAssetKey);
        if (m_pendingPrecacheKeys.size() == 1) m_precacheCooldownTime = now + COOLDOWN;
    }
    m_currentPrecacheAssetKey.clear();
    m_precacheHandle.reset();
}

void AssetBundleManager::UpdateAssetBundles(const std::string& json, TransactionLogic*)
{
    bool clear = false;
    ZT::DictReader(json).Serialise("clear", clear);
    if (clear) m_precachedKeys.clear();
    UpdateAndPrecache();
}

const bool AssetBundleManager::g_described = engine::Describe<AssetBundleManager>("AssetBundleManager");
