#pragma once
// A car that heroes ride: stats of its own, and slots whose components help a hero who likes its category.
#include "gamedata/AssetKeys.h"
#include "gamedata/GameEnums.h"
#include <string>
#include <vector>

namespace ZT {
class DictSerialiser;
}

// What a slot improves.
NAMED_ENUM(eCarBuffType, Attack, Defence, Health, Mana, Healing, Dodge, DodgeCounterAttack, SpecialEffect)

struct BuffSlotDefinition;

struct CarDefinition {
    static constexpr const char* TABLE = "cars/cars";
    std::string m_id;
    std::string m_vehicleTemplate; // in "Actors/HeroVehicles/", and the car's picture
    eElement m_element = eElement::Red;
    eRarity m_rarity = eRarity::Common;
    std::string m_category, m_manufacturer, m_niceName;

    // At the first and at the top level
    int m_attackStatScaleMin = 0, m_attackStatScaleMax = 0;
    int m_defenceStatScaleMin = 0, m_defenceStatScaleMax = 0;
    int m_healthStatScaleMin = 0, m_healthStatScaleMax = 0;
    int m_powerMin = 0, m_powerMax = 0;

    std::vector<BuffSlotDefinition> m_buffSlots;
    std::string m_salvageLootDef;
    std::vector<eResourceType> m_potentialLoot; // of salvaging it

    std::string GetName() const; // in the player's language
    void GetMaxStats(int& attack, int& defence, int& health) const;
    int GetComponentsRequired(int slotIndex) const;
    void GetRequiredAssetBundles(AssetKeys& keys) const;
    void Serialise(ZT::DictSerialiser& serialiser);
};
