#include "engine/picture/Camera.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/canvas/CanvasRaycaster.h"
#include "engine/ui/canvas/Mask.h"
#include "engine/ui/graphics/PointerArea.h"
#include "engine/ui/pointer/PointerInputModule.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/FlowEvents.h"
#include "Screen.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace engine {

// Notes what it is told, as "name:event".
template <class... Handlers> class Listener : public Component, public Handlers... {};
static std::string Take(std::string& notes) { return std::exchange(notes, {}); }
static const WorldLocal<std::string> g_heard;

class PressListener
    : public Listener<IPointerEnterHandler, IPointerExitHandler, IPointerDownHandler, IPointerUpHandler, IPointerClickHandler> {
    void Note(const char* event) { *g_heard += fmt::format("{}:{} ", Name(), event); }
    void OnPointerEnter(PointerEventData&) override { Note("enter"); }
    void OnPointerExit(PointerEventData&) override { Note("exit"); }
    void OnPointerDown(PointerEventData&) override { Note("down"); }
    void OnPointerUp(PointerEventData&) override { Note("up"); }
    void OnPointerClick(PointerEventData& data) override { Note(data.m_clickCount > 1 ? "again" : "click"); }
};

class DragListener
    : public Listener<IInitializePotentialDragHandler, IBeginDragHandler, IDragHandler, IEndDragHandler, IDropHandler, IScrollHandler> {
    void Note(const char* event) { *g_heard += fmt::format("{}:{} ", Name(), event); }
    void OnInitializePotentialDrag(PointerEventData&) override { Note("may"); }
    void OnBeginDrag(PointerEventData&) override { Note("begin"); }
    void OnDrag(PointerEventData& data) override { *g_heard += fmt::format("{}:drag{} ", Name(), data.m_delta.x); }
    void OnEndDrag(PointerEventData&) override { Note("end"); }
    void OnDrop(PointerEventData&) override { Note("drop"); }
    void OnScroll(PointerEventData&) override { Note("scroll"); }
};

class Pointers : public testing::Test {
protected:
    Screen m_screen;
    SceneObject& AddArea(std::string name, std::string_view rect, SceneObject* parent = nullptr)
    {
        SceneObject& object = m_screen.Add(std::move(name), rect, parent);
        object.Add<PointerArea>();
        return object;
    }
    std::string Heard(int frames = 1)
    {
        m_screen.Step(frames);
        return Take(*g_heard);
    }
};

TEST_F(Pointers, ReachTheNearestAncestorThatListens)
{
    SceneObject& panel = AddArea("panel", "bottom-left 0 0 400 400");
    panel.Add<PressListener>();
    AddArea("face", "stretch 100", &panel);
    Pointer().Click({200, 200});
    EXPECT_EQ(Heard(), "panel:enter panel:down ");
    EXPECT_EQ(Heard(), "panel:up panel:click ");
    Pointer().Click({200, 200});
    EXPECT_EQ(Heard(2), "panel:down panel:up panel:again ");
    AddArea("cover", "bottom-left 0 0 300 300");
    EXPECT_EQ(Heard(), "panel:exit ") << "covered without any movement";
}

TEST_F(Pointers, DoNotPressWhatHasJustComeUnderTheFinger)
{
    AddArea("start", "bottom-left 0 0 300 300").Add<PressListener>();
    SceneObject& done = AddArea("done", "bottom-left 0 0 300 300");
    done.Add<Button>().m_onClick.Add(&done, [&done] { done.SetActive(false); });
    for (int tap = 0; tap < 2; ++tap) {
        Pointer().Click({200, 200});
        Heard(10);
    }
    Pointer().Click({200, 200});
    EXPECT_EQ(Heard(2), "start:down start:up ") << "the second and third tap were still meant for the first button";
    Heard(60);
    Pointer().Click({200, 200});
    EXPECT_EQ(Heard(2), "start:down start:up start:click ");
}

TEST_F(Pointers, PressWhatHasSlidUnderTheFingerInPlainSight)
{
    SceneObject& map = m_screen.Add("map", "bottom-left 0 0 400 600 pivot 0 0");
    int collected = 0;
    AddArea("farm", "bottom-left 0 0 400 300", &map).Add<Button>();
    AddArea("collect", "bottom-left 0 300 400 300", &map).Add<Button>().m_onClick.Add(&map, [&] { ++collected; });
    Heard(100);
    for (const int frames : {5, 60}) {
        Pointer().Click({200, 200});
        Heard(frames);
        RectTransform::Of(map).SetAnchoredPosition({0, -300});
        Heard(5);
        Pointer().Click({200, 200});
        Heard(2);
        EXPECT_EQ(collected, frames == 60) << "only a double tap is still meant for the farm";
        RectTransform::Of(map).SetAnchoredPosition({0, 0});
        Heard(100);
    }
}

