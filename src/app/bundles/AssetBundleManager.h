#pragma once
// Has the templates and scenes that a level needs ready: whoever prepares a level names their keys, and they are there once nothing is being
// downloaded any more.
//
//     AssetBundleManager::Instance()->AddTemplateForDownloading("Actors/GunAttackCar");
//     AssetBundleManager::Instance()->StartDownloads();
//     co_await engine::Until([] { return !AssetBundleManager::Instance()->IsDownloadingAssets(); });
//
// What came with the game is always there. The game server can add bundles to it (see BundlePackage): those that the next level needs are
// fetched before it, with progress, and those that the player may need soon while nothing else uses the connection. A level never waits long
// for a server that is away.
#include "app/bundles/BundlePackage.h"
#include "engine/core/Enum.h"
#include "engine/core/Scene.h"
#include "foundation/scene/SceneSingleton.h"
#include "player/Downloads.h"
#include <cstdint>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

class TransactionLogic;

class AssetBundleManager : public ZT::SceneSingleton<AssetBundleManager>, public Downloads {
public:
    enum class eState { UNINITIALISED, INITIALISING, UPDATING_CATALOG, READY };

    // What the next level needs
    void AddTemplateForDownloading(const std::string& key);
    void AddSceneForDownloading(const std::string& key) { AddKeyForDownload(key); }
    void AddKeyForDownload(const std::string& key);
    void StartDownloads();
    bool IsDownloadingAssets() const { return m_isDownloadingAssets; }
    float GetDownloadProgress(int64_t& totalBytes) const; // 0 to 1

    bool IsLoaded(const std::string& key) const { return m_loadedTemplates.contains(key); }
    engine::SceneObject* GetTemplate(const std::string& key, bool checkIfDownloading = true) const; // none when it isn't there
    engine::TaskHandle LoadScene(const std::string& key, engine::eLoad mode = engine::eLoad::Additive);
    engine::TaskHandle UnloadScene(const std::string& key);
    bool IsSceneLoaded(const std::string& key) const { return m_loadedSceneInstances.contains(key); }
    engine::Scene* GetScene(const std::string& key) const;
    engine::TaskHandle UnloadAllAssets();
    void DumpLoadedTemplates(std::string_view place) const; // tells the log what is loaded there

    // What the player may need soon
    void UpdateAndPrecache();
    void CheckAssetBundles(const std::set<std::string>& keys) override;
    void PrecacheAsset(const std::string& key) override;
    void CheckNextMissionAssetBundles() override;

    void Init(bool retry);
    void UpdateCatalog();
    eState State() const { return m_state; }

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnDestroy() override;

private:
    engine::Task Register();
    engine::Task InitializeFallback();
    engine::Task CacheFile(std::string remotePath);
    engine::Task InitAgain();
    engine::Task UpdateCatalogCo(std::string remotePath);
    engine::Task DownloadAssetsCo();
    engine::Task DownloadDependencies(std::vector<std::string> keys);
    engine::Task CheckAssetBundlesCo(std::vector<std::string> keys);
    engine::Task LoadSceneCo(std::string key, engine::eLoad mode);
    engine::Task UnloadSceneCo(std::string key);
    engine::Task UnloadAllAssetsCo();
    void PrecacheNext();
    void UpdateAssetBundles(const std::string& json, TransactionLogic* logic); // a pushed command

    eState m_state = eState::UNINITIALISED;
    std::unordered_map<std::string, std::shared_ptr<engine::SceneChange>> m_loadedSceneInstances;
    std::unordered_map<std::string, engine::Ref<engine::SceneObject>> m_loadedTemplates;
    std::vector<std::string> m_requiredKeys, m_requiredTemplates;
    std::set<std::string> m_precachedKeys; // ever asked for
    std::vector<std::string> m_pendingPrecacheKeys;
    std::string m_currentPrecacheAssetKey;
    std::optional<BundleDownload> m_precacheHandle;
    double m_precacheCooldownTime = 0; // none starts before it
    BundlePackage m_package;
    bool m_retryInit = false;
    int64_t m_totalDownloadedOnDemand = 0, m_totalDownloadedPrefetch = 0; // the second is only reported
    int64_t m_downloadingAssetSize = 0;
    float m_downloadingAssetProgress = 0;
    bool m_isDownloadingAssets = false, m_isCheckingAssetBundles = false;
    static const bool g_described;
};
ENUM_NAMES(AssetBundleManager::eState, UNINITIALISED, INITIALISING, UPDATING_CATALOG, READY)
