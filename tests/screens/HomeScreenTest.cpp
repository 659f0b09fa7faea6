// The home screen of a new player, as it is in the game.
#include "../player/Player.h"
#include "engine/picture/Picture.h"
#include "engine/ui/pointer/Pointer.h"
#include "foundation/text/LocalizationInit.h"
#include "ui/flow/FEFlowController.h"
#include "ui/screens/FEScreenManager.h"
#include <gtest/gtest.h>

using engine::Pointer;

namespace {

struct Home : Player {
    explicit Home(const engine::WorldOptions& options = {}) : Player(options)
    {
        Push("setPlayerLevel", R"({"level":0})");
        m_world.Create("Texts").Add<ZT::LocalizationInit>();
        for (const char* part : {"ScreenManager", "FlowController", "Screens/TopBar"}) m_world.Instantiate(std::string("Frontend/") + part);
        Step(1);
        ZT::FEFlowController::Instance()->SendFlowEvent("ON_HOME");
        Step(20);
    }
    void Step(int frames)
    {
        for (int i = 0; i < frames; ++i) m_world.Step(0.03);
    }
    engine::SceneObject& Layer(const char* name) { return ZT::FEScreenManager::Instance()->FindLayer(name)->Owner(); }
};

}

TEST(HomeScreen, LeadsToTheCampaign)
{
    Home game;
    EXPECT_TRUE(ZT::FEScreenManager::Instance()->IsAtScreen("HomeScreen"));
    Pointer().Click(*game.Layer("HomeLayer").FindBelow("Campaign"));
    game.Step(3);
    EXPECT_TRUE(ZT::FEFlowController::Instance()->IsAtState("Campaign"));
}
