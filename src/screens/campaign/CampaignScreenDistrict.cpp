// The missions of a district: a road with branches, the player's cars on it, and what there is to win.
#include "app/bundles/AssetBundleManager.h"
#include "engine/core/Asset.h"
#include "engine/core/World.h"
#include "engine/ui/graphics/Image.h"
#include "engine/ui/widgets/ScrollView.h"
#include "player/Lessons.h"
#include "player/WhoPlays.h"
#include "screens/campaign/CampaignButton.h"
#include "screens/campaign/CampaignCarsWidget.h"
#include "screens/campaign/CampaignProgress.h"
#include "screens/campaign/CampaignScreen.h"
#include "screens/campaign/DialogueArrowWidget.h"
#include "ui/dd/Variables.h"
#include "ui/UiUtils.h"

using engine::RectTransform, engine::Ref, engine::Vector2, engine::Vector3, engine::World;

// Lays out a district from the mission parameters and the player's progress. InitForDistrict
// clears what the previous layout left, then runs a pass over the main road and one over the side
// missions; both add to the same star totals and record what they find in Reached. Scrolling, the
// hint and the star chest come afterwards because they read those results. Buttons, connectors and
// decorations are reused from district to district: they are filled from the front and the rest
// are switched off.
static constexpr int MOST_MISSIONS = 10; // of the main road in one district
static constexpr float DEGREES = 180 / std::numbers::pi_v<float>;
static constexpr float REWARD_HINT_DELAY = 3, MISSION_HINT_DELAY = 5; // seconds

// What is found on the way through the missions.
struct CampaignScreen::Reached {
    // Later finds replace earlier ones, so m_last ends as the furthest open main mission and the
    // two rewards as the last in their lists with reward mail waiting.
    Ref<CampaignButton> m_last, m_focus, m_reward, m_sideReward;
    float m_height = 0; // that the missions need
    int m_missions = 0, m_won = 0;
    void Count(int stars)
    {
        ++m_missions;
        // Adds one for a mission with any stars: three stars are still one victory.
        m_won += stars > 0;
    }
};

// A copy stands where its template stands among its siblings.
template <class T> static T& AddCopy(const T& original)
{
    engine::SceneObject& source = original.Owner();
    engine::SceneObject& copy = World::Current().Instantiate(source, source.Parent());
    copy.SetSiblingIndex(source.SiblingIndex());
    return *copy.Get<T>();
}

// The last one in the hierarchy lies on top: it is the first mission.
void CampaignScreen::FindDistrictObjects()
{
    m_campaignButtons = Owner().GetAllBelow<CampaignButton>(true);
    // The template for side missions is a CampaignButton too and would otherwise take a place on
    // the main road.
    std::erase(m_campaignButtons, m_sideMissionButtonTemplate);
    m_contentRect = &RectTransform::Of(*m_campaignButtons.at(0)->Owner().Parent());
    std::ranges::reverse(m_campaignButtons);
    // The template is itself the first connector, and copies fill up to ten. InitMainMissions uses
    // one connector for each button and adds none, so MOST_MISSIONS must not be less than the
    // number of main buttons.
    m_connectors = {m_missionConnectorTemplate};
    while (m_connectors.size() < MOST_MISSIONS) m_connectors.emplace_back(&AddCopy(*m_missionConnectorTemplate));
    m_sideMissionButtons = {m_sideMissionButtonTemplate};
    m_sideMissionConnectors = {m_sideMissionConnectorTemplate};
    m_decorations = {m_decoration};
}

// Needs m_districtIndex set and the lists from FindDistrictObjects. The focus mission may be null;
// the view then goes to the furthest open mission.
void CampaignScreen::InitForDistrict(const MissionParams::CampaignMissionDefinition* focusMission)
{
    // Also ends a countdown from the previous layout, whose arrow would point at a button that may
    // now show another mission.
    HideHintArrow();
    m_dd->SetVariable("district_index", m_districtIndex);
    m_dd->SetVariable("num_missions", MissionParams::Instance()->GetNumMissionsInDistrict(m_districtIndex));
    // Both passes add to these totals, so they must start from zero at each layout.
    m_currentStars = m_maxStars = 0;
    m_nextMissionButton = {};
    m_nextMissionConnector = {};
    m_newlyWonButton = {};
    m_nextSideMissionButtons.clear();
    // The cars stay hidden unless the main pass meets the player's next mission in this district.
    m_carsWidget->Owner().SetActive(false);

    Reached reached;
    InitMainMissions(reached, focusMission);
    InitSideMissions(reached, focusMission);
    m_dd->SetVariable("missions_won", reached.m_won);
    m_dd->SetVariable("missions_to_win", reached.m_missions);
    ScrollTo(reached);
    // Only one hint is started: a waiting reward of the main road first, then one of a side
    // mission, and only then the way on.
    if (reached.m_reward)
        ShowHintAfterTime(*reached.m_reward, REWARD_HINT_DELAY, true);
    else if (reached.m_sideReward)
        ShowHintAfterTime(*reached.m_sideReward, REWARD_HINT_DELAY, true);
    else if (m_nextMissionButton)
        ShowHintAfterTime(*m_nextMissionButton, MISSION_HINT_DELAY, false);
    // Comes after both passes, since the state of the chest depends on the stars of main and side
    // missions together.
    InitStarChest();
    InitDecorations();
    m_dialogBox->Hide();
    SendDistrictFsmEvent("ON_INIT");
    if (AssetBundleManager& bundles = *AssetBundleManager::Instance(); !bundles.IsDownloadingAssets()) bundles.StartDownloads();
    // May note an offer to be introduced; the dialog then waits until that has been dealt with.
    CheckForSideMissionOfferIntro();
    UpdateOffers();
}

