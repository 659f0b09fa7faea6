#include "gamedata/ResourceCollection.h"
#include "foundation/serialiser/DictSerialiser.h"
#include <algorithm>
#include <fmt/format.h>

using engine::Value;

static eResourceType ResourceNamed(std::string_view name)
{
    const auto number = engine::EnumTable::Of<eResourceType>().Number(name);
    if (!number || *number == int(eResourceType::NUM)) throw engine::ValueError(fmt::format("\"{}\" is not a resource", name));
    return eResourceType(*number);
}

void ResourceCollection::Serialise(ZT::DictSerialiser& serialiser)
{
    const Value object = serialiser.GetHashtable();
    if (serialiser.IsWriting()) {
        for (const Item& item : m_items) object.Set(engine::EnumText(item.m_resourceType), item.m_amount);
        return;
    }
    m_items.clear();
    for (const auto [name, amount] : object.Entries()) {
        if (!amount.IsNumber()) throw engine::ValueError(fmt::format("The amount of {} is not a number", name));
        SetResource(ResourceNamed(name), amount.ToInt32());
    }
}

void ResourceCollection::CopyNegative(const ResourceCollection& source)
{
    Copy(source);
    for (Item& item : m_items) item.m_amount = -item.m_amount;
}

void ResourceCollection::AddResource(eResourceType type, int amount)
{
    const auto item = std::ranges::find(m_items, type, &Item::m_resourceType);
    if (item == m_items.end())
        SetResource(type, amount);
    else
        item->m_amount += amount;
}

void ResourceCollection::AddResources(const ResourceCollection& other)
{
    for (const Item& item : other.m_items) AddResource(item.m_resourceType, item.m_amount);
}

void ResourceCollection::RemoveResources(const ResourceCollection& other)
{
    for (const Item& item : other.m_items) AddResource(item.m_resourceType, -item.m_amount);
}

bool ResourceCollection::HasResource(eResourceType type) const
{
    return std::ranges::find(m_items, type, &Item::m_resourceType) != m_items.end();
}

int ResourceCollection::GetResourceCost(eResourceType type) const
{
    const auto item = std::ranges::find(m_items, type, &Item::m_resourceType);
    return item == m_items.end() ? 0 : item->m_amount;
}
