// Pages, zoom and the small components of screens.
#include "Diary.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/graphics/RawImage.h"
#include "engine/ui/layout/Layout.h"
#include "engine/ui/widgets/ScrollView.h"
#include "ui/dd/Variables.h"
#include "ui/placing/UiNode.h"
#include "ui/scrolling/ScrollPages.h"
#include "ui/scrolling/ScrollSnapRect.h"
#include "ui/scrolling/UIZoomImage.h"
#include "ui/spare/FrameAnimation.h"
#include "ui/spare/TypewriterTextReveal.h"
#include <gtest/gtest.h>

namespace ZT {

using engine::PointerEventData, engine::RectTransform, engine::SceneObject, engine::Vector2;

struct ComponentWorld : ScreenWorld {
    ComponentWorld() : ScreenWorld("Components") {}
    SceneObject& Find(std::string_view path) { return *m_world.FindObject("Board")->Find(path); }
    template <class T> T& On(std::string_view path) { return *Find(path).Get<T>(); }
};

TEST(Scrolling, SnapsToPages)
{
    ComponentWorld world;
    auto& pages = world.On<ScrollSnapRect>("Snap");
    auto& content = world.On<RectTransform>("Snap/Pages");
    EXPECT_EQ(pages.GetCurrentPage(), 1);
    EXPECT_EQ(content.Size().x, 1800) << "without the one that is gone";
    const auto swipe = [&](float way, int frames) {
        PointerEventData data;
        pages.OnBeginDrag(data);
        pages.OnDrag(data);
        content.SetAnchoredPosition(content.AnchoredPosition() + Vector2{way, 0});
        world.Step(frames);
        pages.OnEndDrag(data);
        world.Step(100);
        return pages.GetCurrentPage();
    };
    EXPECT_EQ(swipe(-150, 10), 2) << "quick and short";
    EXPECT_EQ(content.AnchoredPosition(), Vector2(-600, 0));
    EXPECT_EQ(swipe(150, 25), 2) << "slow and short";
    EXPECT_EQ(swipe(350, 25), 1) << "slow and far";
    EXPECT_EQ(swipe(150, 1), 0);
    EXPECT_EQ(swipe(150, 1), 0) << "there is no more";
}

TEST(Scrolling, TurnsThePageInTheDirectionOfTheDrag)
{
    ComponentWorld world;
    auto& pages = world.On<ScrollPages>("Paged");
    auto& scroll = world.On<engine::ScrollView>("Paged");
    EXPECT_EQ(pages.GetClosestPage(), 1);
    PointerEventData data;
    for (const int page : {2, 2}) {
        pages.OnBeginDrag(data);
        scroll.Content()->SetAnchoredPosition(scroll.Content()->AnchoredPosition() - Vector2{10, 0});
        scroll.SetVelocity({-300, 0});
        pages.OnEndDrag(data);
        EXPECT_TRUE(pages.IsScrolling());
        world.Step(200);
        EXPECT_EQ(pages.GetClosestPage(), page);
        EXPECT_EQ(scroll.Content()->LocalPosition().x, -100);
        EXPECT_FALSE(pages.IsScrolling());
    }
    pages.OnBeginDrag(data);
    scroll.StopMovement();
    pages.OnEndDrag(data);
    world.Step(200);
    EXPECT_EQ(pages.GetClosestPage(), 2) << "who drags up and down stays there";
}

TEST(Scrolling, ZoomsWithTwoFingersAndTheWheel)
{
    ComponentWorld world;
    auto& zoom = world.On<UIZoomImage>("Map/Picture");
    const Vector2 middle = engine::Pointer::PlaceOf(world.Find("Map"));
    const std::shared_ptr<PointerEventData> fingers[] = {std::make_shared<PointerEventData>(), std::make_shared<PointerEventData>()};
    const auto move = [&](float apart) {
        for (int i = 0; i < 2; ++i) {
            fingers[i]->m_pointerId = i;
            fingers[i]->m_dragged = &zoom.Owner();
            const Vector2 place = middle + Vector2{i ? apart / 2 : -apart / 2, 0};
            fingers[i]->m_delta = place - fingers[i]->m_position;
            fingers[i]->m_position = place;
        }
    };
    const auto pinch = [&](float apart) {
        move(apart);
        for (const auto& finger : fingers) zoom.OnDrag(*finger);
        return zoom.CurrentZoom();
    };
    move(50);
    for (const auto& finger : fingers) zoom.OnInitializePotentialDrag(*finger);
    world.Step();
    EXPECT_FLOAT_EQ(pinch(100), 2);
    EXPECT_FLOAT_EQ(pinch(400), 3) << "the most";
    EXPECT_FLOAT_EQ(pinch(10), 1) << "never smaller than it was";
    EXPECT_EQ(zoom.GetTransform().LocalPosition(), engine::Vector3()) << "the view stays covered";
    for (const auto& finger : fingers) zoom.OnEndDrag(*finger);

    zoom.SupressPlayerInput = true;
    PointerEventData wheel;
    wheel.m_position = middle;
    wheel.m_scrollDelta = {0, 5};
    zoom.OnScroll(wheel);
    EXPECT_FLOAT_EQ(zoom.CurrentZoom(), 1.5f);
    EXPECT_EQ(zoom.RestrictScrollPos({500, -500, 0}, 2), engine::Vector3(200, -200, 0));
    zoom.SetMinZoomScale(0.5f);
    EXPECT_FLOAT_EQ(zoom.MaxZoom(), 3);
}

TEST(SmallComponents, RevealTextsLetterByLetter)
{
    ComponentWorld world;
    auto& reveal = world.On<TypewriterTextReveal>("Told");
    auto& label = world.On<engine::Label>("Told");
    label.SetText("<b><color=#FF0000>Grüße</color></b> aus der Stadt");
    world.m_world.GetClock().SetTimeScale(0);
    reveal.SetEnabled(true);
    EXPECT_EQ(label.Text(), "");
    world.Step(10); // the first one prepares, the others are 0.18 s
    EXPECT_EQ(label.Text(), "<b><color=#FF0000>Grü</color>");
    world.Step(100);
    std::string whole = label.Text();
    EXPECT_NE(whole.find('\n'), std::string::npos) << "as it wraps in the end";
    std::erase(whole, '\n');
    EXPECT_EQ(whole, "<b><color=#FF0000>Grüße</color></b> aus der Stadt");
}

TEST(SmallComponents, AnswerToBeingHeld)
{
    ComponentWorld world;
    const Variables& shown = world.On<Variables>("Hold");
    const auto send = [&](auto handler) {
        PointerEventData data;
        engine::Events::Send(&world.Find("Hold"), handler, data);
    };
    send(&engine::IPointerDownHandler::OnPointerDown);
    world.Step(50);
    EXPECT_NEAR(shown.GetFloat("fill"), 0.5f, 1e-3f);
    send(&engine::IPointerUpHandler::OnPointerUp);
    world.Step(13);
    EXPECT_EQ(shown.GetFloat("fill"), 0);
    send(&engine::IPointerDownHandler::OnPointerDown);
    world.Step(101);
    send(&engine::IPointerUpHandler::OnPointerUp);
    world.Step(20);
    EXPECT_EQ(shown.GetFloat("fill"), 1) << "it stays full once it has acted";
}

TEST(SmallComponents, StandInOrder)
{
    ComponentWorld world;
    SceneObject& node = world.Find("Node");
    SceneObject& gone = world.m_world.Create("gone");
    UiNode::Reparent("plots", gone.GetTransform(), 0);
    world.m_world.DestroyNow(gone);
    const std::pair<const char*, int> targets[] = {{"first 5", 5}, {"1", 1}, {"second 5", 5}, {"3", 3}};
    for (const auto& [name, order] : targets) UiNode::Reparent("plots", world.m_world.Create(name).GetTransform(), order);
    std::string names;
    for (const auto& child : node.Children()) names += child->Name() + ", ";
    EXPECT_EQ(names, "1, 3, second 5, first 5, ");

    const RectTransform &a = world.On<RectTransform>("Reversed/a"), &b = world.On<RectTransform>("Reversed/b");
    EXPECT_LT(b.LocalPosition().x, a.LocalPosition().x);
    EXPECT_EQ(engine::Layout::SizesOf(a.Owner(), engine::eAxis::Horizontal).m_preferred, 200);
}

TEST(SmallComponents, StepThroughASheet)
{
    ComponentWorld world;
    auto& sheet = world.On<FrameAnimation>("Sheet");
    auto& image = world.On<engine::RawImage>("Sheet");
    int finished = 0;
    sheet.Play([&] { ++finished; });
    world.Step();
    EXPECT_EQ(image.UvRect(), engine::Rect(0, 0.5f, 0.25f, 0.5f));
    for (int i = 0; i < 6; ++i) world.m_world.Step(0.09); // the sixth of them shows what 0.47 s are
    EXPECT_EQ(image.UvRect(), engine::Rect(0, 0, 0.25f, 0.5f));
    EXPECT_EQ(finished, 0);
    for (int i = 0; i < 20; ++i) world.m_world.Step(0.09);
    EXPECT_EQ(finished, 1);
    EXPECT_EQ(image.UvRect(), engine::Rect(0.75f, 0, 0.25f, 0.5f)) << "the last one stays";
}

}
