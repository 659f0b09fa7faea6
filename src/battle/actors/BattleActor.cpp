#include "battle/actors/BattleActor.h"
#include "battle/actors/Actor.h"
#include "battle/actors/AttackVisualNode.h"
#include "battle/around/BattleCamera.h"
#include "battle/around/BattleVisuals.h"
#include "battle/rules/M3Game.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"

using enum eActorBuffType;
using ZT::ListExtensions::DrawRandom;

void BattleActor::Awake()
{
    m_actor = Get<Actor>();
    m_health = Get<ActorHealth>();
}

void BattleActor::Start()
{
    for (const auto& node : Owner().GetAllBelow<AttackVisuals::AttackVisualNode>(true)) m_attackVisualNodes[node->m_id] = node;
}

engine::Ref<AttackVisuals::AttackVisualNode> BattleActor::GetAttackVisualNode(const std::string& id) const
{
    const auto node = m_attackVisualNodes.find(id);
    return node == m_attackVisualNodes.end() ? engine::Ref<AttackVisuals::AttackVisualNode>() : node->second;
}

void BattleActor::InitData(std::shared_ptr<BattleActorData> data)
{
    if (!m_battleActorData) m_health->RegisterDamagable(*this);
    m_battleActorData = std::move(data);
    m_health->SetStartHealth(m_battleActorData->HealthStat());
    m_health->SetHealth(m_battleActorData->Health);
    m_health->SetStartArmor(m_battleActorData->MaxArmor);
    m_health->SetArmor(m_battleActorData->Armor);
    m_targetHealth = m_battleActorData->Health + m_battleActorData->Armor;
    BattleCameras::Current().AddTarget(m_actor->ActorId(), GetTransform());
    m_postInitCallback();
    BattleVisuals::Current().PreWarmEffects(*this);
}

void BattleActor::RegisterPostInitCallback(engine::Action<> callback)
{
    m_postInitCallback.Add(callback);
    if (m_battleActorData) callback();
}

eActorType BattleActor::ActorType() const { return m_actor->ActorType(); }
bool BattleActor::IsOutOfPlay() const { return !WillBeAlive() && !Buffs().HasBuff(ResurrectPending); }

void BattleActor::DeductTargetHealth(int hp)
{
    m_targetHealth = std::clamp(m_targetHealth - float(hp), 0.f, m_health->StartHealth() + m_health->StartArmor());
    if (hp < 0) Buffs().OnHeal();
}

void BattleActor::Revive(int life, float hp, eHitType hitType)
{
    if (life <= m_life) return;
    m_life = life;
    m_health->Revive(nullptr, hp, hitType);
    if (ActorType() == eActorType::ENEMY) M3Game::Instance()->CalcEnemiesRemaining();
    for (auto& [itsLife, hit] : std::exchange(m_earlyHits, {})) Land(itsLife, std::move(hit));
}

bool BattleActor::IsReadyToAim() const { return IsManaReady() && HasSpecial() && GetSpecialEffects().front()->IsAimed(); }

void BattleActor::AddTileMana(float numTiles)
{
    if (M3Game::Instance()->CanEarnMana) AddMana(std::max(0.f, m_battleActorData->ManaScale()) * m_battleActorData->ManaPerTile * numTiles);
}

void BattleActor::AddMana(float amount)
{
    m_battleActorData->Mana = std::min(m_battleActorData->Mana + amount, 1.f);
    m_manaAddedEvent();
}

void BattleActor::DeductMana(float amount)
{
    m_battleActorData->Mana = std::max(m_battleActorData->Mana - amount, 0.f);
    m_manaSpentEvent();
}

void BattleActor::SpendMana(int turn)
{
    m_lastSpecialTurn = turn;
    m_battleActorData->Mana = 0;
    m_manaSpentEvent();
}

eActorBuffType BattleActor::GetElementBuff(eElement colour, bool attack)
{
    if (colour < eElement::NUM) return eActorBuffType(int(attack ? AttackRed : DefenceRed) + int(colour));
    Debug::LogErrorFormat("Don't know which color buff to provide for {}", engine::EnumText(colour));
    return Attack;
}

float BattleActor::GetAttackPower(eElement defendColour) const
{
    const ActorBuffs& buffs = Buffs();
    return (1 + buffs.GetBuffFactor(Attack)) * float(m_battleActorData->AttackStat()) * (1 + buffs.GetBuffFactor(InaccurateAttack)) *
           (1 + buffs.GetBuffFactor(GetElementBuff(defendColour, true))) * (1 + buffs.GetBuffFactor(TitanAttack));
}

float BattleActor::GetDefencePower(eElement attackColour) const
{
    const ActorBuffs& buffs = Buffs();
    return (1 + buffs.GetBuffFactor(Defence)) * float(m_battleActorData->DefenceStat()) *
           (1 + buffs.GetBuffFactor(GetElementBuff(attackColour, false)));
}

float BattleActor::Accuracy() const
{
    return Buffs().GetBuffFactor(eActorBuffType::Accuracy) + 1 + Buffs().GetSecondaryBuffFactor(InaccurateAttack);
}

bool BattleActor::TestForMiss() const
{
    const float accuracy = Accuracy();
    return accuracy < 1 && DrawRandom() > accuracy;
}

static bool IsLucky(float chance) { return chance > 0 && DrawRandom() < chance; }
bool BattleActor::TestForDodge() const { return IsLucky(m_battleActorData->DodgeChance()); }
bool BattleActor::TestForCounterDodge() const { return IsLucky(m_battleActorData->DodgeCounterChance()); }

// Death ends all buffs but the one that brings it back.
void BattleActor::OnDamaged(ActorHealth& health, float, eHitType)
{
    m_battleActorData->Health = health.CurrentHealth();
    if (health.IsAlive()) return;
    m_targetHealth = 0; // a heal that was foreseen comes too late
    const int revival = Buffs().GetBuffPower(ResurrectPending);
    Buffs().CancelAllBuffs(*this);
    if (revival > 0) Buffs().ApplyStaticBuff(ResurrectPending, revival);
}

const bool BattleActor::g_described = engine::Describe<BattleActor>("BattleActor").Order(-10);