void CampaignScreen::InitMainMissions(Reached& reached, const MissionParams::CampaignMissionDefinition* focusMission)
{
    const MissionParams& params = *MissionParams::Instance();
    const int next = PlayerData::GetNextCampaignLevel(), first = params.GetDistrictFirstMissionIndex(m_districtIndex);
    const bool hasStars = bool(CampaignProgress::GetStarChests(m_districtIndex));
    // Missions beyond the buttons that exist in the scene are left out.
    const int count = std::min(params.GetNumMissionsInDistrict(m_districtIndex), int(m_campaignButtons.size()));
    // The first connector starts at the beginning of the path, each later one at the mission
    // before it.
    Vector2 from = params.GetDistrictDefinition(m_districtIndex)->m_missionPathStart;
    m_pathStart->SetAnchoredPosition(from);
    for (int i = 0; i < count; ++i) {
        const int index = first + i;
        const auto& mission = params.m_missions.at(size_t(index));
        const Ref<CampaignButton>& button = m_campaignButtons[size_t(i)];
        const RectRef& connector = m_connectors[size_t(i)];
        const Vector2 place = mission->m_mapPosition;
        const bool hasRewardMail = mission->m_completionRewardsVisible && CampaignProgress::HasRewardMail(*mission);
        button->Owner().SetActive(true);
        // Won missions and the next one are open, all beyond are locked.
        button->Init(mission, index <= next, hasStars);
        const int stars = PlayerData::GetCampaignStars(index);
        reached.Count(stars);
        m_currentStars += stars;
        m_maxStars += CampaignProgress::MOST_STARS;

        RectTransform::Of(*button).SetAnchoredPosition(place);
        // Each mission overwrites the height, so the last one of the district must also be the
        // highest on the map. With the default offsets, a last mission at y 1200 needs 1550, or
        // 1650 while its reward is still to be won or collected.
        reached.m_height = place.y + m_heightOffset;
        if (mission->m_completionRewardsVisible && (index >= next || hasRewardMail)) reached.m_height += m_heightOffsetFinalMissionReward;
        ShowConnector(*connector, from, place, index <= next, index == next);
        if (index == next) {
            m_carsWidget->Owner().SetActive(true);
            m_carsWidget->Init(from, place);
            m_nextMissionButton = button;
            m_nextMissionConnector = connector;
        }
        // Stays empty if the player hasn't reached this district, and the map then opens at its
        // start.
        if (index <= next) reached.m_last = button;
        if (mission.get() == focusMission) reached.m_focus = button;
        if (stars >= 1 && hasRewardMail) reached.m_reward = button;
        from = place;
    }
    // Buttons and connectors differ in number, so each list is switched off on its own.
    for (size_t i = size_t(count); i < m_campaignButtons.size(); ++i) m_campaignButtons[i]->Owner().SetActive(false);
    for (size_t i = size_t(count); i < m_connectors.size(); ++i) m_connectors[i]->Owner().SetActive(false);
}

