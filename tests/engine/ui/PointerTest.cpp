#include "engine/ui/pointer/Pointer.h"
#include "engine/core/World.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/pointer/EventSystem.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/FlowEvents.h"
#include <gtest/gtest.h>

namespace engine {

TEST(Pointer, ClicksAButton)
{
    World world({.content = "content"});
    SceneObject& screen = world.Create("Screen", *Type::Find("RectTransform"));
    screen.Add<Canvas>();
    world.Create("Events").Add<EventSystem>();
    SceneObject& object = world.Instantiate("UI/Button", &screen);
    Button& button = *object.Get<Button>();
    std::string sent;
    FlowEvents::SetSender([&](SceneObject&, const std::string& event) { sent += event; });
    button.SetFlowEvent("ON_OK");
    Pointer().Click(object);
    world.Step(0.03);
    EXPECT_TRUE(button.IsPressed());
    EXPECT_EQ(sent, "");
    world.Step(0.03);
    EXPECT_FALSE(button.IsPressed());
    EXPECT_EQ(sent, "ON_OK");
}

}
