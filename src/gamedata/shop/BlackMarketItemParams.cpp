#include "gamedata/shop/BlackMarketItemParams.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "foundation/serialiser/DictSerialiser.h"
#include <algorithm>

using ZT::DictSerialiser;

void BlackMarketItemParams::ItemDefinition::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("group", m_group);
    serialiser.Serialise("level", m_minPlayerLevel);
    serialiser.Serialise("category", m_category);
    serialiser.Serialise("stock", m_stock);
    serialiser.Serialise("item", m_item);
    serialiser.Serialise("cost", m_cost);
    ID = fmt::format("{}:{}", m_group, m_minPlayerLevel);
}

void BlackMarketItemParams::SlotDefinition::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_slotId);
    serialiser.Serialise("score", m_sortingScore);
    serialiser.Serialise("level", m_playerLevel);
    serialiser.Serialise("vip", m_isVIP);
}

void BlackMarketItemParams::EventDefinition::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("id", m_id);
    serialiser.Serialise("theme", m_theme);
    serialiser.Serialise("name", m_name);
    serialiser.Serialise("message", m_message);
}

void BlackMarketItemParams::Serialise(DictSerialiser& serialiser)
{
    serialiser.Serialise("refresh_gems", m_refreshGems);
    serialiser.SerialiseAsDict("slot_definitions", "id", m_slotDefinitions);
    serialiser.SerialiseAsDict("event_definitions", "id", m_eventDefinitions);
    serialiser.Push("items");
    if (serialiser.IsReading())
        ReadItems(serialiser);
    else
        WriteItems(serialiser);
    serialiser.Pop();
}

// The list holds all groups one after the other.
void BlackMarketItemParams::ReadItems(DictSerialiser& groups)
{
    m_itemDefinitions.clear();
    const engine::Value all = groups.GetHashtable();
    for (const auto [group, list] : all.Entries()) {
        Rows<ItemDefinition> items;
        groups.Serialise(group, items);
        m_itemDefinitions.insert(m_itemDefinitions.end(), items.begin(), items.end());
    }
}

void BlackMarketItemParams::WriteItems(DictSerialiser& groups) const
{
    for (const auto& first : m_itemDefinitions) {
        if (groups.GetHashtable().Contains(first->m_group)) continue;
        Rows<ItemDefinition> items;
        std::ranges::copy_if(m_itemDefinitions, std::back_inserter(items), [&](auto& item) { return item->m_group == first->m_group; });
        std::ranges::stable_sort(items, std::greater(), [](auto& item) { return item->m_minPlayerLevel; });
        groups.Serialise(first->m_group, items);
    }
}

std::shared_ptr<const BlackMarketItemParams::ItemDefinition> BlackMarketItemParams::GetItemDefinition(const std::string& id) const
{
    return FindRow(m_itemDefinitions, &ItemDefinition::ID, id);
}

std::shared_ptr<const BlackMarketItemParams::SlotDefinition> BlackMarketItemParams::GetSlotDefinition(const std::string& slotId) const
{
    return FindRow(m_slotDefinitions, &SlotDefinition::m_slotId, slotId);
}

std::shared_ptr<const BlackMarketItemParams::EventDefinition> BlackMarketItemParams::GetEventDefinition(const std::string& id) const
{
    return FindRow(m_eventDefinitions, &EventDefinition::m_id, id);
}

bool BlackMarketItemParams::HasDefinitions(const std::string& itemId, const std::string& slotId) const
{
    return GetItemDefinition(itemId) && GetSlotDefinition(slotId);
}

int BlackMarketItemParams::GetSlotSortingScore(const std::string& slotId) const
{
    if (const auto slot = GetSlotDefinition(slotId)) return slot->m_sortingScore;
    Debug::LogErrorFormat("Failed to find slot definition {}", slotId);
    return 0;
}

const bool BlackMarketItemParams::g_described = engine::Describe<BlackMarketItemParams>("BlackMarketItemParams");
