#include "engine/picture/Font.h"
#include "engine/picture/Picture.h"
#include "engine/picture/UiShapes.h"
#include <gtest/gtest.h>

namespace engine {

static constexpr Color32 RED(255, 0, 0), GREEN(0, 255, 0), BLUE(0, 0, 255), BLACK(0, 0, 0);

// A screen of 100 by 100 pixels with one canvas.
class CanvasDrawing : public testing::Test, public ScreenLayer {
protected:
    CanvasDrawing() { m_picture.Add(*this); }
    ~CanvasDrawing() override { m_picture.Remove(*this); }
    float DrawOrder() const override { return 0; }
    void DrawLayer(Picture& picture) override { picture.Draw(m_batch); }
    void Box(Rect rect, Color32 color, const UiState& state = {}, float radius = 0)
    {
        std::vector<UiVertex> vertices;
        AddBox(vertices, {.m_rect = rect, .m_radius = radius, .m_top = color, .m_bottom = color});
        m_batch.Add(vertices, state);
    }
    void ShowPicture(Rect rect, std::shared_ptr<Texture> texture)
    {
        std::vector<UiVertex> vertices;
        AddPicture(vertices, {.m_rect = rect});
        m_batch.Add(vertices, {.m_texture = std::move(texture)});
    }
    Color32 At(int x, int y) { return m_picture.Capture().At(x, y); }

