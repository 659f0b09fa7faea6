#include "screens/campaign/CampaignScreen.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/Debug.h"
#include "foundation/maths/CurveUtils.h"
#include "mission/MissionController.h"
#include "player/WhoPlays.h"
#include "screens/campaign/CampaignButton.h"
#include "screens/campaign/CampaignCarsWidget.h"
#include "screens/campaign/CampaignEnemiesScreen.h"
#include "screens/campaign/CampaignProgress.h"
#include "screens/campaign/DialogueArrowWidget.h"
#include "screens/campaign/DistrictButtons.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/scrolling/ScrollPages.h"

using engine::RectTransform, engine::Value, engine::Vector2, engine::World;

static constexpr float SLIDE_TIME = 1;    // seconds, to a chapter that has just been opened
static constexpr float TURN_TIME = 0.3f;  // to one that the player asks for
static constexpr float WIDE_SHARE = 0.4f; // of what a chapter is wider than the view, it moves on

void CampaignScreen::Awake()
{
    SingletonFEScreen::Awake();
    m_chapterScroll = m_populator->GetAbove<engine::ScrollView>();
    m_chapterScroll->m_onChanged.Add(this, &CampaignScreen::OnChaptersScrolled);
    FindDistrictObjects();
}

bool CampaignScreen::IsInChapterView() const { return m_chapterView->CatchesPointers(); }
bool CampaignScreen::IsInDistrictView() const { return m_districtView->CatchesPointers(); }

void CampaignScreen::SendDistrictFsmEvent(std::string_view event)
{
    if (m_districtFsm) m_districtFsm->SendEvent(event);
}

void CampaignScreen::OnTransitionInStarted()
{
    MissionController& controller = *MissionController::Instance();
    StopTasks();
    m_lockedPopup->SetActive(false);
    m_isZooming = false;
    m_nextCampaignIndex = std::min(int(MissionParams::Instance()->m_missions.size()) - 1, PlayerData::GetNextCampaignLevel());
    m_upsellSideMission = nullptr;
    FindLastChapter();

    const bool newDistrict = controller.HasUnlockedNewDistrict();
    m_delayChapterInit = controller.DistrictIndex != -1;
    if (m_delayChapterInit) {
        m_districtIndex = controller.DistrictIndex;
        const auto played = controller.CurrentCampaignMission();
        const bool isFocus = played && (!CampaignProgress::IsMain(*played) || controller.WasMissionAlreadyCompleted);
        InitForDistrict(isFocus ? played.get() : nullptr);
        if (played && !controller.WasMissionAlreadyCompleted) HoldNewStars(*played);
        m_districtZoomNode->SetLocalScale({1, 1, 1});
        ShowDialog();
    } else {
        InitChapters();
        const int district = NextDistrict();
        CentreOnDistrictChapter(district, newDistrict && ChapterforDistrict(district) != ChapterforDistrict(district - 1));
        m_chapterScroll->GetTransform().SetLocalScale({1, 1, 1});
        RectTransform::Of(*m_chapterScroll).SetAnchoredPosition({});
    }
    m_dd->SetVariable("show_next_district", m_delayChapterInit && newDistrict);
    ShowView(m_delayChapterInit);
}

// At once, and to be used.
void CampaignScreen::ShowView(bool districtView)
{
    m_chapterView->SetAlpha(districtView ? 0 : 1);
    m_districtView->SetAlpha(districtView ? 1 : 0);
    AllowPointers(!districtView, districtView);
}

void CampaignScreen::AllowPointers(bool inChapterView, bool inDistrictView)
{
    m_chapterView->SetCatchesPointers(inChapterView);
    m_districtView->SetCatchesPointers(inDistrictView);
}

// Chapters

int CampaignScreen::NextDistrict() const { return MissionParams::Instance()->GetDistrict(m_nextCampaignIndex); }

int CampaignScreen::ChapterforDistrict(int district) const
{
    const auto& chapters = MissionParams::Instance()->m_chapters;
    size_t chapter = 0;
    for (; chapter < chapters.size(); ++chapter) {
        const int count = int(chapters[chapter]->m_districts.size());
        if (district < count) break;
        district -= count;
    }
    return int(chapter);
}

void CampaignScreen::FindLastChapter()
{
    const MissionParams& params = *MissionParams::Instance();
    const int lastDistrict = params.m_missions.back()->m_districtIndex;
    m_maxChapterAvailable = std::min(ChapterforDistrict(lastDistrict), int(params.m_chapters.size()) - 1);
}

