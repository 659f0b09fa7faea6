#include "battle/actors/ActorBuffs.h"
#include "battle/actors/BattleActor.h"
#include "engine/core/BriefText.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/text/Localization.h"
#include "gamedata/effects/SpecialKinds.h"

using engine::EnumText, ZT::Localization;
using enum eActorBuffType;
using eModifier = ActorSpecial::eBuffModifier;

template <class... T> static bool IsOneOf(eActorBuffType type, T... types) { return ((type == types) || ...); }
static bool IsAgainstColour(eActorBuffType type) { return type >= AttackRed && type <= DefenceYellow; }

bool ActorBuffs::IsPercentageBased(eBuffType type)
{
    return !IsOneOf(type, Poison, Burning, HealExactPerTurn, StealHealthExactPerTurn, DamageAfterTurns);
}
bool ActorBuffs::IsDelta(eBuffType type) { return !IsOneOf(type, CounterAttack, HealPerTurn, ReduceDamageToOne); }
bool ActorBuffs::IsBidirectional(eBuffType type) { return IsOneOf(type, Attack, Defence, Mana, Healing) || IsAgainstColour(type); }
bool ActorBuffs::IsLinkedBuff(eBuffType type) { return IsOneOf(type, StealHealthPerTurn, StealHealthExactPerTurn, StealManaPerTurn); }

bool ActorBuffs::IsPositiveBuffType(eBuffType type, bool isCaster, int power)
{
    if (IsLinkedBuff(type)) return isCaster;
    if (IsOneOf(type, Poison, Burning, Silence, ImmuneToBuff, DamageAfterTurns, ChangeColour)) return false;
    if (IsOneOf(type, ShareDamage, ReduceDamageToOne, Taunt, ImmuneToDebuff, ImmuneToManaAttack, GainManaForCounterAttack, ReflectDebuff,
                ResurrectOnDeath))
        return true;
    return power > 0;
}

ActorSpecial::BuffModifier* ActorBuffs::Buff::GetModifier(eModifier kind) const
{
    if (!m_modifiers) return nullptr;
    const auto found = std::ranges::find(*m_modifiers, kind, &ActorSpecial::BuffModifier::m_modifier);
    return found == m_modifiers->end() ? nullptr : &*found;
}

// Whether the list is that of who cast it.
static bool IsCastersSide(const ActorBuffs::Buff& buff, const ActorBuffs& list)
{
    return buff.m_caster && &buff.m_caster->Buffs() == &list;
}

bool ActorBuffs::Buff::CanBeDispelled() const { return IsTurnBasedBuff() && !GetModifier(eModifier::Undispellable); }
bool ActorBuffs::Buff::IsPositiveBuff(const ActorBuffs& list) const { return IsPositiveBuffType(Type, IsCastersSide(*this, list), Power); }

template <class E> static std::string_view NameOf(E value) { return engine::EnumTable::Of<E>().Name(int32_t(value)); }

engine::Value ActorBuffs::Buff::GetIcon(const ActorBuffs& list) const
{
    engine::BriefText icon(NameOf(Type));
    if (IsBidirectional(Type)) icon += Power > 0 ? "_Up" : "_Down";
    if (m_caster) icon += IsCastersSide(*this, list) ? "_Source" : "_Target";
    if (m_modifiers)
        for (const ActorSpecial::BuffModifier& modifier : *m_modifiers)
            if (modifier.m_modifier != eModifier::ActivationsPerTurn) icon.append("_").append(NameOf(modifier.m_modifier));
    return engine::Value(icon);
}

ActorBuffs::BuffPtr ActorBuffs::GetBuff(eBuffType type, const Modifiers& modifiers, const BattleActor* caster) const
{
    const auto haveSameKinds = [](const Modifiers& a, const Modifiers& b) {
        if (!a || !b) return !a && !b;
        return std::ranges::equal(*a, *b, {}, &ActorSpecial::BuffModifier::m_modifier, &ActorSpecial::BuffModifier::m_modifier);
    };
    for (const BuffPtr& buff : m_activeBuffs)
        if (buff->Type == type && buff->m_caster == caster && haveSameKinds(buff->m_modifiers, modifiers)) return buff;
    return nullptr;
}

void ActorBuffs::ApplyBuff(bool isPlayerTurn, eBuffType type, int power, int turns, int secondaryPower, Modifiers modifiers,
                           BattleActor* caster, BattleActor* target)
{
    if (!IsLinkedBuff(type)) caster = nullptr;
    BuffPtr buff = GetBuff(type, modifiers, caster);
    const bool isSame = buff && buff->Power == power;
    if (!buff) {
        buff = m_activeBuffs.emplace_back(std::allocate_shared<Buff>(engine::FromBlocks<Buff>()));
        buff->Type = type;
        buff->m_modifiers = std::move(modifiers);
    }
    buff->Power = power;
    buff->SecondaryPower = secondaryPower;
    buff->TurnsRemaining = turns;
    buff->m_caster = caster;
    buff->m_target = target;
    buff->m_castOnPlayerTurn = isPlayerTurn;
    if (!isSame) m_onBuffsChanged();
    if (caster) caster->Buffs().ApplyLinkedBuff(buff);
}

