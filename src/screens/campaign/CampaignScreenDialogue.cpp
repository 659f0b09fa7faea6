// What people say on the map of a district: its story, and what there is to win. Side missions may bring an offer along, which somebody
// introduces first.
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "foundation/Debug.h"
#include "foundation/storage/PerPlayerPrefs.h"
#include "foundation/text/Localization.h"
#include "gamedata/missions/CutSceneParams.h"
#include "gamedata/shop/OfferParams.h"
#include "mission/MissionController.h"
#include "mission/screens/CutSceneScreen.h"
#include "player/shop/PlayerOffers.h"
#include "player/WhoPlays.h"
#include "screens/campaign/CampaignButton.h"
#include "screens/campaign/CampaignCarsWidget.h"
#include "screens/campaign/CampaignProgress.h"
#include "screens/campaign/CampaignScreen.h"
#include "screens/campaign/DialogueArrowWidget.h"
#include "screens/shop/OffersScreen.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"

using engine::Ref, ZT::PerPlayerPrefs;

// Decides who speaks on a district's map, and when. The layout of the district may note a side
// mission whose offer needs an introduction; the dialog task waits until UpsellSideOffer has
// cleared that note and the map is in front. Then it plays the animations held back for this
// moment and shows at most one box: a new side mission, else the story, else a reward. Preferences
// of the player remember the last story line, the times for repeating, and which offers have been
// introduced.
static constexpr int RESHOW_TIME = 6 * 60 * 60; // seconds until the same is said again
static constexpr const char *LAST_LINE = "LastDistrictDialogueShown", *LINE_TIME = "DistrictDialogueReshowTime",
                            *REWARD_TIME = "DistrictRewardsReshowTime";
static constexpr const char *GUIDE = "kimi", *WIN_THIS = "TEXT_CompleteThisMissionToEarnReward",
                            *WIN_LATER = "TEXT_ReachCompleteThisMissionToEarnReward";

// Stored times come from this same clock, so comparisons don't depend on the clock of the device.
static int Now() { return int(int64_t(ServerTime::GetCurrentTimeInSeconds())); }

// An empty reference is normal here: the next mission and its connector are unset when that
// mission lies in another district.
template <class T> static void Animate(const Ref<T>& widget)
{
    if (!widget) return;
    if (const Ref<engine::Graph> graph = widget->template Get<engine::Graph>()) graph->SendEvent("ON_ANIMATE");
}

void CampaignScreen::HideDialog() { m_dialogBox->Hide(); }

// An earlier run is stopped first, or two tasks could wait side by side and both speak.
engine::TaskHandle CampaignScreen::ShowDialog()
{
    Stop(m_dialogTask);
    StartTask(m_dialogTask, Dialog());
    return m_dialogTask;
}

engine::Task CampaignScreen::Dialog()
{
    // The note about the offer holds everything back, so whoever sets m_upsellSideMission must see
    // to it that UpsellSideOffer runs.
    co_await engine::Until([this] {
        const ZT::FEScreenManager& screens = *ZT::FEScreenManager::Instance();
        return !m_upsellSideMission && !screens.IsTransitioning() &&
               (screens.IsAtScreen("CampaignScreen") || screens.IsAtScreen("TutorialOverlay"));
    });
    // The button is taken out before its stars land, so a second run can't land them again. The
    // remembered id keeps HoldNewStars from holding them back at the next layout.
    if (const Ref<CampaignButton> won = std::exchange(m_newlyWonButton, {})) {
        m_starsShown = won->GetMission()->m_id;
        won->LandStars();
    }
    Animate(m_nextMissionConnector);
    Animate(m_nextMissionButton);
    for (const Ref<CampaignButton>& button : m_nextSideMissionButtons) Animate(button);
    m_carsWidget->Animate();
    SendDistrictFsmEvent("ON_ANIMATE");

    const MissionParams& params = *MissionParams::Instance();
    const int next = PlayerData::GetNextCampaignLevel(), first = params.GetDistrictFirstMissionIndex(m_districtIndex);
    const int last = first + params.GetNumMissionsInDistrict(m_districtIndex) - 1;
    // Nobody speaks unless the next mission lies in this district. With first 10 and 8 missions,
    // last is 17, so a next of 18 ends the task here, as does a next beyond the whole campaign.
    if (next >= int(params.m_missions.size()) || last < next || next < first) co_return;
    // This hint leaves the stored times alone, so a story line that is due stays due.
    if (ShowSideMissionHint(next, first)) co_return;

    const auto& panels = params.GetDistrictDefinition(m_districtIndex)->m_panels;
    int panel = 0;
    // The last panel that starts at or before the next mission wins, which relies on panels in
    // ascending order. With panels at 0, 3 and 6, first 10 and next 14, panel 1 is chosen, as 13
    // <= 14 < 16.
    for (int i = 0; i < int(panels.size()); ++i)
        if (next >= first + panels[size_t(i)].m_missionIndex) panel = i;
    const std::string line = fmt::format("TEXT_District{}Panel{}", m_districtIndex, panel);
    // A different line is said at once, the same one only after the wait. Only one line is
    // remembered for all districts, so a visit to another district that speaks makes this one due
    // again.
    if (line != PerPlayerPrefs::GetString(LAST_LINE) || Now() > PerPlayerPrefs::GetInt(LINE_TIME))
        ShowStoryLine(line, panels.at(size_t(panel)).m_character, next, first, last);
    else if (Now() > PerPlayerPrefs::GetInt(REWARD_TIME))
        ShowRewardHint(next, first, last);
}