void CampaignScreen::InitChapters()
{
    const auto& chapters = MissionParams::Instance()->m_chapters;
    const int nextDistrict = NextDistrict(), activeChapter = ChapterforDistrict(nextDistrict);
    std::vector<Value> items;
    int before = 0; // districts
    for (int chapter = 0; chapter < int(chapters.size()); ++chapter) {
        const int count = int(chapters[size_t(chapter)]->m_districts.size());
        const Value item = Value::NewObject({{"index", chapter}, {"min_district", before + 1}, {"max_district", before + count}});
        if (chapter > m_maxChapterAvailable) {
            item.Set("state", "ComingSoon");
        } else if (chapter > activeChapter) {
            item.Set("state", "Locked");
        } else {
            item.Set("state", "Unlocked");
            item.Set("is_active", chapter == activeChapter);
            item.Set("district_count", count);
            item.Set("districts_completed", std::min(count, nextDistrict - before));
            const Value& districts = item.Set("districts", Value::NewList());
            for (int i = 0; i < count; ++i) districts.Add(Value::NewObject({{"index", i}, {"global_index", before + i}}));
        }
        items.push_back(item);
        before += count;
    }
    std::ranges::reverse(items);
    m_dd->SetVariable("reached_chapter", activeChapter);
    m_populator->Populate(Value::NewList(items));
}

// The strip lies in the view by its left end, which is in the middle when the strip stands at 0.
void CampaignScreen::CentreOnDistrictChapter(int district, bool initialTransition)
{
    const int chapter = std::min(m_maxChapterAvailable, ChapterforDistrict(district));
    const RectTransform& item = RectTransform::Of(m_populator->GetItem(int(MissionParams::Instance()->m_chapters.size()) - 1 - chapter));
    RectTransform& strip = *item.ParentRect();
    const RectTransform& viewport = *strip.ParentRect();
    const float width = item.Size().x, shownWidth = width * item.LossyScale().x / viewport.LossyScale().x;
    const float target =
        -(item.AnchoredPosition().x * strip.LocalScale().x) - std::max(0.0f, (shownWidth - viewport.Size().x) * WIDE_SHARE);
    const bool slides = chapter > 0 && initialTransition;
    strip.SetAnchoredPosition({slides ? target + width / 2 : target, strip.AnchoredPosition().y});
    if (slides) StartTask(SlideToChapter(target));
    ShowChapterName(chapter);
}

engine::Task CampaignScreen::SlideToChapter(float targetX)
{
    const engine::Ref<RectTransform> strip = &RectTransform::Of(*m_populator);
    const Vector2 start = strip->AnchoredPosition();
    for (float t = 0; t < SLIDE_TIME;) {
        t += World::Current().DeltaTime();
        strip->SetAnchoredPosition({engine::Lerp(start.x, targetX, CurveUtils::SineOut(std::clamp(t, 0.0f, 1.0f))), start.y});
        co_await engine::NextFrame();
    }
}

void CampaignScreen::TurnToChapter(int chapter)
{
    const int count = int(MissionParams::Instance()->m_chapters.size());
    m_chapterScroll->Get<ZT::ScrollPages>()->ScrollToPage(count - 1 - chapter, TURN_TIME);
}

void CampaignScreen::OnChaptersScrolled(Vector2)
{
    const int chapter = m_populator->DataCount() - 1 - m_chapterScroll->Get<ZT::ScrollPages>()->GetClosestPage();
    if (m_dd->GetInt("chapter", -1) != chapter) ShowChapterName(chapter);
}

void CampaignScreen::ShowChapterName(int chapter)
{
    const MissionParams& params = *MissionParams::Instance();
    const int before = params.GetChapterFirstDistrict(chapter), count = int(params.m_chapters.at(size_t(chapter))->m_districts.size());
    const int won = PlayerData::GetNextCampaignLevel() > m_nextCampaignIndex ? before + count : NextDistrict();
    m_dd->SetVariable("district_count", count);
    m_dd->SetVariable("districts_won", std::clamp(won - before, 0, count));
    m_dd->SetVariable("chapter", chapter);
}

// Ways through the map

void CampaignScreen::SetButtonForDistrict(ChapterDistrictButton& button) { m_buttonForDistrict[button.DistrictIndex()] = &button; }

void CampaignScreen::SelectDistrict(int district)
{
    m_districtIndex = district;
    InitForDistrict(nullptr);
    m_dd->SetVariable("show_next_district", false);
    const bool firstVisit = PlayerData::GetNextCampaignLevel() == MissionParams::Instance()->GetDistrictFirstMissionIndex(district);
    ZoomOnDistrict(true, firstVisit && district > 0, firstVisit ? fmt::format("campaign_{}_pre", district) : "");
}

