#include "battle/actors/ActorHealth.h"
#include "battle/actors/Actor.h"
#include "battle/rules/GameplayTracker.h"
#include "engine/core/Describe.h"

static void Record(const Actor* actor, float change, eHitType hitType)
{
    const auto tracker = GameplayTracker::Instance();
    if (tracker && actor) tracker->OnHealthChanged(actor->ActorType(), change, hitType);
}

void ActorHealth::SetStartHealth(int health) { m_health = m_startHealth = float(health); }
void ActorHealth::SetStartArmor(float armor) { m_armor = m_startArmor = armor; }
void ActorHealth::OnSpawn(Actor& actor, ActorSpawnPoint*) { m_actor = &actor; }

void ActorHealth::RegisterDamagable(IDamageHandler& handler) { m_damagables.emplace_back(&handler); }
void ActorHealth::UnRegisterDamagable(IDamageHandler& handler)
{
    std::erase_if(m_damagables, [&](const auto& one) { return one == &handler; });
}

void ActorHealth::TellHandlers(float amount, eHitType hitType)
{
    for (const auto& handler : engine::Scratch(m_damagables)) // each may take itself off
        if (handler) handler->OnDamaged(*this, amount, hitType);
}

void ActorHealth::DeductHealth(Actor* attacker, float damage, eHitType hitType)
{
    if (IsDead()) return;
    m_isDeathTold = false;
    const float absorbed = m_armor > 0 ? std::min(damage, m_armor) : 0;
    m_armor -= absorbed;
    m_health -= damage - absorbed;
    TellHandlers(damage, hitType);
    if (IsDead() && !std::exchange(m_isDeathTold, true)) m_diedEvents(m_actor, attacker);
    Record(m_actor, m_health < 0 ? damage + m_health : damage, hitType);
}

void ActorHealth::Revive(Actor*, float hp, eHitType hitType)
{
    if (IsAlive()) return;
    m_health = std::min(m_startHealth, hp);
    TellHandlers(-hp, hitType);
    Record(m_actor, -m_health, eHitType::SPECIAL);
}

const bool ActorHealth::g_described = engine::Describe<ActorHealth>("ActorHealth");
