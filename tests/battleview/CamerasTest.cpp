#include "../battle/Battle.h"
#include "battleview/cameras/CameraManager.h"
#include "battleview/cameras/M3GameplayCamera.h"
#include "battleview/cameras/VirtualCamera.h"
#include "engine/picture/Camera.h"
#include "foundation/maths/MathUtils.h"
#include <gtest/gtest.h>

using engine::Quaternion;
using engine::Vector3;
using ZT::CameraManager::VirtualCamera;

static constexpr double STEP = 0.032; // a fixed one

// Drives on at ten metres a second.
class Drive : public engine::Component, public ZT::CameraManager::ICameraBehaviour {
public:
    void CameraActivated(VirtualCamera&) override {}
    void UpdateCameraBehaviour(VirtualCamera& camera, float seconds) override
    {
        camera.GetTransform().SetPosition(camera.GetTransform().Position() + Vector3(0, 0, 10 * seconds));
    }
};

class Cameras : public testing::Test {
protected:
    Cameras()
    {
        engine::SceneObject& eye = m_world.Create("eye");
        eye.SetTag("MainCamera");
        m_eye = &eye.Add<engine::Camera>();
        m_manager = &m_world.Create("cameras").Add<ZT::CameraManager::CameraManager>();
    }
    VirtualCamera& Add(const char* id, float x)
    {
        engine::SceneObject& object = m_world.Create(id);
        object.GetTransform().SetPosition({x, 0, 0});
        return object.Add<VirtualCamera>();
    }
    void Wait(int steps)
    {
        for (int i = 0; i < steps; ++i) m_world.Step(STEP);
    }
    float Seen() const { return m_eye->GetTransform().Position().x; }

    engine::World m_world;
    engine::Camera* m_eye;
    ZT::CameraManager::CameraManager* m_manager;
};

TEST_F(Cameras, LeadFromOneToTheNextWithoutAJump)
{
    using enum CurveUtils::CurveType;
    VirtualCamera &a = Add("a", 0), &b = Add("b", 100), &c = Add("c", 200);
    m_world.Step(0);
    EXPECT_FALSE(m_manager->TransitionToCamera("a", 1)); // there is nothing to start from
    Wait(2);
    EXPECT_FLOAT_EQ(Seen(), 0);

    const auto first = m_manager->TransitionToCamera("b", float(10 * STEP), kNone);
    Wait(6); // what is seen is a step late
    EXPECT_NEAR(Seen(), 50, 0.1);
    const auto second = m_manager->TransitionToCamera("c", float(10 * STEP), kNone);
    Wait(1);
    EXPECT_NEAR(Seen(), 60, 0.1);
    Wait(1);
    EXPECT_NEAR(Seen(), 70 * 0.9 + 200 * 0.1, 0.1); // from where the first way has come to
    EXPECT_TRUE(m_manager->IsCameraActive(a));
    EXPECT_EQ(m_manager->GetActiveCameraId(), "a");
    Wait(4);
    EXPECT_TRUE(first->IsFinished() && !second->IsFinished());
    EXPECT_FALSE(m_manager->IsCameraActive(a) || m_manager->IsCameraActive(b));
    Wait(6);
    EXPECT_FLOAT_EQ(Seen(), 200);
    EXPECT_TRUE(m_manager->IsCameraActive(c));

    m_manager->SnapToCamera("nobody"); // what is shown stays
    Wait(2);
    EXPECT_FLOAT_EQ(Seen(), 200);
    m_manager->SnapToCamera("a");
    Wait(1);
    EXPECT_FLOAT_EQ(Seen(), 0);
    EXPECT_EQ(m_world.Errors(), 0);
}

// Frames fall differently between the fixed steps; nobody must see that.
TEST_F(Cameras, RunSmoothlyAtAnyFrameRate)
{
    Add("a", 0).Owner().Add<Drive>();
    m_world.Step(0);
    m_manager->SnapToCamera("a");
    m_world.Step(1); // a stall
    m_world.GetClock().SetTimeScale(0);
    m_world.Step(1);
    m_world.GetClock().SetTimeScale(1);
    Wait(2);
    for (const double seconds : {1 / 144., 1 / 60., 1 / 24.}) {
        for (int frame = 0; frame < 20; ++frame) {
            const float before = m_eye->GetTransform().Position().z;
            m_world.Step(seconds);
            EXPECT_NEAR(m_eye->GetTransform().Position().z - before, 10 * seconds, 1e-3) << "at " << 1 / seconds;
        }
    }
}

