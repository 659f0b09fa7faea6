#pragma once
// A cost that also takes pieces of equipment. JSON holds it as {"resources": {"cash": 500}, "equipment": {"helmet_red": 2}}.
#include "gamedata/ResourceCollection.h"
#include <string>

class MultiCollection {
public:
    struct EquipmentItem {
        std::string m_equipmentType; // id of its definition
        int m_amount = 0;
    };
    ResourceCollection m_resourceItems;
    std::vector<EquipmentItem> m_equipmentItems;

    void Serialise(ZT::DictSerialiser& serialiser);
    void SetResource(eResourceType type, int amount) { m_resourceItems.SetResource(type, amount); }
    void AddResource(eResourceType type, int amount) { m_resourceItems.AddResource(type, amount); }
    void AddResources(const ResourceCollection& resources) { m_resourceItems.AddResources(resources); }
    void AddEquipment(const std::string& id, int amount);
    bool HasResource(eResourceType type) const { return m_resourceItems.HasResource(type); }
    int GetResourceCost(eResourceType type) const { return m_resourceItems.GetResourceCost(type); }
    ResourceCollection GetResourceCollection() const; // with one item for each kind
};
