#include "battleview/road/RoadController.h"
#include "battle/around/BattleMission.h"
#include "battleview/road/RoadSectionOverrides.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/picture/Camera.h"
#include "foundation/maths/MathUtils.h"
#include "foundation/scene/SceneObjectUtils.h"

using engine::Lerp, engine::Quaternion, engine::Ref, engine::SceneObject, engine::Vector3, engine::World;
using namespace ZT::MathUtils;

static constexpr float SPEED_PER_STAGE = 25;

// One section after the other from the anchor on, ahead (1) or behind (-1): where it begins and ends, and how it is turned.
struct RoadController::Stretch {
    const RoadController& m_road;
    float m_direction;
    Vector3 m_near, m_far;                     // its ends, in the road's space
    float m_nearDistance, m_distance;          // of its ends
    Quaternion m_nearRotation{}, m_rotation{}; // of the section before it, and its own
    float m_pitch = 0, m_yaw = 0;

    void Next(const Section& section)
    {
        m_near = m_far;
        m_nearRotation = m_rotation;
        m_nearDistance = m_distance;
        m_distance += m_direction * section.Length;
        const float bend = InverseLerp(m_road.m_minDistance, m_road.m_maxDistance, m_direction > 0 ? m_nearDistance : -m_distance);
        m_pitch += bend * m_road.m_maxPitchAngle;
        m_yaw += bend * m_road.m_yawAtLastUpdate;
        m_rotation = Quaternion::Euler({m_direction * m_pitch, m_direction * m_yaw, 0});
        m_far = m_near + m_rotation * Vector3(0, 0, m_direction * section.Length);
    }
    float DistanceAt(float share) const { return Lerp(m_nearDistance, m_distance, share); }
};

RoadController::Stretch RoadController::Walk(float direction) const
{
    const Vector3 start = m_sections.at(size_t(m_anchorIndex)).Transform->LocalPosition();
    return {*this, direction, start, start, start.z, start.z};
}

const RoadController::Section& RoadController::FromAnchor(int steps) const
{
    const int count = int(m_sections.size());
    return m_sections[size_t((m_anchorIndex + steps + count) % count)];
}

// Setting up

RoadController::Place RoadController::Bend(const Place& straight) const
{
    const float distance = GetStraightDistanceTo(straight.m_position);
    const Place bent = GetPositionRotationAtDistance(distance);
    return {bent.m_position + bent.m_rotation * (straight.m_position - GetStraightPosition(distance)), bent.m_rotation};
}

void RoadController::Awake()
{
    SceneSingleton::Awake();
    Provide(this);
    AddMissingSections();
    Vector3 end;
    for (const auto& child : m_roadSections->Children()) {
        m_sections.push_back({&child->GetTransform(), GetRoadSegmentLength(*child)});
        child->GetTransform().SetLocalPosition(end);
        end.z += m_sections.back().Length;
    }
    m_currentYawAngle = m_yawAtLastUpdate = m_maxYawAngle;
}

void RoadController::OnEnable()
{
    if (!m_wandering) StartTask(m_wandering, WanderYaw());
}

void RoadController::AddMissingSections()
{
    const size_t authored = m_roadSections->ChildCount();
    while (authored > 0 && int(m_roadSections->ChildCount()) < m_minNumSections)
        for (size_t i = 0; i < authored; ++i) World::Current().Instantiate(m_roadSections->Child(i), m_roadSections.Get());
}

float RoadController::GetRoadSegmentLength(SceneObject& section) const
{
    if (const auto overrides = section.Get<RoadSectionOverrides>()) return overrides->m_length;
    return ZT::SceneObjectUtils::GetMeshBounds(section).m_extents.z * 2 - m_sectionOverlapDistance;
}

void RoadController::PositionChildSections()
{
    Vector3 end;
    for (const auto& child : m_roadSections->Children()) {
        child->GetTransform().SetLocalPosition(end);
        end.z += GetRoadSegmentLength(*child);
    }
}

