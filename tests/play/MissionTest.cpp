// A mission begins: from the home screen into the battle, with its pictures.
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "PlayedGame.h"
#include "player/roster/RosterData.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

TEST(Mission, Begins)
{
    PlayedGame game;
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << game.Where();
    const RosterData& roster = *PlayerData::GetRoster();
    const std::string team = roster.GetAttackTeamId(RosterData::eAttackTeam::DEFAULT);
    MissionController& mission = *MissionController::Instance();
    mission.InitMission(MissionParams::Instance()->m_missions.front()->m_id, 0);
    mission.InitMissionTeam(team, roster.GetTeamHeroes(team), roster.GetTeamCars(team), roster.GetItemsForTeam(team));
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_START_MISSION");
    EXPECT_TRUE(game.Press("Skip")) << "the story comes first: " << game.Where();
    for (int i = 0; i < 8; ++i) {
        game.Play(0.5);
        game.Save(fmt::format("mission-{:02}", i));
    }
    EXPECT_TRUE(game.PlayUntil([] { return ZT::FEScreenManager::Instance()->IsScreenOnStack("Match3GridScreen"); }, 10)) << game.Where();
    EXPECT_EQ(game.Errors(), 0);
}