void CampaignScreen::OnBackButton()
{
    if (m_isZooming) return;
    MissionController::Instance()->DistrictIndex = -1;
    if (IsInChapterView()) {
        ZT::SendFlowEvent("ON_BACK");
        return;
    }
    if (std::exchange(m_delayChapterInit, false))
        InitChapters();
    else if (const auto& button = m_buttonForDistrict[m_districtIndex])
        button->Refresh();
    CentreOnDistrictChapter(m_districtIndex, false);
    ZoomOnDistrict(false, false, "");
}

void CampaignScreen::OnMissionSelected(const std::string& missionId)
{
    MissionController& controller = *MissionController::Instance();
    controller.InitMission(missionId, 0);
    controller.DistrictIndex = controller.CurrentCampaignMission()->m_districtIndex;
    if (m_exitOverrideCallback) return std::exchange(m_exitOverrideCallback, {})();
    CampaignEnemiesScreen::Instance()->ZoomOnNextTransition();
    ZT::SendFlowEvent("ON_ENTER_ENEMY_SCREEN");
}

void CampaignScreen::OnPanelSelected(int panel)
{
    const MissionParams& params = *MissionParams::Instance();
    const auto& panels = params.GetDistrictDefinition(m_districtIndex)->m_panels;
    if (panel >= int(panels.size()))
        return Debug::LogError(fmt::format("Insufficient panels defined for district {}", m_districtIndex), this);
    const int first = params.GetDistrictFirstMissionIndex(m_districtIndex);
    if (m_nextCampaignIndex < first + panels[size_t(panel)].m_missionIndex) return;
    const bool isLast = panel + 1 == int(panels.size());
    const int end = first + (isLast ? params.GetNumMissionsInDistrict(m_districtIndex) : panels[size_t(panel) + 1].m_missionIndex);
    OnMissionSelected(params.m_missions.at(size_t(std::min(m_nextCampaignIndex, end - 1)))->m_id);
}

void CampaignScreen::GoToRace() { CampaignProgress::StartRace(); }

const bool CampaignScreen::g_described = engine::Describe<CampaignScreen>("CampaignScreen")
                                             .Set<&CampaignScreen::m_chapterView>("chapter_view")
                                             .Set<&CampaignScreen::m_districtView>("district_view")
                                             .Set<&CampaignScreen::m_populator>("chapters")
                                             .Set<&CampaignScreen::m_lockedPopup>("locked_popup")
                                             .Set<&CampaignScreen::m_districtZoomNode>("district_zoom")
                                             .Set<&CampaignScreen::m_districtFsm>("district_graph")
                                             .Set<&CampaignScreen::m_targetZoom>("target_zoom")
                                             .Set<&CampaignScreen::m_districtViewZoom>("district_view_zoom")
                                             .Set<&CampaignScreen::m_zoomTime>("zoom_time")
                                             .Set<&CampaignScreen::m_districtPanDelay>("pan_delay")
                                             .Set<&CampaignScreen::m_districtPanTime>("pan_time")
                                             .Set<&CampaignScreen::m_fadeCurve>("fade_curve")
                                             .Set<&CampaignScreen::m_missionConnectorTemplate>("road")
                                             .Set<&CampaignScreen::m_sideMissionButtonTemplate>("side_mission")
                                             .Set<&CampaignScreen::m_sideMissionConnectorTemplate>("side_road")
                                             .Set<&CampaignScreen::m_decoration>("decoration")
                                             .Set<&CampaignScreen::m_pathStart>("path_start")
                                             .Set<&CampaignScreen::m_hintArrow>("hint_arrow")
                                             .Set<&CampaignScreen::m_carsWidget>("cars")
                                             .Set<&CampaignScreen::m_connectorLengthOffset>("road_gap")
                                             .Set<&CampaignScreen::m_heightOffset>("room_above")
                                             .Set<&CampaignScreen::m_heightOffsetFinalMissionReward>("room_for_reward")
                                             .Set<&CampaignScreen::m_chestWidget>("chest")
                                             .Set<&CampaignScreen::m_dialogBox>("dialogue")
                                             .On<&CampaignScreen::OnTransitionInStarted>("OnTransitionInStarted")
                                             .On<&CampaignScreen::OnFocus>("OnFocus")
                                             .On<&CampaignScreen::OnBackButton>("OnBackButton")
                                             .On<&CampaignScreen::OnNextDistrictClicked>("OnNextDistrictClicked")
                                             .On<&CampaignScreen::OnPanelSelected>("OnPanelSelected")
                                             .On<&CampaignScreen::GoToRace>("GoToRace")
                                             .On<&CampaignScreen::TurnToChapter>("TurnToChapter")
                                             .On<&CampaignScreen::CollectStarChest>("CollectStarChest")
                                             .Requires<ZT::Variables>();
