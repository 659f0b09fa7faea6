#pragma once
// Who fights, and with what: the record behind every actor of a battle. M3PlayerTeam::BattleActorData. What it changes in a battle is its own:
// tables and the player's roster stay as they are.
#include "battle/actors/ActorBuffs.h"
#include "battle/rules/DelayedEffects.h"
#include "gamedata/GameEnums.h"
#include "gamedata/missions/AttackVisualsParams.h"
#include "gamedata/missions/EnemyDefinition.h"
#include "gamedata/missions/Mission.h"
#include <memory>
#include <string>
#include <vector>

struct HeroDefinition;
class RosterCar;
class RosterHero;

// One visual of a special, and whom it is aimed at.
struct SpecialVisual {
    eSpecialTarget m_target{};
    AttackVisualsParams::VisualDefinition m_visualDef;
};

class BattleActorData {
public:
    using eVisualType = eActorVisual;

    const eVisualType VisualType;
    ActorBuffs Buffs;
    float MaxArmor = 0;
    std::string Name;
    float ManaPerTile = 0;
    std::string SpecialName; // text key
    std::vector<::SpecialVisual> SpecialVisuals;
    float Health = 0, Mana = 0, Armor = 0; // mana from 0 to 1

    explicit BattleActorData(eVisualType visualType) : VisualType(visualType) {}
    virtual ~BattleActorData() = default;

    virtual int HealthStat() const = 0;
    virtual int AttackStat() const = 0;
    virtual int DefenceStat() const = 0;
    virtual int VisualAttackStat() const { return AttackStat(); }
    virtual int VisualDefenceStat() const { return DefenceStat(); }
    virtual int TotalPower() const = 0;
    virtual eElement Element() const = 0;
    virtual std::string GetTemplate(bool isVehicle) const = 0; // in "Actors/"
    virtual const std::string& GetDefId() const = 0;           // of the hero or enemy in its table

    eElement Color() const; // its element, unless a buff changed it
    float HealScale() const;
    float ManaScale() const;
    float DodgeChance() const;
    float DodgeCounterChance() const { return m_dodgeCounterChance; } // to dodge what strikes back
    const SpecialEffects& GetSpecialEffects() const { return m_cachedEffects; }
    std::string SpecialExplanation() const;

    // What the side that it fights on doesn't cast is left out.
    void InitSpecial(const std::string& specialName, const std::vector<ActorSpecial::Effect>& specialEffects, const std::string& visualId,
                     const std::vector<int>& targetIndices);

protected:
    float m_healScale = 1, m_manaScale = 1, m_dodgeChance = 0, m_dodgeCounterChance = 0;
    ::SpecialEffects m_cachedEffects;

private:
    ActorSpecial::eSpecialTarget FindTarget(bool isOffensive) const;
};

// M3PlayerTeam::HeroData
class BattleHeroData : public BattleActorData {
public:
    const std::shared_ptr<RosterHero> Hero;
    const std::shared_ptr<const HeroDefinition> HeroDef; // as whom he set out, whatever the server tells of him meanwhile
    const std::shared_ptr<RosterCar> Car;                // may be none

    BattleHeroData(std::shared_ptr<RosterHero> hero, std::shared_ptr<RosterCar> car, eVisualType visualType, float attackMultiplier,
                   float defenceMultiplier);
    void OverrideHealthStat(int maxHealth) { m_healthStat = maxHealth; }

    int HealthStat() const override { return m_healthStat; }
    int AttackStat() const override { return m_attackStat; }
    int DefenceStat() const override { return m_defenceStat; }
    int VisualAttackStat() const override { return m_visualAttackStat; }
    int VisualDefenceStat() const override { return m_visualDefenceStat; }
    int TotalPower() const override { return m_totalPower; }
    eElement Element() const override;
    std::string GetTemplate(bool) const override { return "GunAttackCar"; }
    const std::string& GetDefId() const override;

private:
    int m_attackStat = 0, m_visualAttackStat = 0, m_defenceStat = 0, m_visualDefenceStat = 0, m_healthStat = 0, m_totalPower = 0;
};

// M3PlayerTeam::EnemyData
class BattleEnemyData : public BattleActorData {
public:
    const MissionEnemy Enemy;
    const std::shared_ptr<const EnemyDefinition> EnemyDef;

    BattleEnemyData(const MissionEnemy& enemy, bool isVehicle);

    int HealthStat() const override { return Enemy.m_health; }
    int AttackStat() const override { return Enemy.m_attack; }
    int DefenceStat() const override { return Enemy.m_defence; }
    int TotalPower() const override { return m_totalPower; }
    eElement Element() const override { return EnemyDef->m_element; }
    std::string GetTemplate(bool isVehicle) const override
    {
        return isVehicle ? EnemyDef->m_vehicleTemplate : EnemyDef->m_characterTemplate;
    }
    const std::string& GetDefId() const override { return EnemyDef->m_id; }

private:
    int m_totalPower = 0;
};
