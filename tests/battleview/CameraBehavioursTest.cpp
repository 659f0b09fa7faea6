#include "battleview/cameras/CameraManager.h"
#include "battleview/cameras/VirtualCamera.h"
#include "battleview/spare/CameraMath.h"
#include "battleview/spare/DampenedLookAt.h"
#include "battleview/spare/M3CameraController.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/picture/Camera.h"
#include <gtest/gtest.h>

namespace ZT::CameraManager {

using engine::Quaternion;
using engine::Vector3;

class CameraBehaviours : public testing::Test {
protected:
    CameraBehaviours() : m_world({.content = "content", .builtContent = "tests/battleview/content"})
    {
        m_world.LoadScene("Cameras");
        m_world.Step(0);
    }
    void Show(const char* camera) { CameraManager::Instance()->SnapToCamera(camera); }
    void Step() { m_world.Step(0.032); } // a fixed one
    engine::Transform& Target() { return m_world.FindObject("Target")->GetTransform(); }
    engine::World m_world;
};

TEST_F(CameraBehaviours, KeepATargetNearItsPointOfThePicture)
{
    engine::Camera& eye = *engine::Camera::Main();
    eye.SetFieldOfView(60);
    engine::Transform& camera = CameraManager::Instance()->GetCamera("look")->GetTransform();
    const struct {
        float m_place, m_expected; // a step takes nine tenths of what is beyond the dead zone
    } cases[] = {{0.54f, 0.54f}, {0.7f, 0.565f}, {1.4f, 0.585f}};
    for (const auto& each : cases) {
        eye.GetTransform().SetRotation({});
        camera.SetRotation({});
        Target().SetPosition(eye.ViewportToWorld({each.m_place, 0.5f, 10}));
        Show("look");
        Step();
        const Vector3 seen = eye.WorldToViewport(Target().Position());
        EXPECT_NEAR(seen.x, each.m_expected, 0.005) << each.m_place;
        EXPECT_NEAR(seen.y, 0.5f, 0.001) << each.m_place;
    }
    Target().SetPosition({0, 10, 0.01f}); // straight above: its head stays up
    for (int i = 0; i < 20; ++i) Step();
    EXPECT_GT((camera.Rotation() * Vector3(0, 1, 0)).y, 0);
    EXPECT_GT((camera.Rotation() * Vector3(0, 0, 1)).y, 0.7f);
}

TEST_F(CameraBehaviours, KeepTheirZonesWithinEachOther)
{
    DampenedLookAt& look = m_world.Create("look").Add<DampenedLookAt>();
    look.SetSoftGuideRect({0.2f, 0.3f, 0.9f, 0.2f});
    EXPECT_FLOAT_EQ(look.m_ScreenX, 0.65f);
    EXPECT_FLOAT_EQ(look.m_ScreenY, 0.4f);
    EXPECT_FLOAT_EQ(look.m_SoftZoneWidth, 0.9f); // was smaller
    look.SetHardGuideRect({0.35f, 0.1f, 0.6f, 1});
    EXPECT_FLOAT_EQ(look.m_DeadZoneWidth, 0.6f); // was larger
    EXPECT_FLOAT_EQ(look.m_BiasX, 0);
    EXPECT_FLOAT_EQ(look.m_BiasY, 0.25f); // 0.2 lower, of the 0.8 by which it is higher
    EXPECT_NEAR(look.HardGuideRect().y, 0.1f, 1e-6f);
}

TEST_F(CameraBehaviours, RideATrackTheShorterWay)
{
    const auto ride = [&](const char* camera, Vector3 target, int steps) {
        Target().SetPosition(target);
        Show(camera);
        for (int i = 0; i < steps; ++i) Step();
        return CameraManager::Instance()->GetCamera(camera)->Position();
    };
    ride("ride", {3, 0, 20}, 30);
    for (int i = 0; i < 30; ++i) EXPECT_GT(ride("ride", {-3, 0, 20}, 1).z, 9); // across the seam, not all around
    EXPECT_LT(ride("ride", {-3, 0, 20}, 1).x, 0);
    EXPECT_NEAR(ride("run", {5, 0, 300}, 2).z, 100, 0.01); // an open one ends there
    EXPECT_FLOAT_EQ(CameraMath::Damp(8, 2, 2), 7.92f);
}

TEST_F(CameraBehaviours, TrembleAboutTheirPlace)
{
    Show("tremble");
    float moved = 0, turned = 0;
    for (int i = 0; i < 300; ++i) {
        Step();
        const VirtualCamera& camera = *CameraManager::Instance()->GetCamera("tremble");
        moved = std::max(moved, camera.Position().Length());
        turned = std::max(turned, (camera.Rotation() * Vector3(1, 0, 0) - Vector3(1, 0, 0)).Length());
    }
    EXPECT_TRUE(moved > 0.01f && moved < 0.2f) << moved;
    EXPECT_TRUE(turned > 0.001f && turned < 0.02f) << turned;
    EXPECT_EQ(m_world.Errors() + m_world.GetLog().Count(engine::eLog::Error), 0);
}

// There and back on the same bow, whose ends are where the cameras are now.
TEST_F(CameraBehaviours, LeadAlongASpline)
{
    engine::Graph& graph = *m_world.FindObject("Ways")->Get<engine::Graph>();
    const Vector3 end(100, 0, 20);
    CameraManager::Instance()->GetCamera("b")->GetTransform().SetPosition(end);
    for (const auto& [event, goal] : {std::pair("ON_GO", end), {"ON_BACK", Vector3()}}) {
        Step();
        graph.SendEvent(event);
        for (int i = 0; i < 11; ++i) Step();
        const Vector3 halfway = engine::Camera::Main()->GetTransform().Position();
        EXPECT_NEAR(halfway.y, 40, 1) << event;
        for (int i = 0; i < 12; ++i) Step();
        EXPECT_EQ(engine::Camera::Main()->GetTransform().Position(), goal) << event;
        EXPECT_EQ(graph.ActiveStateName(), "Rest");
    }
}

TEST_F(CameraBehaviours, FollowTheClipsOfATimeline)
{
    Show("c");
    m_world.FindObject("Ways")->Get<engine::Graph>()->SendEvent("ON_PLAY");
    const struct {
        double m_seconds;
        float m_from, m_to;
    } moments[] = {{0.15, 0, 0}, {0.25, 30, 60}, {0.25, 95, 100}, {0.25, 100, 100}, {0.15, 200, 200}, {0.6, 200, 200}};
    for (const auto& each : moments) {
        for (double left = each.m_seconds; left > 0; left -= 0.01) m_world.Step(0.01);
        const float seen = engine::Camera::Main()->GetTransform().Position().x;
        EXPECT_TRUE(seen >= each.m_from - 0.01f && seen <= each.m_to + 0.01f) << seen << " instead of " << each.m_from;
    }
    EXPECT_EQ(m_world.FindObject("Ways")->Get<engine::Graph>()->ActiveStateName(), "Rest");
    EXPECT_EQ(m_world.Errors() + m_world.GetLog().Count(engine::eLog::Error), 0);
}

// A clip moves one camera, and another renders: it follows, or looks from the start to where the clip ends.
TEST(CameraRig, FollowsItsClips)
{
    engine::World world({.content = "content", .builtContent = "tests/battleview/content"});
    world.LoadScene("Rig");
    engine::Graph& graph = *world.FindObject("Graph")->Get<engine::Graph>();
    M3CameraLerp& lerp = *world.Find<M3CameraLerp>();
    const struct {
        const char* m_event;
        float m_fromStart, m_toEnd, m_expected; // how far it has turned halfway
    } cases[] = {{"ON_PLAY", 0, 0, 45}, {"ON_ALIGN", 0, 1, 90}, {"ON_PLAY", 0, 1, 90}, {"ON_PLAY", 0, 1, 45}, {"ON_ALIGN", 1, 0, 90}};
    for (const auto& each : cases) {
        lerp.m_lerpFromGameplay = each.m_fromStart;
        lerp.m_lerpToGameplay = each.m_toEnd;
        const engine::Transform& eye = engine::Camera::Main()->GetTransform();
        world.Step(0.01);
        graph.SendEvent(each.m_event);
        for (int frame = 0; frame < 26; ++frame) world.Step(0.01);
        EXPECT_NEAR(eye.EulerAngles().y, each.m_expected, 3) << each.m_event;
        EXPECT_NEAR(eye.Position().z, 5, 0.3);
        for (int frame = 0; frame < 30; ++frame) world.Step(0.01);
        EXPECT_NEAR(eye.Position().z, 10, 0.01);
        EXPECT_EQ(graph.ActiveStateName(), "Rest");
    }
    BattleCamera::Current().CameraShake({0, 0, -1}, {}, 0.3f);
    world.Step(0.1);
    EXPECT_NEAR(engine::Camera::Main()->GetTransform().Position().x, -1, 0.1); // it looks along x
    graph.SendEvent("ON_SKIP");
    for (int frame = 0; frame < 4; ++frame) world.Step(0.01);
    EXPECT_EQ(graph.ActiveStateName(), "Rest");
    for (int frame = 0; frame < 40; ++frame) world.Step(0.01);
    EXPECT_NEAR(engine::Camera::Main()->GetTransform().Position().z, 10, 0.01);
    EXPECT_EQ(world.Errors() + world.GetLog().Count(engine::eLog::Error), 0);
}

}