void ActorBuffs::ApplyLinkedBuff(const BuffPtr& buff)
{
    if (std::ranges::find(m_activeBuffs, buff) != m_activeBuffs.end()) return;
    m_activeBuffs.push_back(buff);
    m_onBuffsChanged();
}

void ActorBuffs::CancelBuff(eBuffType type)
{
    const auto found = std::ranges::find(m_activeBuffs, type, &Buff::Type);
    if (found != m_activeBuffs.end()) m_activeBuffs.erase(found);
    m_onBuffsChanged();
}

void ActorBuffs::CancelBuff(const BuffPtr& buff)
{
    std::erase(m_activeBuffs, BuffPtr(buff)); // it may be an entry of the list
    m_onBuffsChanged();
}

void ActorBuffs::CancelAllBuffs(const BattleActor& owner)
{
    for (const BuffPtr& buff : std::exchange(m_activeBuffs, {}))
        for (const auto& other : {buff->m_caster, buff->m_target})
            if (other && other != &owner) other->Buffs().CancelBuff(buff);
}

template <class F> ActorBuffs::Buffs ActorBuffs::Filter(F isWanted) const
{
    Buffs result;
    std::ranges::copy_if(m_activeBuffs, std::back_inserter(result), [&](const BuffPtr& buff) { return std::invoke(isWanted, *buff); });
    return result;
}

void ActorBuffs::DispelPositiveBuffs()
{
    DispelBuffs(Filter([this](const Buff& buff) { return buff.CanBeDispelled() && buff.IsPositiveBuff(*this); }));
}
void ActorBuffs::DispelNegativeBuffs()
{
    DispelBuffs(Filter([this](const Buff& buff) { return buff.CanBeDispelled() && !buff.IsPositiveBuff(*this); }));
}
void ActorBuffs::DispelAllBuffs() { DispelBuffs(Filter(&Buff::CanBeDispelled)); }

void ActorBuffs::DispelBuffs(const Buffs& list)
{
    for (const BuffPtr& buff : list) {
        if (buff->m_caster) {
            buff->m_caster->Buffs().CancelBuff(buff);
            if (buff->m_target) buff->m_target->Buffs().CancelBuff(buff);
        } else {
            std::erase(m_activeBuffs, buff);
        }
    }
    if (!list.empty()) m_onBuffsChanged();
}

void ActorBuffs::DistributeBuffs(const engine::Scratch<engine::Ref<BattleActor>>& receivers)
{
    const Buffs stolen = Filter([this](const Buff& buff) { return buff.IsTurnBasedBuff() && buff.IsPositiveBuff(*this); });
    for (const BuffPtr& buff : stolen) {
        if (buff->GetModifier(eModifier::Undispellable)) continue;
        const size_t first = receivers.empty() ? 0 : ZT::ListExtensions::RandomIndex(receivers.size(), ZT::ListExtensions::DrawRandom());
        bool isTaken = false;
        for (size_t i = 0; i < receivers.size() && !isTaken; ++i) isTaken = GiveBuff(buff, *receivers[(first + i) % receivers.size()]);
        if (!isTaken && IsCastersSide(*buff, *this) && buff->m_target) buff->m_target->Buffs().CancelBuff(buff); // it would drain on unseen
        std::erase(m_activeBuffs, buff);
    }
    if (!stolen.empty()) m_onBuffsChanged();
}

// False when the receiver has one like it.
bool ActorBuffs::GiveBuff(const BuffPtr& buff, BattleActor& receiver) const
{
    const bool isDrain = IsCastersSide(*buff, *this);
    if (isDrain && buff->m_target == &receiver) { // who was drained ends it
        receiver.Buffs().CancelBuff(buff);
        return true;
    }
    const BuffPtr own = receiver.Buffs().GetBuff(buff->Type, buff->m_modifiers, buff->m_caster);
    if (own && own->Power >= 0) return false;
    if (isDrain) {
        buff->m_caster = &receiver;
        receiver.Buffs().ApplyLinkedBuff(buff);
    } else {
        receiver.Buffs().ApplyBuff(buff->m_castOnPlayerTurn, buff->Type, buff->Power, buff->TurnsRemaining, buff->SecondaryPower,
                                   buff->m_modifiers, nullptr, &receiver);
    }
    return true;
}

bool ActorBuffs::HasBuff(eBuffType type) const { return std::ranges::find(m_activeBuffs, type, &Buff::Type) != m_activeBuffs.end(); }