// They branch off from a main mission, and open once that is won.
void CampaignScreen::InitSideMissions(Reached& reached, const MissionParams::CampaignMissionDefinition* focusMission)
{
    const MissionParams& params = *MissionParams::Instance();
    const int next = PlayerData::GetNextCampaignLevel(), first = params.GetDistrictFirstMissionIndex(m_districtIndex);
    const bool hasStars = bool(CampaignProgress::GetStarChests(m_districtIndex));
    size_t count = 0;
    for (const auto& mission : params.m_sideMissions) {
        if (mission->m_districtIndex != m_districtIndex) continue;
        // Button and connector are added together, so one index fits both lists. The template is
        // already in use for the first side mission, so everything that differs is set on the copy
        // below.
        if (count == m_sideMissionButtons.size()) {
            m_sideMissionButtons.emplace_back(&AddCopy(*m_sideMissionButtonTemplate));
            m_sideMissionConnectors.emplace_back(&AddCopy(*m_sideMissionConnectorTemplate));
        }
        const Ref<CampaignButton>& button = m_sideMissionButtons[count];
        const int parent = first + mission->m_missionIndex;
        // A mission is won once next has moved past it. With first 10 and index 3 the parent is
        // 13, and the branch opens when next is 14.
        const bool isOpen = parent < next;
        button->Owner().SetActive(true);
        RectTransform::Of(*button).SetAnchoredPosition(mission->m_mapPosition);
        button->Init(mission, isOpen, hasStars);
        const int stars = CampaignProgress::GetStars(*mission);
        reached.Count(stars);
        m_currentStars += stars;
        m_maxStars += CampaignProgress::MOST_STARS;
        // The branch starts at the main mission, not at the previous side mission, and counts as
        // next while it is open and has no stars. Several branches can be next at once.
        ShowConnector(*m_sideMissionConnectors[count], params.m_missions.at(size_t(parent))->m_mapPosition, mission->m_mapPosition, isOpen,
                      isOpen && stars == 0);
        if (isOpen && stars == 0) m_nextSideMissionButtons.push_back(button);
        if (mission.get() == focusMission) reached.m_focus = button;
        if (stars >= 1 && mission->m_completionRewardsVisible && CampaignProgress::HasRewardMail(*mission)) reached.m_sideReward = button;
        ++count;
    }
    for (size_t i = count; i < m_sideMissionButtons.size(); ++i) {
        m_sideMissionButtons[i]->Owner().SetActive(false);
        m_sideMissionConnectors[i]->Owner().SetActive(false);
    }
}

void CampaignScreen::ShowConnector(RectTransform& connector, Vector2 from, Vector2 to, bool isUnlocked, bool isNext) const
{
    connector.Owner().SetActive(true);
    PositionConnector(connector, from, to);
    ZT::Variables& dd = *connector.Get<ZT::Variables>();
    dd.SetVariable("is_unlocked", isUnlocked);
    dd.SetVariable("is_next", isNext);
}

void CampaignScreen::PositionConnector(RectTransform& connector, Vector2 from, Vector2 to) const
{
    const Vector2 way = to - from;
    connector.SetAnchoredPosition(from);
    // The offset leaves room for the pins at the ends. From (0, 0) to (300, 400) the way is 500
    // long, so with the default offset the connector is 410 long and turned by about 53 degrees.
    connector.SetSizeAlong(engine::eAxis::Horizontal, way.Length() - m_connectorLengthOffset);
    connector.SetLocalEulerAngles({0, 0, std::atan2(way.y, way.x) * DEGREES});
}

void CampaignScreen::ScrollTo(const Reached& reached)
{
    // The content is never lower than the view, which keeps the lower bound of the clamp below at
    // or under zero.
    const float view = m_contentRect->ParentRect()->Size().y, height = std::max(reached.m_height, view);
    m_contentRect->SetSizeAlong(engine::eAxis::Vertical, height);
    // Otherwise a swipe still running from before could carry the map away from the new position.
    m_contentRect->GetAbove<engine::ScrollView>()->StopMovement();
    const Ref<CampaignButton>& centre = reached.m_focus ? reached.m_focus : reached.m_last;
    // Brings the mission to the middle of the view. With a view of 1000 and a height of 1650, a
    // mission at y 900 gives -400, while one at 1500 gives -1000 and is clamped to -650.
    const float y = centre ? view / 2 - centre->GetTransform().LocalPosition().y : 0;
    m_contentRect->SetAnchoredPosition({0, std::clamp(y, view - height, 0.0f)}); // the map never shows what lies beyond its ends
}

// Once, after the first victory.
void CampaignScreen::HoldNewStars(const MissionParams::CampaignMissionDefinition& won)
{
    // Nothing is held for a mission without stars, in a district without star chests, or when
    // Dialog has already landed the stars of this mission. Call it after InitForDistrict, which
    // clears m_newlyWonButton.
    if (CampaignProgress::GetStars(won) == 0 || !CampaignProgress::GetStarChests(m_districtIndex) || m_starsShown == won.m_id) return;
    for (const Buttons& buttons : {m_campaignButtons, m_sideMissionButtons})
        for (const Ref<CampaignButton>& button : buttons)
            if (button->Owner().IsActiveSelf() && button->GetMission().get() == &won) m_newlyWonButton = button;
    // The stars stay held until Dialog takes the button and lands them.
    if (m_newlyWonButton) m_newlyWonButton->HoldStars();
}

