// Fingers and crosshairs on screens.
#include "Diary.h"
#include "engine/picture/Camera.h"
#include "engine/ui/pointer/EventSystem.h"
#include "engine/ui/widgets/Button.h"
#include <gtest/gtest.h>

namespace ZT {

using engine::PointerEventData;

// Writes down how it is dragged.
class DragDiary : public engine::Component, public engine::IBeginDragHandler, public engine::IDragHandler, public engine::IEndDragHandler {
public:
    void OnBeginDrag(PointerEventData&) override { g_diary->m_lines.emplace_back("begin"); }
    // Moves are left out, so a drag of any length reads as "begin, end".
    void OnDrag(PointerEventData&) override {}
    void OnEndDrag(PointerEventData&) override { g_diary->m_lines.emplace_back("end"); }

private:
    static const bool g_described;
};
// Initialising this static registers the class, so no test has to do it before adding the
// component.
const bool DragDiary::g_described = engine::Describe<DragDiary>("DragDiary");

TEST(ScreenInput, ADragEndsWhenTheScreensChange)
{
    ScreenWorld world;
    world.Manager().PushScreen("Home");
    world.Step(2);
    engine::SceneObject& button = *world.m_world.FindObject("Play");
    button.Add<DragDiary>();
    engine::Pointer pointer;
    pointer.Press(engine::Pointer::PlaceOf(button));
    world.Step(2);
    pointer.MoveTo(engine::Pointer::PlaceOf(button) + engine::Vector2(0, 200), 4);
    world.Step(4);
    // Throws away what was written so far, the "begin" included, so that the next check sees only
    // what PushScreen causes.
    world.Told();
    world.Manager().PushScreen("Alert");
    // No frame runs in between: the drag must end inside PushScreen.
    EXPECT_EQ(world.Told(), "end");
    pointer.Release();
    world.Step(3);
    // Looks for "end" alone, since the screens may have written lines of their own.
    EXPECT_EQ(world.Told().find("end"), std::string::npos) << "once";
}

TEST(ScreenInput, ACrosshairClicksAndDrags)
{
    ScreenWorld world("Crosshair");
    int clicks = 0;
    engine::SceneObject& button = *world.m_world.FindObject("Play");
    button.Get<engine::Button>()->m_onClick.Add(&button, [&] { ++clicks; });
    engine::Transform& camera = world.m_world.FindObject("Camera")->GetTransform();
    engine::Pointer pointer;
    pointer.Press({}); // wherever the finger is
    world.Step(2);
    pointer.Release();
    world.Step(2);
    EXPECT_EQ(clicks, 1);
    // A press without any turn of the camera must not count as a drag.
    EXPECT_EQ(world.Told(), "");

    pointer.Press({});
    world.Step(2);
    for (int i = 0; i < 5; ++i) {
        // The finger stays where it is. Turning the camera from 0 to 8 degrees, 2 each frame,
        // moves the crosshair instead, and that makes the drag.
        camera.SetLocalEulerAngles({0, float(i) * 2, 0});
        world.Step();
    }
    pointer.Release();
    world.Step(2);
    EXPECT_EQ(world.Told(), "begin, end");
    EXPECT_EQ(clicks, 1) << "dragged, not clicked";
}

}
