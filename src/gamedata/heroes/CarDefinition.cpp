#include "gamedata/heroes/CarDefinition.h"
#include "foundation/serialiser/DictSerialiser.h"
#include "foundation/text/Localization.h"
#include "gamedata/heroes/BuffSlotDefinition.h"

using ZT::Localization;

std::string BuffSlotDefinition::GetSpecialDescription() const
{
    return ActorSpecial::GetSpecialExplanation({&m_specialEffect, 1}, Localization::Get("TEXT_TheDriver"), false);
}

int CarDefinition::GetComponentsRequired(int slotIndex) const { return m_buffSlots.at(slotIndex).m_numComsRequired; }

void BuffSlotDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("com_id", m_componentId);
    serialiser.Serialise("buff_type", m_buffType);
    serialiser.Serialise("num_coms", m_numComsRequired);
    serialiser.Serialise("amount", m_statScale);
    serialiser.Serialise("power", m_power);
    if (m_buffType != eCarBuffType::SpecialEffect) return;
    serialiser.Serialise("special", [this](ZT::DictSerialiser& special) {
        m_specialEffect.Serialise(special);
        special.Serialise("chance", m_chance);
    });
    if (serialiser.IsReading()) m_specialEffect.ActivationChance = m_chance;
}

std::string CarDefinition::GetName() const { return Localization::Get("TEXT_CarName_" + m_id); }

void CarDefinition::GetMaxStats(int& attack, int& defence, int& health) const
{
    attack = m_attackStatScaleMax;
    defence = m_defenceStatScaleMax;
    health = m_healthStatScaleMax;
}

void CarDefinition::GetRequiredAssetBundles(AssetKeys& keys) const { keys.insert(ActorKey("HeroVehicles/" + m_vehicleTemplate)); }

void CarDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("vehicle_prefab", m_vehicleTemplate);
    serialiser.Serialise("element", m_element);
    serialiser.Serialise("rarity", m_rarity);
    serialiser.Serialise("category", m_category);
    serialiser.Serialise("manufacturer", m_manufacturer);
    serialiser.Serialise("nice_name", m_niceName);
    serialiser.Serialise("attack_min", m_attackStatScaleMin);
    serialiser.Serialise("attack_max", m_attackStatScaleMax);
    serialiser.Serialise("defence_min", m_defenceStatScaleMin);
    serialiser.Serialise("defence_max", m_defenceStatScaleMax);
    serialiser.Serialise("health_min", m_healthStatScaleMin);
    serialiser.Serialise("health_max", m_healthStatScaleMax);
    serialiser.Serialise("power_min", m_powerMin);
    serialiser.Serialise("power_max", m_powerMax);
    serialiser.Serialise("slots", m_buffSlots);
    serialiser.Serialise("salvage_loot", m_salvageLootDef);
    serialiser.Serialise("potential_loot", m_potentialLoot);
}