// Where the corners of boxes are in the picture, from 0 to 1.
static engine::Rect Seen(const ZT::CameraManager::CameraPose& pose, float aspect, const std::vector<M3Game::BoundsWithRotation>& boxes)
{
    const engine::Matrix4 toPicture = ZT::MathUtils::Perspective(pose.m_fov, aspect, 0.3f, 1000) *
                                      engine::Matrix4::Placement(pose.m_position, pose.m_rotation, {1, 1, 1}).Inverse();
    engine::Vector2 min{9, 9}, max{-9, -9};
    for (const auto& [box, rotation] : boxes)
        for (int corner = 0; corner < 8; ++corner) {
            const Vector3 side(corner & 4 ? 1.f : -1.f, corner & 2 ? 1.f : -1.f, corner & 1 ? 1.f : -1.f);
            const Vector3 point = toPicture.Project(box.m_centre + rotation * (side * box.m_extents)) * 0.5f + Vector3(0.5f, 0.5f);
            min = {std::min(min.x, point.x), std::min(min.y, point.y)};
            max = {std::max(max.x, point.x), std::max(max.y, point.y)};
        }
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

TEST(StageCamera, FitsTheEnemiesOverTheirColumns)
{
    const std::vector<M3Game::BoundsWithRotation> boxes{{{{-4, 1, 20}, {1, 1, 2}}, Quaternion::Euler({0, 20, 0})},
                                                        {{{3, 1.5f, 26}, {1.2f, 1.5f, 3}}, {}}};
    struct Case {
        float m_aspect, m_width, m_centreX, m_expectedWidth, m_expectedX, m_expectedY;
    };
    for (const Case& each : {Case{0.5625f, 0.96f, 0.5f, 0.96f, 0.5f, 0.8175f},
                             Case{0.5625f, 0.96f * 3 / 7, 0.5f - 0.96f * 2 / 7, 0.4114f, 0.2257f, 0.8175f}, // the three columns on the left
                             Case{0.75f, 0.96f, 0.5f, 0.72f, 0.5f, 0.8175f}, Case{0.45f, 0.96f, 0.5f, 0.96f, 0.5f, 0.754f}}) {
        CameraFraming framing{each.m_aspect};
        framing.m_width = each.m_width;
        framing.m_centreX = each.m_centreX;
        const engine::Rect seen = Seen(framing.Fit({1, 3, -2}, boxes), each.m_aspect, boxes);
        EXPECT_NEAR(seen.width, each.m_expectedWidth, 0.01) << each.m_aspect;
        EXPECT_NEAR(seen.Centre().x, each.m_expectedX, 0.01) << each.m_aspect;
        EXPECT_NEAR(seen.Centre().y, each.m_expectedY, 0.01) << each.m_aspect;
    }
}

TEST(StageCamera, TurnsToWhoAttacksAndIsShaken)
{
    Battle battle;
    battle.Start({{"DocksMob1_R", 60, 60, 300}, {"DocksMob1_G", 60, 60, 300}, {"DocksMob1_B", 60, 60, 300}});
    ZT::CameraManager::CameraManager::Instance()->SnapToCamera("front");
    const engine::Camera& eye = *engine::Camera::Main();
    const auto seen = [&](int enemy) { return eye.WorldToViewport(battle.Enemy(enemy).GetAttackPosition()); };
    battle.Wait(0.2);
    EXPECT_LT(seen(0).x, 0.3f); // over the columns on the left
    EXPECT_GT(seen(0).y, 0.6f); // and above the board
    EXPECT_GT(seen(2).x, 0.7f);

    const float before = seen(0).x;
    engine::Camera::Main()->SetAspect(0.75f); // the window grows wider: they stay as large, about the middle
    battle.Wait(0.1);
    EXPECT_NEAR(seen(0).x, 0.5f + (before - 0.5f) * 0.75f, 0.01);
    engine::Camera::Main()->SetAspect(0.5625f);
    battle.Wait(0.1);

    BattleCamera& camera = BattleCamera::Current();
    EXPECT_TRUE(camera.OnEnemyAttackTriggered(battle.Enemy(0), 0.3f));
    battle.Wait(0.4);
    EXPECT_NEAR(seen(0).x, 0.5f, 0.01);
    camera.ResetCamera(0.3f);
    battle.Wait(0.4);

    const Quaternion rest = eye.GetTransform().Rotation();
    const auto rolled = [&] { return Quaternion::Angle(rest, eye.GetTransform().Rotation()); };
    camera.CameraShake({}, {0, 0, 10}, 1);
    float most = 0;
    for (int frame = 0; frame < 36; ++frame) {
        battle.Wait(1 / 30.);
        most = std::max(most, rolled());
        if (frame == 25) EXPECT_NEAR(rolled(), 1, 0.3); // swings beyond
    }
    EXPECT_NEAR(most, 10, 0.1);
    EXPECT_NEAR(rolled(), 0, 0.05);

    // A boss that moves keeps its place in the picture, and the view from turning to others.
    M3GameplayCamera& stage = *M3GameplayCamera::Active();
    const Vector3 place = battle.Enemy(1).GetAttackPosition(), moved = place + Vector3(2, 0, 1);
    const float placeX = eye.WorldToViewport(place).x;
    stage.AdjustRotationToTrackEnemy(place, moved);
    battle.Wait(0.1);
    EXPECT_NEAR(eye.WorldToViewport(moved).x, placeX, 0.02);
    EXPECT_FALSE(camera.OnEnemyAttackTriggered(battle.Enemy(0), 0.3f));
    EXPECT_EQ(battle.Errors(), 0);
}
