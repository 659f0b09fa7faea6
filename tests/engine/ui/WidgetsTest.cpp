#include "engine/core/Describe.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/graphics/Box.h"
#include "engine/ui/graphics/Image.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Dropdown.h"
#include "engine/ui/widgets/InputField.h"
#include "engine/ui/widgets/Notice.h"
#include "engine/ui/widgets/ScrollView.h"
#include "engine/ui/widgets/Slider.h"
#include "engine/ui/widgets/Toggle.h"
#include "Screen.h"
#include <gtest/gtest.h>

namespace engine {

class Doorman : public Component {
public:
    int m_calls = 0, m_number = 0;
    void Ring() { ++m_calls; }
    void Count(int number) { m_number = number; }
    static const bool g_described;
};
const bool Doorman::g_described = Describe<Doorman>("Doorman").On<&Doorman::Ring>("Ring").On<&Doorman::Count>("Count");

TEST(BoundCall, PassesNothingAConstantOrWhatTheEventGives)
{
    World world;
    SceneObject& object = world.Create("door", nullptr, false);
    Doorman& doorman = object.Add<Doorman>();
    CallAll({{&object, "", "Ring", ""}, {&object, "Doorman", "Count", "7"}}, 3);
    EXPECT_EQ(doorman.m_calls, 1) << "also on an inactive object";
    EXPECT_EQ(doorman.m_number, 7);
    CallAll({{&object, "", "Count", ""}, {&object, "Other", "Ring", ""}}, 3);
    EXPECT_EQ(doorman.m_number, 3);
    EXPECT_EQ(doorman.m_calls, 1);
    EXPECT_EQ(Log::Current().Count(eLog::Error), 1) << "no such operation there";
}

TEST(Button, DoesNothingWhenAGroupAboveIsSwitchedOffOrThePointerLeaves)
{
    Screen screen;
    Button& button = *screen.Use("UI/Button").Get<Button>();
    int clicks = 0;
    button.m_onClick.Add(&button, [&] { ++clicks; });
    CanvasGroup& group = screen.m_root.Add<CanvasGroup>();
    group.SetInteractable(false);
    Pointer().Click(button.Owner());
    screen.Step(2);
    EXPECT_EQ(clicks, 0);
    group.SetInteractable(true);
    Pointer().Drag(Pointer::PlaceOf(button.Owner()), {10, 10}, 2);
    screen.Step(4);
    EXPECT_EQ(clicks, 0);
    Pointer::PressKey(eKey::Tab);
    screen.Step();
    EXPECT_TRUE(button.IsSelected());
    Pointer::PressKey(eKey::Enter);
    screen.Step(2);
    EXPECT_EQ(clicks, 1) << "by the keys alone";
}

TEST(Controls, ShadeWhatComesOntoThemLater)
{
    World world({.content = "content", .picture = ePicture::OffScreen, .width = 1080, .height = 1920});
    SceneObject& root = world.Create("Screen", *Type::Find("RectTransform"));
    root.Add<Canvas>();
    Button& button = *world.Instantiate("UI/Button", &root).Get<Button>();
    button.SetInteractable(false);
    world.Step(0.02);
    Box& icon = world.Create("icon", button.Owner().Find("Face")).Add<Box>(); // 100 x 100 in the middle
    icon.SetTint({1, 1, 0, 1});
    auto seen = [&] {
        world.Step(0.02);
        return Picture::Instance().Capture().At(540, 960);
    };
    const Color32 off = seen();
    EXPECT_LT(off.r, 150);
    EXPECT_EQ(off.b, 0) << "beside the colour that a tween has given it";
    button.SetInteractable(true);
    EXPECT_EQ(seen(), Color32(255, 255, 0));
    root.Add<CanvasGroup>().SetInteractable(false);
    EXPECT_LT(seen().r, 150) << "by the group above";
    root.Get<CanvasGroup>()->SetEnabled(false);
    EXPECT_EQ(seen(), Color32(255, 255, 0));
    button.SetInteractable(false);
    icon.Owner().Add<Toggle>();
    EXPECT_EQ(seen(), Color32(255, 255, 0)) << "a control of its own";
}

TEST(Controls, GoDownAtOnceAndSpringBack)
{
    Screen screen;
    SceneObject& button = screen.Use("UI/Button");
    auto size = [&] { return button.Find("Face")->GetTransform().LocalScale().x; };
    Pointer pointer;
    pointer.Press(Pointer::PlaceOf(button));
    screen.Step();
    EXPECT_LT(size(), 0.96f);
    pointer.Release();
    screen.Step(5);
    EXPECT_GT(size(), 1);
    screen.Step(6);
    EXPECT_EQ(size(), 1);
    pointer.Press(Pointer::PlaceOf(button));
    screen.Step();
    button.SetActive(false);
    EXPECT_EQ(size(), 1) << "when it comes back nobody presses it";
}

TEST(Controls, LetGoWhenTheyOrAllInputIsSwitchedOff)
{
    Screen screen;
    Button& button = *screen.Use("UI/Button").Get<Button>();
    Pointer pointer;
    pointer.Press(Pointer::PlaceOf(button.Owner()));
    screen.Step();
    EXPECT_TRUE(button.IsPressed());
    screen.m_events.SetEnabled(false);
    pointer.Release();
    screen.Step(2);
    screen.m_events.SetEnabled(true);
    screen.Step();
    EXPECT_FALSE(button.IsPressed()) << "the pointer only lies over it";

    InputField& field = *screen.Use("UI/InputField").Get<InputField>();
    int ended = 0;
    field.m_onEndEdit.Add(&field, [&](const std::string&) { ++ended; });
    field.Select();
    field.Owner().SetActive(false);
    field.Owner().SetActive(true);
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(field.IsEditing() || field.IsSelected());
}

TEST(Toggle, LeavesOneOfAGroupOn)
{
    Screen screen;
    ToggleGroup& group = screen.m_root.Add<ToggleGroup>();
    std::vector<Toggle*> toggles;
    int chosen = 0;
    for (int i = 0; i < 3; ++i) {
        toggles.push_back(screen.Use("UI/Toggle").Get<Toggle>());
        toggles.back()->m_onChosen.Add(toggles.back(), [&] { ++chosen; });
        RectTransform::Of(*toggles[size_t(i)]).SetAnchoredPosition({0, float(i) * 100});
    }
    for (const int clicked : {0, 2, 2}) {
        Pointer().Click(toggles[size_t(clicked)]->Owner());
        screen.Step(2);
        EXPECT_EQ(group.Active(), toggles[size_t(clicked)]);
        EXPECT_TRUE(toggles[size_t(clicked)]->Owner().Find("Face/On")->IsActive());
    }
    EXPECT_FALSE(toggles[0]->IsOn());
    toggles[1]->SetOn(true);
    EXPECT_EQ(group.Active(), toggles[1]);
    EXPECT_EQ(chosen, 2) << "only by presses";
    toggles[2]->SetOn(true);
    group.SetAllowsAllOff(true);
    Pointer().Click(toggles[2]->Owner());
    screen.Step(2);
    EXPECT_EQ(group.Active(), nullptr);
}

TEST(Slider, FollowsThePointerAndTheKeys)
{
    Screen screen;
    Slider& slider = *screen.Use("UI/Slider").Get<Slider>();
    slider.SetRange(0, 10);
    float heard = -1;
    slider.m_onChanged.Add(&slider, [&](float value) { heard = value; });
    const Vector2 centre = Pointer::PlaceOf(slider.Owner());
    Pointer().Drag(centre, centre + Vector2(136, 0), 2); // the handle's way is 544 long
    screen.Step(4);
    EXPECT_NEAR(slider.Value(), 7.5f, 0.01f);
    EXPECT_EQ(heard, slider.Value());
    EXPECT_NEAR(slider.Owner().Find("Track/Fill")->Get<Image>()->FillAmount(), 0.75f, 0.001f);
    Pointer().Drag(centre, {2000, 0}, 2);
    screen.Step(4);
    EXPECT_EQ(slider.Value(), 10);
    Pointer::PressKey(eKey::Left);
    screen.Step();
    EXPECT_EQ(slider.Value(), 9);
}

TEST(InputField, TakesWhatItsFilterAndLimitAllow)
{
    Screen screen;
    InputField& field = *screen.Use("UI/InputField").Get<InputField>();
    field.SetLimit(5);
    field.SetFilter([](const std::string&, int, char32_t letter) { return letter == '?' ? 0 : letter == 'a' ? 'A' : letter; });
    std::string ended;
    field.m_onEndEdit.Add(&field, [&](const std::string& text) { ended = text; });
    Pointer().Click(field.Owner());
    screen.Step(2);
    ASSERT_TRUE(field.IsEditing());
    Pointer::Type("a?é车bcd");
    screen.Step();
    EXPECT_EQ(field.Text(), "Aé车bc");
    EXPECT_EQ(field.Owner().Find("Area/Text")->Get<Label>()->Text(), "Aé车bc");
    Pointer::PressKey(eKey::Left);
    Pointer::PressKey(eKey::Backspace);
    screen.Step(2);
    EXPECT_EQ(field.Text(), "Aé车c");
    EXPECT_EQ(ended, "");
    Pointer().Click({5, 5});
    screen.Step();
    EXPECT_EQ(ended, "Aé车c") << "a press elsewhere ends it";
    bool isSent = false;
    field.m_onEnter.Add(&field, [&] { isSent = true; });
    field.Select();
    Pointer::Type("!");
    Pointer::PressKey(eKey::Escape);
    screen.Step();
    EXPECT_EQ(field.Text(), "Aé车c") << "taken back";
    EXPECT_FALSE(Input::Instance().WentDown(eKey::Escape)) << "the screen around it stays";
    Pointer::PressKey(eKey::Escape);
    screen.Step(2);
    EXPECT_TRUE(Input::Instance().WentDown(eKey::Escape));
    EXPECT_FALSE(isSent);
    Pointer().Click(field.Owner());
    screen.Step(2);
    Pointer::PressKey(eKey::Enter);
    screen.Step(2);
    EXPECT_TRUE(isSent && !field.IsEditing());
}

TEST(Dropdown, OffersItsOptions)
{
    Screen screen;
    Dropdown& dropdown = *screen.Use("UI/Dropdown").Get<Dropdown>();
    dropdown.AddOptions({"red", "green", "blue"});
    const SceneObject& list = *dropdown.Owner().Find("List");
    Pointer().Click(dropdown.Owner());
    screen.Step(3);
    ASSERT_TRUE(dropdown.IsOpen());
    Pointer().Click(list.Child(0).Child(3)); // behind the sample and two others
    screen.Step(3);
    EXPECT_FALSE(dropdown.IsOpen());
    EXPECT_EQ(dropdown.Value(), 2);
    EXPECT_EQ(dropdown.Owner().Find("Face/Label")->Get<Label>()->Text(), "blue");
    EXPECT_EQ(list.Child(0).ChildCount(), 1u);
    Pointer().Click(dropdown.Owner());
    screen.Step(2);
    Pointer().Click({5, 5});
    screen.Step(2);
    EXPECT_FALSE(dropdown.IsOpen()) << "a press elsewhere closes it";

    for (const char* place : {"bottom 0 20 420 84", "centre 0 0 420 84"}) {
        RectPlace rect;
        ASSERT_TRUE(ReadText(place, rect));
        RectTransform::Of(dropdown).SetPlace(rect);
        dropdown.Open();
        screen.Step();
        const Rect list = PlaceOnScreen(dropdown.Owner().Find("List")->Child(0)), control = PlaceOnScreen(dropdown.Owner());
        EXPECT_GE(list.y, 0) << place;
        EXPECT_EQ(list.YMax() <= control.y, control.y > 100) << "it lies below the control where there is room";
        dropdown.Close();
    }
}

TEST(Notice, ShowsForAMomentAndIsInNobodysWay)
{
    Screen screen;
    Button& button = *screen.Use("UI/Button").Get<Button>();
    RectTransform::Of(button).SetPlace({.m_anchorMin = {0, 0}, .m_anchorMax = {1, 1}});
    Notice::Show("once");
    Notice::Show("Press again to leave");
    screen.Step(20);
    ASSERT_EQ(screen.m_world.FindAll<Notice>().size(), 1u);
    const Label& label = *screen.m_world.Find<Notice>()->GetBelow<Label>();
    EXPECT_EQ(label.Text(), "Press again to leave");
    EXPECT_TRUE(Pointer::ObjectAt(Pointer::PlaceOf(label.Owner()))->IsBelow(button.Owner()));
    screen.Step(120);
    EXPECT_FALSE(screen.m_world.Find<Notice>());

    Notice::Show("A message in a language that likes long words, or one of somebody who could not keep it any shorter than this");
    screen.Step();
    const Rect plate = PlaceOnScreen(*screen.m_world.Find<Notice>()->Owner().Find("Plate"));
    EXPECT_GT(plate.x, 0);
    EXPECT_LT(plate.XMax(), 1080);
    Pointer().Click(button.Owner());
    screen.Step(20);
    EXPECT_TRUE(screen.m_world.Find<Notice>()) << "nobody can have read it yet";
    screen.Step(30);
    Pointer().Click(button.Owner());
    screen.Step(20);
    EXPECT_FALSE(screen.m_world.Find<Notice>());
}

class ScrollViews : public testing::Test {
protected:
    Screen m_screen;
    SceneObject& m_list = m_screen.Use("UI/ScrollList"); // 800 high
    ScrollView& m_scroll = *m_list.Get<ScrollView>();
    void SetUp() override
    {
        for (int i = 0; i < 20; ++i) m_screen.m_world.Instantiate("UI/Button", m_list.Find("Content")); // 3,104 high
        m_screen.Step();
    }
    float Place() { return m_scroll.Content()->AnchoredPosition().y; }
};

TEST_F(ScrollViews, FollowTheFingerRunOnAndStop)
{
    const Vector2 centre = Pointer::PlaceOf(m_list);
    EXPECT_EQ(m_scroll.NormalisedPosition().y, 1) << "the top";
    int clicks = 0, changes = 0;
    for (const Ref<Button>& button : m_list.GetAllBelow<Button>()) button->m_onClick.Add(&m_scroll, [&] { ++clicks; });
    m_scroll.m_onChanged.Add(&m_scroll, [&](Vector2) { ++changes; });
    Pointer finger(0);
    finger.Press(centre);
    finger.MoveTo(centre + Vector2(0, 300), 6);
    m_screen.Step(7);
    EXPECT_NEAR(Place(), 250, 0.1f) << "from where the press became a drag";
    finger.Release();
    m_screen.Step(1);
    EXPECT_EQ(clicks, 0) << "a drag is no click";
    m_screen.Step(10);
    EXPECT_GT(Place(), 270) << "it runs on";
    EXPECT_GT(changes, 10);
    m_scroll.StopMovement();
    const float place = Place();
    m_screen.Step(5);
    EXPECT_EQ(Place(), place);
}

TEST_F(ScrollViews, ComeBackFromBeyondTheirEnds)
{
    const Vector2 centre = Pointer::PlaceOf(m_list);
    Pointer finger(0);
    finger.Press(centre);
    finger.MoveTo(centre - Vector2(0, 300), 3);
    m_screen.Step(4);
    EXPECT_LT(Place(), -20);
    EXPECT_GT(Place(), -200) << "it gives less than the finger moves";
    finger.Release();
    m_screen.Step(60);
    EXPECT_NEAR(Place(), 0, 0.01f);
    m_scroll.SetNormalisedPosition({0, 0});
    EXPECT_NEAR(Place(), 3104 - 800, 0.1f) << "0 is the bottom";
    Pointer().Scroll(centre, {0, 1});
    m_screen.Step();
    EXPECT_NEAR(Place(), 3104 - 800 - 120, 0.1f);
}

}
