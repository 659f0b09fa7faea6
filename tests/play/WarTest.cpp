// A player in his clan's war, from the question whether he takes part to what it brings.
#include "battle/actors/M3PlayerTeam.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Json.h"
#include "engine/storage/Files.h"
#include "mission/MissionController.h"
#include "PlayedGame.h"
#include "player/clan/PlayerClanData.h"
#include "player/PlayerData.h"
#include "requests/WarRequests.h"
#include "screens/crew/team/EditTeamScreen.h"
#include "ui/flow/FEFlowController.h"
#include <gtest/gtest.h>
#include <thread>

using engine::Value;
using eState = WarData::eState;

static constexpr double HOUR = 3600;

static PlayerClanData& Clan() { return *PlayerData::GetClanData(); }
static WarData& War() { return Clan().GetWarData(); }

// Who has played for some weeks: old enough for wars.
static void Grow(const std::string& playerFolder)
{
    {
        PlayedGame game(playerFolder, engine::ePicture::None);
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome) && game.Settle()) << game.Where();
    }
    const std::string path = playerFolder + "/server/account-1.json";
    const Value account = engine::ReadJson(engine::ReadFile(path));
    account.Set("level", 12);
    account.Set("tutorial", Value::NewList({255, 255, 255, 224}));
    engine::WriteFile(path, engine::WriteJson(account));
}

struct WarPlayer : PlayedGame {
    using PlayedGame::PlayedGame;
    // The server tells of the war over the lasting connection, which runs in real time.
    bool WaitForWar(eState state)
    {
        for (int hour = 0; hour < 8 * 24 && War().State() != state; ++hour) {
            Rest(HOUR);
            Settle(5);
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            Play(0.2);
        }
        return War().State() == state;
    }
};

TEST(War, IsFoughtByThePlayerAndHisClan)
{
    const KeptPlayer kept;
    Grow(kept.m_folder);
    WarPlayer player(kept.m_folder, engine::ePicture::None);
    ASSERT_TRUE(player.PlayUntil(&GameRun::IsAtHome) && player.Settle()) << player.Where();
    ASSERT_TRUE(player.Press("Buttons/Clan") && player.WaitFor("FindCreateClanScreen", 10)) << player.Where();
    player.Play(1);
    ASSERT_TRUE(player.Press("List/0") && player.Settle() && player.Press("Bottom/Join")) << player.Where();
    ASSERT_TRUE(player.WaitFor("ClanHomeScreen", 10)) << player.Where();
    ASSERT_TRUE(player.WaitForWar(eState::PREPARE)) << player.Where();
    const RosterData& roster = *PlayerData::GetRoster();
    std::make_shared<SetWarTeamLogic>(roster.GetTeamHeroes("1"), roster.GetTeamCars("1"))->Submit();
    ASSERT_TRUE(player.WaitForWar(eState::ACTIVE)) << player.Where();

    const auto& opponents = War().OpponentWarClan.m_players;
    ASSERT_FALSE(opponents.empty());
    const auto opponent = *std::ranges::find(opponents, WarData::WarPlayer::eState::ALIVE, &WarData::WarPlayer::State);
    MissionController& mission = *MissionController::Instance();
    EditTeamScreen& screen = *EditTeamScreen::Instance();
    mission.InitWar(opponent, 0);
    screen.InitWarAttackTeam(*opponent);
    screen.OnAutofillTeam();
    ZT::FEFlowController::Instance()->SetState("Team");
    player.Play(1);
    screen.OnLoadMission();
    ASSERT_TRUE(player.PlayUntil([] { return ZT::FEFlowController::Instance()->IsAtState("Mission"); })) << player.Where();
    EXPECT_GE(M3Game::Instance()->EnemiesRemaining(), 1);
    EXPECT_TRUE(screen.IsHeroBlocked(M3PlayerTeam::Instance()->Heroes.at(0)->Hero->m_id)) << "once in a war";
    ASSERT_TRUE(player.Fight()) << player.Where();
    ASSERT_TRUE(player.PlayUntil([&] { return mission.WarPointsScored >= 0; })) << player.Where();
    EXPECT_EQ(mission.WarPointsScored, War().GetLocalWarPlayer()->m_score) << "as the server has counted";
    EXPECT_EQ(player.Errors(), 0);
}