void CampaignScreen::InitStarChest()
{
    const auto chests = CampaignProgress::GetStarChests(m_districtIndex);
    m_chestWidget->Owner().SetActive(bool(chests));
    if (!chests) return m_chestWidget->SetVariable("state", "Off");
    RectTransform::Of(*m_chestWidget).SetAnchoredPosition(chests->m_mapPos);
    UpdateStarChestWidget(*chests);
}

void CampaignScreen::InitDecorations()
{
    const auto& decorations = MissionParams::Instance()->GetDistrictDefinition(m_districtIndex)->m_decorations;
    while (m_decorations.size() < decorations.size()) m_decorations.emplace_back(&AddCopy(*m_decoration));
    for (size_t i = 0; i < m_decorations.size(); ++i) {
        RectTransform& rect = *m_decorations[i];
        rect.Owner().SetActive(i < decorations.size());
        // Surplus decorations have only been switched off; there is no entry to read for them.
        if (i >= decorations.size()) continue;
        const DistrictDecoration& decoration = decorations[i];
        rect.Get<engine::Image>()->SetSprite(engine::Assets::Load<engine::Sprite>("Textures/MapDioramas/" + decoration.m_image));
        rect.SetAnchoredPosition(decoration.m_pos);
        // A negative x scale mirrors the picture.
        rect.SetLocalScale({decoration.m_flip ? -1.0f : 1.0f, 1, 1});
    }
}

// The hint arrow

engine::TaskHandle CampaignScreen::ShowHintAfterTime(CampaignButton& button, float delay, bool useRewardBounds)
{
    StartTask(m_hintArrowCoroutine, HintAfterTime(&button, delay, useRewardBounds));
    return m_hintArrowCoroutine;
}

// It stands beside the thing, on the side where there is more room. To the left of a reward lies its own mission.
// The way on is shown by the lesson, if one runs.
engine::Task CampaignScreen::HintAfterTime(Ref<CampaignButton> button, float delay, bool useRewardBounds)
{
    co_await engine::Seconds(double(delay));
    // Asked after the delay, since a lesson may have begun meanwhile. Hints at rewards appear even
    // during one.
    if (!useRewardBounds && Lessons::Current().IsLessonRunning()) co_return;
    const RectRef bounds = useRewardBounds ? button->GetRewardRectBounds() : button->GetPinRectBounds();
    if (!bounds) co_return;
    const RectTransform& parent = *m_hintArrow->ParentRect();
    // The edges are shares of the parent, so 0.5 is its middle.
    const engine::Rect place = ZT::UiUtils::ShareOf(parent, *bounds);
    const Vector2 size = parent.Size();
    // The edge nearer to the middle has more room beside it. A pin from 0.6 to 0.8 gets the arrow
    // at its left edge, mirrored; one from 0.1 to 0.3 gets it at its right edge.
    const bool isRight = useRewardBounds || std::abs(place.XMax() - 0.5f) < std::abs(place.x - 0.5f);
    m_hintArrow->SetLocalScale({isRight ? 1.0f : -1.0f, 1, 1});
    // Here x counts from the middle of the parent but y from the edge where the share is 0, so the
    // anchor of the arrow must match that. At a share of 0.6 and a width of 1000, x is 100.
    m_hintArrow->SetAnchoredPosition({((isRight ? place.XMax() : place.x) - 0.5f) * size.x, place.Centre().y * size.y});
    m_hintArrow->Owner().SetActive(true);
}

void CampaignScreen::HideHintArrow()
{
    m_hintArrow->Owner().SetActive(false);
    // Hiding alone isn't enough: a countdown still running would switch the arrow on again.
    Stop(m_hintArrowCoroutine);
}

void CampaignScreen::ShowLockedPopup(CampaignButton& button)
{
    RectTransform& popup = RectTransform::Of(*m_lockedPopup);
    const bool isLeft = RectTransform::Of(button).AnchoredPosition().x > 0; // of the mission
    m_dd->SetVariable("locked_side", isLeft ? "LEFT" : "RIGHT");
    // Gives the number, counted from 1, of the main mission that must be won first. A main mission
    // with index 4 is the fifth and waits for number 4; a side mission with index 4 branches off
    // from the fifth and waits for number 5.
    m_dd->SetVariable("locked_behind", button.GetMission()->m_missionIndex + (CampaignProgress::IsMain(*button.GetMission()) ? 0 : 1));
    popup.SetAnchoredPosition(RectTransform::Of(button).AnchoredPosition());
    m_lockedPopup->SetActive(false); // it shows for a while from each activation on
    m_lockedPopup->SetActive(true);
}
