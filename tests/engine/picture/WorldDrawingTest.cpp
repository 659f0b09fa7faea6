#include "engine/core/Describe.h"
#include "engine/picture/Camera.h"
#include "engine/picture/Light.h"
#include "engine/picture/MeshRenderer.h"
#include "engine/picture/ParticleEffect.h"
#include "engine/picture/UiShapes.h"
#include <gtest/gtest.h>

namespace engine {

class Redness : public Component, public ImageEffect {
public:
    void OnRenderImage(Picture& picture, Texture& source, Texture* destination) override
    {
        Material material;
        material.SetKeyword("ENABLE_RED_CHANNEL", true);
        picture.Copy(source, destination, &material);
    }
};

class Watcher : public Component {
public:
    std::string m_heard;
    void Appear() { m_heard += "+"; }
    void Vanish() { m_heard += "-"; }
    static const bool g_described;
};
const bool Watcher::g_described =
    Describe<Watcher>("Watcher").On<&Watcher::Appear>("OnBecameVisible").On<&Watcher::Vanish>("OnBecameInvisible");

// A white box of one metre, five metres in front of a camera that is at 1 0 0.
class WorldDrawing : public testing::Test {
protected:
    Color32 SeenAt(Vector3 point, const Pixels& pixels) const
    {
        const Vector3 at = m_camera.WorldToScreen(point);
        return pixels.At(int(at.x), int(at.y));
    }
    World m_world{{.picture = ePicture::OffScreen, .width = 60, .height = 80}};
    SceneObject& m_eye = m_world.Create("Camera");
    Camera& m_camera = m_eye.Add<Camera>();
    SceneObject& m_box = m_world.Create("Box");
    MeshRenderer& m_mesh = m_box.Add<MeshRenderer>();
    void SetUp() override
    {
        m_eye.GetTransform().SetPosition({1, 0, 0});
        m_box.GetTransform().SetPosition({1, 0, 5});
        m_camera.SetClear(eCameraClear::Color, {0, 0, 1});
        auto plain = std::make_shared<Material>("Unlit");
        m_mesh.SetSharedMaterial(plain);
    }
};

TEST_F(WorldDrawing, PointsOnTheScreenAndBack)
{
    m_camera.SetFieldOfView(90);
    const Vector3 seen = m_camera.WorldToViewport({1, 2.5f, 5});
    EXPECT_NEAR(seen.x, 0.5f, 1e-5f);
    EXPECT_NEAR(seen.y, 0.75f, 1e-5f);
    EXPECT_NEAR(seen.z, 5, 1e-5f);
    m_eye.GetTransform().SetEulerAngles({10, 40, 5});
    for (const bool isOrthographic : {false, true}) {
        m_camera.SetOrthographic(isOrthographic);
        const Vector3 point(4, 1, 6), back = m_camera.ScreenToWorld(m_camera.WorldToScreen(point));
        EXPECT_LT((point - back).Length(), 1e-4f);
        const Ray ray = m_camera.ScreenToRay(Vector2(m_camera.WorldToScreen(point)));
        EXPECT_LT(Cross(point - ray.m_origin, ray.m_direction).Length(), 1e-3f);
    }
}

TEST_F(WorldDrawing, CamerasShowWhatTheyAreMeantTo)
{
    Picture& picture = Picture::Instance();
    EXPECT_EQ(SeenAt({1, 0, 5}, picture.Capture()), Color32(255, 255, 255));
    EXPECT_EQ(picture.Capture().At(1, 1), Color32(0, 0, 255));

    m_mesh.GetMaterial()->SetMainColor({0, 1, 0, 0.5f});
    EXPECT_NEAR(SeenAt({1, 0, 5}, picture.Capture()).g, 128, 2);
    EXPECT_NEAR(SeenAt({1, 0, 5}, picture.Capture()).b, 127, 2);

    m_camera.SetCullingMask(~1u);
    EXPECT_EQ(SeenAt({1, 0, 5}, picture.Capture()), Color32(0, 0, 255));
    m_camera.SetCullingMask(1);
    m_box.GetTransform().SetPosition({1, 0, -5});
    EXPECT_EQ(picture.Capture().At(30, 40), Color32(0, 0, 255));
}

TEST_F(WorldDrawing, LampsLightWhatIsNear)
{
    Picture& picture = Picture::Instance();
    const auto brightness = [&] { return SeenAt({1, 0, 5}, picture.Capture()).g; };
    m_mesh.GetMaterial()->SetShader("Lit");
    const int dark = brightness();
    Light& lamp = m_world.Create("Lamp").Add<Light>();
    lamp.GetTransform().SetPosition({1, 0, 3});
    lamp.SetIntensity(0.5f);
    EXPECT_GT(brightness(), dark + 30);
    lamp.SetRange(1);
    EXPECT_EQ(brightness(), dark);
    lamp.SetRange(10);
    Quality quality;
    quality.m_pixelLightCount = 0;
    picture.SetQuality(quality);
    EXPECT_EQ(brightness(), dark);
}

TEST(Mesh, StandsInRowsWithGaps)
{
    Mesh all, some, same;
    all.Add({.m_at = {1, 0, 0}, .m_count = {3, 1, 2}, .m_step = {2, 0, 4}});
    EXPECT_EQ(all.Vertices().size(), 3u * 2 * 24);
    EXPECT_EQ(all.GetBounds().Min(), Vector3(-1.5f, -0.5f, -2.5f));
    EXPECT_EQ(all.GetBounds().Max(), Vector3(3.5f, 0.5f, 2.5f));
    for (Mesh* mesh : {&some, &same}) mesh->Add({.m_count = {100, 1, 1}, .m_step = {2, 0, 0}, .m_chance = 0.3f, .m_seed = 5});
    EXPECT_NEAR(double(some.Vertices().size()) / 24, 30, 12);
    EXPECT_EQ(some.GetBounds().Min(), same.GetBounds().Min());
}

static Pixels DrawFence(bool isJoined, bool isPainted, float shine)
{
    World world({.content = "tests/engine/picture/content", .picture = ePicture::OffScreen, .width = 90, .height = 90});
    world.Create("Camera").Add<Camera>().SetFieldOfView(40);
    Light& sun = world.Create("Sun").Add<Light>();
    sun.SetKind(eLight::Sun);
    sun.GetTransform().SetEulerAngles({40, 20, 0});
    SceneObject& street = world.Create("Street");
    world.Instantiate(isJoined ? "JoinedFence" : "Fence", &street);
    if (isPainted) {
        street.GetTransform().SetLocalScale({-1, 1, 1});
        const auto paint = std::make_shared<Material>();
        paint->SetMainColor({0.5f, 1, 0.8f});
        paint->SetColor("_HitColor", {1, 1, 1, 0.3f});
        paint->SetFloat("_Shine", shine);
        for (const Ref<MeshRenderer>& one : world.FindAll<MeshRenderer>()) one->SetSharedMaterial(paint);
    }
    for (int i = 0; i < 2; ++i) world.Step(0.1);
    EXPECT_EQ(Picture::Instance().GetCounts().m_sentBytes < 10000, isJoined);
    return Picture::Instance().Capture();
}

TEST(Mesh, JoinedLooksTheSameAndIsSentOnce)
{
    for (const auto& [isPainted, shine] : {std::pair(false, 0.0f), std::pair(true, 0.0f), std::pair(true, 0.5f)}) {
        const Pixels alone = DrawFence(false, isPainted, shine), joined = DrawFence(true, isPainted, shine);
        int different = 0;
        for (size_t i = 0; i < alone.m_colors.size(); ++i) {
            const Color32 a = alone.m_colors[i], b = joined.m_colors[i];
            different += std::abs(a.r - b.r) + std::abs(a.g - b.g) + std::abs(a.b - b.b) > 6;
        }
        EXPECT_LT(different, 5) << isPainted << shine;
        EXPECT_GT(joined.At(isPainted ? 44 : 45, 59).g, 150) << "the lamp";
    }
}

TEST(Mesh, WetGroundShowsWhatStandsOnIt)
{
    World world({.content = "tests/engine/picture/content", .picture = ePicture::OffScreen, .width = 60, .height = 60});
    Camera& camera = world.Create("Camera").Add<Camera>();
    camera.GetTransform().SetPosition({0, 2, -6});
    SceneObject& street = world.Instantiate("WetStreet");
    const auto redness = [&](float x) {
        const Vector3 at = camera.WorldToScreen({x, 0, -0.67f}); // there the eye meets the mirrored lamp
        const Color32 color = Picture::Instance().Capture().At(int(at.x), int(at.y));
        return color.r - color.g;
    };
    EXPECT_LT(redness(0), 10);
    const auto wet = std::make_shared<Material>();
    wet->SetKeyword("WET", true);
    wet->SetFloat("_Shine", 1);
    street.Find("Road")->Get<MeshRenderer>()->SetSharedMaterial(wet);
    EXPECT_GT(redness(0), 40) << "from the first picture on";
    EXPECT_LT(redness(2), 10);
}

TEST_F(WorldDrawing, ThingsLearnWhetherTheyAreSeen)
{
    const Watcher& watcher = m_box.Add<Watcher>();
    for (const float z : {5.0f, 6.0f, -5.0f, -6.0f, 5.0f}) {
        m_box.GetTransform().SetPosition({1, 0, z});
        m_world.Step(0.1);
    }
    EXPECT_EQ(watcher.m_heard, "+-+");
}

TEST_F(WorldDrawing, ImagesGoIntoTexturesAndThroughEffects)
{
    Picture& picture = Picture::Instance();
    m_eye.Add<Redness>();
    EXPECT_EQ(SeenAt({1, 0, 5}, picture.Capture()), Color32(255, 0, 0));
    const std::shared_ptr<Texture> target = Texture::CreateTarget(32, 16);
    m_camera.SetTarget(target);
    m_world.Step(0.1);
    EXPECT_EQ(target->GetPixels().At(16, 8), Color32(255, 0, 0));
    EXPECT_EQ(target->GetPixels().At(0, 0), Color32(0, 0, 0));
    EXPECT_EQ(picture.Capture().At(30, 40), Color32(0, 0, 0));
    m_eye.Get<Redness>()->SetEnabled(false);
    m_world.Step(0.1);
    EXPECT_EQ(target->GetPixels().At(16, 8), Color32(255, 255, 255));
    m_camera.SetClear(eCameraClear::Color, Color::Clear());
    m_world.Step(0.1);
    EXPECT_EQ(target->GetPixels().At(16, 8), Color32(255, 255, 255));
    EXPECT_EQ(target->GetPixels().At(0, 0).a, 0) << "a thing alone, to be shown over a panel";
}

TEST(Renderer, AMaterialOfItsOwnLeavesTheSharedOneAlone)
{
    World world;
    const auto shared = std::make_shared<Material>();
    MeshRenderer &one = world.Create("a").Add<MeshRenderer>(), &other = world.Create("b").Add<MeshRenderer>();
    one.SetSharedMaterial(shared);
    other.SetSharedMaterial(shared);
    one.GetMaterial()->SetMainColor({1, 0, 0});
    EXPECT_EQ(one.GetMaterial(), one.SharedMaterial());
    EXPECT_EQ(other.SharedMaterial()->MainColor(), Color::White());
}

TEST(ParticleEffect, PlaysStopsAndClearsWithItsChildren)
{
    World world({.content = "tests/engine/picture/content", .picture = ePicture::OffScreen});
    SceneObject& sparks = world.Instantiate("Sparks");
    const Ref<ParticleEffect> outer = sparks.Get<ParticleEffect>(), inner = sparks.Find("Inner")->Get<ParticleEffect>();
    EXPECT_TRUE(outer->IsPlaying());
    EXPECT_FALSE(inner->IsPlaying());
    outer->Play();
    world.Step(0.1);
    EXPECT_EQ(outer->Count(), 20u);
    EXPECT_EQ(inner->Count(), 5u);
    outer->Stop();
    EXPECT_FALSE(inner->IsEmitting());
    EXPECT_TRUE(inner->IsPlaying()); // those that fly still do
    outer->Clear(false);
    EXPECT_EQ(outer->Count(), 0u);
    EXPECT_EQ(inner->Count(), 5u);
    for (int i = 0; i < 10; ++i) world.Step(0.1);
    EXPECT_FALSE(inner->IsPlaying());
}

}
