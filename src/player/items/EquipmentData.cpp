/*
 * Keeps the player's pieces of equipment and the uids that each hero wears, and works out what
 * they are worth. A message from the server replaces both lists, though pieces already known keep
 * their record. Bonuses are computed on each call, from slots to pieces to definitions, so nothing
 * needs refreshing after a change. CanAfford and _SpendEquipment share one test of which piece may
 * pay.
 */
#include "player/items/EquipmentData.h"
#include "foundation/serialiser/DictReader.h"
#include "player/roster/RosterData.h"
#include "player/WhoPlays.h"

EquipmentData::EquipmentData() { Handle("setHeroEquipment", &EquipmentData::SetHeroEquipment); }

void EquipmentData::SetHeroEquipment(ZT::DictReader& reader)
{
    Items items;
    std::map<std::string, Uids> slots;
    reader.SerialiseAsDict(
        "items", items, [](const Item& item) { return item.m_id; }, [](Item& item, std::string uid) { item.m_id = std::move(uid); });
    reader.Push("slots");
    const engine::Value heroes = reader.GetHashtable();
    for (const auto [heroUid, uids] : heroes.Entries()) reader.Serialise(heroUid, slots[std::string(heroUid)]);
    reader.Pop();
    // Pieces that are known stay the same records: screens hold them.
    for (ItemPtr& item : items)
        if (const ItemPtr known = GetItem(item->m_id)) {
            *known = *item;
            item = known;
        }
    // GetItem above still searches the old m_items, so the members are replaced only after that
    // loop. A piece that the message leaves out is gone from the list afterwards.
    m_items = std::move(items), m_slots = std::move(slots);
}

EquipmentData::ItemPtr EquipmentData::GetItem(const std::string& uid) const { return FindRow(m_items, &Item::m_id, uid); }

EquipmentData::Uids EquipmentData::GetSlots(const std::string& heroUid) const
{
    const auto found = m_slots.find(heroUid);
    return found != m_slots.end() ? found->second : Uids();
}

float EquipmentData::GetBonus(const RosterHero& hero, EquipmentParams::eCategory category)
{
    // IsInRoster compares the record itself, so a mere copy of the player's hero gains nothing
    // either.
    if (!PlayerData::Instance() || !PlayerData::GetRoster()->IsInRoster(&hero)) return 0;
    const EquipmentData& equipment = *PlayerData::GetHeroEquipment();
    const Uids worn = equipment.GetSlots(hero.m_id);
    float bonus = 0;
    for (const std::string& uid : std::set(worn.begin(), worn.end())) { // nothing counts twice
        const ItemPtr item = equipment.GetItem(uid);
        // A worn uid may name a piece that is gone or has no definition; both add nothing.
        if (item && item->GetDefinition() && item->GetDefinition()->m_category == category) bonus += item->GetEffectStat();
    }
    return bonus;
}

static bool CanPay(const EquipmentData::Item& item, const MultiCollection::EquipmentItem& cost, const EquipmentData::Item* excludedItem)
{
    return item.m_defId == cost.m_equipmentType && (!excludedItem || item.m_id != excludedItem->m_id);
}

bool EquipmentData::CanAfford(const MultiCollection& cost, const Item* excludedItem) const
{
    return std::ranges::all_of(cost.m_equipmentItems, [&](const MultiCollection::EquipmentItem& needed) {
        return std::ranges::count_if(m_items, [&](const ItemPtr& item) { return CanPay(*item, needed, excludedItem); }) >= needed.m_amount;
    });
}

void EquipmentData::RemoveItem(const Item& item)
{
    // Compares addresses, so a copy with the same uid removes nothing.
    std::erase_if(m_items, [&item](const ItemPtr& owned) { return owned.get() == &item; });
}

void EquipmentData::_SpendEquipment(const MultiCollection& cost, const Item* excludedItem)
{
    for (const MultiCollection::EquipmentItem& spent : cost.m_equipmentItems) {
        int left = spent.m_amount;
        // left is counted down last, so only a matching piece lowers it. With an amount of 2 and
        // three matching pieces it goes 2, 1, 0 and one piece stays.
        std::erase_if(m_items, [&](const ItemPtr& item) { return left > 0 && CanPay(*item, spent, excludedItem) && left-- > 0; });
    }
}
