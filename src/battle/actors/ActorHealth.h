#pragma once
// An actor's health and armour. Every hit, heal and revival comes through here, and whoever is registered is told of it.
#include "battle/actors/IDamageHandler.h"
#include "battle/actors/IPostSpawnHandler.h"
#include "engine/core/Component.h"
#include "engine/core/Event.h"
#include <vector>

class Actor;

class ActorHealth : public engine::Component, public IPostSpawnHandler {
public:
    using OnDied = engine::Action<Actor*, Actor*>; // the victim, and the attacker if there was one

    float DamageScale = 1;

    // Setting these also sets the current value.
    void SetStartHealth(int health);
    void SetStartArmor(float armor);
    void SetHealth(float health) { m_health = health; }
    void SetArmor(float armor) { m_armor = armor; }

    float CurrentHealth() const { return m_health; } // below 0: what was too much
    float CurrentArmor() const { return m_armor; }
    float StartHealth() const { return m_startHealth; }
    float StartArmor() const { return m_startArmor; }
    float NormalisedHealth() const { return m_startHealth > 0 ? m_health / m_startHealth : 0; }
    float NormalisedArmor() const { return m_startArmor > 0 ? m_armor / m_startArmor : 0; } // 0 for whoever has none
    bool IsAlive() const { return m_health > 0; }
    bool IsDead() const { return !IsAlive(); }
    bool WouldDeductionKill(float reduction) const { return m_health + m_armor - reduction <= 0; }
    const engine::Ref<Actor>& GetActor() const { return m_actor; }

    // Armour takes damage first; negative damage heals. The dead feel nothing.
    void DeductHealth(Actor* attacker, float damage, eHitType hitType);
    void Revive(Actor* attacker, float hp, eHitType hitType); // only the dead

    void RegisterDamagable(IDamageHandler& handler);
    void UnRegisterDamagable(IDamageHandler& handler);
    void RegisterDiedCallback(OnDied callback) { m_diedEvents.Add(std::move(callback)); }
    void UnregisterDiedCallback(const OnDied& callback) { m_diedEvents.Remove(callback); }

    void OnSpawn(Actor& actor, ActorSpawnPoint*) override;

private:
    void TellHandlers(float amount, eHitType hitType);
    float m_startHealth = 100, m_startArmor = 0;
    float m_health = 100, m_armor = 0;
    std::vector<engine::Ref<IDamageHandler>> m_damagables;
    engine::Event<Actor*, Actor*> m_diedEvents;
    bool m_isDeathTold = false; // a handler may strike the last blow itself
    engine::Ref<Actor> m_actor;
    static const bool g_described;
};
