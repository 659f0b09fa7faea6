// How the scenes of a mission's stages come and go, and how everybody gets in place.
#include "app/bundles/AssetBundleManager.h"
#include "battle/actors/ActorController.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/M3StageControl.h"
#include "battle/around/BattleVisuals.h"
#include "battle/rules/M3Game.h"
#include "device/Device.h"
#include "engine/core/Asset.h"
#include "engine/core/World.h"
#include "mission/kinds/MissionKind.h"
#include "mission/MissionController.h"
#include "mission/MissionTools.h"
#include "sound/MusicManager.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/textures/TextureManager.h"

using engine::Action, engine::Task, engine::Until, engine::World;

static bool IsIdle() { return !AssetBundleManager::Instance()->IsDownloadingAssets(); }

void MissionController::PrepareForNextStage(Action<> callback) { StartTask(LoadStage(std::move(callback))); }
void MissionController::SetupNextStage(Action<> callback) { StartTask(SetupStage(std::move(callback))); }

Task MissionController::LoadStage(Action<> callback)
{
    m_isStageReady = false;
    M3PlayerTeam::Instance()->LoadRequiredAssetBundles();
    m_kind->RequestAssets();
    const auto locale = MissionParams::Instance()->GetLocaleDefinition(CurrentStage().m_locale);
    NeedRow(locale, CurrentStage().m_locale).LoadRequiredAssetBundles();
    AssetBundleManager::Instance()->StartDownloads();
    co_await Until(IsIdle);
    AssetBundleManager::Instance()->DumpLoadedTemplates("pre scene load");

    const bool isLater = IsSequentialMission(true) && m_played.m_stageIndex > 0;
    const std::string before = isLater ? m_played.m_mission.m_stages.at(size_t(m_played.m_stageIndex) - 1).m_locale : "";
    const bool isSameScene = !isLater || before == locale->m_id;
    if (!isSameScene) {
        ZT::SendFlowEvent("ON_LOAD_NEXT_STAGE");
        co_await Until([] { return !ZT::FEScreenManager::Instance() || !ZT::FEScreenManager::Instance()->IsTransitioning(); });
        co_await UnloadLocale(MissionParams::Instance()->GetLocaleDefinition(before));
    }
    const bool isNewPlace = !AssetBundleManager::Instance()->IsSceneLoaded(locale->m_environmentScene);
    if (isNewPlace) co_await LoadLocale(locale);
    AssetBundleManager::Instance()->DumpLoadedTemplates("post scene load");
    if (isNewPlace) {
        for (const MissionProp& prop : m_played.m_mission.m_props)
            ActorController::Instance()->SpawnActor(prop.m_actorId, prop.m_spawnPoint, ActorKey(prop.m_template));
        if (const auto control = M3StageControl::Instance()) control->StageLoaded();
    }
    if (isSameScene) callback(); // else whoever asked has gone with the old scenes
}

Task MissionController::UnloadLocale(Locale locale)
{
    AssetBundleManager& bundles = *AssetBundleManager::Instance();
    for (const std::string& scene : {locale->m_logicScene, locale->m_environmentScene, locale->m_lightingScene})
        if (!scene.empty()) co_await bundles.UnloadScene(scene);
    if (Device::Instance().IsHighMemoryDevice()) co_return;
    if (const auto textures = TextureManager::Instance()) textures->UnloadAllTextures();
    engine::Assets::ReleaseUnused();
}

Task MissionController::LoadLocale(Locale locale)
{
    AssetBundleManager& bundles = *AssetBundleManager::Instance();
    StageNotes::Current().NewStage("Environment", true);
    co_await bundles.LoadScene(locale->m_lightingScene);
    World::Current().SetActiveScene(*bundles.GetScene(locale->m_lightingScene));
    co_await bundles.LoadScene(locale->m_environmentScene);
    if (!locale->m_logicScene.empty()) co_await bundles.LoadScene(locale->m_logicScene);
}

Task MissionController::SetupStage(Action<> callback)
{
    co_await Until(IsIdle);
    BattleVisuals::Current().StopAll();
    co_await Until([] { return bool(ActorController::Instance()); });
    ActorController::Instance()->DestroyAllActors(eActorType::ENEMY);
    co_await Until([] { return bool(M3Game::Instance()); });
    m_isStageReady = true;
    StageNotes::Current().NewStage(m_kind->StageName(), false);
    m_kind->SetupStage();
    const auto control = M3StageControl::Instance();
    if (const auto music = MusicManager::Instance(); music && !(control && control->m_handleMusic))
        music->TransitionMusic("mission", "default", true);
    callback();
}
