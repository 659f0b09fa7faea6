/*
 * Checks where interface rectangles end up, how a canvas fits the screen, and that each frame
 * shows the current state while drawing little. Places are compared as world corners, colours as
 * pixels of a picture drawn off screen, and effort as the number of quads counted by Picture. A
 * change becomes visible only after a World::Step or a DrawLayer, so the helpers in the tests step
 * first and measure afterwards. Many tests pick a screen of the same size as the reference size,
 * so that a unit equals a pixel and the expected numbers can be worked out by hand.
 */
#include "engine/ui/canvas/Canvas.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/canvas/Mask.h"
#include "engine/ui/graphics/Box.h"
#include "engine/ui/graphics/Image.h"
#include "engine/ui/graphics/RawImage.h"
#include <gtest/gtest.h>

namespace engine {

struct PlaceCase {
    const char* m_text;
    Rect m_expected; // in a parent of 1000 x 500, from its lower left corner
};
// GoogleTest finds this by the type of its argument and prints the text of a failing case instead
// of its raw bytes.
static void PrintTo(const PlaceCase& place, std::ostream* out) { *out << place.m_text; }
class RectPlaces : public testing::TestWithParam<PlaceCase> {};

TEST_P(RectPlaces, AreReadFromText)
{
    World world;
    SceneObject& parent = world.Create("parent", *Type::Find("RectTransform"));
    RectTransform::Of(parent).SetSize({1000, 500});
    RectTransform& rect = RectTransform::Of(world.Create("child", &parent));
    RectPlace place;
    ASSERT_TRUE(ReadText(GetParam().m_text, place));
    rect.SetPlace(place);
    const RectTransform::Corners corners = rect.WorldCorners();
    // The parent's middle lies at the world's origin, so its lower left corner is at (-500, -250);
    // adding half the size counts from that corner.
    const Vector2 origin(500, 250);
    EXPECT_EQ(Vector2(corners[0]) + origin, GetParam().m_expected.Min());
    EXPECT_EQ(Vector2(corners[2]) + origin, GetParam().m_expected.Max());
}
// Offsets count inwards from the named edge: top-right 10 20 100 50 starts at 1000 - 10 - 100 =
// 890 and 500 - 20 - 50 = 430. stretch takes left, bottom, right and top, so 10 20 30 40 leaves
// 960 x 440. A pivot does not move the rectangle: left 10 20 100 50 has its middle at 250 + 20 =
// 270 and starts at 245, pivot or not. part takes two corners as shares of the parent and then a
// margin: 500 - 2 * 12 = 476.
INSTANTIATE_TEST_SUITE_P(
    , RectPlaces,
    testing::Values(PlaceCase{"stretch", {0, 0, 1000, 500}}, PlaceCase{"stretch 10 20 30 40", {10, 20, 960, 440}},
                    PlaceCase{"bottom 0 120 420 140", {290, 120, 420, 140}}, PlaceCase{"top-right 10 20 100 50", {890, 430, 100, 50}},
                    PlaceCase{"left 10 20 100 50 pivot 0 1", {10, 245, 100, 50}}, PlaceCase{"wide-top 0 140 24", {24, 360, 952, 140}},
                    PlaceCase{"tall-right 10 100", {890, 0, 100, 500}}, PlaceCase{"part 0 0 0.5 1 12", {12, 12, 476, 476}}));

TEST(RectPlace, RefusesWhatItDoesNotKnow)
{
    RectPlace place;
    // Too few numbers are refused as well as unknown words: stretch takes none or four, and top
    // needs a width and a height.
    for (const char* text : {"", "middle 0 0 1 1", "top 0 0 10", "stretch 1 2", "part 0 0 1", "top 0 0 1 1 pivot x"})
        EXPECT_FALSE(ReadText(text, place)) << text;
}

TEST(Canvas, FillsTheScreenWithoutCuttingAnythingOff)
{
    // To keep 1080 x 1920 units visible, the scale may exceed neither ratio of the sides. At 900 x
    // 1200 these are 0.83 and 0.625; with 0.625 the canvas is 1440 x 1920 units. At 540 x 1260 the
    // width decides with 0.5, which gives 1080 x 2520.
    for (const Vector2 screen : {Vector2{540, 960}, Vector2{540, 1260}, Vector2{900, 1200}}) {
        World world({.width = int(screen.x), .height = int(screen.y)});
        SceneObject& holder = world.Create("holder", *Type::Find("RectTransform"));
        holder.GetTransform().SetPosition({30, 40, 0});
        const Canvas& canvas = world.Create("Screen", &holder).Add<Canvas>(); // wherever its parent is
        const RectTransform::Corners corners = canvas.GetRect().WorldCorners();
        EXPECT_EQ(Vector2(corners[0]), Vector2());
        EXPECT_EQ(Vector2(corners[2]), screen) << "a world unit is a pixel";
        EXPECT_GE(canvas.GetRect().Size().x, 1080);
        EXPECT_GE(canvas.GetRect().Size().y, 1920);
    }
}

// What is kept from frame to frame must follow every kind of change.
TEST(Canvas, ShowsEveryChangeWithTheNextFrame)
{
    World world({.picture = ePicture::OffScreen, .width = 100, .height = 100});
    SceneObject& root = world.Create("Screen", *Type::Find("RectTransform"));
    root.Add<Canvas>().SetReferenceSize({100, 100});
    auto add = [&](const char* name, SceneObject& parent, const char* rect, Color color) -> SceneObject& {
        SceneObject& object = world.Create(name, &parent);
        RectPlace place;
        ReadText(rect, place);
        RectTransform::Of(object).SetPlace(place);
        object.Add<Box>().SetColor(color);
        return object;
    };
    const Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1}, black{0, 0, 0, 1};
    SceneObject& group = world.Create("group", &root);
    RectTransform::Of(group).SetSize({40, 40});
    SceneObject& a = add("a", group, "stretch", red);
    // Steps before it captures, so each call judges the very next frame after a change.
    auto centre = [&] {
        world.Step(0.03);
        return Color(Picture::Instance().Capture().At(50, 50));
    };
    EXPECT_EQ(centre(), red);
    a.Get<Box>()->SetColor(green);
    EXPECT_EQ(centre(), green);
    // The tint multiplies the colour: green stays 1 and the alpha of 0.2 over black leaves 0.2.
    a.Get<Box>()->SetTint({0, 1, 1, 0.2f});
    EXPECT_NEAR(centre().g, 0.2f, 0.01f);
    a.Get<Box>()->SetTint(Color::White());
    // The group is 40 wide and now has its middle at pixel 110, so it covers 90 to 130 and misses
    // 50. With a width of 200 it reaches from 10 and covers the centre again.
    RectTransform::Of(group).SetAnchoredPosition({60, 0});
    EXPECT_EQ(centre(), black) << "it moved with its parent";
    RectTransform::Of(group).SetSize({200, 40});
    EXPECT_EQ(centre(), green) << "it stretched with its parent";
    SceneObject& b = add("b", root, "stretch", blue);
    EXPECT_EQ(centre(), blue);
    // Siblings are drawn in their order, so the first one lies beneath the others.
    b.SetSiblingIndex(0);
    EXPECT_EQ(centre(), green);
    group.Add<CanvasGroup>().SetAlpha(0);
    EXPECT_EQ(centre(), blue);
    group.Get<CanvasGroup>()->SetEnabled(false);
    EXPECT_EQ(centre(), green);
    group.SetActive(false);
    EXPECT_EQ(centre(), blue);
    group.SetActive(true);
    // As a child of b it is drawn after b and thus above it. The default place then puts it where
    // it covers the centre.
    a.SetParent(&b);
    RectTransform::Of(a).SetPlace({});
    EXPECT_EQ(centre(), green);
    world.Destroy(a);
    world.Step(0.03);
    EXPECT_EQ(centre(), blue);

