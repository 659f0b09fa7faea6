// Marks a place from which a camera shows the enemies. It works out its own view of them, for whoever moves a camera by clips.
#include "battle/actors/EnemyActor.h"
#include "battle/around/BattleCamera.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/physics/BoxCollider.h"
#include "engine/picture/Camera.h"
#include "foundation/scene/TrackedObject.h"

using engine::Vector3;

// CalculateValues leaves the camera's place alone and works out how it has to turn and how wide it
// has to see. The turn goes straight to the transform, the angle to FieldOfView.
class M3CameraKeyframe : public ZT::TrackedObject<M3CameraKeyframe> {
    static constexpr float TARGET_ASPECT = BattleCamera::USUAL_ASPECT, TARGET_VIEWPORT_Y = 0.81f;
    static constexpr float WIDTH = 0.62f, RADIANS = std::numbers::pi_v<float> / 180;

    void CalculateValues()
    {
        std::vector<engine::Bounds> boxes;
        // Enemies without a box collider don't count. If no box is found, the last rotation and
        // field of view stay.
        for (const auto& enemy : engine::World::Current().FindAll<EnemyActor>())
            if (const auto box = enemy->Get<engine::BoxCollider>())
                boxes.push_back({box->GetTransform().TransformPoint(box->Centre()), box->Size() * 0.5f});
        if (boxes.empty()) return;
        const auto [first, last] = std::ranges::minmax_element(boxes, {}, [](const engine::Bounds& box) { return box.m_centre.x; });
        // The two ends of a line along the bottom of the outermost boxes, at their smallest z. A
        // lone enemy gives both ends.
        const Vector3 left = first->Min(), right(last->Max().x, last->Min().y, last->Min().z), place = GetTransform().Position();
        const float aspect = engine::Camera::Main()->Aspect(), narrow = std::min(1.f, aspect / TARGET_ASPECT);
        float half = std::acos(std::clamp(Dot((left - place).Normalised(), (right - place).Normalised()), -1.f, 1.f)) / 2;
        // On a wider screen the tangent grows with the aspect, which offsets the division by
        // aspect below: at twice the usual aspect a half angle of 10 degrees becomes about 19.4.
        if (aspect > TARGET_ASPECT) half = std::atan(aspect * std::tan(half) / TARGET_ASPECT);
        const float way = (left - place).Length(), reach = way * std::sin(half) / (aspect / WIDTH * narrow);
        const float angle = std::asin(way * std::sin(half) / std::sqrt(way * way - reach * reach));
        FieldOfView = 2 * std::atan(std::tan(angle) / aspect) / RADIANS;
        // A height of 0.81 is 0.31 off the middle, or 0.62 of half the picture: with a field of
        // view of 40 degrees and narrow at 1, the tilt is about 12.7 degrees.
        const float tilt = std::atan(std::tan(FieldOfView / 2 * RADIANS) * 2 * (TARGET_VIEWPORT_Y - 0.5f) * narrow) / RADIANS;
        GetTransform().SetRotation(engine::Quaternion::LookRotation((left + right) * 0.5f - place) *
                                   engine::Quaternion::Euler({tilt, 0, 0}));
    }
    // Vertical, in degrees.
    float FieldOfView = 0;
    static const bool g_described;
};
const bool M3CameraKeyframe::g_described = engine::Describe<M3CameraKeyframe>("M3CameraKeyframe")
                                               .Set<&M3CameraKeyframe::FieldOfView>("field_of_view")
                                               .On<&M3CameraKeyframe::CalculateValues>("CalculateValues");
