// Collecting what the farms have made, and the icons that fly to the top bar.
#include "engine/core/World.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "player/base/BaseData.h"
#include "player/PlayerResources.h"
#include "requests/BaseRequests.h"
#include "screens/base/BaseWidgetManager.h"
#include "screens/base/building/BuildersBusyDialog.h"
#include "screens/base/building/StorageFullDialog.h"
#include "screens/base/BuildingPlotWidget.h"
#include "screens/home/HomeScreen.h"
#include "server/ServerTime.h"
#include "sound/SoundManager2D.h"
#include "ui/flow/FEFlowController.h"
#include "ui/shared/TopBar.h"
#include <numbers>

using engine::Ref, engine::Transform, engine::Vector3, engine::World, ZT::SimpleSceneObjectPool;

static constexpr int FEWEST_ICONS = 5, MOST_ICONS = 20;
static constexpr float LEAVING_TIME = 0.5f; // seconds in which all icons set off; each flies as long again

static int IconsFor(float part) { return int(engine::Lerp(float(FEWEST_ICONS), float(MOST_ICONS), std::clamp(part, 0.0f, 1.0f))); }

static void Sound(const std::string& id)
{
    if (const auto sounds = SoundManager2D::Instance()) sounds->PlaySound(id);
}

SimpleSceneObjectPool* BaseWidgetManager::PoolForResource(eResourceType type)
{
    switch (type) {
    case eResourceType::gems: return &m_collectedGems;
    case eResourceType::cash: return &m_collectedCash;
    case eResourceType::metal: return &m_collectedMetal;
    case eResourceType::cubes: return &m_collectedCubes;
    default: return nullptr;
    }
}

int BaseWidgetManager::CollectFarmClicked(BuildingPlotWidget& plot)
{
    FarmBuildingData& farm = dynamic_cast<FarmBuildingData&>(*plot.BuildingData());
    const eResourceType type = farm.ResourceType();
    if (PlayerData::GetResources()->GetResource(type) >= PlayerData::GetBase()->GetMaxStorage(type)) {
        TellStorageFull(type);
        return 0;
    }
    const auto level = farm.GetLevelDefinition();
    const float fillTime = level && level->m_farmRate > 0 ? level->FillTimeSeconds() : 0;
    const float filled = fillTime > 0 ? 1 - farm.GetTimeUntilFull() / fillTime : 0;
    double newFarmTime = 0;
    const int amount = farm.GetCollectAmount(newFarmTime);
    if (amount <= 0) return 0;
    FlyToTopBar(&plot.GetTransform(), type, std::min(amount, IconsFor(filled)));
    std::make_shared<CollectFarmLogic>(farm, amount, newFarmTime)->Submit();
    return amount;
}

// In full once in a while, in short between that.
void BaseWidgetManager::TellStorageFull(eResourceType type)
{
    static const char* const LAST_TIME = "lastResourceFullActionTime";
    const int now = int(int64_t(ServerTime::GetCurrentTimeInSeconds()));
    if (ZT::PerPlayerPrefs::GetInt(LAST_TIME) + ClientTweakParams::Instance()->m_resourceFullActionCooldown >= now)
        return HomeScreen::Instance()->ShowResourceFull(type);
    ZT::PerPlayerPrefs::SetInt(LAST_TIME, now);
    if (PlayerData::GetBase()->HasFreeBuilder()) {
        StorageFullDialog::Instance()->Init(type, true, "CollectFarm");
        ZT::SendFlowEvent("ON_STORAGE_FULL");
    } else {
        BuildersBusyDialog::Open([](bool) { ZT::SendFlowEvent("ON_BACK"); }, type);
    }
}

void BaseWidgetManager::CollectCashVanClicked(Ref<Transform> source, int, float percentCollected)
{
    FlyToTopBar(source, eResourceType::cash, IconsFor(percentCollected));
}

void BaseWidgetManager::CollectVipClicked(Ref<Transform> source) { FlyToTopBar(source, eResourceType::gems, MOST_ICONS); }

void BaseWidgetManager::FlyToTopBar(Ref<Transform> source, eResourceType type, int count)
{
    const Ref<Transform> target = TopBar::Instance()->GetTargetForResource(type);
    Sound(type == eResourceType::cubes ? "collect_item" : "collect_" + engine::EnumText(type));
    if (target) StartTask(AnimateResourcesToTopBar(source, target, type, count));
}

// One after the other, each on a bow of its own.
engine::Task BaseWidgetManager::AnimateResourcesToTopBar(Ref<Transform> source, Ref<Transform> target, eResourceType type, int count)
{
    struct Icon {
        Ref<engine::SceneObject> m_object;
        Vector3 m_bow;
    };
    std::vector<Icon> icons;
    const float delayBetween = LEAVING_TIME / std::max(0.01f, float(count - 1));
    for (float t = 0; t < 1;) {
        t += World::Current().DeltaTime();
        if (!source || !target) break;
        const Vector3 start = source->Position(), end = target->Position();
        const Vector3 way{end.x - start.x, end.y - start.y, 0};
        const Vector3 side = Cross(way, Vector3(0, 0, 1)) * 0.1f;
        while (int(icons.size()) < std::min(count, int(t / delayBetween) + 1)) {
            const Ref<engine::SceneObject> icon = PoolForResource(type)->GetFreeGO();
            icon->SetActive(true);
            icons.push_back({icon, side * World::Current().GetRandom().Range(-1.0f, 1.0f)});
        }
        for (size_t i = 0; i < icons.size(); ++i) {
            auto& [icon, bow] = icons[i];
            if (!icon) continue; // it has arrived, and may fly for somebody else by now
            const float part = std::min(1.0f, (t - delayBetween * float(i)) / LEAVING_TIME);
            icon->GetTransform().SetPosition(engine::Lerp(start, end, part) + bow * std::sin(part * std::numbers::pi_v<float>));
            if (part < 1) continue;
            std::exchange(icon, {})->SetActive(false);
            Sound("coin");
        }
        co_await engine::NextFrame();
    }
    for (const Icon& icon : icons)
        if (icon.m_object) icon.m_object->SetActive(false);
}
