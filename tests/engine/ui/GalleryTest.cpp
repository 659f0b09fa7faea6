// Scenes that show every widget in the look, drawn and saved under build/pictures, with a few facts measured in the picture.
#include "engine/core/World.h"
#include "engine/picture/ParticleEffect.h"
#include "engine/picture/Picture.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/pointer/Pointer.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Dropdown.h"
#include "engine/ui/widgets/InputField.h"
#include <filesystem>
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace engine {

// The paths are relative, so the tests have to run from the folder that holds content and tests.
static WorldOptions Drawn(int width, int height)
{
    return {.content = "content", .builtContent = "tests/content", .picture = ePicture::OffScreen, .width = width, .height = height};
}

// Gives back the same pixels that it saves, so what is measured is what can be looked at in the
// file.
static Pixels Save(const std::string& name)
{
    std::filesystem::create_directories("build/pictures");
    Pixels pixels = Picture::Instance().Capture();
    pixels.Save(fmt::format("build/pictures/{}.png", name));
    return pixels;
}

// Keeps one captured picture, so that many places can be measured without drawing again. The
// objects must not have moved since the capture, because their rectangles are read at the time of
// the question.
struct Shot {
    Pixels m_pixels;
    // The colour at a place of an object: from 0 to 1 across and up its rectangle.
    Color32 At(const SceneObject& object, Vector2 place) const
    {
        const RectTransform& rect = RectTransform::Of(object);
        // The canvas lies in the world with one unit to a pixel, so the world point serves as the
        // pixel. Places beyond 0 to 1 are allowed and lie outside the rectangle: 1.05 is a
        // twentieth of the height above its top.
        const Vector3 point = rect.TransformPoint(rect.LocalRect().Min() + rect.Size() * place);
        return m_pixels.At(int(point.x), int(point.y));
    }
};

// Runs from 0 to 765 and leaves out the alpha; 0x1B, 0x24, 0x36 gives 27 + 36 + 54 = 117.
static int Brightness(Color32 color) { return color.r + color.g + color.b; }

// The keys show one focus at a time, so those of the gallery's column are lit by hand.
static void ShowStates(SceneObject& states)
{
    // Takes in every dropdown of the world, also the one under Language that is opened later and
    // needs entries to show.
    for (const Ref<Dropdown>& dropdown : World::Current().FindAll<Dropdown>()) dropdown->AddOptions({"English", "Deutsch"});
    for (const Ref<Selectable>& control : states.Find("Disabled")->GetAllBelow<Selectable>()) control->SetInteractable(false);
    int finger = 0;
    // Each control gets a finger with a number of its own, so that all of them are held at once.
    // The Pointer is gone at the end of the statement, but the press lasts, as nothing releases it
    // before the picture is taken.
    for (const Ref<Selectable>& control : states.Find("Pressed")->GetAllBelow<Selectable>())
        Pointer(finger++).Press(Pointer::PlaceOf(control->Owner()));
    states.Find("Pressed/InputField")->Get<InputField>()->SetText("Nightshift");
    for (const Ref<Graphic>& graphic : states.Find("Focused")->GetAllBelow<Graphic>())
        if (graphic->Name() == "Focus") graphic->SetEnabled(true);
    World::Current().Step(0.03);
}

TEST(Gallery, ShowsEveryWidgetInEveryState)
{
    World world(Drawn(540, 960));
    world.LoadScene("Gallery");
    world.Step(0.03);
    SceneObject &gallery = *world.FindObject("Gallery"), &states = *gallery.Find("States");
    ShowStates(states);
    gallery.Find("Language")->Get<Dropdown>()->Open();
    world.Step(0.03);
    // The upper bound holds down the number of draw calls for the full gallery; the lower one
    // makes sure that this frame was drawn at all, or the zero below would prove nothing.
    EXPECT_GT(Picture::Instance().GetCounts().m_calls, 0);
    EXPECT_LT(Picture::Instance().GetCounts().m_calls, 40);
    world.Step(0.03);
    EXPECT_EQ(Picture::Instance().GetCounts().m_calls, 0) << "nothing has changed";
    // Started only now, because flying sparks change every frame and would spoil the count of zero
    // above. Ten steps of 0.03 give them 0.3 seconds to spread.
    gallery.Find("Masks/Sparks")->Get<ParticleEffect>()->Play();
    for (int i = 0; i < 10; ++i) world.Step(0.03);
    const Shot shot{Save("Gallery")};

    // Low in the button, away from its middle, so that the colour measured is that of the face.
    const Vector2 inside{0.5f, 0.15f};
    auto button = [&](const char* state) { return shot.At(*states.Find(state)->Find("Button"), inside); };
    EXPECT_EQ(button("Usual"), Color32(0x1B, 0x24, 0x36));
    EXPECT_EQ(shot.At(*states.Find("Usual/AccentButton"), inside), Color32(0xFF, 0xB0, 0x20));
    // The three states are compared by order only, usual over pressed over disabled, which leaves
    // the look free to change its exact shades.
    EXPECT_LT(Brightness(button("Pressed")), Brightness(button("Usual")));
    EXPECT_LT(Brightness(button("Disabled")), Brightness(button("Pressed")));
    EXPECT_GT(shot.At(*gallery.Find("Language/Face/Focus"), {0.5f, 0.03f}).r, 0xC0) << "a ring of the accent colour";

    const Color32 panel(0x1B, 0x24, 0x36);
    const SceneObject &round = *gallery.Find("Masks/Round/Stripe"), &square = *gallery.Find("Masks/Square");
    EXPECT_EQ(shot.At(round, {0.5f, 0.5f}), Color32(0xFF, 0xB0, 0x20));
    // In a circle that fills a square this corner is cut off: its distance from the middle is 0.4
    // * 1.41 = 0.57 of the side, more than the radius of 0.5.
    EXPECT_NE(shot.At(*gallery.Find("Masks/Round/Picture"), {0.1f, 0.1f}), Color32(0x4B, 0x9B, 0xFF)) << "cut off by the mask's shape";
    EXPECT_EQ(shot.At(square, {0.6f, 0.9f}), Color32(0x3C, 0xCB, 0x7F));
    // Just above the top edge nothing of the content may show, so the place may be at most
    // slightly brighter than the panel.
    EXPECT_LT(Brightness(shot.At(square, {0.6f, 1.05f})), Brightness(panel) + 10) << "cut off by the rectangle";
    int lit = 0;
    // Sparks fly at random places, so about fifty spots along one line are tried and a single one
    // with clearly more red than the panel's 0x1B is enough.
    for (float x = 0; x < 1; x += 0.02f) lit += shot.At(*gallery.Find("Masks/Sparks"), {x, 0.9f}).r > 0x50;
    EXPECT_GT(lit, 0) << "sparks fly on a canvas too";

    EXPECT_EQ(world.Errors(), 0);
}

// The two screens after which everything else is made, on a phone, a tall phone and a tablet.
class Look : public testing::TestWithParam<std::tuple<const char*, std::pair<int, int>>> {};

// Runs once for each pair of scene and size, six times in all, and saves a picture under a name
// made of both.
TEST_P(Look, FitsTheScreen)
{
    const auto& [scene, size] = GetParam();
    World world(Drawn(size.first, size.second));
    world.LoadScene(scene);
    world.Step(0.03);
    Save(fmt::format("{}-{}x{}", scene, size.first, size.second));
    // Half a pixel is granted on each side, so that rounding in the layout does not count as
    // leaving the screen: for 540 the range is -0.5 to 540.5.
    const Rect screen{-0.5f, -0.5f, float(size.first) + 1, float(size.second) + 1};
    for (const Ref<Label>& label : world.FindAll<Label>())
        for (const Vector3& corner : RectTransform::Of(*label).WorldCorners())
            EXPECT_TRUE(screen.Contains(Vector2(corner))) << label->Text();
    // Lying on the screen is not enough for a button; a pointer has to be able to reach it.
    for (const Ref<Button>& button : world.FindAll<Button>()) EXPECT_TRUE(Pointer::CanReach(button->Owner())) << button->Name();
    EXPECT_EQ(world.Errors(), 0);
}
// The sizes have different shapes on purpose: 9:16, the taller 3:7 and the wider 3:4, so that both
// spare height and spare width occur.
INSTANTIATE_TEST_SUITE_P(, Look,
                         testing::Combine(testing::Values("LookHome", "LookBattle"),
                                          testing::Values(std::pair{540, 960}, std::pair{360, 840}, std::pair{1440, 1920})));

}
