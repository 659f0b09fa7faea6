#include "Home.h"
#include <gtest/gtest.h>

using engine::Pointer;

TEST(HomeScreen, LeadsToTheCampaign)
{
    Home game;
    EXPECT_TRUE(game.IsAt("HomeScreen"));
    Pointer().Click(*game.Layer("HomeLayer").FindBelow("Campaign"));
    game.Step(3);
    EXPECT_TRUE(ZT::FEFlowController::Instance()->IsAtState("Campaign"));
}
