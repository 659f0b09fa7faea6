/*
 * Lets two bosses play on a full stage and measures what is seen of them: the path of a helicopter
 * around the camera, and the crane of a titan that sinks as health is lost. Meet puts the boss
 * alone on the stage with 1000 health and jumps to the front camera, so no camera move disturbs
 * the measurements; Hit takes health directly.
 */
#include "battle/actors/Actor.h"
#include "battleview/cameras/CameraManager.h"
#include "battleview/cameras/M3GameplayCamera.h"
#include "engine/picture/Camera.h"
#include "Stage.h"
#include <gtest/gtest.h>

using namespace engine;

static constexpr double FRAME = 1 / 60.;

static void Meet(Stage& stage, const std::string& id)
{
    MissionEnemy boss{id};
    boss.m_health = 1000;
    stage.Start({boss}, "front_1");
    ZT::CameraManager::CameraManager::Instance()->SnapToCamera("front");
}

static void Hit(Stage& stage, int hp)
{
    stage.Game().InstantDamage(*stage.Enemy(0).GetBattleActor(), nullptr, hp, eHitType::TILE, eAttackStrength::NORMAL, false);
}

TEST(Bosses, AHelicopterFliesAroundTheCameraThatFollowsIt)
{
    Stage stage;
    Meet(stage, "AirfieldBoss1_B");
    const Transform& boss = stage.Enemy(0).GetActor()->GetTransform();
    const Vector3 home = boss.Position();
    stage.Wait(2.9);
    // It stays in place for the first 2.9 seconds, so camera and distance can be measured against
    // a fixed home.
    EXPECT_EQ(boss.Position(), home);
    const Vector3 eye = M3GameplayCamera::Active()->GetTransform().Position();
    // The direction from the camera in the ground plane, in degrees; height plays no part.
    const auto angleOf = [&](Vector3 point) { return std::atan2(point.x - eye.x, point.z - eye.z) * 57.29578f; };
    float least = 0, most = 0, angle = 0;
    for (int i = 0; i < 60 * 60; ++i) {
        stage.m_world.Step(FRAME);
        // remainder brings the difference into -180 to 180, so passing the seam of atan2 doesn't
        // look like a jump.
        const float now = std::remainder(angleOf(boss.Position()) - angleOf(home), 360.f);
        ASSERT_LT(std::abs(now - angle), 0.5f) << "it jumps";
        ASSERT_NEAR((boss.Position() - eye).Length(), (home - eye).Length(), 0.5f);
        const Vector3 seen = Camera::Main()->WorldToViewport(boss.Position());
        ASSERT_TRUE(seen.x > 0.2f && seen.x < 0.8f) << seen.x;
        angle = now;
        least = std::min(least, angle);
        most = std::max(most, angle);
    }
    // Within the minute it must have swung clearly to both sides, but not past about 25 degrees.
    EXPECT_TRUE(least > -25.1f && least < -5 && most > 15 && most < 25.1f) << least << " " << most;
    // Twice its health: once destroyed, it must stop where it is.
    Hit(stage, 2000);
    const Vector3 last = boss.Position();
    stage.Wait(0.5);
    EXPECT_EQ(boss.Position(), last);
    EXPECT_EQ(stage.Errors(), 0);
}

TEST(Bosses, ATitanFallsApartAsItLosesHealth)
{
    Stage stage;
    Meet(stage, "Titan_towlord");
    const Transform& crane = stage.Enemy(0).GetActor()->Owner().FindBelow("Crane")->GetTransform();
    stage.Wait(1);
    EXPECT_EQ(crane.LocalRotation(), Quaternion());
    Hit(stage, 500);
    stage.Wait(0.5);
    const float soon = Quaternion::Angle(crane.LocalRotation(), {});
    stage.Wait(15);
    const float later = Quaternion::Angle(crane.LocalRotation(), {});
    // Half the health is gone, and the crane gives way slowly: after half a second it has moved,
    // but by less than half of its final angle.
    EXPECT_TRUE(soon > 0.1f && soon < later / 2 && later > 20) << soon << " " << later;
    EXPECT_EQ(stage.Errors(), 0);
}