    // The shape covers pixels 30 to 70. The shade is larger and a child of it, so the mask decides
    // which part of the shade is seen.
    SceneObject& hole = add("hole", b, "centre 0 0 40 40", red);
    add("shade", hole, "centre 0 0 100 100", green);
    hole.Add<Mask>();
    EXPECT_EQ(centre(), green);
    hole.Add<CanvasGroup>().SetAlpha(0.25f);
    EXPECT_NEAR(centre().g, 0.25f, 0.01f) << "the mask keeps its shape while it fades";
    hole.Get<CanvasGroup>()->SetAlpha(1);
    // Turned into a hole, the mask shows its children outside the shape only. The graphic is
    // hidden too, or its red would cover the blue at the centre; pixel 20 lies outside 30 to 70
    // and shows the shade.
    hole.Get<Mask>()->SetHole(true);
    hole.Get<Mask>()->SetShowsGraphic(false);
    EXPECT_EQ(centre(), blue) << "the shade leaves out the shape";
    EXPECT_EQ(Color(Picture::Instance().Capture().At(20, 50)), green);

    SceneObject& popup = add("popup", hole, "centre 0 0 100 100", red);
    // With an order of its own the popup is seen at the centre, where the hole cuts away the other
    // children. It still depends on the groups above it, and it vanishes when the root canvas is
    // switched off.
    popup.Add<Canvas>().SetSortingOrder(1);
    EXPECT_EQ(centre(), red) << "an order of its own leaves the masks";
    hole.Get<CanvasGroup>()->SetAlpha(0);
    EXPECT_EQ(centre(), blue) << "but not the groups";
    hole.Get<CanvasGroup>()->SetAlpha(1);
    root.Get<Canvas>()->SetEnabled(false);
    EXPECT_EQ(centre(), black);
    EXPECT_EQ(world.Errors(), 0);
}

