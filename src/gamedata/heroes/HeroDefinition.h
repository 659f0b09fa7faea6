#pragma once
// Somebody who can join the crew: a look, a colour, a rarity, a special, and stats that grow with ascensions and levels.
#include "engine/core/Vectors.h"
#include "gamedata/effects/ActorSpecial.h"
#include <string>

class LevelingParams;
struct RarityDefinition;

struct HeroDefinition {
    static constexpr const char* TABLE = "hero/heroes";
    std::string m_id;
    std::string m_vehicleTemplate;
    std::string m_characterTemplate; // of the model; may be empty
    eElement m_element = eElement::Red;
    eRarity m_rarity = eRarity::Common;
    std::string m_prefCarCategory; // cars of this category give the hero all that they have

    // An entry for each ascension
    std::vector<ZT::IntRange> m_powerRangePerAscension, m_attackRangePerAscension, m_defenceRangePerAscension, m_healthRangePerAscension;

    std::string m_specialImage;
    std::vector<ActorSpecial::EffectDefinition> m_specialEffects;
    std::string m_specialVisual;
    std::vector<int> m_specialVisualTargets; // for each visual the effect that it is aimed with
    engine::Vector2 m_heroCardHeroOffset, m_heroCardCombinedOffset;
    std::string m_manaSpeedDescription;
    float m_manaSpeed = 0;        // mana for each tile
    int m_minCampaignMission = 0; // shown in the summon carousel from this campaign level on
    std::string m_summonTypes;    // summons whose tag it contains can give the hero; "trainer" alone is one to be fed
    float m_tileFactor = 0;       // only written

    std::string GetName() const;        // in the player's language
    std::string GetSpecialName() const; // text key
    float GetManaPerTile() const { return m_manaSpeed; }
    int GetMaxSlots() const { return std::max(int(m_rarity) - 1, 1); } // of equipment
    bool IsTrainer() const { return m_summonTypes == "trainer"; }

    // Levels count from 0 in each ascension.
    int GetAttackStat(int ascension, int level) const { return GetStat(m_attackRangePerAscension, ascension, level); }
    int GetDefenceStat(int ascension, int level) const { return GetStat(m_defenceRangePerAscension, ascension, level); }
    int GetHealthStat(int ascension, int level) const { return GetStat(m_healthRangePerAscension, ascension, level); }
    int GetPower(int ascension, int level, int skillLevel) const;
    int GetPower(const LevelingParams& levelingParams, int ascension, int level, int skillLevel) const;
    void GetMaxStats(int& attack, int& defence, int& health) const;
    void Serialise(ZT::DictSerialiser& serialiser);

private:
    int GetStat(const std::vector<ZT::IntRange>& rangePerAscension, int ascension, int level) const; // trainers have none
    int GetPower(const RarityDefinition& rarity, int ascension, int level, int skillLevel) const;
};
