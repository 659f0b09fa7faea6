#include "screens/campaign/CampaignButton.h"
#include "app/bundles/AssetBundleManager.h"
#include "battle/actors/ActorHealth.h"
#include "battle/actors/EnemyActor.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/motion/Animator.h"
#include "engine/picture/ParticleEffect.h"
#include "engine/ui/canvas/RectTransform.h"
#include "foundation/lists/ListExtensions.h"
#include "gamedata/missions/EnemyParams.h"
#include "screens/campaign/CampaignProgress.h"
#include "screens/campaign/CampaignRewardWidget.h"
#include "screens/campaign/CampaignScreen.h"
#include "screens/campaign/EnemyWidget.h"
#include "screens/campaign/ModelFade.h"
#include "screens/campaign/StillPicture.h"
#include "ui/dd/Variables.h"

using engine::Ref, engine::SceneObject, engine::Vector2, engine::World;

static constexpr const char* BOSS_MODEL = "CharacterBoss"; // shows the mission's own boss
static constexpr float FULL_HEALTH = 100;

void CampaignButton::Init(Mission mission, bool isUnlocked, bool hasStars)
{
    StopParticles();
    m_mission = std::move(mission);
    if (!m_dd) m_dd = Get<ZT::Variables>();
    const int stars = CampaignProgress::GetStars(*m_mission);
    const auto boss = m_mission->m_bosses.empty() ? nullptr : EnemyParams::Instance()->FindEnemyDefinition(m_mission->m_bosses[0].m_id);
    m_dd->SetVariable("stars", stars);
    m_dd->SetVariable("state", !isUnlocked ? "LOCKED" : stars > 0 ? "UNLOCKED" : "NEXT");
    m_dd->SetVariable("index", m_mission->m_missionIndex);
    m_dd->SetVariable("is_special", m_mission->m_isSpecial);
    m_dd->SetVariable("show_stars", hasStars && isUnlocked);
    m_dd->SetVariable("side", m_mission->m_mapPosition.x < 0 ? "LEFT" : "RIGHT"); // of the map
    m_dd->SetVariable("boss", boss && m_mission->m_isSpecial ? EnemyWidget::GetPicture(*boss) : "");
    for (const Ref<CampaignRewardWidget>& reward : Owner().GetAllBelow<CampaignRewardWidget>(true)) reward->Init(m_mission);
    ShowModel(boss.get());
}

// What belonged to another mission doesn't go on in this one.
void CampaignButton::StopParticles()
{
    for (const Ref<engine::ParticleEffect>& effect : Owner().GetAllBelow<engine::ParticleEffect>(true)) {
        if (effect->PlaysOnAwake() || !effect->IsEmitting()) continue;
        effect->Stop();
        effect->Clear();
    }
}

void CampaignButton::ShowModel(const EnemyDefinition* boss)
{
    CampaignScreen& screen = *CampaignScreen::Instance();
    screen.Stop(m_downloadCoroutine);
    if (m_renderTextureObject) World::Current().Destroy(*m_renderTextureObject);
    m_renderTextureObject = {};
    const std::string& model = m_mission->m_3dTemplate;
    m_dd->SetVariable("has_render_texture", !model.empty());
    if (model.empty()) return;
    m_renderTextureObject = &World::Current().Instantiate("RenderTextureCameras/" + model, &m_renderTextureAnchor->Owner());
    const auto ownHeight = m_renderTextureObject->Get<CampaignRenderTexture>();
    m_dd->SetVariable("reward_pos", Vector2{0, ownHeight ? ownHeight->m_rewardHeight : m_defaultRewardHeight});
    if (!boss) return;
    if (model == BOSS_MODEL)
        screen.StartTask(m_downloadCoroutine, ShowBoss(boss->GetModel(), boss->m_element));
    else if (const auto dd = m_renderTextureObject->Get<ZT::Variables>())
        dd->SetVariable("color", boss->m_element);
}

engine::Task CampaignButton::ShowBoss(std::string model, eElement colour)
{
    AssetBundleManager& bundles = *AssetBundleManager::Instance();
    const Ref<SceneObject> preview = m_renderTextureObject;
    const Ref<ZT::TweenAlpha> fade = preview->GetBelow<ZT::TweenAlpha>(true);
    const bool isReady = bundles.IsLoaded(model);
    if (!isReady) {
        bundles.AddTemplateForDownloading(model);
        ModelFade::Hide(fade);
    }
    co_await engine::Until([&model] { return AssetBundleManager::Instance()->IsLoaded(model); });
    SceneObject& place = *preview->Find("Camera/Tilt/Rotate");
    SceneObject& boss = World::Current().Instantiate(*AssetBundleManager::Instance()->GetTemplate(model, false), &place);
    boss.SetLayerBelow(place.Layer());
    if (const auto health = boss.Get<ActorHealth>()) health->SetHealth(FULL_HEALTH);
    if (const auto dd = boss.Get<ZT::Variables>()) dd->SetVariable("color", colour);
    const auto actor = boss.Get<EnemyActor>();
    const auto animator = boss.GetBelow<engine::Animator>();
    if (actor && animator && !actor->IdleAnimations().empty())
        animator->ReplaceClip("Idle", ZT::ListExtensions::GetRandomElement(actor->IdleAnimations()));
    ModelFade::Show(fade, isReady);
    if (const auto picture = preview->GetBelow<StillPicture>()) picture->Take();
}

Ref<engine::RectTransform> CampaignButton::FirstActive(const Rects& rects)
{
    const auto found = std::ranges::find_if(rects, [](const auto& rect) { return rect && rect->Owner().IsActive(); });
    return found == rects.end() ? Ref<engine::RectTransform>() : *found;
}

void CampaignButton::HoldStars() { m_dd->SetVariable("show_stars", false); }

void CampaignButton::LandStars()
{
    m_dd->SetVariable("show_stars", true);
    if (const auto graph = Get<engine::Graph>()) graph->SendEvent("ON_STARS");
}

void CampaignButton::MissionClicked() { CampaignScreen::Instance()->OnMissionSelected(m_mission->m_id); }
void CampaignButton::LockedMissionClicked() { CampaignScreen::Instance()->ShowLockedPopup(*this); }

const bool CampaignButton::g_described = engine::Describe<CampaignButton>("CampaignButton")
                                             .Set<&CampaignButton::m_pinBounds>("pin_bounds")
                                             .Set<&CampaignButton::m_rewardBounds>("reward_bounds")
                                             .Set<&CampaignButton::m_renderTextureAnchor>("model_anchor")
                                             .Set<&CampaignButton::m_defaultRewardHeight>("reward_height")
                                             .On<&CampaignButton::MissionClicked>("MissionClicked")
                                             .On<&CampaignButton::LockedMissionClicked>("LockedMissionClicked")
                                             .Requires<ZT::Variables>();

const bool CampaignRenderTexture::g_described =
    engine::Describe<CampaignRenderTexture>("CampaignRenderTexture").Set<&CampaignRenderTexture::m_rewardHeight>("reward_height");
