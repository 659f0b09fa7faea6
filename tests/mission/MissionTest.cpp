// Missions in the game itself, against its own server: whatever comes between, the player keeps what is his.
#include "../player/Player.h"
#include "app/GameManager.h"
#include "app/GameRun.h"
#include "battle/actors/EnemyActor.h"
#include "battle/actors/M3PlayerTeam.h"
#include "battle/actors/M3StageControl.h"
#include "battle/actors/PlayerHeroActor.h"
#include "battle/rules/M3Game.h"
#include "device/FramerateTracker.h"
#include "engine/content/ProjectFolders.h"
#include "engine/graph/Graph.h"
#include "engine/storage/PlayerFolder.h"
#include "engine/ui/widgets/Notice.h"
#include "mission/MissionController.h"
#include "mission/screens/AutoplayScreen.h"
#include "mission/screens/CutSceneScreen.h"
#include "player/PlayerResources.h"
#include "player/roster/RosterData.h"
#include "player/versus/WarData.h"
#include "requests/MissionRequests.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "screens/mission/MissionFailedTipsDialog.h"
#include "screens/mission/ResultsScreen.h"
#include "server/ServerTransactionController.h"
#include "ui/dd/Variables.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include "ui/shared/ConfirmationDialog.h"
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
    // Dialogues are skipped, and offers left.
    bool PlayUntil(const std::function<bool()>& isReached)
    {
        return m_game.PlayUntil([&] {
            if (const auto dialogue = CutSceneScreen::Loaded(); dialogue && dialogue->IsPlaying()) {
                m_heard += dialogue->CurrentCutScene() + " ";
                dialogue->OnSkipClicked();
            }
            if (Place() == "CampaignOffer" && !ZT::FEScreenManager::Instance()->IsTransitioning())
                ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK");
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
        EXPECT_TRUE(PlayUntil([] {
            if (Place() == "CampaignOffer" || Place() == "Prize")
                ZT::FEFlowController::Instance()->SendFlowEvent("ON_BACK"); // no, thank you
            return Place() == "Campaign" && !GameManager::Instance()->IsLoading();
        }));
    }
    void Lose()
    {
        for (const auto& hero : M3Game::Instance()->PlayerActors())
            M3Game::Instance()->InstantDamage(*hero->GetBattleActor(), nullptr, 100'000, eHitType::TILE, eAttackStrength::NORMAL, false);
        EXPECT_TRUE(PlayUntil([] {
            if (M3Game::Instance()) M3Game::Instance()->CheckForLoss();
            return ZT::FEScreenManager::Instance()->IsAtScreen("ResultsScreen");
        }));
    }
    GameRun m_game;
    std::string m_heard; // dialogues
};

TEST(Missions, LeadThroughTwoDistricts)
{
    MissionRun run;
    const int cash = run.Cash();
    const auto& missions = MissionParams::Instance()->m_missions;
    for (int i = 0; missions[size_t(i)]->m_districtIndex < 2 && !HasFailure(); ++i) {
        run.Enter(missions[size_t(i)]->m_id);
        while (run.Mission().GetState() == eMissionState::Active && !HasFailure()) run.BeatStage();
        run.LeaveResults();
        EXPECT_EQ(PlayerData::GetNextCampaignLevel(), i + 1);
        EXPECT_EQ(run.Mission().HasUnlockedNewDistrict(), missions[size_t(i) + 1]->m_districtIndex > missions[size_t(i)]->m_districtIndex);
    }
    EXPECT_EQ(run.m_heard,
              "docks_1_intro docks_5_intro docks_5_outro market_1_intro campaign_1_3_offer market_6_intro market_6_outro campaign_1_post ");
    EXPECT_GT(run.Cash(), cash);
    EXPECT_GT(FramerateTracker::Instance()->GetAverageFPS(), 0) << "of the last battle";
    EXPECT_EQ(run.m_game.GetWorld().Errors(), 0);
}

TEST(Missions, GoOnInAnotherPlace)
{
    MissionRun run;
    auto& structures = MissionParams::Instance()->m_structures;
    const auto old = std::ranges::find(structures, "Docks_Short", [](const auto& one) { return one->m_id; });
    const auto changed = std::make_shared<MissionStructure>(**old);
    changed->m_stages.back().m_locale = "OldTown_Car_Night";
    *old = changed;
    run.Enter("Docks_1");
    EXPECT_TRUE(run.m_game.GetWorld().IsSceneLoaded("Docks"));
    run.BeatStage();
    EXPECT_FALSE(run.m_game.GetWorld().IsSceneLoaded("Docks"));
    EXPECT_TRUE(run.m_game.GetWorld().IsSceneLoaded("OldTown"));
    run.BeatStage();
    run.LeaveResults();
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

TEST(Missions, ThatAreLostCanBeTriedAgain)
{
    MissionRun run;
    run.Enter("Docks_1");
    run.Mission().OutroCutscene = "docks_5_outro";
    run.Lose();
    EXPECT_EQ(run.m_heard, "docks_1_intro ") << "a boss gives up only when beaten";
    ResultsScreen::Instance()->OnReplayMissionClicked();
    EXPECT_TRUE(run.PlayUntil([] { return ZT::FEScreenManager::Instance()->IsAtScreen("EditTeamScreen"); }));
    EditTeamScreen::Instance()->OnLoadMission();
    EXPECT_TRUE(run.PlayUntil(&MissionRun::IsFighting));
    EXPECT_EQ(run.Mission().GetState(), eMissionState::Active);
    run.Lose();
    ResultsScreen::Instance()->OnNext();
    EXPECT_TRUE(run.PlayUntil([] { return ZT::FEScreenManager::Instance()->IsAtScreen("MissionFailedTipsDialog"); }));
    run.m_game.Play(1);
    const auto& tips = *MissionFailedTipsDialog::Instance()->Get<ZT::Variables>();
    EXPECT_TRUE(tips.GetVariable("has_free_summon").ToBool());
    EXPECT_TRUE(tips.GetVariable("can_level_up").ToBool()) << "some of the first heroes only teach";
    EXPECT_EQ(run.m_game.GetWorld().Errors(), 0);
}

TEST(Missions, ThatAreLeftCostNothingButFuel)
{
    engine::World outer;
    const std::string folder = engine::PlayerFolder() + "/player";
    int cash = 0, fuel = 0;
    {
        MissionRun run(folder);
        cash = run.Cash(), fuel = run.Fuel();
        run.Enter("Docks_1");
        run.BeatStage();
        run.m_game.GetWorld().SetPaused(true);
        run.m_game.GetWorld().SetPaused(false);
        AutoplayScreen::Instance()->QuitMission();
        ConfirmationDialog::Instance()->OnYesClicked();
        EXPECT_TRUE(run.PlayUntil([] { return MissionRun::Place() == "Campaign"; }));
        EXPECT_EQ(run.Mission().GetState(), eMissionState::Lost);
        run.Enter("Docks_1"); // and the window is closed
        run.BeatStage();
    }
    MissionRun run(folder);
    EXPECT_EQ(run.Cash(), cash);
    EXPECT_EQ(run.Fuel(), fuel - 2);
    EXPECT_EQ(PlayerData::GetNextCampaignLevel(), 0);
}

TEST(Missions, EndTheirBattleToo)
{
    MissionRun run;
    run.Enter("Docks_1");
    M3Game& game = *M3Game::Instance();
    ASSERT_TRUE(run.PlayUntil([&] { return game.IsEnemyAttacking() || (game.CheckForEnemyAttack({}), false); }));
    const int turns = game.TotalTurns();
    run.Mission().LeaveStage(); // as when the game begins anew: from here on its enemies may be gone
    run.m_game.Play(5);
    EXPECT_EQ(game.TotalTurns(), turns);
}

TEST(Missions, AgainstOthersLeadBackToo)
{
    MissionRun run;
    const RosterData& roster = *PlayerData::GetRoster();
    const RosterData::Heroes heroes = roster.GetAttackTeam(RosterData::eAttackTeam::DEFAULT);
    const RosterData::Cars cars = roster.GetAttackTeamCars(RosterData::eAttackTeam::DEFAULT);
    const std::function<void()> kinds[] = {
        [&] { run.Mission().InitRaid(""); },
        [&] { run.Mission().InitTitan(MissionParams::Instance()->m_titanDefinitions.front()->m_id, 0, 0); },
        [&] { run.Mission().InitRace(); },
        [&] {
            run.Mission().InitWar(std::make_shared<WarData::WarPlayer>(), 0);
            run.Mission().MaxBattleTimestamp = -1;
        },
    };
    for (const auto& begin : kinds)
        for (const bool isLeft : {false, true}) {
            run.Mission().InitRaidTeams("1", heroes, cars, heroes, cars, {});
            begin();
            const std::string kind(engine::EnumText(run.Mission().GetMissionType()));
            if (isLeft && kind == "Race") continue; // it offers no way out
            ZT::FEFlowController::Instance()->SetState("LoadMission");
            ASSERT_TRUE(run.PlayUntil([] { return MissionRun::IsFighting() && MissionRun::Place() == "Mission"; })) << kind;
            EXPECT_GT(M3Game::Instance()->EnemiesRemaining(), 0) << kind;
            if (kind == "Race") EXPECT_TRUE(run.PlayUntil(&engine::Notice::IsShown)) << "what it is about";
            if (isLeft)
                M3Game::Instance()->QuitMission(true);
            else
                run.BeatStage();
            if (kind == "Raid")
                for (const auto& [place, event] : {std::pair("RaidResults", "ON_NEXT"), {"Raids", "ON_BACK"}}) {
                    ASSERT_TRUE(run.PlayUntil([&] { return MissionRun::Place() == place; })) << place;
                    ZT::SendFlowEvent(event);
                }
            if (kind == "Titan" && !isLeft) {
                ASSERT_TRUE(run.PlayUntil([] { return MissionRun::Place() == "TitanResults"; }));
                ZT::SendFlowEvent("ON_NEXT");
            }
            if (kind == "Race") {
                ASSERT_TRUE(run.PlayUntil([] { return MissionRun::Place() == "Campaign"; }));
                ZT::SendFlowEvent("ON_BACK");
            }
            ASSERT_TRUE(run.PlayUntil(&GameRun::IsAtHome)) << kind;
            EXPECT_EQ(run.Mission().GetState(), isLeft ? eMissionState::Lost : eMissionState::Won) << kind;
            EXPECT_EQ(run.m_game.GetWorld().Errors(), 0) << kind;
        }
}

// What a mission is made of, without playing it

class MissionParts : public testing::Test {
protected:
    MissionParts() { m_player.m_world.Instantiate("Management/Mission"); }
    static MissionController& Mission() { return *MissionController::Instance(); }
    std::string Deal(int column, int count)
    {
        std::string tiles;
        for (int i = 0; i < count; ++i) tiles += "RGBPY"[size_t(Mission().GetNextGem(column))];
        return tiles;
    }
    Player m_player;
};

TEST_F(MissionParts, StagesHaveWhoeverTheirLayoutsHavePlacesFor)
{
    std::set<int> sizes;
    for (const auto& mission : MissionParams::Instance()->m_missions) {
        for (int stage = 0; stage < int(MissionParams::Instance()->FindStructure(mission->m_structure)->m_stages.size()); ++stage) {
            Mission().InitMission(mission->m_id, stage);
            const int enemies = Mission().GetNumEnemiesInStage(stage);
            EXPECT_EQ(MissionParams::GetNumEnemiesFromLayoutPrefix(Mission().GetStageLayout()), enemies);
            if (!Mission().IsFinalStage()) sizes.insert(enemies);
        }
        const auto& last = Mission().CurrentStage().m_enemies;
        if (!mission->m_bosses.empty())
            EXPECT_EQ(last.at((mission->m_bossMobEnemies.size() + 1) / 2).m_id, mission->m_bosses.front().m_id)
                << "its mob stands on both sides";
    }
    EXPECT_EQ(sizes, (std::set{3, 4, 5}));
    EXPECT_EQ(m_player.m_world.GetLog().Count(engine::eLog::Error), 0);
}

TEST_F(MissionParts, ScriptedTilesComeFirstInEachColumn)
{
    Mission().InitMission("Docks_1", 0);
    Mission().OverrideGemPattern({"xRxxGRG", "YB"});
    EXPECT_EQ(Deal(1, 2), "RB");
    EXPECT_EQ(Deal(6, 1), "G");
    EXPECT_EQ(Deal(6, 1).size(), 1u) << "a row that is too short leaves the rest to chance";
    m_player.Push("setRoster", R"({"heroes":{"h1":{"d":"clutch"}},"teams":{"1":["h1"]}})");
    Mission().InitMissionTeam("1", {"h1"}, {}, {});
    Mission().InitTutorial(0);
    EXPECT_EQ(Deal(1, 40), std::string(40, "RGBPY"[size_t(M3PlayerTeam::Instance()->Heroes.at(0)->Element())]))
        << "the team's colours alone";

    for (int colour = 0; colour < 5; ++colour) Mission().SetTileScore(eElement(colour), colour == 2);
    Mission().InitMission("Docks_2", 0);
    EXPECT_EQ(Deal(1, 40), std::string(40, 'B')) << "what developers wish outlives the mission";
    Mission().ClearTileScores();
    EXPECT_NE(Deal(1, 40), std::string(40, 'B'));
}

TEST_F(MissionParts, SomeCantBeQuit)
{
    Mission().InitTutorial(0);
    M3PlayerTeam::Instance()->Enemies.resize(1);
    m_player.m_world.Instantiate("Battle/Rules");
    M3Game::Instance()->QuitMission(true);
    EXPECT_EQ(Mission().GetState(), eMissionState::Active);
    EXPECT_FALSE(M3Game::Instance()->IsStageFinished());
    EXPECT_EQ(M3PlayerTeam::Instance()->Enemies.size(), 1u);
    EXPECT_FALSE(ServerTransactionController::Instance()->IsBusy(true));
}
