#pragma once
// A place on the lane of a race.
#include "battle/actors/IPostSpawnHandler.h"
#include "engine/core/Component.h"

class M3EnemyPosition;

class RaceSpawnPoint : public engine::Component, public IPostSpawnHandler {
public:
    float m_targetHealth = 0; // 1: the rival in the last place starts here, and the others beyond

    M3EnemyPosition& EnemyPosition() const; // on the same object
    void OnSpawn(Actor& actor, ActorSpawnPoint* spawnPoint) override;

private:
    mutable engine::Ref<M3EnemyPosition> m_position;
    static const bool g_described;
};
