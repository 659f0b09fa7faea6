#pragma once
// Somebody or something that takes part in a battle: a hero's car, an enemy, a piece of scenery. Its id says which, its boxes how large.
#include "battle/BattleEnums.h"
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"
#include <string>

namespace engine {
class Camera;
class Graph;
}
class ActorHealth;

class Actor : public engine::Component {
public:
    using eActorType = ::eActorType;

    engine::Ref<ActorHealth> Health;
    engine::Ref<engine::Graph> ControlFSM;
    float Radius = 0; // the battle uses none of these four
    std::string PlayerName;
    int PlayerID = 0;
    int TargettingPriority = 0;

    void Init(const std::string& actorId, eActorType actorType);
    const std::string& ActorId() const { return m_actorId; } // "ENEMY_2"
    eActorType ActorType() const { return m_actorType; }

    // A box around its colliders, measured once there are any. Turned with the actor, but never itself.
    engine::Vector3 GetBoundsLocalCentre();
    engine::Vector3 GetBoundsLocalSize();
    engine::Vector3 GetBoundsWorldCentre();
    engine::Bounds GetWorldBounds();
    engine::Bounds GetBoundsAtPosition(engine::Vector3 position);
    engine::Bounds GetViewportBounds(const engine::Camera& camera); // what it covers of the picture, from 0 to 1
    engine::Vector3 GetBoundsViewportTop(const engine::Camera& camera);

    void Awake() override;

private:
    void CalculateBounds();
    std::string m_actorId;
    eActorType m_actorType = eActorType::NUM;
    engine::Bounds m_bounds; // in its own space
    bool m_noColliderWarning = true;
    static const bool g_described;
};
