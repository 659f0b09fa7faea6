// Wherever a lesson points, what it says lies beside that and on the screen.
#include "engine/core/World.h"
#include "engine/ui/canvas/RectTransform.h"
#include "ui/dd/Variables.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

using namespace engine;

static bool Touch(const Rect& a, const Rect& b)
{
    return a.x < b.x + b.width && b.x < a.x + a.width && a.y < b.y + b.height && b.y < a.y + a.height;
}

class LessonWords : public testing::TestWithParam<std::pair<int, int>> {};

TEST_P(LessonWords, StayClearOfWhatIsShown)
{
    constexpr int PLACES = 20; // from each edge to the other
    const auto& [width, height] = GetParam();
    World world({.content = "content", .builtContent = "tests/content", .picture = ePicture::None, .width = width, .height = height});
    world.LoadScene("LookLessonHome");
    world.Step(0.1);
    const Ref<SceneObject> overlay = world.FindObject("Lesson/TutorialOverlay");
    ZT::Variables& shown = *overlay->Get<ZT::Variables>();
    shown.SetVariable("message_state", "SelectHeroToEquip"); // one that stands beside its target
    const Vector2 screen = RectTransform::Of(*overlay).Size();
    for (const Vector2 size : {Vector2{132, 132}, {176, 250}, {560, 700}, {1032, 152}})
        for (int row = 0; row <= PLACES; ++row)
            for (int column = 0; column <= PLACES; ++column) {
                const Rect target{(screen.x - size.x) * float(column) / PLACES, (screen.y - size.y) * float(row) / PLACES, size.x, size.y};
                const float x = (target.x + size.x / 2) / screen.x;
                shown.SetVariable("highlight_top", Vector2(x, (target.y + size.y) / screen.y));
                shown.SetVariable("highlight_bottom", Vector2(x, target.y / screen.y));
                shown.SetVariable("highlight_side", Vector2(x, target.y / screen.y));
                world.Step(0.1);
                const Ref<SceneObject> speech = world.FindObject("Place/Speech"); // the active one
                ASSERT_TRUE(speech);
                const Rect words = RectTransform::Of(*speech).ViewportBounds();
                const Rect box{words.x * screen.x, words.y * screen.y, words.width * screen.x, words.height * screen.y};
                const std::string where = fmt::format("{}x{} at {}, {}", size.x, size.y, target.x, target.y);
                EXPECT_FALSE(Touch(box, target)) << where;
                EXPECT_TRUE(words.x >= 0 && words.y >= 0 && words.x + words.width <= 1 && words.y + words.height <= 1) << where;
            }
}
INSTANTIATE_TEST_SUITE_P(, LessonWords, testing::Values(std::pair{540, 960}, std::pair{360, 840}, std::pair{1440, 1920}),
                         [](const auto& size) { return fmt::format("{}x{}", size.param.first, size.param.second); });
