#include "mission/kinds/Campaign.h"
#include "mission/MissionController.h"
#include "player/PlayerProgress.h"
#include "player/WhoPlays.h"
#include "report/Analytics.h"
#include "requests/BattleReport.h"
#include "requests/MissionRequests.h"
#include "ui/flow/FEFlowController.h"

using engine::Value;

namespace Kinds {

Campaign::Campaign(MissionController& controller, const std::string& missionId, int initialStage) : Waves(controller)
{
    const MissionParams& params = *MissionParams::Instance();
    const auto indexIn = [&](const auto& missions) {
        return int(std::ranges::find(missions, missionId, [](const auto& mission) { return mission->m_id; }) - missions.begin());
    };
    int& index = m_played.m_missionIndex;
    index = indexIn(params.m_missions);
    if (index < int(params.m_missions.size())) {
        TakeDefinition(params.m_missions[size_t(index)]);
    } else {
        index = indexIn(params.m_sideMissions);
        if (index == int(params.m_sideMissions.size())) ThrowMissingRow(SideMissionDefinition::TABLE, missionId);
        TakeDefinition(params.m_sideMissions[size_t(index)]);
    }
    controller.WasMissionAlreadyCompleted = IsWonBefore();
    if (const Mission& prepared = controller.CurrentMission->m_missionOverride; prepared.m_stages.empty())
        MakeStages();
    else
        m_played.m_mission = {.m_stages = prepared.m_stages};
    m_played.m_stageIndex = initialStage;
    if (index >= PlayerData::GetNextCampaignLevel()) FindCutscenes();
}

bool Campaign::IsWonBefore() const
{
    const int index = m_played.m_missionIndex;
    return m_controller.IsSideMission() ? PlayerData::GetProgress()->GetSideMissionStars(index) > 0
                                        : PlayerData::GetNextCampaignLevel() > index;
}

// Tickets win again what the player has won before.
TeamRules Campaign::GetTeamRules() const
{
    const bool isNamed = bool(m_controller.CurrentMission);
    return {.m_fuelCost = m_controller.FuelCost,
            .m_allowsItems = AllowsItems(),
            .m_lootTickets = !isNamed        ? "wrong_mode"
                             : IsWonBefore() ? "available"
                                             : "mission_incomplete"};
}

bool Campaign::AllowsItems() const { return m_controller.DistrictIndex > 0; } // the first ones teach how to do without

void Campaign::Begin(const RosterData::Team&, engine::Action<> hasBegun)
{
    const std::string mission = m_controller.GetMissionId();
    std::make_shared<StartLevelLogic>(mission)->Submit();
    Analytics::Log("start_level", Value::NewObject({{"mission_name", mission}, {"loot_ticket", false}}));
    hasBegun();
}

void Campaign::Quit(bool)
{
    std::make_shared<QuitMissionLogic>(m_controller.GetMissionId(), m_controller.TakeReport())->Submit();
    ZT::SendFlowEvent("ON_QUIT_CAMPAIGN");
}

}