TEST_F(Pointers, DoNotPressAScreenThatCameByItselfOverSomethingElse)
{
    AddArea("crew", "bottom-left 0 0 300 300").Add<Button>();
    AddArea("build", "bottom-left 600 600 300 300").Add<Button>();
    SceneObject& sheet = m_screen.Add("sheet", "stretch");
    sheet.Add<Canvas>().SetSortingOrder(1);
    int bought = 0;
    AddArea("buy", "bottom-left 0 0 300 300", &sheet).Add<Button>().m_onClick.Add(&sheet, [&] { ++bought; });
    const auto show = [&](bool isShown) {
        sheet.SetActive(isShown);
        m_screen.m_root.Get<CanvasRaycaster>()->SetEnabled(!isShown);
    };
    for (const auto& [isAskedFor, frames, isBought] : {std::tuple(false, 10, false), {false, 30, true}, {true, 10, true}}) {
        show(false);
        Heard(100);
        if (isAskedFor) Pointer().Click({700, 700});
        Heard(3);
        show(true);
        Heard(frames);
        Pointer().Click({200, 200});
        Heard(2);
        EXPECT_EQ(std::exchange(bought, 0), isBought) << isAskedFor << frames;
    }
}

TEST_F(Pointers, TurnAPressIntoADragBeyondTheThreshold)
{
    SceneObject& list = AddArea("list", "bottom-left 0 0 400 400");
    list.Add<DragListener>();
    SceneObject& button = AddArea("button", "stretch 100", &list);
    button.Add<PressListener>();
    SceneObject& bin = AddArea("bin", "bottom-left 500 0 400 400");
    bin.Add<DragListener>();
    m_screen.m_events.SetDragThreshold(20);
    Pointer pointer;
    pointer.Press({200, 200});
    EXPECT_EQ(Heard(), "button:enter button:down list:may ");
    pointer.MoveTo({210, 200});
    EXPECT_EQ(Heard(2), "");
    pointer.MoveTo({240, 200});
    EXPECT_EQ(Heard(2), "list:begin button:up list:drag30 ");
    pointer.MoveTo({600, 200});
    EXPECT_EQ(Heard(2), "button:exit list:drag360 ");
    pointer.Release();
    EXPECT_EQ(Heard(2), "bin:drop list:end ");
    pointer.Scroll({200, 200}, {0, 1});
    EXPECT_EQ(Heard(), "button:enter list:scroll ");

    for (const auto& [kind, x] :
         {std::pair(InputEvent::eKind::MouseDown, 200.f), {InputEvent::eKind::MouseMove, 260.f}, {InputEvent::eKind::MouseUp, 260.f}})
        Input::Instance().Feed({kind, {x, 200}}); // all within one slow frame
    EXPECT_EQ(Heard(4), "button:down list:may list:begin button:up list:drag60 list:drop list:end ");
}

class EndingModule : public PointerInputModule { // as a game's own module may do it
    void DeactivateModule() override
    {
        for (const auto& [id, pointer] : Pointers())
            if (pointer->m_isDragging) Events::Send(pointer->m_dragged, &IEndDragHandler::OnEndDrag, *pointer);
        PointerInputModule::DeactivateModule();
    }
};

TEST_F(Pointers, LetGoWhenTheEventSystemIsSwitchedOff)
{
    m_screen.m_events.Owner().Add<EndingModule>();
    AddArea("list", "bottom-left 0 0 400 400").Add<DragListener>();
    Pointer pointer;
    pointer.Press({200, 200});
    pointer.MoveTo({300, 200});
    EXPECT_EQ(Heard(2), "list:may list:begin list:drag100 ");
    m_screen.m_events.SetEnabled(false);
    EXPECT_EQ(Take(*g_heard), "list:end ");
    pointer.MoveTo({100, 200});
    EXPECT_EQ(Heard(3), "");
    m_screen.m_events.SetEnabled(true);
    pointer.Release();
    EXPECT_EQ(Heard(3), "") << "the press before is forgotten";
}

TEST_F(Pointers, AreSeveralAtOnce)
{
    for (const char* name : {"a", "b"})
        AddArea(name, name[0] == 'a' ? "bottom-left 0 0 400 400" : "bottom-left 500 0 400 400").Add<DragListener>();
    Pointer first(0), second(1);
    first.Press({100, 100});
    second.Press({600, 100});
    first.MoveTo({150, 100});
    second.MoveTo({560, 100});
    EXPECT_EQ(Heard(3), "a:may b:may a:begin a:drag50 b:begin b:drag-40 ");
}