TEST(Canvas, DrawsPicturesForTheSizeAtWhichTheyAreSeen)
{
    World world({.content = "content", .width = 1080, .height = 1920});
    SceneObject& root = world.Create("Screen", *Type::Find("RectTransform"));
    Canvas& canvas = root.Add<Canvas>();
    SceneObject& map = world.Create("map", &root); // zoomed by the player
    Image& image = world.Create("house", &map).Add<Image>();
    image.SetSprite(Assets::Load<Sprite>("Textures/Board/red"));
    // Draws the layer without a step and then asks how wide the texture is that the image picked.
    // The screen has the reference size, so the scale given here is the only one at work.
    auto widthAt = [&](float scale) {
        map.GetTransform().SetLocalScale({scale, scale, scale});
        canvas.DrawLayer(Picture::Instance());
        return image.Mesh().m_texture->Width();
    };
    EXPECT_EQ(widthAt(1), 100);
    EXPECT_EQ(widthAt(0.95f), 100) << "a pressed button costs nothing";
    EXPECT_GE(widthAt(3), 300);
    // Asked after the large one, so a picture that was once enlarged must also get smaller again.
    EXPECT_LE(widthAt(0.25f), 50);
}

TEST(Canvas, DrawsNothingAnewThatOnlyGrowsForAMoment)
{
    World world({.content = "content", .picture = ePicture::OffScreen, .width = 1080, .height = 1920});
    SceneObject& root = world.Create("root", *Type::Find("RectTransform"));
    root.Add<Canvas>();
    SceneObject& view = world.Create("view", &root);
    Component& group = view.Add<CanvasGroup>();
    // The switch is set by its name through the type's description, which is why the group is held
    // as a plain Component.
    group.GetType().FindField("keeps_detail")->m_set(&group, true);
    Image& image = world.Create("house", &view).Add<Image>();
    image.SetSprite(Assets::Load<Sprite>("Textures/Board/red"));
    view.GetTransform().SetLocalScale({3, 3, 3});
    world.Step(0.03);
    // At three times the size the picture would otherwise be at least 300 wide, as in the test
    // before.
    EXPECT_EQ(image.Mesh().m_texture->Width(), 100);
    const int shown = Picture::Instance().GetCounts().m_quads;
    // The view's scale makes 6000 out of these 2000 units, far outside a screen 1080 wide.
    image.GetRect().SetAnchoredPosition({2000, 0});
    world.Step(0.03);
    EXPECT_LT(Picture::Instance().GetCounts().m_quads, shown) << "it is beyond the screen";
}

TEST(Canvas, IsDrawnWhereItChangesAndOnlyIfThatIsSeen)
{
    World world({.content = "content", .picture = ePicture::OffScreen, .width = 1080, .height = 1920});
    // The first two numbers of the rectangle serve as the offset of the box's middle from the
    // middle of its parent, not as a corner: {-270, 0, 540, 1920} covers the left half of the
    // screen.
    const auto box = [&](const char* name, SceneObject& parent, Rect place) -> Box& {
        Box& added = world.Create(name, &parent).Add<Box>();
        added.GetRect().SetAnchoredPosition(place.Min());
        added.GetRect().SetSize(place.Size());
        return added;
    };
    SceneObject &below = world.Create("below", *Type::Find("RectTransform")), &above = world.Create("above", *Type::Find("RectTransform"));
    below.Add<Canvas>();
    above.Add<Canvas>().SetSortingOrder(1);
    Box& lamp = box("lamp", below, {-400, 0, 50, 50});
    for (int i = 0; i < 40; ++i) box("house", below, {400, 0, 100, 100});
    // Flips the lamp's blue between 0 and 1, so every call brings a change; without one the counts
    // would say nothing about what is left out.
    const auto drawn = [&] {
        lamp.SetColor({1, 1, lamp.GetColor().b == 0 ? 1.f : 0.f, 1});
        world.Step(0.03);
        return Picture::Instance().GetCounts().m_quads;
    };
    // The first frame draws everything, 40 houses and the lamp.
    EXPECT_EQ(drawn(), 41);
    EXPECT_EQ(drawn(), 1) << "the houses stay as they are";
    Box &left = box("left", above, {-270, 0, 540, 1920}), &right = box("right", above, {270, 0, 540, 1920});
    // Just the two new boxes: they are opaque and cover the screen, so what lies below needs no
    // drawing.
    EXPECT_EQ(drawn(), 2);
    EXPECT_EQ(drawn(), 0) << "both hide the lamp together";
    right.SetAlpha(0.5f);
    EXPECT_GT(drawn(), 40) << "the houses shine through";
    left.Owner().SetActive(false);
    // The frame that uncovers the left half costs more than the lamp; the one after it is back to
    // the lamp alone.
    EXPECT_GT(drawn(), 1);
    EXPECT_EQ(drawn(), 1);
}

