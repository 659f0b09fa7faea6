// The way between the chapters and a district.
#include "engine/core/World.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/maths/CurveUtils.h"
#include "gamedata/missions/CutSceneParams.h"
#include "mission/screens/CutSceneScreen.h"
#include "screens/campaign/CampaignScreen.h"
#include "screens/campaign/DistrictButtons.h"
#include "ui/screens/FEScreenManager.h"

using engine::Lerp, engine::RectTransform, engine::Vector2, engine::World;

static constexpr float FADE_SHARE = 0.5f; // of the zoom's time, in which a district appears behind a dialogue

// The chapters grow about the district's button, and the district grows out of it.
void CampaignScreen::ZoomOnDistrict(bool zoomIn, bool panOverDistrict, std::string cutscene)
{
    Vector2 point;
    if (const auto& button = m_buttonForDistrict[m_districtIndex])
        point = Vector2(m_chapterScroll->GetTransform().InverseTransformPoint(button->GetTransform().Position())) * -m_targetZoom;
    if (!CutSceneParams::Instance()->HasCutScene(cutscene)) cutscene.clear();
    StartTask(Zoom(zoomIn, point, panOverDistrict, std::move(cutscene)));
}

engine::Task CampaignScreen::Zoom(bool zoomIn, Vector2 point, bool panOverDistrict, std::string cutscene)
{
    m_isZooming = true;
    m_chapterView->SetAlpha(1);
    AllowPointers(false, false);
    const float topScroll = std::min(0.0f, m_contentRect->ParentRect()->Size().y - m_contentRect->Size().y);
    if (panOverDistrict) m_contentRect->SetAnchoredPosition({0, topScroll});
    RectTransform& chapters = RectTransform::Of(*m_chapterScroll);
    for (float t = 0; t < m_zoomTime;) {
        t += World::Current().DeltaTime();
        const float way = std::min(t / m_zoomTime, 1.0f), in = zoomIn ? way : 1 - way, scale = Lerp(1, m_targetZoom, in);
        chapters.SetLocalScale({scale, scale, 1});
        chapters.SetAnchoredPosition(point * in);
        const float districtScale = Lerp(m_districtViewZoom, 1, in);
        m_districtZoomNode->SetLocalScale({districtScale, districtScale, 1});
        if (cutscene.empty())
            m_districtView->SetAlpha(m_fadeCurve.Evaluate(in));
        else
            m_chapterView->SetAlpha(1 - way);
        co_await engine::NextFrame();
    }
    if (!cutscene.empty()) co_await PlayDistrictCutscene(std::move(cutscene));
    m_chapterView->SetAlpha(zoomIn ? 0 : 1);
    SendDistrictFsmEvent("ON_ANIMATE");
    if (panOverDistrict) co_await PanOverDistrict(topScroll);
    AllowPointers(!zoomIn, zoomIn);
    m_isZooming = false;
    if (!zoomIn) co_return;
    UpsellSideOffer();
    ShowDialog();
}

engine::Task CampaignScreen::PlayDistrictCutscene(std::string cutscene)
{
    ZT::FEScreenManager& screens = *ZT::FEScreenManager::Instance();
    const engine::Ref<CutSceneScreen> player = CutSceneScreen::Instance();
    player->Init(cutscene, {});
    screens.PushScreen("CampaignCutsceneBackground");
    screens.PushScreen("CutSceneScreen");
    co_await engine::Until([player] { return !player || !player->IsPlaying(); });
    screens.RemoveScreen("CutSceneScreen");
    screens.RemoveScreen("CampaignCutsceneBackground");
    const float time = m_zoomTime * FADE_SHARE;
    for (float t = 0; t < time;) {
        t += World::Current().DeltaTime();
        m_districtView->SetAlpha(std::min(t / time, 1.0f));
        co_await engine::NextFrame();
    }
}

// Shows the whole way from its end, so that the player sees what waits there.
engine::Task CampaignScreen::PanOverDistrict(float topScroll)
{
    co_await engine::Seconds(double(m_districtPanDelay));
    for (float t = 0; t < m_districtPanTime;) {
        t += World::Current().DeltaTime();
        m_contentRect->SetAnchoredPosition({0, Lerp(topScroll, 0, CurveUtils::SineInOut(std::min(t / m_districtPanTime, 1.0f)))});
        co_await engine::NextFrame();
    }
}
