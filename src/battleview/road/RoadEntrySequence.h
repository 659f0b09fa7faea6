#pragma once
// Brings the enemies of a stage in along the road, from far ahead or behind to their places.
//
//     <Match3.RoadEntrySequence start_offset="-180"/>
//
// The graph goes on at once. The road carries them first, and runs faster the farther they have to go; close to their places each finds its
// own.
#include "engine/core/Vectors.h"
#include "engine/graph/GraphAction.h"

class EnemyActor;
class RoadController;

namespace Match3 {

class RoadEntrySequence : public engine::GraphAction {
private:
    struct Carried {
        engine::Ref<EnemyActor> m_enemy;
        engine::Vector3 m_offset; // from the road
        engine::Quaternion m_rotation;
    };
    void OnEnter() override;
    void OnRoadUpdate(RoadController& road);
    void PlaceEnemies(RoadController& road);
    engine::Task FindPlace(engine::Ref<EnemyActor> enemy);

    float m_startOffset = 400;              // below 0: from behind
    float m_smoothThresholdMultiplier = 1;  // of the road's speed: how near to its place an enemy leaves the road
    float m_finalTransitionTangent = 0.25f; // how much of its speed it still has when it arrives
    float m_smoothThreshold = 0, m_roadTransitionBaseSpeed = 0;
    float m_roadTransitionTarget = 0, m_roadTransitionCurrent = 0; // distances along the road
    std::vector<Carried> m_enemies;
    static const bool g_described;
};

}
