#pragma once
// A car that somebody owns, with the components in its slots. What it is worth to a hero follows by the tables.
#include "gamedata/GameEnums.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/ResourceCollection.h"
#include <memory>
#include <optional>
#include <string>
#include <vector>

class SpecialEffect;

class RosterCar {
public:
    std::string m_id; // its own, while m_defId tells which car it is
    std::string m_defId;
    int m_level = 0;
    std::vector<eResourceType> m_buffSlots; // installed components; NUM is an empty slot, missing ones are empty too

    RosterCar() = default;
    explicit RosterCar(std::string defId) : m_defId(std::move(defId)) {}
    virtual ~RosterCar() = default;
    virtual void Serialise(ZT::DictSerialiser& serialiser);

    const std::shared_ptr<const CarDefinition>& GetDefinition() const; // may be none
    eRarity GetRarity() const;
    eElement GetElement() const;
    std::string GetName() const;

    float GetLevelDelta(int level) const; // from 0 at the first to 1 at the top level
    float GetLevelDelta() const { return GetLevelDelta(m_level); }
    bool IsMaxLevel() const;
    std::string GetLevelString() const;
    bool IsSlotUnlocked(int slot) const;

    void GetBaseStatsAtLevel(int level, int& attack, int& defence, int& health) const;
    // A hero's stat in this car; its components only help one who likes its category.
    int GetBuffedAttackStat(int attackStat, bool categoryMatches) const;
    int GetBuffedDefenceStat(int defenceStat, bool categoryMatches) const;
    int GetBuffedHealthStat(int healthStat, bool categoryMatches) const;
    float GetBuffFactor(eCarBuffType buffType) const; // of all open slots of that kind
    int GetPowerAtLevel(int level) const;
    int GetPower() const { return GetPowerAtLevel(m_level); }

    std::shared_ptr<const CarParams::ComponentDefinition> GetComponentInSlot(int slot) const; // none when it is empty
    std::optional<ResourceCollection> GetUpgradeCost() const;                                 // none at the top level
    bool CanAffordUpgrade() const;                                                            // also whether the scrapyard can do it
    std::vector<SpecialEffect> GetSpecialEffects(std::string_view heroPreferredCategory) const;
    std::string GetSpecialExplanation() const;
    std::string GetSpecialExplanation(const HeroDefinition& heroDef) const;

    void _LevelUp(); // the components that it cost are in their slot then
    void _InstallComponent(int slotIndex, eResourceType componentId);

private:
    std::shared_ptr<const CarLevelDefinition> Levels() const;
    int GetBuffedStat(int CarDefinition::* min, int CarDefinition::* max, eCarBuffType buff, int heroStat, bool categoryMatches) const;
    mutable std::shared_ptr<const CarDefinition> m_carDef;
};
