#include "gamedata/MultiCollection.h"
#include "foundation/serialiser/DictSerialiser.h"
#include <algorithm>

void MultiCollection::Serialise(ZT::DictSerialiser& serialiser)
{
    serialiser.Serialise("resources", m_resourceItems);
    serialiser.Push("equipment");
    const engine::Value equipment = serialiser.GetHashtable();
    if (serialiser.IsWriting()) {
        for (const EquipmentItem& item : m_equipmentItems) equipment.Set(item.m_equipmentType, item.m_amount);
    } else {
        m_equipmentItems.clear();
        for (const auto [id, amount] : equipment.Entries()) m_equipmentItems.push_back({std::string(id), amount.ToInt32()});
    }
    serialiser.Pop();
}

void MultiCollection::AddEquipment(const std::string& id, int amount)
{
    const auto item = std::ranges::find(m_equipmentItems, id, &EquipmentItem::m_equipmentType);
    if (item == m_equipmentItems.end())
        m_equipmentItems.push_back({id, amount});
    else
        item->m_amount += amount;
}

ResourceCollection MultiCollection::GetResourceCollection() const
{
    ResourceCollection merged;
    merged.AddResources(m_resourceItems);
    return merged;
}
