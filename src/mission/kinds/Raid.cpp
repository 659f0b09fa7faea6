#include "mission/kinds/Raid.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/rules/M3Game.h"
#include "gamedata/settings/ClientTweakParams.h"
#include "mission/MissionController.h"
#include "player/roster/RosterData.h"
#include "player/versus/PlayerRaidData.h"
#include "report/AeoEvents.h"
#include "report/Analytics.h"
#include "requests/BattleReport.h"
#include "requests/VersusRequests.h"
#include "ui/flow/FEFlowController.h"

using engine::Value;
using eResult = FinishRaidLogic::eResult;

namespace Kinds {

void Raid::SetupStage()
{
    const auto& defenders = M3PlayerTeam::Instance()->Enemies;
    M3Game::Instance()->InitRaid({defenders.begin(), defenders.end()}, Stage().m_layout);
    M3Game::Instance()->InitTimeLimit(ClientTweakParams::Instance()->m_raidAttackTime, 0, -1);
}

void Raid::StageFinished(eMissionState state)
{
    const BattleReport report = EndMission(state);
    const eResult result = report.IsWon() ? eResult::WON : state == eMissionState::TimeUp ? eResult::TIMED_OUT : eResult::LOST;
    std::make_shared<FinishRaidLogic>(result, report)->Submit([dict = DescribeRaid(report)](TransactionLogic&) {
        Analytics::Log("finish_raid", dict);
        Analytics::UpdateMissionBuckets(true);
    });
    if (const auto events = AeoEvents::Instance()) events->OnFinishLevel(report.m_match5, report.IsWon(), "raid");
    ZT::SendFlowEvent("ON_RAID_FINISHED");
    M3PlayerTeam::Instance()->ClearEnemies();
}

Value Raid::DescribeRaid(const BattleReport& report) const
{
    const Value dict = Describe(report);
    const RosterData& roster = *PlayerData::GetRoster();
    const PlayerRaidData& raids = *PlayerData::GetRaidData();
    roster.AddTeamAnalytics(dict, report.m_teamId, "attack_team");
    if (const auto& opponent = raids.Opponent()) {
        const int trophies = report.IsWon() ? opponent->m_winPoints : opponent->m_losePoints;
        RosterData::AddTeamAnalytics(dict, opponent->m_team, opponent->m_cars, "defence_team");
        dict.Set("team_power_delta", roster.GetTeamPower(report.m_teamId) - RosterData::GetTeamPower(opponent->m_team, opponent->m_cars));
        dict.Set("defender_id", opponent->m_playerId);
        dict.Set("trophy_change", trophies);
        dict.Set("attack_trophies", trophies + raids.Score());
        dict.Set("defence_trophies", opponent->m_score - trophies);
    }
    dict.Set("mission_load_time", report.m_loadTime);
    return dict;
}

// Whoever was beaten by then doesn't count.
void Raid::Quit(bool)
{
    BattleReport report = m_controller.TakeReport();
    report.m_enemiesKilled = 0;
    report.m_enemiesKilledByColour = {};
    std::make_shared<FinishRaidLogic>(eResult::QUIT, report)->Submit();
    ZT::SendFlowEvent("ON_QUIT_RAID");
}

}
