// What graphs do with values, tweeners and the speed of the game.
#include "Diary.h"
#include "engine/core/Transform.h"
#include "engine/graph/Graph.h"
#include "server/ServerTime.h"
#include "ui/dd/Variables.h"
#include "ui/spare/VariableScratch.h"
#include "ui/tween/UITweener.h"
#include <gtest/gtest.h>

namespace ZT {

struct ActionWorld : ScreenWorld {
    engine::Graph& m_graph = *m_world.FindObject("Director")->Get<engine::Graph>();
    Variables& m_values = *m_graph.Get<Variables>();
    ActionWorld() : ScreenWorld("Actions") {}
    int FramesOf(std::string_view event) // until the state has finished
    {
        m_graph.SendEvent(event);
        int frames = 0;
        for (; m_graph.ActiveStateName() != "Waiting" && frames < 500; ++frames) Step();
        return frames;
    }
    engine::Value Variable(std::string_view name) { return m_graph.FindVariable(name)->Get(); }
};

TEST(GraphActions, PassValuesBetweenGraphsScreensAndScratch)
{
    ActionWorld world;
    VariableScratch& scratch = *VariableScratch::Instance();
    scratch.SetScratchVariables(R"({"chosen": "Ada", "old": 1})", nullptr);
    scratch.SetScratchVariables(R"({"old": 2})", nullptr);
    world.m_values.SetVariable("stars", 2.5);
    world.FramesOf("PASS");
    EXPECT_EQ(world.m_values.GetString("name"), "Ada");
    EXPECT_EQ(scratch.GetInt("count"), 2);
    EXPECT_EQ(scratch.GetInt("old"), 2);
    EXPECT_EQ(scratch.GetString("gone", "usual"), "usual");
    EXPECT_THROW(scratch.GetInt("gone"), std::out_of_range);
    EXPECT_EQ(world.Variable("who").ToText(), "Hidden");
    EXPECT_EQ(world.Variable("target").AsReference(), world.m_world.FindObject("Bar").Get());
    EXPECT_EQ(world.Errors(), "");
}

TEST(GraphActions, CountTweenAndSlowDown)
{
    ActionWorld world;
    EXPECT_NEAR(world.FramesOf("COUNT"), 100, 2) << "the least speed shortens it to two seconds";
    EXPECT_EQ(world.m_values.GetVariable("cash").Kind(), engine::eKind::Int32);
    EXPECT_EQ(world.m_values.GetInt("cash"), 1000);

    EXPECT_LE(world.FramesOf("HIDDEN"), 1) << "nothing moves on an inactive object";
    EXPECT_EQ(world.FramesOf("WAIT"), 500) << "its tweener still has its way before it";

    engine::Transform& bar = world.m_world.FindObject("Bar")->GetTransform();
    world.FramesOf("POSE");
    EXPECT_FLOAT_EQ(bar.LocalScale().x, 0.25f);
    EXPECT_NEAR(world.FramesOf("TURN"), 15, 2);
    EXPECT_NEAR(bar.LocalEulerAngles().z, 90, 0.01f);

    EXPECT_NEAR(world.FramesOf("DEAL"), 35, 5);
    EXPECT_EQ(world.m_world.FindObject("Table")->Find("Card")->GetTransform().LocalPosition().x, 10);

    const double now = ServerTime::GetSystemClockCurrentUtcTime();
    world.m_world.Create("Clock").Add<ServerTime>().SetServerTimestamp(now, now, now, "login");
    VariableScratch::Instance()->SetVariable("open", now + 1);
    EXPECT_NEAR(world.FramesOf("UNTIL"), 50, 1);

    world.FramesOf("SLOW");
    EXPECT_EQ(world.m_world.GetClock().TimeScale(), 0.5);
    EXPECT_NEAR(world.m_world.GetClock().FixedStep(), 0.016, 1e-6);
    EXPECT_EQ(world.Errors(), "");
}

}
