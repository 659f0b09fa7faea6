#include "battle/actors/BattleActorData.h"
#include "battle/board/Cell.h"
#include "foundation/Debug.h"
#include "gamedata/effects/SpecialKinds.h"
#include "gamedata/heroes/CarDefinition.h"
#include "gamedata/heroes/HeroDefinition.h"
#include "gamedata/missions/EnemyParams.h"
#include "player/items/EquipmentData.h"
#include "player/roster/RosterCar.h"
#include "player/roster/RosterHero.h"

using eModifier = ActorSpecial::eSpecialModifier;
using enum eActorBuffType;

eElement BattleActorData::Color() const { return Buffs.HasBuff(ChangeColour) ? Cell::GetStrongToAttack(Element()) : Element(); }
float BattleActorData::HealScale() const { return m_healScale + Buffs.GetBuffFactor(Healing); }
float BattleActorData::ManaScale() const { return m_manaScale + Buffs.GetBuffFactor(eActorBuffType::Mana); }
float BattleActorData::DodgeChance() const { return m_dodgeChance + Buffs.GetBuffFactor(Dodge); }

std::string BattleActorData::SpecialExplanation() const
{
    std::vector<ActorSpecial::Effect> effects;
    for (const auto& effect : m_cachedEffects) effects.push_back(*effect);
    return ActorSpecial::GetSpecialExplanation(effects, Name, true);
}

void BattleActorData::InitSpecial(const std::string& specialName, const std::vector<ActorSpecial::Effect>& specialEffects,
                                  const std::string& visualId, const std::vector<int>& targetIndices)
{
    SpecialName = specialName;
    SpecialVisuals.clear();
    m_cachedEffects.clear();
    const bool attacks = VisualType == eActorVisual::HERO_CARD;
    const eModifier otherSides = attacks ? eModifier::OnlyCastAsDefender : eModifier::OnlyCastAsAttacker;
    const eModifier ownSides = attacks ? eModifier::OnlyCastAsAttacker : eModifier::OnlyCastAsDefender;
    for (const ActorSpecial::Effect& original : specialEffects) {
        if (original.HasModifier(otherSides)) continue;
        const auto effect = m_cachedEffects.emplace_back(std::make_shared<ActorSpecial::Effect>(original));
        std::erase_if(effect->m_specialModifiers, [&](const auto& modifier) { return modifier.m_modifier == ownSides; });
    }
    if (m_cachedEffects.empty() || visualId.empty()) return;
    const auto definition = AttackVisualsParams::Instance()->FindDefinition(visualId);
    if (!definition) {
        Debug::LogErrorFormat("Unable to find visual {}", visualId);
        return;
    }
    for (size_t i = 0; i < definition->m_visuals.size(); ++i) {
        const AttackVisualsParams::VisualDefinition& visual = definition->m_visuals[i];
        const size_t index = i < targetIndices.size() ? size_t(targetIndices[i]) : 0;
        const auto& effect = m_cachedEffects[index < m_cachedEffects.size() ? index : 0]; // one may have been left out
        SpecialVisuals.push_back({targetIndices.empty() ? FindTarget(visual.m_isOffensive) : effect->m_target, visual});
    }
}

// Of the first effect on that side.
ActorSpecial::eSpecialTarget BattleActorData::FindTarget(bool isOffensive) const
{
    for (const auto& effect : m_cachedEffects)
        if (ActorSpecial::TargetsAllies(effect->m_target) != isOffensive) return effect->m_target;
    return {};
}

BattleHeroData::BattleHeroData(std::shared_ptr<RosterHero> hero, std::shared_ptr<RosterCar> car, eVisualType visualType,
                               float attackMultiplier, float defenceMultiplier)
    : BattleActorData(visualType), Hero(std::move(hero)), HeroDef(Hero->GetDefinition()), Car(std::move(car))
{
    const HeroDefinition& definition = *HeroDef;
    const auto worn = [this](EquipmentParams::eCategory category) { return EquipmentData::GetBonus(*Hero, category); };
    m_visualAttackStat = Hero->GetAttackStat() + int(worn(EquipmentParams::eCategory::Attack));
    m_visualDefenceStat = Hero->GetDefenceStat() + int(worn(EquipmentParams::eCategory::Defence));
    m_healthStat = Hero->GetHealthStat() + int(worn(EquipmentParams::eCategory::Health));
    m_healScale += worn(EquipmentParams::eCategory::HealBoost) / 100;
    m_manaScale += worn(EquipmentParams::eCategory::ManaBoost) / 100;
    m_totalPower = Hero->GetPower();
    if (Car && Car->GetDefinition()) {
        const bool isLiked = Car->GetDefinition()->m_category == definition.m_prefCarCategory;
        m_visualAttackStat = Car->GetBuffedAttackStat(m_visualAttackStat, isLiked);
        m_visualDefenceStat = Car->GetBuffedDefenceStat(m_visualDefenceStat, isLiked);
        m_healthStat = Car->GetBuffedHealthStat(m_healthStat, isLiked);
        m_totalPower += Car->GetPower();
        if (isLiked) {
            m_healScale += Car->GetBuffFactor(eCarBuffType::Healing);
            m_manaScale += Car->GetBuffFactor(eCarBuffType::Mana);
            m_dodgeChance = Car->GetBuffFactor(eCarBuffType::Dodge);
            m_dodgeCounterChance = Car->GetBuffFactor(eCarBuffType::DodgeCounterAttack);
        }
    }
    m_attackStat = int(std::nearbyint(float(m_visualAttackStat) * attackMultiplier));
    m_defenceStat = int(std::nearbyint(float(m_visualDefenceStat) * defenceMultiplier));
    Health = float(m_healthStat);
    Name = Hero->GetName();
    auto effects = Hero->GetSpecialEffects();
    if (Car) std::ranges::copy(Car->GetSpecialEffects(definition.m_prefCarCategory), std::back_inserter(effects));
    InitSpecial(definition.GetSpecialName(), effects, definition.m_specialVisual, definition.m_specialVisualTargets);
    ManaPerTile = definition.m_manaSpeed;
}

eElement BattleHeroData::Element() const { return HeroDef->m_element; }
const std::string& BattleHeroData::GetDefId() const { return HeroDef->m_id; }

BattleEnemyData::BattleEnemyData(const MissionEnemy& enemy, bool isVehicle)
    : BattleActorData(isVehicle ? eActorVisual::ENEMY_VEHICLE : eActorVisual::ENEMY_CHARACTER), Enemy(enemy),
      EnemyDef(EnemyParams::Instance()->FindEnemyDefinition(enemy.m_id))
{
    if (!EnemyDef) throw std::out_of_range("no enemy is called " + enemy.m_id);
    Health = float(enemy.m_currentHealth == -1 ? enemy.m_health : std::min(enemy.m_health, enemy.m_currentHealth));
    Name = EnemyDef->GetName();
    m_totalPower = enemy.m_attack + enemy.m_defence + enemy.m_health;
    InitSpecial(EnemyDef->m_specialName, EnemyDef->m_specials, EnemyDef->m_specialVisual, {});
    ManaPerTile = EnemyDef->m_manaSpeed;
}
