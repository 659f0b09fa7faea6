/*
 * Steps a World by hand through known times and compares the results with values worked out from
 * the easing. Tests start a tween, step to chosen moments, then read the target or ask the handle
 * whether it still runs.
 */
#include "engine/motion/Tween.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/RectTransform.h"
#include "Noter.h"
#include <gtest/gtest.h>

namespace engine {

class Tinted : public Component {
public:
    Color m_color = Color::White();
    static const bool g_described;
};

class Waiter : public Component {
public:
    Tween m_tween;
    bool m_sawItRunning = true;
    Task Wait()
    {
        m_tween = Tween::Move(GetTransform(), {10, 0, 0}, 0.8f, &OutQuad);
        // Waits as long as the tween and begins in the same call, so the tween must be over once
        // this resumes.
        co_await Seconds(0.8f);
        m_sawItRunning = m_tween.IsRunning();
        // If the tween wrote once more after this, x would end at 10.
        GetTransform().SetLocalPosition({-1, 0, 0});
    }
};

TEST(Tween, IsOverForWhoeverWaitedAsLong)
{
    World world;
    Waiter& waiter = world.Create("Tile").Add<Waiter>();
    world.Step(0.013);
    waiter.StartTask(waiter.Wait());
    for (int i = 0; i < 70; ++i) {
        world.Step(1 / 60.0);
        // 24 steps of 1/60 make 0.4 s, half of 0.8; OutQuad gives 1 - 0.5 * 0.5 = 0.75 there, and
        // 0.75 of 10 is 7.5.
        if (i == 23) EXPECT_NEAR(waiter.GetTransform().LocalPosition().x, 7.5f, 1e-4) << "eased at half its time";
    }
    EXPECT_FALSE(waiter.m_sawItRunning);
    EXPECT_EQ(waiter.GetTransform().LocalPosition().x, -1);
}

TEST(Tween, MovesInTheParentWhateverTheAnchorsSay)
{
    World world;
    SceneObject& board = world.Create("Board", Type::Of<RectTransform>());
    RectTransform::Of(board).SetSize({800, 800});
    RectTransform& tile = RectTransform::Of(world.Create("Tile", Type::Of<RectTransform>(), &board));
    tile.SetAnchors({0, 1}, {0, 1});
    tile.SetAnchoredPosition({50, -50});
    Tween::Move(tile, tile.LocalPosition() + Vector3(100, 0, 0), 0.1f, &OutQuad);
    world.Step(0.2);
    EXPECT_EQ(tile.AnchoredPosition(), Vector2(150, -50));
}

const bool Tinted::g_described = Describe<Tinted>("Tinted").Set<&Tinted::m_color>("color");

TEST(Tween, GoesThereAndBackAndEndsWithItsTarget)
{
    World world;
    Tinted& picture = world.Create("Tile").Add<Tinted>();
    // Six passes of 0.25 s take 1.5 s, and the sixth leads back to white.
    const Tween tween = Tween::Colour(picture, Color::White().WithAlpha(0), 0.25f, &OutQuad, 6);
    for (const float alpha : {0.25f, 0.0f, 0.75f, 1.0f}) {
        world.Step(0.125);
        EXPECT_FLOAT_EQ(picture.m_color.a, alpha);
    }
    // 0.5 + 0.9 = 1.4 s falls short of 1.5; 0.2 more goes past it.
    world.Step(0.9);
    EXPECT_TRUE(tween.IsRunning());
    world.Step(0.2);
    EXPECT_FALSE(tween.IsRunning());
    EXPECT_EQ(picture.m_color, Color::White());

    SceneObject& other = world.Create("Other");
    const Tween lost = Tween::Scale(other.GetTransform(), {2, 2, 2}, 1, &OutSine, Tween::ENDLESS);
    world.Step(0.5);
    EXPECT_TRUE(lost.IsRunning());
    // Even an endless tween has to stop, without an error, when its target is gone.
    world.Destroy(other);
    world.Step(0.5);
    EXPECT_FALSE(lost.IsRunning());
    world.Step(0.5);
    EXPECT_EQ(world.Errors(), 0);
}

}
