// What drawing costs: canvases at rest and in motion, and a street with cars. On a machine without a graphics card the processor draws
// the pixels as well, so the canvas is also measured on a screen of a few pixels: what is left is this program's own share.
#include "engine/picture/Camera.h"
#include "engine/picture/Font.h"
#include "engine/picture/UiShapes.h"
#include <benchmark/benchmark.h>

using namespace engine;

struct Panels : ScreenLayer {
    UiBatch m_batch;
    float m_scale;
    explicit Panels(float scale) : m_scale(scale) { Fill(); }
    float DrawOrder() const override { return 1; }
    void DrawLayer(Picture& picture) override { picture.Draw(m_batch); }
    void Fill()
    {
        m_batch.Clear();
        std::vector<UiVertex> vertices;
        for (int i = 0; i < 2000; ++i) {
            vertices.clear();
            const Vector2 at = Vector2{float(i % 40) * 13, float(i / 40) * 19} * m_scale;
            AddBox(vertices, {.m_rect = {at.x, at.y, 12 * m_scale, 18 * m_scale}, .m_radius = 4, .m_rim = 1, .m_rimColor = Color::White()});
            m_batch.Add(vertices, {});
        }
        const std::shared_ptr<Font> font = Font::Bold();
        for (int i = 0; i < 200; ++i) {
            vertices.clear();
            Vector2 pen = Vector2{float(i % 4) * 130, float(i / 4) * 19} * m_scale;
            for (std::string_view text = "Stronghold 4"; !text.empty();) {
                const char32_t letter = NextLetter(text);
                font->AddLetter(vertices, letter, pen, {.m_size = 14 * m_scale});
                pen.x += font->Advance(letter) * 14 * m_scale;
            }
            m_batch.Add(vertices, {});
        }
    }
};

static void Frames(benchmark::State& state, int width, int height, bool isMoving)
{
    World world({.picture = ePicture::OffScreen, .width = width, .height = height});
    Panels panels(float(width) / 540);
    Picture::Instance().Add(panels);
    world.Step(0.01);
    for (auto _ : state) {
        if (isMoving) panels.Fill();
        world.Step(0.01);
    }
    state.counters["calls"] = Picture::Instance().GetCounts().m_calls;
    Picture::Instance().Remove(panels);
}
static void CanvasAtRest(benchmark::State& state) { Frames(state, 540, 960, false); }
static void CanvasAtRestOwnShare(benchmark::State& state) { Frames(state, 8, 8, false); }
static void CanvasInMotionOwnShare(benchmark::State& state) { Frames(state, 8, 8, true); }
BENCHMARK(CanvasAtRest)->Unit(benchmark::kMillisecond);
BENCHMARK(CanvasAtRestOwnShare)->Unit(benchmark::kMillisecond);
BENCHMARK(CanvasInMotionOwnShare)->Unit(benchmark::kMillisecond);

static void Street(benchmark::State& state)
{
    World world({.content = "tests/engine/picture/content", .picture = ePicture::OffScreen});
    Quality quality;
    quality.m_antiAliasing = int(state.range(0));
    Picture::Instance().SetQuality(quality);
    world.Instantiate("Street");
    for (auto _ : state) world.Step(1 / 60.0);
    state.counters["calls"] = Picture::Instance().GetCounts().m_calls;
}
BENCHMARK(Street)->Arg(0)->Arg(4)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
