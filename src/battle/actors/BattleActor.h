#pragma once
// What the rules know of an actor: its record, its health to come, mana, strength and luck.
#include "battle/actors/ActorHealth.h"
#include "battle/actors/BattleActorData.h"
#include "engine/core/SceneObject.h"
#include <string>
#include <unordered_map>

namespace AttackVisuals {
class AttackVisualNode;
}
class Actor;

class BattleActor : public engine::Component, public IDamageHandler {
public:
    using BattleActorData = ::BattleActorData;

    engine::Event<> m_manaAddedEvent, m_manaSpentEvent; // also reduced

    void InitData(std::shared_ptr<BattleActorData> data);
    void RegisterPostInitCallback(engine::Action<> callback); // at once as well when the data is there
    void UnregisterPostInitCallback(const engine::Action<>& callback) { m_postInitCallback.Remove(callback); }

    const std::shared_ptr<BattleActorData>& Data() const { return m_battleActorData; } // none before InitData
    const engine::Ref<Actor>& GetActor() const { return m_actor; }
    eActorType ActorType() const;
    ActorHealth& Health() const { return *m_health; }
    ActorBuffs& Buffs() const { return m_battleActorData->Buffs; }
    eActorVisual VisualType() const { return m_battleActorData->VisualType; }
    eElement Color() const { return m_battleActorData->Color(); }
    eElement Element() const { return m_battleActorData->Element(); }
    float HealScale() const { return m_battleActorData->HealScale(); }
    const ::SpecialEffects& GetSpecialEffects() const { return m_battleActorData->GetSpecialEffects(); }
    bool HasSpecial() const { return !GetSpecialEffects().empty(); }

    // Health as it will be when all that was decided has landed; armour counts.
    float TargetHealth() const { return m_targetHealth; }
    void SetTargetHealth(float health) { m_targetHealth = health; }
    void DeductTargetHealth(int hp); // negative: a heal
    bool WillBeAlive() const { return m_targetHealth > 0; }
    bool IsOutOfPlay() const; // and won't come back

    // A hit counts in the life for which it was decided. Before that life's revival it waits, after its end it is lost.
    int LifeToCome() const { return m_lifeToCome; }
    int ForeseeRevival() { return ++m_lifeToCome; }
    void Revive(int life, float hp, eHitType hitType);
    template <class F> void Land(int life, F hit)
    {
        if (life == m_life)
            hit();
        else if (life > m_life)
            m_earlyHits.emplace_back(life, std::move(hit));
    }

    float Mana() const { return m_battleActorData->Mana; } // 0 to 1
    bool IsManaReady() const { return m_health->IsAlive() && Mana() >= 1; }
    bool IsReadyToAim() const;        // with a special for one enemy, whom the player can choose
    void AddTileMana(float numTiles); // nothing while the battle gives none
    void AddMana(float amount);       // at most to 1
    void DeductMana(float amount);    // negative: adds, beyond 1 too
    void SpendMana(int turn);
    int LastSpecialTurn() const { return m_lastSpecialTurn; } // -1 before the first

    float GetAttackPower(eElement defendColour) const;
    float GetDefencePower(eElement attackColour) const;
    static eActorBuffType GetElementBuff(eElement colour, bool attack);
    float Accuracy() const;
    bool TestForMiss() const;
    bool TestForDodge() const;
    bool TestForCounterDodge() const;
    void OnAttacked() { Buffs().OnAttacked(); }

    engine::Ref<AttackVisuals::AttackVisualNode> GetAttackVisualNode(const std::string& id) const;

    void OnDamaged(ActorHealth& health, float amount, eHitType hitType) override;
    void Awake() override;
    void Start() override;

private:
    std::shared_ptr<BattleActorData> m_battleActorData;
    engine::Ref<Actor> m_actor;
    engine::Ref<ActorHealth> m_health;
    float m_targetHealth = 0;
    int m_life = 0, m_lifeToCome = 0;
    std::vector<std::pair<int, engine::Action<>>> m_earlyHits; // by the life that they are for
    int m_lastSpecialTurn = -1;
    engine::Event<> m_postInitCallback;
    std::unordered_map<std::string, engine::Ref<AttackVisuals::AttackVisualNode>> m_attackVisualNodes;
    static const bool g_described;
};