TEST_F(Pointers, PassThroughWhatIsSwitchedOff)
{
    SceneObject& back = AddArea("back", "stretch");
    SceneObject& layer = m_screen.Add("layer", "stretch");
    layer.Add<Canvas>();
    SceneObject& window = m_screen.Add("window", "bottom-left 100 100 200 200", &layer);
    window.Add<RectMask>();
    SceneObject& front = AddArea("front", "stretch -100", &window);
    auto at = [](Vector2 place) { return Pointer::ObjectAt(place); };
    EXPECT_EQ(at({150, 150}), &front);
    EXPECT_EQ(at({50, 50}), &back) << "outside of the mask";
    layer.Get<CanvasRaycaster>()->SetEnabled(false);
    EXPECT_EQ(at({150, 150}), &back) << "the canvas stays drawn but takes no pointers";
    layer.Get<CanvasRaycaster>()->SetEnabled(true);
    CanvasGroup& group = window.Add<CanvasGroup>();
    group.SetCatchesPointers(false);
    EXPECT_EQ(at({150, 150}), &back);
    group.SetCatchesPointers(true);
    layer.Get<Canvas>()->SetSortingOrder(-1);
    m_screen.Step();
    EXPECT_EQ(at({150, 150}), &back) << "its own order puts it below";
    layer.Get<Canvas>()->SetSortingOrder(0);
    m_screen.m_root.Get<Canvas>()->SetSpace(eCanvasSpace::World);
    m_screen.m_root.Get<Canvas>()->SetSpace(eCanvasSpace::Screen);
    m_screen.Step();
    EXPECT_EQ(at({150, 150}), &back) << "of equal orders the one shown last is on top, as it is drawn";
}

TEST_F(Pointers, MeetCanvasesInTheWorldThroughTheCamera)
{
    SceneObject& eye = m_screen.m_world.Create("camera");
    eye.SetTag("MainCamera");
    eye.Add<Camera>();
    SceneObject& plate = m_screen.m_world.Create("plate", *Type::Find("RectTransform"));
    plate.Add<Canvas>().SetSpace(eCanvasSpace::World);
    plate.GetTransform().SetPosition({0, 0, 10});
    plate.GetTransform().SetLocalScale({0.01f, 0.01f, 0.01f});
    RectTransform::Of(plate).SetSize({200, 100});
    SceneObject& button = AddArea("button", "stretch", &plate);
    button.Add<PressListener>();
    m_screen.Step();
    const Vector2 centre = Pointer::PlaceOf(button);
    EXPECT_NEAR(centre.x, 540, 0.5f);
    EXPECT_NEAR(centre.y, 960, 0.5f);
    const Scratch<RaycastHit> hits = EventSystem::Raycast(centre);
    ASSERT_EQ(hits.size(), 1u);
    EXPECT_NEAR(hits[0].m_distance, 10, 0.01f);
    Pointer().Click(button);
    EXPECT_EQ(Heard(2), "button:enter button:down button:up button:click ");
    EXPECT_TRUE(EventSystem::Raycast(centre + Vector2(250, 0)).empty());

    plate.Get<Canvas>()->SetSpace(eCanvasSpace::Camera); // now it fills the view, wherever the camera goes
    eye.GetTransform().SetPosition({5, 0, 0});
    eye.GetTransform().SetEulerAngles({0, 90, 0});
    m_screen.Step();
    const Rect seen = RectTransform::Of(plate).ViewportBounds(eye.Get<Camera>());
    EXPECT_NEAR(seen.x, 0, 0.001f);
    EXPECT_NEAR(seen.YMax(), 1, 0.001f);
    EXPECT_NEAR(RectTransform::Of(plate).Size().x, 1080, 0.1f);
}

TEST_F(Pointers, SelectWhatTheyPressOrNothing)
{
    Button& button = *m_screen.Use("UI/Button").Get<Button>();
    std::string sent;
    FlowEvents::SetSender([&](SceneObject& source, const std::string& event) { sent += source.Name() + event; });
    button.SetFlowEvent("ON_OK");
    Pointer().Click(button.Owner());
    m_screen.Step();
    EXPECT_TRUE(button.IsPressed()) << "within a frame";
    EXPECT_EQ(m_screen.m_events.Selected(), &button.Owner());
    m_screen.Step();
    EXPECT_FALSE(button.IsPressed());
    EXPECT_EQ(sent, "ButtonON_OK");
    Pointer().Click({5, 5});
    m_screen.Step(2);
    EXPECT_FALSE(m_screen.m_events.Selected());
}

}
