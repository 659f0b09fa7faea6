// How the game goes from one level to the next: what the last one held is dropped first.
#include "app/bundles/AssetBundleManager.h"
#include "app/GameManager.h"
#include "app/levels/LevelMission.h"
#include "device/Device.h"
#include "device/DeviceSettings.h"
#include "engine/core/Asset.h"
#include "engine/core/World.h"
#include "engine/device/OwnMemory.h"
#include "engine/picture/Picture.h"
#include "engine/storage/Preferences.h"
#include "foundation/Assert.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/missions/EnemyParams.h"
#include "gamedata/missions/MissionParams.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "report/Analytics.h"
#include "server/ServerTransactionController.h"
#include "sound/AudioMixerManager.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/textures/TextureManager.h"

using engine::NextFrame, engine::RealSeconds, engine::Task, engine::Until, engine::World;

static constexpr std::string_view MANAGEMENT_SCENES[] = {"BootGame", "Management", "SharedScreens"};

bool GameManager::IsManagementScene(std::string_view sceneName)
{
    return std::ranges::find(MANAGEMENT_SCENES, sceneName) != std::end(MANAGEMENT_SCENES);
}

float GameManager::GetLastLoadTime()
{
    const auto manager = Instance();
    return manager ? float(std::max(0., manager->m_loadEndTime - manager->m_loadStartTime)) : 0;
}

void GameManager::LoadFrontend()
{
    m_timeTracker = {};
    StartTask(LoadFrontendCo());
}

void GameManager::LoadMission()
{
    m_timeTracker = {};
    StartTask(LoadMissionCo());
}

void GameManager::LoadCutScene()
{
    m_timeTracker = {};
    StartTask(LoadCutSceneCo());
}

void GameManager::LoadUpdateClient() { StartTask(LoadClientScreenCo(eLevel::UPDATE_CLIENT, "UpdateClient")); }
void GameManager::LoadBannedClient() { StartTask(LoadClientScreenCo(eLevel::BANNED_CLIENT, "BannedClient")); }

static void QuietMixer()
{
    constexpr float SECONDS = 1;
    if (const auto mixer = AudioMixerManager::Instance()) mixer->TransitionToSnapshot("default", SECONDS);
}

Task GameManager::PrepareToLoadLevel(eLevel level)
{
    ZT::Assert::TestFormat(!m_isLoading, "PrepareToLoadLevel called twice? {}", engine::EnumText(level));
    co_await Until([this] { return !m_isLoading; });
    TrackTime("m_isLoading");
    QuietMixer();
    World& world = World::Current();
    world.GetClock().SetTimeScale(1); // whatever slowed the last level down is over
    m_isLoading = true;
    m_loadStartTime = world.Time();
    const bool hasHadLevel = m_level != eLevel::NONE;
    m_level = level;
    LevelMission::Current().LeaveStage(); // it shows no screens any more
    TrackTime("SetLevel");
    co_await Until([] { return !ZT::FEScreenManager::Instance()->IsTransitioning(); });
    TrackTime("FEScreenManager.IsTransitioning");
    engine::Preferences::Current().Save();
    TrackTime("PlayerPrefs.Save");
    LevelMission::Current().StopLoading();
    co_await Until([] { return !AssetBundleManager::Instance()->IsDownloadingAssets(); });
    co_await AssetBundleManager::Instance()->UnloadAllAssets();
    TrackTime("AddressableManager.UnloadAllAssets");
    co_await Until([] { return !World::Current().IsChangingScenes(); }); // one that is still being loaded would appear later
    std::vector<std::string> scenes;
    for (const auto& scene : world.Scenes())
        if (!IsManagementScene(scene->Name())) scenes.push_back(scene->Name());
    for (const std::string& scene : scenes) {
        const auto unload = world.StartUnloadingScene(scene);
        co_await Until([&] { return unload->IsDone(); });
    }
    TrackTime("UnloadSceneAsync");
    if (!Device::Instance().IsHighMemoryDevice()) {
        TextureManager::Instance()->UnloadAllTextures();
        TrackTime("TextureManager.UnloadAllTextures");
        engine::Assets::ReleaseUnused();
    }
    TrackTime("Resources.UnloadUnusedAssets");
    if (level == eLevel::MISSION) engine::Picture::Instance().ForgetHidden();    // a battle shows none of them
    if (hasHadLevel) engine::GiveBackFreeMemory();                               // a start takes more at once
    if (hasHadLevel && level == eLevel::FRONTEND) engine::GiveBackLibraryCode(); // nearly all shaders are there
    TrackTime("GC.Collect");
}

void GameManager::FinishLoading()
{
    m_isLoading = false;
    m_loadEndTime = World::Current().Time();
}

Task GameManager::LoadSceneOf(std::string name)
{
    const auto load = World::Current().StartLoadingScene(name);
    co_await Until([&] { return load->IsDone(); });
    TrackTime(name);
}

