#pragma once
// A hero that somebody owns: a definition, and how far it has grown. All that is shown or fought with follows from these by the tables.
// Levels count from 0 within an ascension. Who has no definition any more has no stats and no power.
#include "gamedata/GameEnums.h"
#include "gamedata/ResourceCollection.h"
#include <memory>
#include <string>
#include <vector>

namespace ZT {
class DictSerialiser;
}
struct HeroDefinition;
class SpecialEffect;
struct RarityDefinition;
class RosterCar;

class RosterHero {
public:
    std::string m_id; // its own, while m_defId tells who it is
    std::string m_defId;
    int m_ascension = 0;
    int m_xp = 0; // within the ascension
    int m_specialSkillLevel = 0;

    virtual ~RosterHero() = default;
    virtual void Serialise(ZT::DictSerialiser& serialiser);

    const std::shared_ptr<const HeroDefinition>& GetDefinition() const; // may be none
    bool CanFight() const;                                              // others only teach
    eRarity GetRarity() const;
    eElement GetElement() const;
    std::string GetName() const; // in the player's language

    // Levels and experience
    static int GetLevelAtXp(eRarity rarity, int ascension, int xp);
    int GetLevelAtXp(int xp) const { return GetLevelAtXp(GetRarity(), m_ascension, xp); }
    int GetLevel() const { return GetLevelAtXp(m_xp); }
    bool GetIsMaxLevelAtXp(int xp) const;
    bool IsMaxLevel() const { return GetIsMaxLevelAtXp(m_xp); }
    int GetXpForLevel(int level, int ascension) const; // from 0
    int GetXpSinceLevelUpAtXp(int xp) const;           // at the top level all that the last one took
    int GetXpSinceLevelUp() const { return GetXpSinceLevelUpAtXp(m_xp); }
    std::string GetLevelString() const;
    bool IsMaxAscension() const;
    bool IsMaxSpecialSkill() const;

    // Stats
    int GetTeamCost(int ascension) const;
    int GetTeamCost() const { return GetTeamCost(m_ascension); }
    int GetAttackStat() const;
    int GetDefenceStat() const;
    int GetHealthStat() const;
    int GetPower() const;
    std::vector<SpecialEffect> GetSpecialEffects() const;
    std::string GetSpecialExplanation() const;

    // Growing
    const ResourceCollection& GetAscensionCost() const;
    bool CanAffordAscend() const;
    int GetCashCostPerFeeder() const;                       // for each hero fed to it
    int GetFeederXpPower(eElement heroElement) const;       // what it gives a hero of that colour
    int GetNumSlotsUnlocked() const;                        // for equipment
    std::string GetAssetBundle(const RosterCar* car) const; // of the car that it drives: its own when there is none

private:
    std::shared_ptr<const RarityDefinition> Rarity() const;
    int GetStat(int (HeroDefinition::*stat)(int, int) const) const;
    mutable std::shared_ptr<const HeroDefinition> m_heroDef;
};
