// What a frame costs with full canvases: at rest, with something moving, and while a long list scrolls.
#include "engine/core/World.h"
#include "engine/picture/Picture.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/graphics/Box.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/pointer/EventSystem.h"
#include "engine/ui/widgets/ScrollView.h"
#include <benchmark/benchmark.h>

using namespace engine;

// Times frames of one canvas at rest, with a moving panel and with a scrolling list, and then the
// building of that list. Screen makes the canvas and Fill covers it; Frame steps the world and,
// where there is no real picture, has the canvas put its layer together. The three frame
// benchmarks run once without a picture and once off screen. They draw one frame before the timed
// loop and leave the counts to Report after it.
static SceneObject& Screen(World& world)
{
    SceneObject& screen = world.Create("Screen", *Type::Find("RectTransform"));
    screen.Add<Canvas>();
    world.Create("Events").Add<EventSystem>();
    return screen;
}

// 1,800 panels and 200 labels that lie about.
static void Fill(World& world, SceneObject& screen)
{
    for (int i = 0; i < 2000; ++i) {
        SceneObject& object = world.Create("o", &screen);
        RectTransform& rect = RectTransform::Of(object);
        rect.SetSize({100, 36});
        // A grid of 40 columns and 50 rows, as i / 40 drops the remainder: number 0 lies at (-520,
        // -940), number 1999 at (494, 922). Columns are 26 apart and panels 100 wide, so
        // neighbours in a row overlap, while rows leave a gap of 2.
        rect.SetAnchoredPosition({float(i % 40) * 26 - 520, float(i / 40) * 38 - 940});
        if (i % 10 == 0)
            object.Add<Label>().SetText("Label " + std::to_string(i));
        else
            object.Add<Box>().SetRadius(12);
    }
}

// Without a picture the canvas still puts together all that it would hand to the graphics card.
static void Frame(World& world, SceneObject& screen)
{
    world.Step(0.01);
    if (!Picture::Instance().IsReal()) screen.Get<Canvas>()->DrawLayer(Picture::Instance());
}

// As the whole screen is drawn.
static void Report(benchmark::State& state, SceneObject& screen)
{
    screen.Get<Canvas>()->SetSortingOrder(1);
    // One more frame, outside the timed loop, from which the counts are taken.
    World::Current().Step(0.01);
    state.counters["calls"] = Picture::Instance().GetCounts().m_calls;
    state.counters["quads"] = Picture::Instance().GetCounts().m_quads;
}

static void AtRest(benchmark::State& state)
{
    // The argument is the kind of picture, which went through the registration below as an int.
    World world({.picture = ePicture(state.range(0))});
    SceneObject& screen = Screen(world);
    Fill(world, screen);
    Frame(world, screen);
    for (auto _ : state) Frame(world, screen);
    Report(state, screen);
}
BENCHMARK(AtRest)->Arg(int(ePicture::None))->Arg(int(ePicture::OffScreen))->Unit(benchmark::kMicrosecond);

static void OneMoves(benchmark::State& state)
{
    World world({.picture = ePicture(state.range(0))});
    SceneObject& screen = Screen(world);
    Fill(world, screen);
    Frame(world, screen);
    float x = 0;
    for (auto _ : state) {
        // Another x in each pass, so no frame finds the panel where the last one left it.
        RectTransform::Of(screen.Child(5)).SetAnchoredPosition({x += 1, 0});
        Frame(world, screen);
    }
    Report(state, screen);
}
BENCHMARK(OneMoves)->Arg(int(ePicture::None))->Arg(int(ePicture::OffScreen))->Unit(benchmark::kMicrosecond);

static void LongList(benchmark::State& state)
{
    World world({.content = "content", .picture = ePicture(state.range(0))});
    SceneObject& screen = Screen(world);
    SceneObject& list = world.Instantiate("UI/ScrollList", &screen);
    for (int i = 0; i < 1000; ++i) world.Instantiate("UI/Button", list.Find("Content"));
    Frame(world, screen);
    ScrollView& scroll = *list.Get<ScrollView>();
    for (auto _ : state) {
        // Given anew in each pass, so the list keeps moving even if the view slows it down.
        scroll.SetVelocity({0, 3000});
        Frame(world, screen);
        // At 0 the list has come to its end and jumps back to the other one, so it can scroll for
        // as many passes as the benchmark wants.
        if (scroll.NormalisedPosition().y <= 0) scroll.SetNormalisedPosition({0, 1});
    }
    Report(state, screen);
}
BENCHMARK(LongList)->Arg(int(ePicture::None))->Arg(int(ePicture::OffScreen))->Unit(benchmark::kMicrosecond);

static void FillList(benchmark::State& state)
{
    for (auto _ : state) {
        // Inside the loop, so making and ending the world are part of the time, as well as the
        // thousand buttons.
        World world({.content = "content"});
        SceneObject& list = world.Instantiate("UI/ScrollList", &Screen(world));
        for (int i = 0; i < 1000; ++i) world.Instantiate("UI/Button", list.Find("Content"));
        world.Step(0.01);
    }
}
BENCHMARK(FillList)->Unit(benchmark::kMillisecond);

BENCHMARK_MAIN();
