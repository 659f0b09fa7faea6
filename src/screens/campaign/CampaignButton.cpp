#include "screens/campaign/CampaignButton.h"
#include "battle/actors/ActorHealth.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/canvas/RectTransform.h"
#include "engine/ui/graphics/ParticleGraphic.h"
#include "gamedata/AssetKeys.h"
#include "gamedata/missions/EnemyParams.h"
#include "screens/campaign/CampaignProgress.h"
#include "screens/campaign/CampaignRewardWidget.h"
#include "screens/campaign/CampaignScreen.h"
#include "screens/campaign/EnemyWidget.h"
#include "ui/dd/UIDataDictionary.h"
#include "ui/tween/Tweens.h"

using engine::Ref, engine::SceneObject, engine::Vector2, engine::World;

static constexpr const char* BOSS_MODEL = "CharacterBoss"; // shows the mission's own boss
static constexpr float FULL_HEALTH = 100;

void CampaignButton::Init(Mission mission, bool isUnlocked, bool hasStars)
{
    m_mission = std::move(mission);
    if (!m_dd) m_dd = Get<ZT::UIDataDictionary>();
    const int stars = CampaignProgress::GetStars(*m_mission);
    m_dd->SetVariable("stars", stars);
    m_dd->SetVariable("state", !isUnlocked ? "LOCKED" : stars > 0 ? "UNLOCKED" : "NEXT");
    m_dd->SetVariable("index", m_mission->m_missionIndex);
    m_dd->SetVariable("is_special", m_mission->m_isSpecial);
    m_dd->SetVariable("show_stars", hasStars && isUnlocked);
    const auto boss = m_mission->m_bosses.empty() ? nullptr : EnemyParams::Instance()->FindEnemyDefinition(m_mission->m_bosses[0].m_id);
    m_dd->SetVariable("boss", boss && m_mission->m_isSpecial ? EnemyWidget::GetPicture(*boss) : "");
    for (const Ref<CampaignRewardWidget>& reward : Owner().GetAllBelow<CampaignRewardWidget>(true)) reward->Init(m_mission);
    ShowModel();
}

void CampaignButton::ShowModel()
{
    if (m_renderTextureObject) World::Current().Destroy(*m_renderTextureObject);
    m_renderTextureObject = {};
    CampaignScreen& screen = *CampaignScreen::Instance();
    screen.Stop(m_downloadCoroutine);
    const bool hasModel = !m_mission->m_3dTemplate.empty();
    m_dd->SetVariable("has_render_texture", hasModel);
    if (!hasModel) return;
    m_renderTextureObject =
        &World::Current().Instantiate("RenderTextureCameras/" + m_mission->m_3dTemplate, &m_renderTextureAnchor->Owner());
    const auto ownHeight = m_renderTextureObject->Get<CampaignRenderTexture>();
    m_dd->SetVariable("reward_pos", Vector2{0, ownHeight ? ownHeight->m_rewardHeight : m_defaultRewardHeight});
    const auto boss = m_mission->m_bosses.empty() ? nullptr : EnemyParams::Instance()->FindEnemyDefinition(m_mission->m_bosses[0].m_id);
    if (!boss) return;
    if (m_mission->m_3dTemplate == BOSS_MODEL)
        screen.StartTask(m_downloadCoroutine, ShowBoss(ActorKey(boss->m_characterTemplate), boss->m_element));
    else if (const auto dd = m_renderTextureObject->Get<ZT::UIDataDictionary>())
        dd->SetVariable("color", boss->m_element);
}

engine::Task CampaignButton::ShowBoss(std::string bossTemplate, eElement colour)
{
    const Ref<ZT::TweenAlpha> fade = m_renderTextureObject->GetBelow<ZT::TweenAlpha>(true);
    SceneObject& boss = World::Current().Instantiate(bossTemplate, m_renderTextureObject->Find("Camera/Tilt/Rotate").Get());
    if (const auto health = boss.Get<ActorHealth>()) health->SetHealth(FULL_HEALTH);
    if (const auto dd = boss.Get<ZT::UIDataDictionary>()) dd->SetVariable("color", colour);
    if (fade) fade->PlayForward();
    co_return;
}

Ref<engine::RectTransform> CampaignButton::FirstActive(const Rects& rects)
{
    const auto found = std::ranges::find_if(rects, [](const auto& rect) { return rect && rect->Owner().IsActive(); });
    return found == rects.end() ? Ref<engine::RectTransform>() : *found;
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
                                             .Requires<ZT::UIDataDictionary>();

const bool CampaignRenderTexture::g_described =
    engine::Describe<CampaignRenderTexture>("CampaignRenderTexture").Set<&CampaignRenderTexture::m_rewardHeight>("reward_height");
