#pragma once
// What the screens of the campaign ask about its missions, the main ones and those beside the road.
#include "engine/core/Value.h"
#include "gamedata/missions/CampaignMap.h"
#include "gamedata/missions/MissionDefinition.h"

namespace CampaignProgress {

inline constexpr int MOST_STARS = 3; // of a mission

bool IsMain(const CampaignMissionDefinition& mission);
int GetStars(const CampaignMissionDefinition& mission);                  // 0 to MOST_STARS
engine::Value GetStarGoals(const CampaignMissionDefinition& mission);    // "star_levels" for the template Frontend/Campaign/StarGoals
std::string TellWhomToTake(const CampaignMissionDefinition& mission);    // for the last star, while it can be won
const std::string& GetHeroRestriction(const MissionDefinition& mission); // the summon type of those who may go; empty for all
std::string FindHint(const std::string& missionId, int seed);            // its own, or any; empty when there is none
bool HasRewardMail(const CampaignMissionDefinition& mission);            // its prize has been won and waits
std::shared_ptr<const DistrictStarChests> GetStarChests(int district);   // none when the district has no stars to win

void StartRace(); // with the team that attacks

}