// The cars of the heroes who fight next, and the bosses that the map shows.
void GameManager::QueueCampaignBundles()
{
    const auto missions = MissionParams::Instance();
    const auto bundles = AssetBundleManager::Instance();
    const auto queueBosses = [&](int district) {
        const int first = missions->GetDistrictFirstMissionIndex(district);
        for (int i = 0; i < missions->GetNumMissionsInDistrict(district); ++i) {
            const CampaignMissionDefinition& mission = *missions->m_missions.at(size_t(first + i));
            if (mission.m_3dTemplate != "CharacterBoss" || mission.m_bosses.empty()) continue;
            if (const auto enemy = EnemyParams::Instance()->FindEnemyDefinition(mission.m_bosses.front().m_id))
                bundles->AddTemplateForDownloading(enemy->GetModel());
        }
    };

    const int next = PlayerData::GetNextCampaignLevel();
    const bool hasNext = next >= 0 && next < int(missions->m_missions.size());
    const int nextDistrict = hasNext ? missions->GetDistrict(next) : -1;
    if (hasNext) {
        const RosterData& roster = *PlayerData::GetRoster();
        const RosterData::Heroes heroes = roster.GetAttackTeam(RosterData::eAttackTeam::DEFAULT);
        const RosterData::Cars cars = roster.GetAttackTeamCars(RosterData::eAttackTeam::DEFAULT);
        for (size_t i = 0; i < heroes.size(); ++i)
            if (heroes[i]) bundles->AddTemplateForDownloading(heroes[i]->GetAssetBundle(i < cars.size() ? cars[i].get() : nullptr));
        queueBosses(nextDistrict);
    }
    const int shown = LevelMission::Current().ShownDistrict();
    const bool isAnother = shown >= 0 && shown < missions->GetNumDistricts() && shown != nextDistrict;
    if (isAnother) queueBosses(shown);
    if (hasNext || isAnother) bundles->StartDownloads();
}

Task GameManager::LoadFrontendCo()
{
    TrackTime("start");
    co_await PrepareToLoadLevel(eLevel::FRONTEND);
    QueueCampaignBundles();
    ZT::SendFlowEvent("ON_RESET", "overlay");
    TrackTime("FEFlowController.SendFlowEvent");
    QuietMixer();
    TrackTime("AudioMixerManager.TransitionToSnapshot");
    co_await LoadSceneOf("Frontend");
    co_await NextFrame();
    TrackTime("yield");
    co_await Until([] { return !ServerTransactionController::Instance()->IsBusy(false); });
    TrackTime("ServerTransactionController.IsBusy");
    co_await Until([] { return !TextureManager::Instance()->IsBusy(); });
    TrackTime("TextureManager.IsBusy");
    if (!Analytics::OnLoadComplete()) AssetBundleManager::Instance()->UpdateAndPrecache();
    TrackTime("AddressableManager.UpdateAndPrecache");
    m_timeTracker.Log("frontend_load_time");
    DeviceSettings::ApplyFramerateCap(true);
    FinishLoading();
    co_await RealSeconds(2);                                                                     // until the home screen is there
    if (!m_isLoading && m_level == eLevel::FRONTEND) engine::Picture::Instance().ForgetHidden(); // what only the start has shown
}

Task GameManager::LoadMissionCo()
{
    TrackTime("start");
    co_await PrepareToLoadLevel(eLevel::MISSION);
    while (engine::Picture::Instance().PrepareCanvases()) co_await NextFrame();
    while (engine::Picture::Instance().PrepareWorld(true)) co_await NextFrame();
    engine::Picture::Instance().ForgetCompiler();
    TrackTime("Picture.PrepareWorld");
    QuietMixer();
    TrackTime("AudioMixerManager.TransitionToSnapshot");
    co_await LoadSceneOf("M3Logic");
    m_hasPreparedStage = false;
    LevelMission::Current().PrepareForNextStage({this, &GameManager::OnStagePrepared});
    TrackTime("MissionController.PrepareForNextStage");
    co_await Until([this] { return m_hasPreparedStage; });
    TrackTime("busy");
    co_await Until([] { return !ServerTransactionController::Instance()->IsBusy(false); });
    TrackTime("ServerTransactionController.IsBusy");
    m_timeTracker.Log("mission_load_time");
    DeviceSettings::ApplyFramerateCap(false);
    FinishLoading();
}

Task GameManager::LoadCutSceneCo()
{
    TrackTime("start");
    co_await PrepareToLoadLevel(eLevel::FRONTEND);
    Analytics::OnLoadComplete();
    TrackTime("Analytics.OnLoadComplete");
    m_timeTracker.Log("cutscene_load_time");
    FinishLoading();
}

Task GameManager::LoadClientScreenCo(eLevel level, std::string scene)
{
    ShowLoadingScreen();
    co_await PrepareToLoadLevel(level);
    co_await LoadSceneOf(scene);
    ZT::FEScreenManager::Instance()->RemoveScreen("LoadingScreen", "loading");
    Analytics::OnLoadComplete();
    FinishLoading();
}

void GameManager::ShowLoadingScreen()
{
    const auto screens = ZT::FEScreenManager::Instance();
    if (!screens->IsScreenOnStack("LoadingScreen", true)) screens->PushScreen("LoadingScreen", "loading");
}
