#include "screens/campaign/CampaignProgress.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "player/PlayerData.h"
#include "player/PlayerProgress.h"
#include "player/roster/RosterData.h"
#include "ui/flow/FEFlowController.h"

namespace CampaignProgress {

bool IsMain(const CampaignMissionDefinition& mission) { return !dynamic_cast<const SideMissionDefinition*>(&mission); }

int GetStars(const CampaignMissionDefinition& mission)
{
    return IsMain(mission) ? PlayerData::GetCampaignStars(mission.m_campaignIndex)
                           : PlayerData::GetProgress()->GetSideMissionStars(mission.m_campaignIndex);
}

bool HasRewardMail(const CampaignMissionDefinition& mission) { return PlayerData::GetMailbox()->HasUnreadMail(mission.m_id); }

std::shared_ptr<const DistrictStarChests> GetStarChests(int district)
{
    const auto& chests = MissionParams::Instance()->m_districtStarChests;
    if (district < 0 || district >= int(chests.size()) || chests[size_t(district)]->m_chests.empty()) return {};
    return chests[size_t(district)];
}

// Empty places of the team go without an id.
void StartRace()
{
    const RosterData& roster = *PlayerData::GetRoster();
    const std::string team = roster.GetAttackTeamId(RosterData::eAttackTeam::DEFAULT);
    MissionController::Uids heroes;
    for (const auto& hero : roster.GetAttackTeam(RosterData::eAttackTeam::DEFAULT)) heroes.push_back(hero ? hero->m_id : "");
    MissionController& controller = *MissionController::Instance();
    controller.InitMissionTeam(team, heroes, roster.GetTeamCars(team), {});
    controller.InitRace();
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_START_MISSION");
}

}
