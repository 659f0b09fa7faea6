#pragma once
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "player/roster/RosterData.h"
#include "ui/flow/FEFlowController.h"

// Sets out from home for the campaign's first mission, with the team that the player has chosen.
inline void StartFirstMission()
{
    const RosterData& roster = *PlayerData::GetRoster();
    const std::string team = roster.GetAttackTeamId(RosterData::eAttackTeam::DEFAULT);
    MissionController& mission = *MissionController::Instance();
    mission.InitMission(MissionParams::Instance()->m_missions.front()->m_id, 0);
    mission.IntroCutscene.clear(); // nobody would listen
    mission.InitMissionTeam(team, roster.GetTeamHeroes(team), roster.GetTeamCars(team), roster.GetItemsForTeam(team));
    ZT::SendFlowEvent("ON_START_MISSION");
}