// Now and then it turns to the other side, or less or more to the same. A road that stands still keeps its bend.
engine::Task RoadController::WanderYaw()
{
    engine::Random& random = World::Current().GetRandom();
    const float startSpeed = m_speed;
    for (;;) {
        float target = random.Range(m_maxYawAngle * 0.5f, m_maxYawAngle);
        if (random.Range(0, 2) == 0) target = -target;
        const float rate = random.Range(0.1f, 0.3f), start = m_currentYawAngle;
        for (float t = 0; t < 1;) {
            m_currentYawAngle = Lerp(start, target, t);
            t += rate * World::Current().DeltaTime() * (startSpeed == 0 ? 0 : std::min(1.f, m_speed / startSpeed));
            co_await engine::NextFrame();
        }
        co_await engine::Seconds(double(random.Range(1.f, 3.f)));
    }
}

// Running

void RoadController::Update()
{
    const auto camera = engine::Camera::Main();
    if (!camera || m_sections.empty()) return;
    TurnToCamera(camera->GetTransform().Forward());
    Advance(World::Current().DeltaTime());
    m_yawAtLastUpdate = m_useDynamicYaw ? m_currentYawAngle : m_maxYawAngle;
    LayOut();
    if (m_background) m_background->GetTransform().SetLocalEulerAngles({0, m_yawAtLastUpdate * m_backgroundRotationScale, 0});
    m_postUpdateEvent(*this);
}

// Most of the road lies where the camera looks.
void RoadController::TurnToCamera(Vector3 view)
{
    const int backAnchor = std::max(0, int(m_sections.size()) - m_numForwardSections);
    const int wanted = Dot(view, GetTransform().Forward()) > 0 ? 0 : backAnchor;
    if (m_anchorIndex != wanted) ChangeAnchor(wanted);
}

void RoadController::ChangeAnchor(int newAnchorIndex)
{
    const int count = int(m_sections.size());
    int steps = newAnchorIndex - m_anchorIndex;
    if (std::abs(steps) > count / 2) steps -= steps > 0 ? count : -count;
    std::rotate(m_sections.begin(), m_sections.begin() + (steps > 0 ? count - steps : -steps), m_sections.end());
    m_anchorIndex = newAnchorIndex;
}

void RoadController::Advance(float seconds)
{
    const auto anchor = [&]() -> Section& { return m_sections[size_t(m_anchorIndex)]; };
    Vector3 place = anchor().Transform->LocalPosition();
    if (m_speed > 0 && place.z < -anchor().Length) {
        place.z += anchor().Length;
        std::rotate(m_sections.begin(), m_sections.begin() + 1, m_sections.end());
    } else if (m_speed <= 0 && place.z > 0) {
        std::rotate(m_sections.begin(), m_sections.end() - 1, m_sections.end());
        place.z -= anchor().Length;
    }
    const float stage = float(BattleMission::Current().GetCurrentStageIndex());
    const float speed = m_speed + std::min(stage * SPEED_PER_STAGE * (m_speed < 0 ? -1.f : 1.f), m_speed);
    place.z -= speed * seconds;
    anchor().Transform->SetLocalPosition(place);
}

void RoadController::LayOut()
{
    Stretch ahead = Walk(1), behind = Walk(-1);
    for (size_t i = size_t(m_anchorIndex); i < m_sections.size(); ++i) {
        ahead.Next(m_sections[i]);
        m_sections[i].Transform->SetLocalPosition(ahead.m_near);
        m_sections[i].Transform->SetLocalRotation(ahead.m_rotation);
    }
    for (size_t i = size_t(m_anchorIndex); i-- > 0;) {
        behind.Next(m_sections[i]);
        m_sections[i].Transform->SetLocalPosition(behind.m_far);
        m_sections[i].Transform->SetLocalRotation(behind.m_rotation);
    }
    HideEnds();
}

// Houses stand against the sky even where haze covers them: at the ends of the road they grow and sink, as if behind the horizon. What begins
// under the cars is no end: its signs would sink into the camera.
void RoadController::HideEnds()
{
    constexpr float LOWEST = 0.01f;
    if (m_sections.size() < 2) return;
    const Section& anchor = m_sections[size_t(m_anchorIndex)];
    const float share = std::clamp(-anchor.Transform->LocalPosition().z / anchor.Length, LOWEST, 1 - LOWEST);
    for (size_t i = 0; i < m_sections.size(); ++i)
        m_sections[i].Transform->SetLocalScale({1, i == 0 && m_anchorIndex != 0 ? 1 - share : i + 1 == m_sections.size() ? share : 1, 1});
}

