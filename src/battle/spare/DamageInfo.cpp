#include "battle/spare/DamageInfo.h"
#include "battle/actors/Actor.h"
#include "battle/actors/ActorHealth.h"
#include "engine/core/WorldLocal.h"

void DamageInfo::InitDamage(Actor* attacker, Actor* victim, float damage)
{
    m_attacker = attacker;
    m_victim = victim;
    const engine::Ref<ActorHealth> health = victim ? victim->Health : engine::Ref<ActorHealth>();
    FinalDamage = health ? health->DamageScale * damage : damage;
    OriginalHealth = health ? health->CurrentHealth() : 0;
    IsKillingShot = health && health->WouldDeductionKill(FinalDamage);
    IsVictimAlive = health && !IsKillingShot && health->IsAlive();
}

void ProjectileDamageInfo::Init(Actor* attacker, Actor* victim, engine::BoxCollider* collider, engine::Vector3 origin,
                                engine::Vector3 hitPoint, engine::Vector3 hitNormal, float damage)
{
    InitDamage(attacker, victim, damage);
    m_collider = collider;
    Origin = origin;
    HitPoint = hitPoint;
    HitNormal = hitNormal;
    ProjectileDirection = (hitPoint - origin).Normalised();
    ++InitCount;
}

void ExplosionDamageInfo::Init(Actor* attacker, Actor* victim, engine::Vector3 position, float radius, float impact, float damage)
{
    InitDamage(attacker, victim, damage);
    IsKillingShot = IsKillingShot && OriginalHealth > 0; // the dead die once
    ExposionPosition = position;
    ExplosionRadius = radius;
    Impact = impact;
}

static const engine::WorldLocal<std::vector<engine::Ref<IDamageHandler>>> g_handlers;
std::vector<engine::Ref<IDamageHandler>>& DamageHandlerUtils::Handlers() { return *g_handlers; }
