/*
 * Loads the wearable items and finds one by id, or by colour and rarity. Both lookups search the
 * rows that Serialise fills.
 */
#include "gamedata/heroes/EquipmentParams.h"
#include "engine/core/Describe.h"
#include "foundation/serialiser/DictSerialiser.h"

void EquipmentParams::ItemDefinition::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("element", m_element);
    serialiser.Serialise("rarity", m_rarity);
    serialiser.Serialise("category", m_category);
    serialiser.Serialise("stat_min", m_statMin);
    serialiser.Serialise("stat_max", m_statMax);
}

void EquipmentParams::Serialise(ZT::DictSerialiser& serialiser) { serialiser.SerialiseAsDict("items", "id", m_items); }

std::shared_ptr<const EquipmentParams::ItemDefinition> EquipmentParams::GetItemDef(const std::string& id) const
{
    return FindRow(m_items, &ItemDefinition::m_id, id);
}

std::shared_ptr<const EquipmentParams::ItemDefinition> EquipmentParams::GetItemDef(eElement element, eRarity rarity) const
{
    // The category plays no part here: with a Red Common attack item listed before a Red Common
    // defence item, the attack one is returned. If nothing fits, the result is null.
    for (const auto& item : m_items)
        if (item->m_element == element && item->m_rarity == rarity) return item;
    return nullptr;
}

const bool EquipmentParams::g_described = engine::Describe<EquipmentParams>("EquipmentParams");
