#include "engine/picture/Font.h"
#include "engine/picture/Picture.h"
#include "engine/picture/UiShapes.h"
#include <gtest/gtest.h>

namespace engine {

static constexpr Color NIGHT = Color32(0x0E, 0x14, 0x20), PANEL = Color32(0x1B, 0x24, 0x36), RIM = Color32(0x34, 0x42, 0x5F),
                       TEXT = Color32(0xF4, 0xF7, 0xFB), ACCENT = Color32(0xFF, 0xB0, 0x20);

struct Page : ScreenLayer {
    UiBatch m_batch;
    float DrawOrder() const override { return 0; }
    void DrawLayer(Picture& picture) override { picture.Draw(m_batch); }
    void Box(const UiBox& box, UiState state = {})
    {
        std::vector<UiVertex> vertices;
        AddBox(vertices, box);
        m_batch.Add(vertices, state);
    }
    void Write(std::string_view text, Vector2 at, LetterLook look)
    {
        std::vector<UiVertex> vertices;
        const std::shared_ptr<Font> font = Font::Bold();
        char32_t last = 0;
        while (!text.empty()) {
            const char32_t letter = NextLetter(text);
            at.x += font->Kerning(last, letter) * look.m_size;
            font->AddLetter(vertices, letter, at, look);
            at.x += font->Advance(letter) * look.m_size;
            last = letter;
        }
        m_batch.Add(vertices, {});
    }
};

TEST(CanvasDrawing, Look)
{
    World world({.picture = ePicture::OffScreen});
    Picture& picture = Picture::Instance();
    Page page;
    picture.Add(page);
    page.Box({.m_rect = {0, 0, 540, 960}, .m_top = NIGHT, .m_bottom = NIGHT});
    page.Box({.m_rect = {20, 860, 500, 80}, .m_radius = 20, .m_rim = 1.5, .m_top = PANEL, .m_bottom = PANEL, .m_rimColor = RIM});
    page.Write("Nightshift  48 200", {40, 890}, {.m_size = 19, .m_color = TEXT});
    page.Write("Level 12 small print, 10 px", {300, 890}, {.m_size = 10, .m_color = TEXT});
    page.Write("日本語 한국어 中文 Привет", {40, 800}, {.m_size = 24, .m_color = TEXT});
    page.Write("COMBO x3", {40, 700}, {.m_size = 60, .m_color = ACCENT, .m_outline = 3, .m_outlineColor = NIGHT});
    page.Write("COMBO x3", {42, 596}, {.m_size = 60, .m_color = {0, 0, 0, 0.8f}, .m_blur = 4});
    page.Write("COMBO x3", {40, 600}, {.m_size = 60, .m_color = ACCENT});
    std::vector<UiVertex> v;
    const UiBox button{.m_rect = {40, 400, 160, 100}, .m_radius = 16, .m_rim = 2, .m_top = {1, .75f, .3f}, .m_bottom = ACCENT, .m_rimColor = {1, 1, 1, .5f}};
    UiBox shadow = button; shadow.m_rect.y -= 6; shadow.m_top = shadow.m_bottom = {0, 0, 0, 0.6f};
    AddShadow(v, shadow, 12);
    AddBox(v, button);
    AddGradientBox(v, {.m_rect = {240, 400, 100, 100}, .m_radius = 22}, Gradient({{0, Color32(0x17,0x86,0x53)}, {.55f, Color32(0x3C,0xCB,0x7F)}, {1, Color32(0x6F,0xE6,0xA6)}}));
    AddLine(v, {380, 400}, {480, 480}, 6, TEXT);
    AddLine(v, {480, 480}, {500, 400}, 6, TEXT);
    page.m_batch.Add(v, {});
    page.Write("Campaign", {56, 440}, {.m_size = 28, .m_color = Color32(0x3b, 0x22, 0)});
    world.Step(0.1);
    EXPECT_TRUE(picture.Capture(1).Save("/tmp/picture/look.png"));
    picture.Capture(3).Save("/tmp/picture/look3.png");
    printf("calls %d quads %d\n", picture.GetCounts().m_calls, picture.GetCounts().m_quads);
    picture.Remove(page);
}

}
