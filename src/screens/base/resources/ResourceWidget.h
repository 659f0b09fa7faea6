#pragma once
// Shows a resource, an amount of it and what the tables tell of it through the dictionary on its object.
#include "engine/core/Component.h"
#include "gamedata/ResourceCollection.h"

namespace engine {
class Value;
}
namespace ZT {
class Variables;
}

class ResourceWidget : public engine::Component {
public:
    static bool SetResourceData(ZT::Variables& dd, eResourceType resource); // false for none
    static engine::Value ListOf(const ResourceCollection& collection);      // {"type", "count"} of each, for a list
    void Populate(eResourceType type, int num);
    void Populate(const ResourceCollection::Item& item) { Populate(item.m_resourceType, item.m_amount); }
    void Populate(const ResourceCollection& collection); // its own type's amount
    void Populate(const engine::Value& amounts);         // likewise, by the names of types

private:
    eResourceType m_type = eResourceType::NUM;
    static const bool g_described;
};
