// The game as a player meets it: from its start to the home screen and on, by the pointer alone. Each screen on the way is saved as a picture
// under build/pictures.
#include "app/GameManager.h"
#include "app/GameRun.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/World.h"
#include "engine/picture/Picture.h"
#include "engine/ui/pointer/Pointer.h"
#include "gamedata/missions/MissionParams.h"
#include "mission/MissionController.h"
#include "player/PlayerData.h"
#include "player/roster/RosterData.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <filesystem>
#include <gtest/gtest.h>

using engine::ePicture, engine::Picture;

static engine::WorldOptions Options(const std::string& folder)
{
    return {.content = "content", .builtContent = engine::BuiltContentFolder(), .playerFolder = folder, .picture = ePicture::OffScreen};
}

static void Save(const std::string& name)
{
    std::filesystem::create_directories("build/pictures");
    Picture::Instance().Capture().Save("build/pictures/game-" + name + ".png");
}

static std::string WhereIsIt()
{
    const auto manager = GameManager::Instance();
    const auto flow = ZT::FEFlowController::Instance();
    const auto screens = ZT::FEScreenManager::Instance();
    std::string text = "level " + std::string(manager ? engine::EnumText(manager->CurrentLevel()) : "none");
    if (manager && manager->IsLoading()) text += ", loading";
    if (flow) text += ", state " + flow->GetCurrentStateName();
    if (screens && screens->GetCurrentScreen()) text += ", screen " + screens->GetCurrentScreen()->Name();
    if (screens && screens->IsTransitioning()) text += ", moving";
    return text;
}

TEST(Game, GoesHome)
{
    GameRun game(Options({}));
    game.Play(0.5);
    Save("start");
    EXPECT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << WhereIsIt();
    Save("home");
    EXPECT_EQ(game.GetWorld().Errors(), 0);
}

TEST(Game, FightsTheFirstMission)
{
    GameRun game(Options({}));
    ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome)) << WhereIsIt();
    const RosterData& roster = *PlayerData::GetRoster();
    const std::string team = roster.GetAttackTeamId(RosterData::eAttackTeam::DEFAULT);
    MissionController& mission = *MissionController::Instance();
    mission.InitMission(MissionParams::Instance()->m_missions.front()->m_id, 0);
    mission.InitMissionTeam(team, roster.GetTeamHeroes(team), roster.GetTeamCars(team), roster.GetItemsForTeam(team));
    ZT::FEFlowController::Instance()->SendFlowEvent("ON_START_MISSION");
    for (int i = 0; i < 24; ++i) {
        game.Play(0.5);
        Save(fmt::format("mission-{:02}", i));
        fmt::print("{} {}\n", i, WhereIsIt());
    }
}