// For one that the last victory has opened. Somebody whom the player knows from the district asks for it.
bool CampaignScreen::ShowSideMissionHint(int next, int first)
{
    for (const Ref<CampaignButton>& button : m_sideMissionButtons) {
        // InitSideMissions fills the buttons from the front, so the first inactive one ends the
        // search.
        if (!button->Owner().IsActiveSelf()) return false;
        const CampaignMissionDefinition& mission = *button->GetMission();
        // The index of a side mission is that of the main mission it branches off from. With first
        // 10 and index 3 that is mission 13, so the hint fits only while next is 14 and the side
        // mission has no stars.
        if (next != first + mission.m_missionIndex + 1 || CampaignProgress::GetStars(mission) > 0) continue;
        const auto& panels = MissionParams::Instance()->GetDistrictDefinition(m_districtIndex)->m_panels;
        const std::string line = "TEXT_SideMission_" + mission.m_id;
        const bool hasLine = ZT::Localization::Exists(line) && !panels.empty();
        m_dialogBox->Show(button->GetPinRectBounds(), hasLine ? panels.back().m_character : GUIDE, hasLine ? line : WIN_THIS, true);
        return true;
    }
    return false;
}

void CampaignScreen::ShowStoryLine(const std::string& line, const std::string& character, int next, int first, int last)
{
    PerPlayerPrefs::SetString(LAST_LINE, line);
    PerPlayerPrefs::SetInt(LINE_TIME, Now() + RESHOW_TIME);
    const bool showBelow = next == last || MissionParams::Instance()->m_missions.at(size_t(next))->m_completionRewardsVisible;
    m_dialogBox->Show(m_campaignButtons.at(size_t(next - first))->GetPinRectBounds(), character, line, showBelow);
}

// Looks from the next mission upwards for the first visible reward and points at that one alone.
// If there is none, the time isn't stored and the search is repeated at the next chance.
void CampaignScreen::ShowRewardHint(int next, int first, int last)
{
    for (int index = next; index <= last; ++index) {
        const CampaignMissionDefinition& mission = *MissionParams::Instance()->m_missions.at(size_t(index));
        if (mission.m_completionRewardType.empty() || !mission.m_completionRewardsVisible) continue;
        const bool isLast = index == last;
        // With last 17 and next 16, the reward of 17 gets no hint yet; once next is 17 it does.
        if (isLast && last == next + 1) continue;
        const CampaignButton& button = *m_campaignButtons.at(size_t(index - first));
        const bool isAtReward = !isLast && index <= next + 1; // else it is too far up for a box above it
        // With next 14 and last 17, a reward at 15 gets the box at the reward itself, while one at
        // 16 gets it below the pin.
        m_dialogBox->Show(isAtReward ? button.GetRewardRectBounds() : button.GetPinRectBounds(), GUIDE,
                          index == next ? WIN_THIS : WIN_LATER, !isAtReward);
        PerPlayerPrefs::SetInt(REWARD_TIME, Now() + RESHOW_TIME);
        return;
    }
}

