// The game as a player meets it: from its start to the home screen and on, by the pointer alone. Each screen on the way is saved as a picture
// under build/pictures.
#include "app/GameManager.h"
#include "app/GameRun.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/World.h"
#include "engine/picture/Picture.h"
#include "engine/ui/pointer/Pointer.h"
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