engine::TaskHandle RoadController::TransitionSpeed(float speed, float duration)
{
    Stop(m_speedChange);
    if (duration <= 0)
        m_speed = speed;
    else
        StartTask(m_speedChange, ChangeSpeed(speed, duration));
    return m_speedChange;
}

engine::Task RoadController::ChangeSpeed(float speed, float duration)
{
    const float start = m_speed;
    for (float t = 0; t < duration;) {
        co_await engine::NextFrame();
        t += World::Current().DeltaTime();
        m_speed = Lerp(start, speed, std::min(t / duration, 1.f));
    }
}

// Places along it: no more than once around the ring

float RoadController::GetDistanceTo(Vector3 worldPosition) const
{
    const Vector3 point = GetTransform().InverseTransformPoint(worldPosition);
    const Section& anchor = FromAnchor(0);
    const Vector3 start = anchor.Transform->LocalPosition();
    const Vector3 end = start + anchor.Transform->LocalRotation() * Vector3(0, 0, anchor.Length);
    const bool isAhead = GetNormalisedDistanceAlong(start, end, point) >= 0;
    Stretch stretch = Walk(isAhead ? 1 : -1);
    for (int i = 0; i < int(m_sections.size()); ++i) {
        if (!isAhead && i + 1 == int(m_sections.size())) break; // the anchor itself lies ahead
        stretch.Next(FromAnchor(isAhead ? i : -i - 1));
        const float share = GetNormalisedDistanceAlong(stretch.m_near, stretch.m_far, point);
        if (share >= 0 && share <= 1) return stretch.DistanceAt(share);
    }
    return stretch.m_distance;
}

RoadController::Place RoadController::GetPositionRotationAtDistance(float distance) const
{
    Stretch stretch = Walk(distance >= FromAnchor(0).Transform->LocalPosition().z ? 1 : -1);
    const bool isAhead = stretch.m_direction > 0;
    for (int i = 0; i < int(m_sections.size()) - !isAhead; ++i) {
        stretch.Next(FromAnchor(isAhead ? i : -i - 1));
        if (isAhead ? distance > stretch.m_distance : distance < stretch.m_distance) continue;
        const float share = (distance - stretch.m_nearDistance) / (stretch.m_distance - stretch.m_nearDistance);
        return {GetTransform().TransformPoint(Lerp(stretch.m_near, stretch.m_far, share)),
                LerpNormalised(stretch.m_nearRotation, stretch.m_rotation, share)};
    }
    return {GetTransform().TransformPoint(stretch.m_far), stretch.m_rotation};
}

float RoadController::GetStraightDistanceTo(Vector3 worldPosition) const
{
    return Dot(GetTransform().Forward(), worldPosition - GetTransform().Position());
}

Vector3 RoadController::GetStraightPosition(float distance) const { return GetTransform().Position() + Vector3(0, 0, 1) * distance; }

const bool RoadController::g_described = engine::Describe<RoadController>("RoadController")
                                             .Set<&RoadController::m_roadSections>("sections")
                                             .Set<&RoadController::m_background>("background")
                                             .Set<&RoadController::m_speed>("speed")
                                             .Set<&RoadController::m_minNumSections>("least_sections")
                                             .Set<&RoadController::m_minDistance>("bend_start")
                                             .Set<&RoadController::m_maxDistance>("bend_full")
                                             .Set<&RoadController::m_maxPitchAngle>("pitch")
                                             .Set<&RoadController::m_maxYawAngle>("yaw")
                                             .Set<&RoadController::m_backgroundRotationScale>("background_turn")
                                             .Set<&RoadController::m_useDynamicYaw>("wanders")
                                             .Set<&RoadController::m_numForwardSections>("sections_ahead")
                                             .Set<&RoadController::m_sectionOverlapDistance>("overlap");
