#pragma once
// What effects may want to know of one hit: who, where and how hard, and whether it was the last.
#include "engine/core/Vectors.h"
#include "engine/physics/BoxCollider.h"
#include <vector>

class Actor;
class IDamageHandler;

struct DamageInfo {
    engine::Ref<Actor> m_attacker, m_victim;
    engine::Ref<engine::BoxCollider> m_collider;
    float OriginalHealth = 0, FinalDamage = 0; // the victim's before it, and what it takes
    bool IsKillingShot = false, IsVictimAlive = false;

protected:
    void InitDamage(Actor* attacker, Actor* victim, float damage);
};

struct ProjectileDamageInfo : DamageInfo {
    engine::Vector3 Origin, HitPoint, HitNormal, ProjectileDirection;
    int InitCount = 0;
    void Init(Actor* attacker, Actor* victim, engine::BoxCollider* collider, engine::Vector3 origin, engine::Vector3 hitPoint,
              engine::Vector3 hitNormal, float damage);
};

struct ExplosionDamageInfo : DamageInfo {
    engine::Vector3 ExposionPosition;
    float ExplosionRadius = 0, Impact = 0;
    void Init(Actor* attacker, Actor* victim, engine::Vector3 position, float radius, float impact, float damage);
};

namespace DamageHandlerUtils {
std::vector<engine::Ref<IDamageHandler>>& Handlers(); // a list to work with
}
