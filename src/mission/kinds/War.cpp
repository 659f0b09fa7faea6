#include "mission/kinds/War.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/rules/M3Game.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/text/Localization.h"
#include "foundation/text/TimeString.h"
#include "mission/MissionController.h"
#include "player/clan/PlayerClanData.h"
#include "player/roster/RosterData.h"
#include "player/versus/WarData.h"
#include "report/AeoEvents.h"
#include "report/Analytics.h"
#include "requests/BattleReport.h"
#include "requests/VersusRequests.h"
#include "requests/WarRequests.h"
#include "server/ServerTime.h"
#include "ui/connection/BusyTransactionDialog.h"
#include "ui/flow/FEFlowController.h"
#include "ui/shared/ConfirmationDialog.h"

using engine::Value;

namespace Kinds {

static WarData& Data() { return PlayerData::GetClanData()->GetWarData(); }
static double GetEndOfWar() { return Data().PlayerWarClan.m_startTs + double(WarParams::Instance()->m_warHours * 60 * 60); }

War::War(MissionController& controller, int buffLevel) : Street(controller)
{
    const WarParams::Buff& buff = *WarParams::Instance()->m_buffStats.at(size_t(Data().m_buffIndex));
    const WarParams::BuffLevel& level = buff.m_levels.at(size_t(buffLevel));
    m_played.m_warBuff = buff.m_buff;
    m_played.m_warBuffStrength = level.m_strength;
    m_played.m_warBuffTurns = level.m_numTurns;
    controller.WarBuffLevel = buffLevel;
    controller.MissionPresentationType = ePresentationType::War;
    controller.MaxBattleTimestamp = GetEndOfWar();
}

// Before the battle

static void Tell(const char* title, const std::string& message, ConfirmationDialog::Callback answer = {})
{
    ConfirmationDialog::Instance()->Tell(title, message, "overlay", std::move(answer));
}

// False when the server doesn't let him attack any more, which he is told.
static bool MayAttack(StartWarAttackLogic::eResult result)
{
    using eResult = StartWarAttackLogic::eResult;
    const auto back = [](bool) { ZT::SendFlowEvent("ON_BACK"); };
    const bool isOver = ServerTime::GetCurrentTimeInSeconds() > GetEndOfWar();
    if (result == eResult::OPPONENT_UPDATED) Tell("TEXT_OpponentBeingAttackedTitle", "TEXT_OpponentBeingAttackedMessage", back);
    if (result == eResult::TIME_UP)
        Tell("TEXT_WarCantAttackTitle", isOver ? "TEXT_WarCantAttack_Finished" : "TEXT_WarCantAttack_InsufficientTime", back);
    return result == eResult::SUCCESS;
}

static void InitTeams(MissionController& controller, const RosterData::Team& team)
{
    const RosterData& roster = *PlayerData::GetRoster();
    const WarData::WarPlayer& opponent = *controller.WarOpponent;
    const auto heroes = ZT::ListExtensions::ConvertList(team.m_heroes, [&](const std::string& uid) { return roster.GetHero(uid); });
    const auto cars = ZT::ListExtensions::ConvertList(team.m_cars, [&](const std::string& uid) { return roster.GetCar(uid); });
    controller.InitWarTeams(team.m_id, heroes, cars, opponent.m_team, {opponent.m_cars.begin(), opponent.m_cars.end()});
}

void War::Begin(const RosterData::Team& team, engine::Action<> hasBegun)
{
    const WarData::WarPlayerPtr player = Data().GetLocalWarPlayer();
    double refreshTime = 0;
    if (const int fuel = Data().PlayerWarClan.GetMaxFuel(refreshTime); !player || player->m_numAttacks >= fuel) {
        const double wait = std::max(0.0, refreshTime - ServerTime::GetCurrentTimeInSeconds()); // the last attacks don't come back
        return Tell("TEXT_NotEnoughWarFuelTitle",
                    ZT::Localization::Format("TEXT_NotEnoughWarFuelMessage", ZT::TimeString::FormatSecondsAsTimeLong(wait)));
    }
    m_controller.InitMissionTeam(team.m_id, team.m_heroes, team.m_cars, team.m_items);
    const auto request = std::make_shared<StartWarAttackLogic>(*player, *m_controller.WarOpponent, team.m_heroes);
    request->Submit();
    RosterData::Team sent(team.m_id);
    sent.CopyFrom(team);
    const auto answered = [&controller = m_controller, sent, hasBegun](TransactionLogic* logic) {
        if (!MayAttack(static_cast<StartWarAttackLogic*>(logic)->GetResult())) return;
        InitTeams(controller, sent);
        hasBegun();
    };
    BusyTransactionDialog::Show(request, {&m_controller, answered});
}

// The battle

void War::SetupStage()
{
    const auto& defenders = M3PlayerTeam::Instance()->Enemies;
    M3Game::Instance()->InitRaid({defenders.begin(), defenders.end()}, Stage().m_layout);
    M3Game::Instance()->InitTimeLimit(WarParams::Instance()->m_attackTime, 0, m_controller.MaxBattleTimestamp);
}

void War::StageFinished(eMissionState state)
{
    FinishAttack(EndMission(state));
    ZT::SendFlowEvent("ON_WAR_FINISHED");
    M3PlayerTeam::Instance()->ClearEnemies();
}

void War::Quit(bool submitResults)
{
    if (submitResults) FinishAttack(m_controller.TakeReport());
    ZT::SendFlowEvent("ON_QUIT_WAR");
}

// As the server has counted them: it tells before it answers.
static int GetPointsOfLastAttack()
{
    const auto player = Data().GetLocalWarPlayer();
    const auto& history = Data().PlayerWarClan.m_history;
    const auto isOwn = [&](const WarData::History& attack) { return player && attack.m_playerId == player->m_playerId; };
    const auto last = std::find_if(history.rbegin(), history.rend(), isOwn);
    return last == history.rend() ? 0 : last->m_points;
}

void War::FinishAttack(const BattleReport& report)
{
    const auto player = Data().GetLocalWarPlayer();
    m_controller.LastAttackedWarOpponent = m_controller.WarOpponent;
    m_controller.OldWarPoints = player ? player->m_score : 0;
    const auto answered = [&controller = m_controller, dict = DescribeAttack(report), report](TransactionLogic&) {
        controller.WarPointsScored = GetPointsOfLastAttack();
        dict.Set("war_points_won", controller.WarPointsScored);
        Analytics::Log("war_finish_attack", dict);
        if (const auto events = AeoEvents::Instance()) events->OnFinishLevel(report.m_match5, report.IsWon(), "war");
    };
    std::make_shared<FinishWarAttackLogic>(*m_controller.WarOpponent, report)->Submit({&m_controller, answered});
}

Value War::DescribeAttack(const BattleReport& report) const
{
    const WarData::WarPlayer& opponent = *m_controller.WarOpponent;
    const int own = Data().PlayerWarClan.m_clanId, other = Data().OpponentWarClan.m_clanId;
    const Value dict = Describe(report);
    dict.Set("war_points_won", 0); // until the server has told
    dict.Set("target_clan_id", other);
    dict.Set("target_is_bot", other < 0);
    dict.Set("total_kill", report.IsWon());
    dict.Set("war_id", fmt::format("{}_{}", std::min(own, other), std::max(own, other)));
    RosterData::AddTeamAnalytics(dict, {opponent.m_team.begin(), opponent.m_team.end()}, {opponent.m_cars.begin(), opponent.m_cars.end()},
                                 "defence_team");
    RosterData::AddTeamAnalytics(dict, report.m_heroes, report.m_cars, "attack_team");
    return dict;
}

}