// Offers of side missions

static std::string SeenKey(const SideMissionDefinition& mission) { return mission.m_id + "_SeenOffer"; }

// Empty when the offer of the mission isn't active in this district now.
static PlayerOffers::OfferPtr FindOffer(const SideMissionDefinition& mission, int district)
{
    for (const PlayerOffers::OfferPtr& offer : PlayerData::GetOffers()->GetActiveOffers(true, district))
        if (offer->m_defId == mission.m_offer) return offer;
    return {};
}

void CampaignScreen::CheckForSideMissionOfferIntro()
{
    const MissionParams& params = *MissionParams::Instance();
    MissionController& controller = *MissionController::Instance();
    m_upsellSideMission = nullptr;
    // A lost side mission comes before any victory. The flag is cleared only if an offer was
    // noted, and the return keeps the victory path from running either way.
    if (controller.ShowFailedMissionTips) {
        const auto lost = std::dynamic_pointer_cast<const SideMissionDefinition>(controller.CurrentCampaignMission());
        if (lost) CheckForSideMissionOfferIntro(lost);
        if (m_upsellSideMission) controller.ShowFailedMissionTips = false;
        return;
    }
    const int next = PlayerData::GetNextCampaignLevel();
    if (next == 0 || next >= int(params.m_missions.size())) return;
    // The mission before the next one is the latest main victory; it counts only if it was won in
    // this district.
    const CampaignMissionDefinition& won = *params.m_missions[size_t(next) - 1];
    if (won.m_districtIndex != m_districtIndex) return;
    for (const auto& mission : params.m_sideMissions) {
        if (mission->m_districtIndex != m_districtIndex || mission->m_missionIndex != won.m_missionIndex) continue;
        if (PerPlayerPrefs::GetInt(SeenKey(*mission)) == 0) CheckForSideMissionOfferIntro(mission);
        // Only the first side mission at that place is considered, even if its offer has been
        // seen.
        return;
    }
}

void CampaignScreen::CheckForSideMissionOfferIntro(std::shared_ptr<const MissionParams::SideMissionDefinition> sideMission)
{
    if (!sideMission->m_offer.empty() && FindOffer(*sideMission, m_districtIndex)) m_upsellSideMission = std::move(sideMission);
}

void CampaignScreen::UpsellSideOffer()
{
    // An offer that has ended meanwhile is forgotten: the people on the map wait for it.
    const auto mission = std::exchange(m_upsellSideMission, nullptr);
    const auto offer = mission ? FindOffer(*mission, m_districtIndex) : nullptr;
    if (!offer) return;
    const std::string seenKey = SeenKey(*mission);
    // After a lost mission the offer may come up again, and then it opens without the
    // introduction.
    if (PerPlayerPrefs::GetInt(seenKey) != 0) return OpenOffer(offer);
    const std::string script = fmt::format("campaign_{}_{}_offer", mission->m_districtIndex, mission->m_missionIndex);
    const engine::Action<> open(this, [this, offer, seenKey] {
        OpenOffer(offer);
        // Marked only once the offer opens, so an introduction that never gets that far is played
        // again.
        PerPlayerPrefs::SetInt(seenKey, 1);
    });
    if (!CutSceneParams::Instance()->HasCutScene(script)) {
        Debug::LogError("No cutscene to intro side mission offer: " + script, this);
        return open();
    }
    CutSceneScreen::OpenBy("ON_SHOW_OFFER_CUTSCENE", script, open);
}

void CampaignScreen::OpenOffer(const PlayerOffers::OfferPtr& offer)
{
    OffersScreen::InitScreen(offer, OfferParams::Instance()->GetDefinition(offer->m_defId), "BUTTON");
    ZT::SendFlowEvent("ON_SHOW_OFFER");
}

void CampaignScreen::UpdateOffers()
{
    m_dd->SetVariable("offers", engine::Value::NewList(PlayerData::GetOffers()->GetActiveOffers(true, m_districtIndex)));
}

void CampaignScreen::OnFocus()
{
    // -1 means that no district has been chosen yet. Otherwise the list is read again, as offers
    // can change while another screen is in front.
    if (m_districtIndex != -1) UpdateOffers();
}
