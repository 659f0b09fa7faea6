#pragma once
// The camera that frames a stage. It provides itself when it becomes the active one. Without one, nobody waits for it to turn.
#include "battle/around/Around.h"
#include "engine/core/Vectors.h"

class EnemyActor;

class BattleCamera : public Around<BattleCamera> {
public:
    virtual ~BattleCamera() = default;

    virtual bool OnEnemyAttackTriggered(EnemyActor&, float /*seconds*/) { return false; } // whether it turns to the enemy
    virtual void ResetCamera(float /*seconds*/) {}
    virtual void CameraShake(engine::Vector3 /*knockback*/, engine::Vector3 /*rotation*/, float /*duration*/) {}
    virtual float Roll() const { return 0; } // degrees about its view
};