    World m_world{{.content = "tests/engine/picture/content", .picture = ePicture::OffScreen, .width = 100, .height = 100}};
    Picture& m_picture = Picture::Instance();
    UiBatch m_batch;
};

TEST_F(CanvasDrawing, BoxesKeepTheirMeasures)
{
    std::vector<UiVertex> vertices;
    AddBox(vertices, {.m_rect = {10, 10, 50, 50}, .m_radius = 10, .m_rim = 4, .m_top = RED, .m_bottom = BLUE, .m_rimColor = GREEN});
    m_batch.Add(vertices, {});
    const Pixels seen = m_picture.Capture();
    EXPECT_EQ(seen.At(10, 10), BLACK); // cut by the round corner
    EXPECT_EQ(seen.At(9, 35), BLACK);
    EXPECT_EQ(seen.At(10, 35), GREEN);
    EXPECT_EQ(seen.At(13, 35), GREEN);
    EXPECT_GT(seen.At(30, 50).r, 200);
    EXPECT_GT(seen.At(30, 20).b, 180);
    const Pixels large = m_picture.Capture(3);
    EXPECT_EQ(large.m_width, 300);
    EXPECT_EQ(large.At(32, 105), GREEN);
    EXPECT_EQ(large.At(29, 105), BLACK);
}

TEST_F(CanvasDrawing, ABoxWithoutSizeIsNotSeen)
{
    Box({50, 50, 0, 0}, RED, {}, 36);
    Box({20, 50, 0, 30}, RED);
    const Pixels seen = m_picture.Capture();
    EXPECT_EQ(seen.At(50, 50), BLACK);
    EXPECT_EQ(seen.At(49, 49), BLACK);
    EXPECT_EQ(seen.At(20, 60), BLACK);
}

// Large shapes are drawn in parts. Between them there could be single pixels, here and there.
TEST_F(CanvasDrawing, ATurnedSheetHasNoHoles)
{
    constexpr int PLACES = 400;
    int holes = 0;
    for (int i = 0; i < PLACES; ++i) {
        std::vector<UiVertex> vertices;
        AddBox(vertices, {.m_rect = {-470, -560, 940, 1120}, .m_radius = 20, .m_top = RED, .m_bottom = RED});
        const Quaternion turn = Quaternion::AngleAxis(0.8f + 0.002f * float(i), {0, 0, 1});
        const Vector3 place(50 + float(i * 37 % PLACES) / PLACES, 50 + float(i * 91 % PLACES) / PLACES, 0);
        for (UiVertex& vertex : vertices) vertex.m_position = place + turn * (vertex.m_position - Vector3(-300, 536, 0)) * 0.38f;
        m_batch.Clear();
        m_batch.Add(vertices, {});
        const Pixels seen = m_picture.Capture();
        for (int y = 0; y < 55; ++y)
            for (int x = 0; x < 100; ++x) holes += seen.At(x, y) != RED;
    }
    EXPECT_EQ(holes, 0);
}

TEST_F(CanvasDrawing, NeighboursBecomeOneCall)
{
    const std::shared_ptr<Texture> red = Texture::Create(8, 8, RED), green = Texture::Create(8, 8, GREEN);
    ShowPicture({0, 0, 20, 20}, red);
    Box({20, 0, 20, 20}, BLUE);
    ShowPicture({40, 0, 20, 20}, green);
    m_world.Step(0.1);
    EXPECT_EQ(m_picture.GetCounts().m_calls, 1);
    m_world.Step(0.1);
    EXPECT_EQ(m_picture.GetCounts().m_sentBytes, 0u); // at rest the card has everything
    EXPECT_EQ(At(1, 1), RED);
    EXPECT_EQ(At(30, 1), BLUE);
    EXPECT_EQ(At(59, 1), GREEN);

    red->SetPixels(Pixels(300, 300, BLUE)); // too large for the place that it had
    EXPECT_EQ(At(1, 1), BLUE);
    red->Release();
    EXPECT_EQ(At(59, 1), GREEN);
}

// Small pictures share their places with those that came before them.
TEST_F(CanvasDrawing, PicturesOfSomeScreensAgoLeaveTheCard)
{
    constexpr int SCREENS = 12, SMALL = 10, FRAMES = 130, LARGE_BYTES = 1000 * 500 * 4;
    const auto colorOf = [](int screen, int small) { return Color32(uint8_t(20 * screen), uint8_t(20 * small), 200); };
    std::vector<std::vector<std::shared_ptr<Texture>>> pictures(SCREENS);
    const auto show = [&](int screen) {
        m_batch.Clear();
        for (int i = 0; i <= SMALL; ++i) ShowPicture({float(i * 8), 0, 8, 20}, pictures[size_t(screen)][size_t(i)]);
        m_world.Step(0.1);
        return m_picture.GetCounts().m_sentBytes;
    };
    for (int screen = 0; screen < SCREENS; ++screen) {
        for (int i = 0; i < SMALL; ++i)
            pictures[size_t(screen)].push_back(Texture::Create(60 + screen * 97 % 190, 20 + (screen + i) * 31 % 230, colorOf(screen, i)));
        pictures[size_t(screen)].push_back(Texture::Create(1000, 500, GREEN));
        show(screen);
    }
    for (int frame = 0; frame < FRAMES; ++frame) m_world.Step(0.01);
    EXPECT_LT(show(SCREENS - 2), LARGE_BYTES);
    EXPECT_GT(show(0), LARGE_BYTES);
    for (int screen = 0; screen < SCREENS; ++screen) {
        show(screen);
        const Pixels seen = m_picture.Capture();
        for (int i = 0; i < SMALL; ++i) EXPECT_EQ(seen.At(i * 8 + 4, 10), colorOf(screen, i)) << screen << ", " << i;
    }
}

struct WatchedDrawing : CanvasDrawing {
    UiBatch* Batch() override { return &m_batch; }
};

TEST_F(WatchedDrawing, TheScreenStaysAsItIsUntilNewPicturesAreThere)
{
    m_picture.SetWatched(true);
    Box({0, 0, 100, 100}, RED);
    m_world.Step(0.1);
    m_batch.Clear();
    Box({0, 0, 100, 100}, GREEN);
    ShowPicture({0, 0, 100, 100}, Assets::Load<Texture>("Textures/drop")->ForSize({900, 900}));
    m_world.Step(0.1);
    EXPECT_EQ(m_picture.LastFrame().At(1, 1), RED);
    for (int i = 0; i < 70; ++i) m_world.Step(0.1); // never longer, however slow the drawing is
    const Pixels shown = m_picture.LastFrame();
    EXPECT_EQ(shown.At(1, 1), GREEN);
    EXPECT_EQ(shown.At(50, 40), Color32(0x4B, 0x9B, 0xFF));
}

TEST_F(CanvasDrawing, ClipsAndMasksCutWhatIsInside)
{
    Box({0, 0, 40, 40}, RED, {.m_clip = {0, 0, 20, 40}});
    const UiState inside{.m_maskLevel = 1};
    Box({50, 0, 40, 40}, GREEN, {.m_maskLevel = 1, .m_mask = eUiMask::Open}, 20);
    Box({50, 0, 50, 40}, BLUE, inside);
    Box({50, 0, 40, 40}, GREEN, {.m_maskLevel = 1, .m_mask = eUiMask::Close}, 20);
    Box({50, 60, 10, 10}, RED);
    const Pixels seen = m_picture.Capture();
    EXPECT_EQ(seen.At(19, 10), RED);
    EXPECT_EQ(seen.At(20, 10), BLACK);
    EXPECT_EQ(seen.At(70, 20), BLUE);
    EXPECT_EQ(seen.At(52, 2), BLACK); // outside the round mask
    EXPECT_EQ(seen.At(95, 20), BLACK);
    EXPECT_EQ(seen.At(55, 65), RED); // the mask is closed
}

// The ink of a letter reaches as far as its measures say, at small sizes and large ones.
TEST_F(CanvasDrawing, LettersAreAsLargeAsTheyAreMeasured)
{
    const std::shared_ptr<Font> font = Font::Bold();
    for (const float size : {12.0f, 40.0f, 100.0f}) {
        m_batch.Clear();
        std::vector<UiVertex> vertices;
        font->AddLetter(vertices, U'H', {5, 10}, {.m_size = size});
        m_batch.Add(vertices, {});
        const Pixels seen = m_picture.Capture();
        int left = 100, right = 0, top = 0, bottom = 100;
        for (int y = 0; y < 100; ++y)
            for (int x = 0; x < 100; ++x)
                if (seen.At(x, y).r > 127)
                    left = std::min(left, x), right = std::max(right, x), top = std::max(top, y), bottom = std::min(bottom, y);
        EXPECT_NEAR(float(top + 1 - bottom), font->CapHeight() * size, 1.5f) << size;
        EXPECT_NEAR(float(bottom), 10, 1) << size;
        EXPECT_NEAR(float(left + right + 1) / 2, 5 + font->Advance(U'H') * size / 2, 2) << size;
    }
}

TEST(Font, OtherScriptsHaveLetters)
{
    World world;
    const std::shared_ptr<Font> font = Font::Regular();
    for (std::string_view text = "Aé→日한"; !text.empty();) {
        const char32_t letter = NextLetter(text);
        EXPECT_TRUE(font->Has(letter)) << uint32_t(letter);
        EXPECT_GT(font->Advance(letter), 0);
    }
    std::string_view broken = "\xE6\x97";
    EXPECT_EQ(NextLetter(broken), 0xFFFDu);
    EXPECT_TRUE(broken.empty());
}

}
