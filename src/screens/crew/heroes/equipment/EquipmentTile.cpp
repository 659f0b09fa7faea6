/*
 * Turns equipment into the values that the screens show, and gives them a common order and a list
 * of who wears what. Fill writes one item into a tile, while the names from GetWearers are meant
 * for FillWearer.
 */
#include "screens/crew/heroes/equipment/EquipmentTile.h"
#include "engine/core/Value.h"
#include "foundation/lists/ListExtensions.h"
#include "foundation/text/Localization.h"
#include "player/roster/RosterData.h"

void EquipmentTile::Fill(const engine::Value& tile, const EquipmentData::Item& item)
{
    // Items without a definition take the defaults of an empty one, so the tile still gets its
    // fields.
    const EquipmentParams::ItemDefinition unknown;
    const EquipmentParams::ItemDefinition& definition = item.GetDefinition() ? *item.GetDefinition() : unknown;
    tile.Set("def_id", item.m_defId);
    tile.Set("color", engine::EnumText(definition.m_element));
    tile.Set("level", item.GetLevelString());
    tile.Set("stars", int(definition.m_rarity) + 1);
    tile.Set("power", item.GetPower());
    tile.Set("ascension", item.m_ascension + 1);
    const std::string category = engine::EnumText(definition.m_category);
    tile.Set("category", category);
    tile.Set("effect", ZT::Localization::Format(fmt::format("TEXT_EquipmentEffect_{}", category), int(item.GetEffectStat())));
}

EquipmentData::Items EquipmentTile::GetItemsByRarity()
{
    EquipmentData::Items items = PlayerData::GetHeroEquipment()->GetAllItems();
    // Items without a definition count as -1, below a rarity of 0, and so go to the end.
    ZT::ListExtensions::SortDescending(
        items, [](const EquipmentData::ItemPtr& item) { return item->GetDefinition() ? int(item->GetDefinition()->m_rarity) : -1; });
    return items;
}

std::map<std::string, std::string> EquipmentTile::GetWearers()
{
    std::map<std::string, std::string> wearers;
    // emplace keeps the first hero found for a uid, in roster order.
    for (const RosterData::HeroPtr& hero : PlayerData::GetRoster()->GetHeroes())
        for (const std::string& uid : PlayerData::GetHeroEquipment()->GetSlots(hero->m_id)) wearers.emplace(uid, hero->GetName());
    return wearers;
}

void EquipmentTile::FillWearer(const engine::Value& tile, std::string_view hero)
{
    tile.Set("in_team", !hero.empty());
    tile.Set("team_name", hero);
}
