#include "app/GameRun.h"
#include "app/device/DeviceSettings.h"
#include "engine/content/ProjectFolders.h"
#include "engine/picture/Picture.h"
#include "mission/screens/CutSceneScreen.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>
TEST(MissionScratch, Cut)
{
    int shot = 0;
    for (const auto& [width, height] : {std::pair(360, 840), std::pair(720, 960)}) {
        GameRun game({.content = "content", .builtContent = engine::BuiltContentFolder(), .picture = engine::ePicture::OffScreen, .width = width, .height = height});
        ASSERT_TRUE(game.PlayUntil(&GameRun::IsAtHome));
        for (const char* script : {"first_mission_intro", "tollplaza_10_intro"}) {
            CutSceneScreen::Instance()->Init(script, {});
            ZT::FEScreenManager::Instance()->PushScreen("CutSceneScreen");
            for (int i = 0; i < 40; ++i) game.Step(0.05);
            CutSceneScreen::Instance()->OnNextClicked();
            for (int i = 0; i < 20; ++i) game.Step(0.05);
            engine::Picture::Instance().Capture().Save(fmt::format("/tmp/roster/pic/cut{}.png", shot++));
        }
    }
}