TEST(Canvas, GathersPicturesThatLieApartAndKeepsWhatOverlapsInOrder)
{
    World world({.picture = ePicture::OffScreen, .width = 100, .height = 100});
    SceneObject& root = world.Create("Screen", *Type::Find("RectTransform"));
    root.Add<Canvas>().SetReferenceSize({100, 100});
    const auto white = Texture::Create(4, 4, {255, 255, 255, 255});
    // The pointer is never read and only tells which type T is, as a lambda's template parameter
    // is awkward to name in a call.
    const auto add = [&]<class T>(T*, Vector2 place, float size, Color color) {
        T& graphic = world.Create("graphic", &root).template Add<T>();
        graphic.GetRect().SetAnchoredPosition(place);
        graphic.GetRect().SetSize({size, size});
        graphic.SetColor(color);
        if constexpr (std::is_same_v<T, RawImage>) graphic.SetTexture(white);
    };
    const Color red{1, 0, 0, 1}, green{0, 1, 0, 1}, blue{0, 0, 1, 1};
    RawImage* const picture = nullptr;
    Box* const box = nullptr;
    // Around pixel 20 lie a red picture from 5 to 35, a green box from 10 to 30 and a blue picture
    // from 15 to 25; around pixel 80 there is the same without blue. The red pictures may be drawn
    // together as they lie apart, but blue overlaps the green box and must stay behind it in the
    // order.
    add(picture, {-30, 0}, 30, red);
    add(box, {-30, 0}, 20, green);
    add(picture, {30, 0}, 30, red);
    add(box, {30, 0}, 20, green);
    add(picture, {-30, 0}, 10, blue);
    world.Step(0.03);
    const Pixels shown = Picture::Instance().LastFrame();
    for (const auto& [x, color] : {std::pair(7, red), {12, green}, {20, blue}, {67, red}, {80, green}})
        EXPECT_EQ(Color(shown.At(x, 50)), color) << x;
}

TEST(Canvas, HangsInTheWorldAboveWhatItBelongsTo)
{
    World world({.picture = ePicture::OffScreen, .width = 100, .height = 100});
    SceneObject& eye = world.Create("camera");
    eye.SetTag("MainCamera");
    eye.Add<Camera>().SetClear(eCameraClear::Color);
    SceneObject& car = world.Create("car");
    car.GetTransform().SetPosition({0, 0, 10});
    SceneObject& plate = world.Create("plate", *Type::Find("RectTransform"), &car);
    plate.Add<Canvas>().SetSpace(eCanvasSpace::World);
    // A canvas on the screen ignores its parent, as tested above; one in the world keeps the place
    // of the car.
    EXPECT_EQ(plate.GetTransform().Position(), Vector3(0, 0, 10)) << "the screen has no hold on it";
    plate.GetTransform().SetLocalScale({0.01f, 0.01f, 0.01f});
    SceneObject& bar = world.Create("bar", &plate);
    bar.Add<Box>().SetColor({1, 0, 0, 1}); // 100 x 100 units: one metre
    auto isSeen = [&](int x) { return Picture::Instance().Capture().At(x, 50) == Color32(255, 0, 0); };
    world.Step(0.03);
    EXPECT_TRUE(isSeen(50));
    EXPECT_FALSE(isSeen(70));
    // Only the car is moved. The plate follows as its child, and the bar leaves the middle of the
    // picture for pixel 70.
    car.GetTransform().SetPosition({2.3f, 0, 10});
    world.Step(0.03);
    EXPECT_FALSE(isSeen(50));
    EXPECT_TRUE(isSeen(70));
}

}
