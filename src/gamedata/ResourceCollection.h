#pragma once
// A cost or a reward: amounts of resources, in order. JSON holds it as {"cash": 500, "metal": 120}.
#include "gamedata/GameEnums.h"
#include <vector>

namespace ZT {
class DictSerialiser;
}

class ResourceCollection {
public:
    struct Item {
        eResourceType m_resourceType = eResourceType::NUM;
        int m_amount = 0;
    };
    std::vector<Item> m_items; // may hold two of a kind; the first one counts

    void Serialise(ZT::DictSerialiser& serialiser); // throws at what is no resource or no number
    void Copy(const ResourceCollection& source) { m_items = source.m_items; }
    void CopyNegative(const ResourceCollection& source);
    void Clear() { m_items.clear(); }

    void SetResource(eResourceType type, int amount) { m_items.push_back({type, amount}); } // always a new item
    void AddResource(eResourceType type, int amount);                                       // to the one that is there
    void AddResources(const ResourceCollection& other);
    void RemoveResources(const ResourceCollection& other); // amounts may go below 0, items stay
    bool HasResource(eResourceType type) const;
    int GetResourceCost(eResourceType type) const;
};
