#include "screens/campaign/DistrictButtons.h"
#include "engine/core/Describe.h"
#include "engine/core/TextNumbers.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "player/PlayerProgress.h"
#include "player/WhoPlays.h"
#include "screens/campaign/CampaignProgress.h"
#include "screens/campaign/CampaignScreen.h"
#include "server/ServerSettings.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"

void DistrictButton::Awake() { m_dd = Get<ZT::Variables>(); }

int DistrictButton::CurrentDistrict() { return MissionParams::Instance()->GetDistrict(PlayerData::GetNextCampaignLevel()); }

bool DistrictButton::CanServerPlay(int district)
{
    if (ServerSettings::ServerAPIVersion() >= MissionParams::Instance()->GetDistrictMinAPI(district)) return true;
    ZT::SendFlowEvent("ON_UPDATE_API");
    return false;
}

void DistrictButton::TellWhatOpens() const
{
    if (m_districtIndex <= CurrentDistrict()) return; // it is just about to open
    const bool isBuilt = m_districtIndex <= MissionParams::Instance()->m_missions.back()->m_districtIndex;
    const std::string before = ZT::Localization::Get(fmt::format("TEXT_District_{}", m_districtIndex - 1));
    engine::Notice::Show(isBuilt ? ZT::Localization::Format("TEXT_DistrictOpensBehind", before)
                                 : ZT::Localization::Get("TEXT_ChapterSoon"));
}

engine::Task DistrictButton::Unlock(std::string screenName)
{
    m_dd->SetVariable("state", "Locked");
    co_await engine::Until([this, screenName] {
        const ZT::FEScreenManager& screens = *ZT::FEScreenManager::Instance();
        return !screens.IsTransitioning() && screens.IsAtScreen(screenName) && IsInView();
    });
    m_dd->SetVariable("state", "Unlocked");
    m_dd->SetVariable("is_newly_unlocked", true);
}

// The map of the city

void CityDistrictButton::Awake()
{
    DistrictButton::Awake();
    m_districtIndex = engine::Value(Name()).ToInt32();
}

void CityDistrictButton::OnTransitionInStarted()
{
    const int current = CurrentDistrict();
    m_dd->SetVariable("index", m_districtIndex);
    m_dd->SetVariable("is_newly_unlocked", false);
    if (m_districtIndex == current && MissionController::Instance()->HasUnlockedNewDistrict())
        StartTask(Unlock("CityMapScreen"));
    else
        m_dd->SetVariable("state", m_districtIndex < current ? "Complete" : m_districtIndex == current ? "Unlocked" : "Locked");
}

void CityDistrictButton::GoToDistrict()
{
    if (!CanServerPlay(m_districtIndex)) return;
    MissionController::Instance()->DistrictIndex = m_districtIndex;
    ZT::SendFlowEvent("ON_ENTER_DISTRICT");
}

// The chapters

void ChapterDistrictButton::OnInitItem(const engine::Value& data)
{
    if (!data.IsObject())
        return Debug::LogError(fmt::format("{} received data that is not a Dictionary<string, object>", Owner().Path()), this);
    m_districtIndex = data["global_index"].ToInt32();
    m_dd->SetVariable("index", data["index"].ToInt32());
    m_dd->SetVariable("global_index", m_districtIndex);
    m_dd->SetVariable("is_newly_unlocked", false);
    const auto& panels = MissionParams::Instance()->GetDistrictDefinition(m_districtIndex)->m_panels;
    m_dd->SetVariable("image", panels.empty() ? "" : panels[0].m_image);
    const int missionsWon = PlayerData::GetNextCampaignLevel() - MissionParams::Instance()->GetDistrictFirstMissionIndex(m_districtIndex);
    m_dd->SetVariable("next_mission", missionsWon + 1);
    Refresh();

    const auto& missions = MissionParams::Instance()->m_missions;
    const int current = CurrentDistrict();
    if (m_districtIndex > missions.back()->m_districtIndex)
        m_dd->SetVariable("state", "ComingSoon");
    else if (m_districtIndex < current || PlayerData::GetNextCampaignLevel() >= int(missions.size()))
        m_dd->SetVariable("state", "Complete");
    else if (m_districtIndex == current && MissionController::Instance()->HasUnlockedNewDistrict())
        StartTask(Unlock("CampaignScreen"));
    else
        m_dd->SetVariable("state", m_districtIndex == current ? "Unlocked" : "Locked");
    CampaignScreen::Instance()->SetButtonForDistrict(*this);
}

bool ChapterDistrictButton::IsInView() const { return CampaignScreen::Instance()->IsInChapterView(); }

// Every mission counts for the stars, also when a prize is found before the last one.
void ChapterDistrictButton::Refresh()
{
    bool hasRewards = false;
    int stars = 0, mostStars = 0;
    if (m_districtIndex <= CurrentDistrict()) {
        const MissionParams& params = *MissionParams::Instance();
        const auto add = [&](const CampaignMissionDefinition& mission) {
            const int won = CampaignProgress::GetStars(mission);
            stars += won;
            mostStars += CampaignProgress::MOST_STARS;
            hasRewards = hasRewards || (won > 0 && mission.m_completionRewardsVisible && CampaignProgress::HasRewardMail(mission));
        };
        for (const auto& mission : params.m_missions)
            if (mission->m_districtIndex == m_districtIndex) add(*mission);
        for (const auto& mission : params.m_sideMissions)
            if (mission->m_districtIndex == m_districtIndex) add(*mission);
        const auto chests = CampaignProgress::GetStarChests(m_districtIndex);
        const size_t level = size_t(PlayerData::GetProgress()->GetStarChestLevel(m_districtIndex));
        hasRewards = hasRewards || (chests && level < chests->m_chests.size() && stars >= chests->m_chests[level].m_stars);
    }
    m_dd->SetVariable("has_pending_rewards", hasRewards);
    m_dd->SetVariable("has_all_stars", mostStars > 0 && stars == mostStars);
}

void ChapterDistrictButton::GoToDistrict()
{
    if (CanServerPlay(m_districtIndex)) CampaignScreen::Instance()->SelectDistrict(m_districtIndex);
}

const bool CityDistrictButton::g_described = engine::Describe<CityDistrictButton>("CityDistrictButton")
                                                 .On<&CityDistrictButton::OnTransitionInStarted>("OnTransitionInStarted")
                                                 .On<&CityDistrictButton::GoToDistrict>("GoToDistrict")
                                                 .On<&CityDistrictButton::TellWhatOpens>("TellWhatOpens")
                                                 .Requires<ZT::Variables>();

const bool ChapterDistrictButton::g_described = engine::Describe<ChapterDistrictButton>("ChapterDistrictButton")
                                                    .On<&ChapterDistrictButton::GoToDistrict>("GoToDistrict")
                                                    .On<&ChapterDistrictButton::TellWhatOpens>("TellWhatOpens")
                                                    .Requires<ZT::Variables>();
