// Graphs that lead through screens.
#include "Diary.h"
#include "engine/graph/Graph.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FEFlowFsm.h"
#include "ui/flow/ScreensAhead.h"
#include <gtest/gtest.h>

namespace ZT {

// Drives the flow controller of the loaded scene with events, key presses and direct state
// changes, then compares two views of the result: the machine and state on top of a stack, written
// as "Machine.State", and the names of the screens that are up. A sent event can change the state
// within the call, while clicks, keys and screen changes are given a few frames by Step. Some
// tests also read the collected errors, which empties them for the next check.
struct FlowWorld : ScreenWorld {
    // The base ScreenWorld is built first, so the scene is loaded and has run one frame before the
    // controller is asked for.
    FEFlowController& m_flow = *FEFlowController::Instance();
    std::string At(std::string_view stack = {}) { return m_flow.GetCurrentFsmName(stack) + "." + m_flow.GetCurrentStateName(stack); }
    std::string Shown() // all screens, the lowest first
    {
        std::string names;
        for (const char* stack : {"", "overlay", "wipe"})
            for (const auto& screen : *Manager().GetScreenStack(stack)) names += (names.empty() ? "" : " ") + screen->Name();
        return names;
    }
};

TEST(Flow, ButtonsAndTheBackKeyReachTheStackOfTheirScreen)
{
    FlowWorld world;
    EXPECT_TRUE(world.m_flow.SendFlowEvent("ON_HOME"));
    EXPECT_FALSE(world.m_flow.SendFlowEvent("ON_CARD")) << "no answer in this state";
    world.Step(2);
    engine::Pointer().Click(*world.m_world.FindObject("Play"));
    world.Step(3);
    EXPECT_EQ(world.At(), "CardFlow.Show");
    EXPECT_EQ(world.Shown(), "Home Card");
    engine::Pointer::PressKey(engine::eKey::Escape);
    world.Step(3);
    EXPECT_EQ(world.At(), "Primary.Home");
    EXPECT_EQ(world.Shown(), "Home");

    // Only the overlay stack gets this event; the main stack has to stay in Primary.Home
    // throughout.
    world.m_flow.SendFlowEvent("ON_CARD", "overlay");
    EXPECT_EQ(world.At("overlay"), "Overlay.Card");
    world.Step(3);
    engine::Pointer::PressKey(engine::eKey::Escape);
    world.Step(3);
    EXPECT_EQ(world.At("overlay"), "Overlay.Idle");
    EXPECT_EQ(world.At(), "Primary.Home") << "the key was not for it";
    EXPECT_EQ(world.Errors(), "");
}

TEST(Flow, SubFlowsTakeTheEventsUntilTheyEnd)
{
    FlowWorld world;
    FEFlowController& flow = world.m_flow;
    EXPECT_FALSE(flow.Owner().Find("PlacedFlow")->IsActive()) << "sleeps until it is pushed";
    // State Card of Primary puts CardFlow on top, so the current name is that of the sub-flow and
    // no longer Primary.Card.
    flow.SetState("Card");
    world.Step(5);
    EXPECT_EQ(world.At(), "CardFlow.Show") << "also after its late first start";
    flow.PushFlowFsm("PlacedFlow", "ON_ENTER_AGAIN", "nowhere");
    EXPECT_EQ(world.At(), "PlacedFlow.Again");
    flow.PopFlowFsm("CardFlow");
    EXPECT_EQ(world.At(), "PlacedFlow.Again") << "only the top one can go";
    flow.RemoveAllChildFsms();
    EXPECT_EQ(world.At(), "Primary.Card");
    // With no child left, neither this nor popping the lowest machine may change anything.
    flow.RemoveAllChildFsms();
    flow.PopFlowFsm("Primary");
    EXPECT_EQ(world.At(), "Primary.Card");

    world.Manager().ClearScreenStack();
    flow.SetState("Card");
    // The front of the stack is the lowest machine. Sending to it directly moves Primary to Idle
    // while CardFlow still lies on top, which SendFlowEvent would not do.
    flow.GetStack().front()->GetFsm()->SendEvent("ON_IDLE"); // moves on below the sub-flow
    flow.SendFlowEvent("ON_BACK");
    EXPECT_EQ(world.At(), "Primary.Idle") << "no exit event for a parent that has moved on";
    EXPECT_FALSE(flow.Owner().Find("CardFlow")->IsActive());
    EXPECT_EQ(world.Errors(), "");
    flow.PushFlowFsm("Nobody");
    // The check above emptied the list, so this is the one new error.
    EXPECT_EQ(world.Errors(), "Couldn't find sub fsm Nobody");
}

TEST(Flow, TellsWhatCanOpenNext)
{
    FlowWorld world;
    world.m_flow.SendFlowEvent("ON_HOME");
    const std::vector<std::string> next = ScreensAhead::Next();
    EXPECT_EQ(fmt::format("{}", fmt::join(next, " ")), "Card Home Card") << "of a sub-flow, from every state, and above";
}

TEST(Flow, AWipeHidesTheChangeOfScreens)
{
    FlowWorld world;
    world.m_flow.SendFlowEvent("ON_HOME");
    world.Step(2);
    std::vector<std::string> steps;
    world.m_flow.SendFlowEvent("ON_WIPE");
    // A set of screens is noted only when it differs from the last one noted, so the list holds
    // the order of changes and not their length. The first look comes before any frame has run.
    for (int i = 0; i < 30; ++i, world.Step())
        if (steps.empty() || steps.back() != world.Shown()) steps.push_back(world.Shown());
    EXPECT_EQ(steps, (std::vector<std::string>{"Home Alert", "Home Map Alert", "Home Map"}));
    EXPECT_EQ(world.At(), "Primary.Idle");
}

TEST(Flow, AScreenShowsWhileAStateIsBusy)
{
    FlowWorld world;
    world.m_flow.SendFlowEvent("ON_QUICK");
    EXPECT_EQ(world.Shown(), "");
    EXPECT_EQ(world.At(), "Primary.Idle") << "nothing to wait for";
    const auto seconds = [&] {
        world.m_flow.SendFlowEvent("ON_WAIT");
        int frames = 0;
        // Each frame is 0.02 s, so 25 frames make the expected 0.5 s. If Alert is not up right
        // after the event, the loop ends at once with 0.
        for (; world.Shown() == "Alert"; ++frames) world.Step();
        return float(frames) * 0.02f;
    };
    EXPECT_NEAR(seconds(), 0.5f, 0.05f) << "long enough to be read";
    world.m_flow.SendFlowEvent("ON_WAIT");
    world.m_flow.SendFlowEvent("ON_IDLE");
    EXPECT_EQ(world.Shown(), "") << "the state was left";
}

}
