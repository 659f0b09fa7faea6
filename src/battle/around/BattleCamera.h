#pragma once
// The camera that frames a stage. It provides itself when it becomes the active one. Without one, nobody waits for it to turn.
#include "engine/core/Vectors.h"
#include "foundation/Around.h"
#include <algorithm>
#include <string>

namespace engine {
class Transform;
}
class EnemyActor;

class BattleCamera : public Around<BattleCamera> {
public:
    static constexpr int COLUMNS = 7;               // of the board
    static constexpr float USUAL_ASPECT = 9 / 16.f; // of a screen, width by height: all measures are for such a one

    virtual ~BattleCamera() = default;

    virtual bool OnEnemyAttackTriggered(EnemyActor&, float /*seconds*/) { return false; } // whether it turns to the enemy
    virtual void ResetCamera(float /*seconds*/) {}
    virtual void CameraShake(engine::Vector3 /*knockback*/, engine::Vector3 /*rotation*/, float /*duration*/) {}
    virtual float Roll() const { return 0; } // degrees about its view

    // Where the enemies stand on the screen while it rests, from -1 to 1 across and up; without a stage's camera as the main one sees them.
    virtual engine::Matrix4 GetWorldtoViewportMatrix() const;
    virtual float Aspect() const; // of the screen
    // The board's columns stand in the middle of the screen: their share of its width.
    float BoardWidth() const { return 0.96f * std::min(1.f, USUAL_ASPECT / Aspect()); }
};

// All cameras of the place. They can follow and look at any fighter.
class BattleCameras : public Around<BattleCameras> {
public:
    virtual ~BattleCameras() = default;

    virtual void AddTarget(const std::string& /*id*/, engine::Transform& /*target*/) {}
};
