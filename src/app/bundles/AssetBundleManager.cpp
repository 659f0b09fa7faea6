#include "app/bundles/AssetBundleManager.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/device/Machine.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictReader.h"
#include "gamedata/goals/QuestParams.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/ServerGameParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "gamedata/TableHooks.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include "report/Analytics.h"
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

void AssetBundleManager::Init(bool)
{
    if (m_state == eState::UNINITIALISED) m_state = eState::READY; // the content lies on this machine, so there is nothing to wait for
}

void AssetBundleManager::UpdateCatalog() {} // it came with the game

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
    m_requiredKeys.clear();
    Init(true);
    const std::vector<std::string> templates = m_requiredTemplates;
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
    if (found != m_loadedTemplates.end() && found->second) return found->second;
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

// One at a time, while nothing else needs the connection. Here all of it is there already.
void AssetBundleManager::Update()
{
    if (m_pendingPrecacheKeys.empty() || m_state != eState::READY) return;
    const auto transport = ServerTransactionController::Instance();
    if (!transport || transport->IsBusy(false) || engine::Machine::Current().Reach() != engine::eReach::LocalNetwork) return;
    if (ClientTweakParams::Instance()->m_precacheAddressables) m_pendingPrecacheKeys.clear();
}

void AssetBundleManager::UpdateAssetBundles(const std::string& json, TransactionLogic*)
{
    bool clear = false;
    ZT::DictReader(json).Serialise("clear", clear);
    if (clear) m_precachedKeys.clear();
    UpdateAndPrecache();
}

const bool AssetBundleManager::g_described = engine::Describe<AssetBundleManager>("AssetBundleManager");
