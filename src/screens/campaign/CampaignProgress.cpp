#include "screens/campaign/CampaignProgress.h"
#include "engine/ui/widgets/Notice.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/missions/MissionParams.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "mission/MissionController.h"
#include "player/Mailbox.h"
#include "player/PlayerProgress.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"
#include "rules/MissionStars.h"
#include "ui/flow/FEFlowController.h"

using engine::Value, ZT::Localization;

namespace CampaignProgress {

bool IsMain(const CampaignMissionDefinition& mission) { return !dynamic_cast<const SideMissionDefinition*>(&mission); }

int GetStars(const CampaignMissionDefinition& mission)
{
    return IsMain(mission) ? PlayerData::GetCampaignStars(mission.m_campaignIndex)
                           : PlayerData::GetProgress()->GetSideMissionStars(mission.m_campaignIndex);
}

const std::string& GetHeroRestriction(const MissionDefinition& mission)
{
    static const std::string none;
    const auto* side = dynamic_cast<const SideMissionDefinition*>(&mission);
    return side ? side->m_heroRestriction : none;
}

// What the last star asks for: so many heroes of the mission's colour, or all whom the player has.
static std::string ColourGoal(const std::string& text, const CampaignMissionDefinition& mission, const char* style = "")
{
    const eElement colour = mission.m_threeStarColour;
    const auto owned = std::ranges::count_if(PlayerData::GetRoster()->GetHeroes(), [&](const RosterData::HeroPtr& hero) {
        return hero->GetDefinition() && MissionStars::HasColour(*hero->GetDefinition(), colour);
    });
    const int asked = MissionStars::GetAsked(mission, int(owned));
    return Localization::Format(asked == 1 ? text + "_One" : text, asked,
                                Localization::Get(fmt::format("TEXT_Colour_{}{}", engine::EnumText(colour), style)));
}

std::string TellWhomToTake(const CampaignMissionDefinition& mission)
{
    if (GetStars(mission) == MOST_STARS || !GetHeroRestriction(mission).empty()) return "TEXT_YourTeamLine";
    return ColourGoal("TEXT_LastStarAsks", mission, "_NoStyle"); // for a line in one colour
}

// A mission for certain heroes only has one goal, worth all stars.
engine::Value GetStarGoals(const CampaignMissionDefinition& mission)
{
    const int stars = GetStars(mission);
    const Value goals = Value::NewList();
    const auto add = [&](bool isComplete, const std::string& description, int worth) {
        goals.Add(Value::NewObject({{"is_complete", isComplete}, {"description", description}, {"stars", worth}}));
    };
    if (const std::string& restriction = GetHeroRestriction(mission); !restriction.empty()) {
        add(stars > 0, Localization::Get("TEXT_CampaignStarDescription_" + restriction), MOST_STARS);
    } else {
        add(stars > 0, Localization::Get("TEXT_CampaignStarDescription_0"), 1);
        add(stars > 1, Localization::Get("TEXT_CampaignStarDescription_1"), 1);
        add(stars > 2, ColourGoal("TEXT_CampaignStarDescription_2", mission), 1);
    }
    return goals;
}

std::string FindHint(const std::string& missionId, int seed)
{
    std::string hint = "TEXT_MissionHint_" + missionId;
    if (Localization::Exists(hint)) return hint;
    const int count = ClientTweakParams::Instance()->m_numMissionHints;
    hint = count >= 1 ? fmt::format("TEXT_MissionHintRR_{}", seed % count) : "";
    return Localization::Exists(hint) ? hint : "";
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
    if (std::ranges::all_of(heroes, &std::string::empty)) return engine::Notice::Show(Localization::Get("TEXT_TeamCannotBeEmptyAttack"));
    MissionController& controller = *MissionController::Instance();
    controller.InitMissionTeam(team, heroes, roster.GetTeamCars(team), {});
    controller.InitRace();
    ZT::SendFlowEvent("ON_START_MISSION");
}

}
