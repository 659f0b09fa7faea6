// The developers' panel over a world with a game that feels pointers and keys.
#include "devtools/panel/DebugPanelView.h"
#include "devtools/panel/UiHacks.h"
#include "engine/content/ProjectFolders.h"
#include "engine/core/Describe.h"
#include "engine/storage/Files.h"
#include "engine/ui/pointer/Pointer.h"
#include <gtest/gtest.h>

using engine::eMouse, engine::Input, engine::Vector2, engine::World;

// A game that counts what reaches it.
struct FeelingGame : engine::Component {
    int m_presses = 0, m_keys = 0;
    std::string m_typed;
    void Update() override
    {
        // WentDown gives a bool, which adds 1 in a frame where the press arrives and 0 otherwise.
        m_presses += Input::Instance().WentDown(eMouse::Left);
        m_keys += Input::Instance().WentDown(engine::eKey::Escape);
        m_typed += Input::Instance().TypedText();
    }
    static const bool g_described;
};
// Runs while the program starts, so the component is described before a test makes a world.
const bool FeelingGame::g_described = engine::Describe<FeelingGame>("FeelingGame");

class DebugPanelTest : public testing::Test {
protected:
    DebugPanelTest()
    {
        // Registered out of order on purpose: by priority they must come out as First, Broken,
        // Last. The callbacks keep this, so they must not be drawn once the fixture is gone.
        for (const auto& [name, priority] : {std::pair("Last", 22), {"First", 1}, {"Broken", 10}})
            DebugPanel::RegisterSection(name, priority, [this, name = std::string(name)] {
                m_drawn += name + " ";
                DebugGui::BeginHorizontal();
                // Thrown between Begin and End, so the panel has to clear up an open row as well
                // before it can draw the next section.
                if (name == "Broken") throw std::runtime_error("it broke");
                m_text = DebugGui::TextField("Text", m_text);
                DebugGui::EndHorizontal();
            });
        Wait(0.1);
    }
    void Wait(double seconds)
    {
        for (double time = 0; time < seconds; time += 1 / 60.) m_world.Step(1 / 60.);
    }
    void Click(float x, float fromTop)
    {
        // The pointer counts y from the bottom of a picture 960 high: 20 from the top is 940.
        engine::Pointer().Click(Vector2{x, 960 - fromTop});
        Wait(0.1);
    }

    // Has to stand before the panel and the game, since members are made in this order and both
    // are created in this world.
    World m_world{{.content = engine::ProjectFolder() + "/content", .picture = engine::ePicture::OffScreen}};
    DebugPanelView& m_panel = m_world.Create("Panel").Add<DebugPanelView>();
    FeelingGame& m_game = m_world.Create("Game").Add<FeelingGame>();
    std::string m_drawn, m_text;
};

TEST_F(DebugPanelTest, OpensOverTheGameAndTakesItsInput)
{
    Click(270, 300);
    EXPECT_EQ(m_game.m_presses, 1);
    Click(270, 20); // its button
    EXPECT_TRUE(DebugPanelView::IsVisible());
    // The panel slides in over time, so its scale is read only once that is over.
    Wait(0.3);
    EXPECT_EQ(m_panel.TransitionScale(), 1);
    // Key, text and click are all sent while the panel is open, and none of them may reach the
    // game.
    engine::Pointer::PressKey(engine::eKey::Escape);
    engine::Pointer().Type("a");
    Click(270, 300);
    EXPECT_EQ(m_game.m_presses, 1);
    EXPECT_EQ(m_game.m_keys, 0);
    EXPECT_EQ(m_game.m_typed, "");
    engine::Pointer::PressKey(DebugPanelView::KEY);
    Wait(0.5);
    EXPECT_EQ(m_panel.TransitionScale(), 0);
    engine::Pointer::PressKey(engine::eKey::Escape);
    Wait(0.1);
    EXPECT_EQ(m_game.m_keys, 1);
    m_panel.m_shouldDebugButtonBeVisible = false;
    Click(270, 20);
    EXPECT_TRUE(DebugPanelView::IsVisible()) << "though the button can't be seen";
}

TEST_F(DebugPanelTest, DrawsOpenSectionsInOrderAndOutlivesTheirFaults)
{
    engine::Pointer::PressKey(DebugPanelView::KEY);
    Wait(0.5);
    EXPECT_EQ(m_drawn, "") << "all begin closed";
    // Titles lie 38 apart, at 177, 139 and 101 from the top. They are opened from the last to the
    // first, because an open section pushes down those below it.
    for (int section = 2; section >= 0; --section) Click(30, 101 + 38.f * float(section));
    // Forgets the frames drawn so far, so that the text below comes from a single step.
    m_drawn.clear();
    m_world.Step(1 / 60.);
    EXPECT_EQ(m_drawn, "First Broken Last ");
    EXPECT_EQ(m_world.GetLog().Count(engine::eLog::Error), 1) << "once, not with every frame";
    // Where the title of Broken was, the text field of First lies now.
    Click(100, 139);
    engine::Pointer().Type("hello");
    Wait(0.1);
    EXPECT_EQ(m_text, "hello");
    engine::MakeFolder("build/pictures");
    engine::Picture::Instance().Capture().Save("build/pictures/developers-panel.png");
}

TEST_F(DebugPanelTest, IsAsLargeAsItsWidthSays)
{
    EXPECT_EQ(m_panel.Scale(2048), 1);
    m_panel.m_scaleDebugPanel = true;
    EXPECT_EQ(m_panel.Scale(2048), 2);
    // The switch is on here too, but a width of 800 is not enlarged.
    EXPECT_EQ(m_panel.Scale(800), 1) << "only for bigger screens";
    EXPECT_EQ(UiHacks::ChosenOption({"None", "a", "b"}, "b"), 2u);
    // An option that is no longer there falls back to the first, "None".
    EXPECT_EQ(UiHacks::ChosenOption({"None", "a", "b"}, "gone"), 0u);
}
