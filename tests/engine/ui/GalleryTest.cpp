// Scenes that show every widget in the look, drawn and saved under build/pictures, with a few facts measured in the picture.
#include "engine/core/World.h"
#include "engine/picture/Picture.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/pointer/Pointer.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Dropdown.h"
#include <filesystem>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace engine {

static WorldOptions Drawn(int width, int height)
{
    return {.content = "content", .builtContent = "tests/content", .picture = ePicture::OffScreen, .width = width, .height = height};
}

static Pixels Save(const std::string& name)
{
    std::filesystem::create_directories("build/pictures");
    Pixels pixels = Picture::Instance().Capture();
    pixels.Save(fmt::format("build/pictures/{}.png", name));
    return pixels;
}

struct Shot {
    Pixels m_pixels;
    // The colour at a place of an object: from 0 to 1 across and up its rectangle.
    Color32 At(const SceneObject& object, Vector2 place) const
    {
        const RectTransform& rect = RectTransform::Of(object);
        const Vector3 point = rect.TransformPoint(rect.LocalRect().Min() + rect.Size() * place);
        return m_pixels.At(int(point.x), int(point.y));
    }
};

static int Brightness(Color32 color) { return color.r + color.g + color.b; }

TEST(Gallery, ShowsEveryWidgetInEveryState)
{
    World world(Drawn(540, 960));
    world.LoadScene("Gallery");
    world.Step(0.03);
    SceneObject& gallery = *world.FindObject("Gallery");
    gallery.Find("Controls/Rows/Language")->Get<Dropdown>()->AddOptions({"English", "Deutsch"});
    gallery.Find("Buttons/Disabled")->Get<Button>()->SetInteractable(false);
    Pointer().Press(Pointer::PlaceOf(*gallery.Find("Buttons/Pressed")));
    world.Step(0.03);
    gallery.Find("Buttons/Focused")->Get<Button>()->Select();
    world.Step(0.03);
    EXPECT_GT(Picture::Instance().GetCounts().m_calls, 0);
    EXPECT_LT(Picture::Instance().GetCounts().m_calls, 40);
    world.Step(0.03);
    EXPECT_EQ(Picture::Instance().GetCounts().m_calls, 0) << "nothing has changed";
    const Shot shot{Save("Gallery")};

    const Vector2 inside{0.5f, 0.15f};
    const int usual = Brightness(shot.At(*gallery.Find("Buttons/Plain"), inside));
    EXPECT_EQ(shot.At(*gallery.Find("Buttons/Plain"), inside), Color32(0x1B, 0x24, 0x36));
    EXPECT_EQ(shot.At(*gallery.Find("Buttons/Accent"), inside), Color32(0xFF, 0xB0, 0x20));
    EXPECT_LT(Brightness(shot.At(*gallery.Find("Buttons/Pressed"), inside)), usual);
    EXPECT_LT(Brightness(shot.At(*gallery.Find("Buttons/Disabled"), inside)), usual);
    EXPECT_EQ(shot.At(*gallery.Find("Buttons/Focused/Face/Focus"), {0.5f, 0.01f}), Color32(0xFF, 0xB0, 0x20));

    const Color32 panel(0x1B, 0x24, 0x36);
    const SceneObject &round = *gallery.Find("Masks/Round/Stripe"), &square = *gallery.Find("Masks/Square");
    EXPECT_EQ(shot.At(round, {0.5f, 0.5f}), Color32(0xFF, 0xB0, 0x20));
    EXPECT_NE(shot.At(*gallery.Find("Masks/Round/Picture"), {0.1f, 0.1f}), Color32(0x4B, 0x9B, 0xFF)) << "cut off by the mask's shape";
    EXPECT_EQ(shot.At(square, {0.6f, 0.9f}), Color32(0x3C, 0xCB, 0x7F));
    EXPECT_LT(Brightness(shot.At(square, {0.6f, 1.05f})), Brightness(panel) + 10) << "cut off by the rectangle";

    EXPECT_EQ(world.Errors(), 0);
}

// The two screens after which everything else is made, on a phone, a tall phone and a tablet.
class Look : public testing::TestWithParam<std::tuple<const char*, std::pair<int, int>>> {};

TEST_P(Look, FitsTheScreen)
{
    const auto& [scene, size] = GetParam();
    World world(Drawn(size.first, size.second));
    world.LoadScene(scene);
    world.Step(0.03);
    Save(fmt::format("{}-{}x{}", scene, size.first, size.second));
    const Rect screen{-0.5f, -0.5f, float(size.first) + 1, float(size.second) + 1};
    for (const Ref<Label>& label : world.FindAll<Label>())
        for (const Vector3& corner : RectTransform::Of(*label).WorldCorners())
            EXPECT_TRUE(screen.Contains(Vector2(corner))) << label->Text();
    for (const Ref<Button>& button : world.FindAll<Button>()) EXPECT_TRUE(Pointer::CanReach(button->Owner())) << button->Name();
    EXPECT_EQ(world.Errors(), 0);
}
INSTANTIATE_TEST_SUITE_P(, Look,
                         testing::Combine(testing::Values("LookHome", "LookBattle"),
                                          testing::Values(std::pair{540, 960}, std::pair{540, 1260}, std::pair{720, 960})));

}
