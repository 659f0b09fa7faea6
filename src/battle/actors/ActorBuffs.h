#pragma once
// The buffs of an actor: for some turns or for good they change what it can do, hurt or heal it. A drain links two actors and lies in the lists
// of both: it works on its target and feeds its caster.
#include "engine/core/Event.h"
#include "engine/core/Value.h"
#include "gamedata/effects/ActorSpecial.h"
#include "gamedata/GameEnums.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

class BattleActor;

class ActorBuffs : public engine::Object {
public:
    using eBuffType = eActorBuffType;
    // Those of the effect that cast it: what is used up of one buff is used up of all that the effect has cast.
    using Modifiers = std::shared_ptr<std::vector<ActorSpecial::BuffModifier>>;
    static constexpr int STATIC = -1; // turns of a buff that stays

    struct Buff {
        eBuffType Type = eBuffType::None;
        Modifiers m_modifiers;             // may be none
        engine::Ref<BattleActor> m_caster; // of a drain
        engine::Ref<BattleActor> m_target;
        bool m_castOnPlayerTurn = false;
        int Power = 0, SecondaryPower = 0;
        int TurnsRemaining = 0;

        float PowerAsDecimal() const { return float(Power) / 100; }
        bool IsTurnBasedBuff() const { return TurnsRemaining != STATIC; }
        bool CanBeDispelled() const;
        ActorSpecial::BuffModifier* GetModifier(ActorSpecial::eBuffModifier kind) const;
        bool IsPositiveBuff(const ActorBuffs& list) const; // for the owner of that list
        engine::Value GetIcon(const ActorBuffs& list) const;
    };
    using BuffPtr = std::shared_ptr<Buff>;
    using Buffs = std::vector<BuffPtr>;

    engine::Event<> m_onBuffsChanged;

    // Another one of the same type, with modifiers of the same kinds and from the same caster, takes the place of the first.
    void ApplyBuff(bool isPlayerTurn, eBuffType type, int power, int turns, int secondaryPower, Modifiers modifiers, BattleActor* caster,
                   BattleActor* target);
    void ApplyStaticBuff(eBuffType type, int power) { ApplyBuff(true, type, power, STATIC, 0, nullptr, nullptr, nullptr); }
    void ApplyTestBuff(eBuffType type, int power, int turns) { ApplyBuff(true, type, power, turns, 0, nullptr, nullptr, nullptr); }
    void ApplyLinkedBuff(const BuffPtr& buff);
    void CancelBuff(eBuffType type); // the first of the type
    void CancelBuff(const BuffPtr& buff);
    void CancelAllBuffs(const BattleActor& owner); // who dies
    void DispelPositiveBuffs();
    void DispelNegativeBuffs();
    void DispelAllBuffs();
    void DistributeBuffs(const engine::Scratch<engine::Ref<BattleActor>>& receivers); // what helps goes to them

    BuffPtr GetBuff(eBuffType type, const Modifiers& modifiers, const BattleActor* caster) const;
    bool HasBuff(eBuffType type) const;
    int GetBuffPower(eBuffType type) const; // of all of the type together
    float GetBuffFactor(eBuffType type) const { return float(GetBuffPower(type)) / 100; }
    float GetSecondaryBuffFactor(eBuffType type) const;
    const Buffs& GetBuffs() const { return m_activeBuffs; } // copy it before anything can change it
    engine::Value GetBuffIcons() const;                     // a list of texts
    engine::Value GetBuffDescriptions() const;              // a list of {"icon", "text"}
    std::string GetDebugString() const;

    void EndOfTurn(bool isPlayerTurn, engine::Scratch<BuffPtr>& expired); // counts down those that the other side cast
    void RemoveExpiredBuffs();
    bool UseActivation(eBuffType type); // false when it was used as often as it may be in a turn
    void OnAttacked();
    void OnHeal();

    static bool IsPercentageBased(eBuffType type);
    static bool IsDelta(eBuffType type);
    static bool IsBidirectional(eBuffType type);
    static bool IsLinkedBuff(eBuffType type);
    static bool IsPositiveBuffType(eBuffType type, bool isCaster, int power);

private:
    template <class F> Buffs Filter(F isWanted) const;
    void DispelBuffs(const Buffs& list);
    bool GiveBuff(const BuffPtr& buff, BattleActor& receiver) const;
    std::string Describe(const Buff& buff) const;
    Buffs m_activeBuffs; // in the order in which they were first applied
};