int ActorBuffs::GetBuffPower(eBuffType type) const
{
    int power = 0;
    for (const BuffPtr& buff : m_activeBuffs)
        if (buff->Type == type) power += buff->Power;
    return power;
}

float ActorBuffs::GetSecondaryBuffFactor(eBuffType type) const
{
    int power = 0;
    for (const BuffPtr& buff : m_activeBuffs)
        if (buff->Type == type) power += buff->SecondaryPower;
    return float(power) / 100;
}

void ActorBuffs::EndOfTurn(bool isPlayerTurn, engine::Scratch<BuffPtr>& expired)
{
    for (const BuffPtr& buff : m_activeBuffs) {
        if (IsCastersSide(*buff, *this) || buff->m_castOnPlayerTurn == isPlayerTurn) continue;
        if (buff->TurnsRemaining > 0) --buff->TurnsRemaining;
        if (ActorSpecial::BuffModifier* activations = buff->GetModifier(eModifier::ActivationsPerTurn))
            activations->m_values.at(0) = activations->m_values.at(1);
        if (buff->TurnsRemaining == 0) expired.push_back(buff);
    }
}

void ActorBuffs::RemoveExpiredBuffs()
{
    if (std::erase_if(m_activeBuffs, [](const BuffPtr& buff) { return buff->TurnsRemaining == 0; })) m_onBuffsChanged();
}

bool ActorBuffs::UseActivation(eBuffType type)
{
    const auto buff = std::ranges::find(m_activeBuffs, type, &Buff::Type);
    ActorSpecial::BuffModifier* activations = buff == m_activeBuffs.end() ? nullptr : (*buff)->GetModifier(eModifier::ActivationsPerTurn);
    if (!activations) return true;
    int& left = activations->m_values.at(0);
    if (left <= 0) return false;
    --left;
    return true;
}

void ActorBuffs::OnAttacked()
{
    for (const BuffPtr& buff : m_activeBuffs)
        if (const auto* increase = buff->GetModifier(eModifier::IncreaseWhenHit)) buff->Power += increase->m_values.at(0);
}

void ActorBuffs::OnHeal()
{
    for (const BuffPtr& buff : m_activeBuffs)
        if (const auto* restart = buff->GetModifier(eModifier::ResetIfHealed)) buff->TurnsRemaining = restart->m_values.at(0);
}

// What the player reads

engine::Value ActorBuffs::GetBuffIcons() const
{
    const engine::Value list = engine::Value::NewListFor(m_activeBuffs.size());
    for (const BuffPtr& buff : m_activeBuffs) list.Add(buff->GetIcon(*this));
    return list;
}

engine::Value ActorBuffs::GetBuffDescriptions() const
{
    const engine::Value list = engine::Value::NewList();
    for (const BuffPtr& buff : m_activeBuffs)
        list.Add(engine::Value::NewObject({{"icon", buff->GetIcon(*this)}, {"text", Describe(*buff)}}));
    return list;
}

static std::string Percent(int power, bool hasSign) { return fmt::format("{}{}%", hasSign && power > 0 ? "+" : "", power); }

std::string ActorBuffs::Describe(const Buff& buff) const
{
    const std::string value = IsPercentageBased(buff.Type) ? Percent(buff.Power, IsDelta(buff.Type)) : std::to_string(std::abs(buff.Power));
    std::string text;
    if (IsAgainstColour(buff.Type)) {
        const std::string colour = EnumText(ActorSpecial::g_specialToColour.at(buff.Type));
        text = Localization::Format(buff.Type <= AttackYellow ? "TEXT_ActiveBuff_AttackVersusY" : "TEXT_ActiveBuff_DefenceVersusY", value,
                                    Localization::Get("TEXT_Colour_" + colour + "_Plural"));
    } else {
        const std::string secondary =
            buff.Type == GainManaForCounterAttack ? std::to_string(buff.SecondaryPower) : Percent(buff.SecondaryPower, IsDelta(buff.Type));
        const char* side = !IsLinkedBuff(buff.Type) ? "" : IsCastersSide(buff, *this) ? "_Source" : "_Target";
        text = Localization::Format("TEXT_ActiveBuff_" + EnumText(buff.Type) + side, value, secondary);
    }
    if (!buff.CanBeDispelled()) text += " " + Localization::Get("TEXT_Undispellable");
    if (buff.IsTurnBasedBuff()) text += " " + Localization::Format("TEXT_XTurnsLeft", buff.TurnsRemaining);
    return text;
}

std::string ActorBuffs::GetDebugString() const
{
    std::string text;
    for (const BuffPtr& buff : m_activeBuffs) text += fmt::format("{}:{}:{},", EnumText(buff->Type), buff->Power, buff->TurnsRemaining);
    return text;
}
