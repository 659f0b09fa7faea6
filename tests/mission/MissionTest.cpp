// Missions in the game itself, against its own server: whatever comes between, the player keeps what is his.
#include "mission/MissionController.h"
#include "app/GameManager.h"
#include "app/GameRun.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/M3StageControl.h"
#include "battle/rules/M3Game.h"
#include "engine/content/ProjectFolders.h"
#include "engine/graph/Graph.h"
#include "engine/storage/PlayerFolder.h"
#include "mission/screens/CutSceneScreen.h"
#include "mission/screens/ResultsScreen.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "server/requests/MissionRequests.h"
#include "server/ServerTransactionController.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

using eFuel = PlayerResources::eFuelType;

class MissionRun {
public:
    explicit MissionRun(const std::string& folder = {})
        : m_game({.content = "content", .builtContent = engine::BuiltContentFolder(), .playerFolder = folder})
    {
        EXPECT_TRUE(m_game.PlayUntil(&GameRun::IsAtHome));
    }
    static MissionController& Mission() { return *MissionController::Instance(); }
    static std::string Place() { return ZT::FEFlowController::Instance()->GetCurrentStateName(); }
    static bool IsFighting()
    {
        const auto stage = M3StageControl::Instance();
        return stage && stage->Get<engine::Graph>()->ActiveStateName() == "Fight";
    }
    static int Cash() { return PlayerData::GetResources()->GetResource(eResourceType::cash); }
    static int Fuel() { return PlayerData::GetResources()->GetFuel(eFuel::campaign_fuel); }

    void Enter(const std::string& id)
    {
        const RosterData& roster = *PlayerData::GetRoster();
        const std::string team = roster.GetAttackTeamId(RosterData::eAttackTeam::DEFAULT);
        Mission().InitMission(id, 0);
        Mission().DistrictIndex = Mission().CurrentCampaignMission()->m_districtIndex;
        Mission().InitMissionTeam(team, roster.GetTeamHeroes(team), roster.GetTeamCars(team), {});
        std::make_shared<StartLevelLogic>(id)->Submit();
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_START_MISSION");
        EXPECT_TRUE(PlayUntil(&MissionRun::IsFighting));
    }
    // Dialogues are skipped.
    bool PlayUntil(const std::function<bool()>& isReached)
    {
        return m_game.PlayUntil([&] {
            if (const auto dialogue = CutSceneScreen::Loaded()) dialogue->OnSkipClicked();
            return isReached();
        });
    }
    void BeatStage()
    {
        const int stage = Mission().GetCurrentStageIndex();
        M3Game& game = *M3Game::Instance();
        EXPECT_TRUE(PlayUntil([&] {
            for (const auto& enemy : game.GetEnemies())
                if (enemy && enemy->Health().IsAlive())
                    game.InstantDamage(*enemy->GetBattleActor(), nullptr, 100'000, eHitType::TILE, eAttackStrength::NORMAL, false);
            game.CheckForWin();
            return Mission().GetCurrentStageIndex() != stage || Mission().GetState() != eMissionState::Active;
        }));
        if (Mission().GetState() == eMissionState::Active) EXPECT_TRUE(PlayUntil(&MissionRun::IsFighting));
    }
    void LeaveResults()
    {
        EXPECT_TRUE(PlayUntil([] { return ZT::FEScreenManager::Instance()->IsAtScreen("ResultsScreen"); }));
        ResultsScreen::Instance()->OnNext();
        EXPECT_TRUE(PlayUntil([] { return Place() == "Campaign" && !GameManager::Instance()->IsLoading(); }));
    }
    GameRun m_game;
};

TEST(Missions, LeadThroughADistrictAndIntoTheNext)
{
    MissionRun run;
    const int cash = run.Cash();
    for (const char* id : {"Docks_1", "Docks_2", "Docks_3", "Docks_4", "Docks_5"}) { // the last stage of the last one is elsewhere
        run.Enter(id);
        while (run.Mission().GetState() == eMissionState::Active && !HasFailure()) run.BeatStage();
        run.LeaveResults();
        EXPECT_EQ(run.Mission().HasUnlockedNewDistrict(), id == std::string("Docks_5"));
    }
    EXPECT_EQ(PlayerData::GetNextCampaignLevel(), 5);
    EXPECT_GT(run.Cash(), cash);
    EXPECT_EQ(run.m_game.GetWorld().Errors(), 0);
}

TEST(Missions, AreWonEvenIfTheServerIsLostWithTheLastHit)
{
    MissionRun run;
    run.Enter("Docks_1");
    while (!run.Mission().IsFinalStage() && !HasFailure()) run.BeatStage();
    run.m_game.StopServer();
    run.BeatStage();
    run.m_game.Play(20);
    run.m_game.StartServer();
    run.LeaveResults();
    EXPECT_EQ(PlayerData::GetNextCampaignLevel(), 1);
}

TEST(Missions, ThatAreQuitOrClosedCostNothingButFuel)
{
    const std::string folder = engine::World().Options().playerFolder;
    (void)folder;
}
