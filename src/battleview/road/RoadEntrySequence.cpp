#include "battleview/road/RoadEntrySequence.h"
#include "battle/actors/Actor.h"
#include "battle/actors/EnemyActor.h"
#include "battle/rules/M3Game.h"
#include "battleview/road/RoadController.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "foundation/maths/MathUtils.h"
#include "mission/MissionController.h"

namespace Match3 {

using engine::Quaternion, engine::Ref, engine::Transform, engine::Vector3, engine::World;
using namespace ZT::MathUtils;

static constexpr float ACCELERATION = 200;        // of the road, while it carries them
static constexpr float RACE_OFFSET_SCALE = -1.2f; // rivals start ahead

static Transform& PlaceOf(const EnemyActor& enemy) { return enemy.GetActor()->GetTransform(); }

void RoadEntrySequence::OnEnter()
{
    Finish();
    const auto road = RoadController::Instance();
    const auto game = M3Game::Instance();
    if (!road || !game || game->GetEnemies().empty()) return;
    m_roadTransitionTarget = road->GetDistanceTo(game->GetEnemies().front()->NormalPosition());
    const Vector3 target = road->GetPositionRotationAtDistance(m_roadTransitionTarget).m_position;
    m_enemies.clear();
    for (const auto& enemy : game->GetEnemies()) {
        m_enemies.push_back({enemy, PlaceOf(*enemy).Position() - target, PlaceOf(*enemy).Rotation()});
        enemy->SetIsDoingRoadTransition(true);
    }
    float offset = m_startOffset;
    const auto mission = MissionController::Instance();
    if (offset < 0 && mission && mission->MissionPresentationType == ePresentationType::Race) offset *= RACE_OFFSET_SCALE;
    m_roadTransitionBaseSpeed = road->m_speed;
    m_smoothThreshold = m_roadTransitionBaseSpeed * m_smoothThresholdMultiplier;
    m_roadTransitionCurrent = m_roadTransitionTarget + offset;
    PlaceEnemies(*road);
    road->m_postUpdateEvent.Remove({this, &RoadEntrySequence::OnRoadUpdate});
    road->m_postUpdateEvent.Add(this, &RoadEntrySequence::OnRoadUpdate);
}

void RoadEntrySequence::PlaceEnemies(RoadController& road)
{
    const RoadController::Place place = road.GetPositionRotationAtDistance(m_roadTransitionCurrent);
    for (const Carried& one : m_enemies) {
        if (!one.m_enemy) continue;
        PlaceOf(*one.m_enemy).SetPosition(place.m_position + place.m_rotation * one.m_offset);
        PlaceOf(*one.m_enemy).SetRotation(place.m_rotation * one.m_rotation);
    }
}

void RoadEntrySequence::OnRoadUpdate(RoadController& road)
{
    std::erase_if(m_enemies, [](const Carried& one) { return !one.m_enemy; });
    const auto isNear = [&](const Carried& one) {
        return (PlaceOf(*one.m_enemy).Position() - one.m_enemy->NormalPosition()).Length() < m_smoothThreshold;
    };
    if (m_enemies.empty() || std::ranges::any_of(m_enemies, isNear)) {
        for (const Carried& one : m_enemies) GetGraph().StartTask(FindPlace(one.m_enemy));
        road.m_speed = m_roadTransitionBaseSpeed;
        road.m_postUpdateEvent.Remove({this, &RoadEntrySequence::OnRoadUpdate});
        return;
    }
    const float seconds = World::Current().DeltaTime();
    m_roadTransitionCurrent = MoveTowards(m_roadTransitionCurrent, m_roadTransitionTarget, std::abs(road.m_speed) * seconds);
    PlaceEnemies(road);
    const float distance = std::abs(m_roadTransitionCurrent - m_roadTransitionTarget);
    road.m_speed = std::max(m_roadTransitionBaseSpeed, std::min(distance, road.m_speed + seconds * ACCELERATION));
}

engine::Task RoadEntrySequence::FindPlace(Ref<EnemyActor> enemy)
{
    const Vector3 start = PlaceOf(*enemy).Position();
    const Quaternion startRotation = PlaceOf(*enemy).Rotation();
    const float angle = std::acos(m_finalTransitionTangent), end = std::sin(angle);
    for (float t = 0; t < 1;) {
        t += World::Current().DeltaTime();
        const float share = InverseLerp(0, end, std::sin(t * angle));
        PlaceOf(*enemy).SetPosition(Lerp(start, enemy->NormalPosition(), share));
        PlaceOf(*enemy).SetRotation(LerpNormalised(startRotation, enemy->NormalRotation(), share));
        co_await engine::NextFrame();
        if (!enemy) co_return;
    }
    enemy->SetIsDoingRoadTransition(false);
}

const bool RoadEntrySequence::g_described = engine::Describe<RoadEntrySequence>("Match3.RoadEntrySequence")
                                                .Set<&RoadEntrySequence::m_startOffset>("start_offset")
                                                .Set<&RoadEntrySequence::m_smoothThresholdMultiplier>("smooth_threshold")
                                                .Set<&RoadEntrySequence::m_finalTransitionTangent>("final_tangent");

}
