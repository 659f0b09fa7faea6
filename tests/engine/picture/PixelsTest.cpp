#include "engine/picture/Pixels.h"
#include "engine/picture/gl/EdgeDistances.h"
#include "engine/picture/Picture.h"
#include <fmt/format.h>
#include <gtest/gtest.h>

namespace engine {

TEST(Pixels, PictureFilesBothWays)
{
    Pixels pixels(5, 3, {10, 20, 30, 128});
    pixels.At(4, 2) = {200, 100, 50, 255}; // the upper right
    const Pixels png = Pixels::Decode(pixels.ToPng());
    EXPECT_EQ(png.m_colors, pixels.m_colors);

    const Pixels jpeg = Pixels::Decode(Pixels(16, 8, {200, 100, 50}).ToJpeg(95));
    ASSERT_EQ(jpeg.m_width, 16);
    EXPECT_NEAR(jpeg.At(8, 4).r, 200, 6);
    EXPECT_TRUE(Pixels::Decode(std::vector<uint8_t>{1, 2, 3}).IsEmpty());
}

TEST(Pixels, VectorPicturesFillTheSizeThatIsAskedFor)
{
    const std::string svg =
        R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 40 30"><rect width="40" height="30" fill="#0000FF"/></svg>)";
    EXPECT_EQ(Pixels::SvgSize(svg), Vector2(40, 30));
    for (const auto [width, height] : {std::pair(40, 30), std::pair(73, 55), std::pair(7, 5)}) {
        const Pixels drawn = Pixels::DrawSvg(svg, width, height);
        EXPECT_EQ(drawn.At(width - 1, height - 1), Color32(0, 0, 255)) << width;
        EXPECT_EQ(drawn.At(0, 0), Color32(0, 0, 255)) << width;
    }
}

TEST(Pixels, LargeVectorPicturesHaveNoSeamsWhereTheirPartsMeet)
{
    constexpr int STRIPES = 20, WIDTH = 600, HEIGHT = 800;
    std::string svg = R"(<svg xmlns="http://www.w3.org/2000/svg" width="120" height="160" viewBox="-10 30 60 80">)";
    for (int i = 0; i < STRIPES; ++i)
        svg += fmt::format(R"(<rect x="-10" y="{}" width="60" height="4" fill="{}"/>)", 30 + i * 4, i % 2 ? "#0000FF" : "#FF0000");
    const Pixels drawn = Pixels::DrawSvg(svg + "</svg>", WIDTH, HEIGHT);
    ASSERT_GT(Pixels::SvgParts(WIDTH, HEIGHT), 1);
    for (int row = 0; row < HEIGHT; ++row) { // from the top
        const Color32 expected = row * STRIPES / HEIGHT % 2 ? Color32(0, 0, 255) : Color32(255, 0, 0);
        ASSERT_EQ(drawn.At(WIDTH / 2, HEIGHT - 1 - row), expected) << row;
    }
}

TEST(EdgeDistances, AreExactWithinATexel)
{
    constexpr int SIDE = 8, SPREAD = 4, WIDTH = SIDE + 2 * SPREAD;
    std::vector<uint8_t> shape(SIDE * SIDE, 255); // a square, of which the last column is half covered
    for (int y = 0; y < SIDE; ++y) shape[size_t(y * SIDE + SIDE - 1)] = 128;
    const std::vector<uint8_t> distances = EdgeDistances({shape.data(), SIDE, SIDE, SIDE}, SPREAD);
    const auto texels = [&](int x) { return (float(distances[size_t((SPREAD + SIDE / 2) * WIDTH + x)]) - 128) * SPREAD / 128; };
    for (const auto [x, distance] : {std::pair(0, -3.5f), {3, -0.5f}, {4, 0.5f}, {6, 2.5f}, {10, 1.f}, {11, 0.f}, {12, -1.f}, {14, -3.f}})
        EXPECT_NEAR(texels(x), distance, 0.05f) << x;
}

TEST(Texture, LivesWithoutAScreen)
{
    World world({.content = "tests/engine/picture/content"});
    const std::shared_ptr<Texture> drop = Assets::Load<Texture>("Textures/drop");
    ASSERT_TRUE(drop);
    EXPECT_EQ(drop->Size(), Vector2(64, 64));
    const std::shared_ptr<Texture> large = drop->ForSize({100, 50});
    EXPECT_EQ(large->Size(), Vector2(100, 100));
    EXPECT_EQ(drop->ForSize({100, 100}), large);
    EXPECT_EQ(large->GetPixels().At(50, 40), Color32(0x4B, 0x9B, 0xFF));
    EXPECT_EQ(Picture::Instance().Capture(2).m_width, 1080);
}

}
