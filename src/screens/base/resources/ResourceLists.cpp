// Listeners that show what something costs or brings as a list of items.
#include "engine/core/Describe.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/EquipmentParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "gamedata/MultiCollection.h"
#include "player/PlayerResources.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/lists/UIResourceGridPopulator.h"

using engine::Describe, engine::Ref, engine::Value;

static Value DescribeHeroOrCar(const std::string& id) // by its id in the tables; null when it is neither
{
    const auto describe = [&id](const char* kind, const std::string& image, const auto& definition) {
        return Value::NewObject({{"item_type", kind},
                                 {"def_id", id},
                                 {"image", image},
                                 {"color", definition.m_element},
                                 {"stars", int(definition.m_rarity) + 1}});
    };
    if (const auto car = CarParams::Instance()->GetCarDef(id)) return describe("car", car->m_vehicleTemplate, *car);
    if (const auto hero = HeroParams::Instance()->GetHeroDef(id)) return describe("hero", id, *hero);
    return {};
}

class ResourceCostList : public ZT::UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        if (value.IsList()) GetBelow<ZT::UIGridPopulator>(true)->Populate(value);
    }
    static const bool g_described;
};
const bool ResourceCostList::g_described = Describe<ResourceCostList>("ResourceCostList");

// Each entry has an "item_type", by which the populator chooses its template.
class ResourceRewardList : public ZT::UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        const Value entries = Value::NewList();
        if (value.IsObject())
            AddRaw(entries, value);
        else if (const auto resources = value.Kind() == engine::eKind::Record ? value.AsRecord<const ResourceCollection>() : nullptr)
            AddResources(entries, *resources, m_isCost);
        else if (const auto all = value.Kind() == engine::eKind::Record ? value.AsRecord<const MultiCollection>() : nullptr)
            AddAll(entries, *all);
        else
            return;
        GetBelow<ZT::UIResourceGridPopulator>(true)->Populate(entries);
    }

    static void AddResources(const Value& entries, const ResourceCollection& resources, bool isCost)
    {
        for (const ResourceCollection::Item& item : resources.m_items) {
            const Value entry =
                Value::NewObject({{"item_type", "resource"}, {"type", engine::EnumText(item.m_resourceType)}, {"count", item.m_amount}});
            if (isCost) entry.Set("can_afford", PlayerData::GetResources()->CanAfford(item));
            entries.Add(entry);
        }
    }

    static void AddAll(const Value& entries, const MultiCollection& all)
    {
        AddResources(entries, all.m_resourceItems, false);
        for (const MultiCollection::EquipmentItem& item : all.m_equipmentItems)
            entries.Add(Value::NewObject({{"item_type", "equipment"}, {"type", item.m_equipmentType}, {"count", item.m_amount}}));
    }

    // As the server sends it: amounts by the names of resources, heroes, cars and equipment.
    static void AddRaw(const Value& entries, const Value& reward)
    {
        for (const auto [key, amount] : reward.Entries()) {
            const std::string id(key);
            if (engine::EnumTable::Of<eResourceType>().Number(id)) {
                entries.Add(Value::NewObject({{"item_type", "resource"}, {"type", id}, {"count", amount}}));
            } else if (const Value item = DescribeHeroOrCar(id); !item.IsNull()) {
                for (int i = 0; i < amount.ToInt32(); ++i) entries.Add(item.Copy());
            } else if (EquipmentParams::Instance()->GetItemDef(id)) {
                entries.Add(Value::NewObject({{"item_type", "equipment"}, {"type", id}, {"count", amount}}));
            } else if (id == "vip") {
                entries.Add(Value::NewObject({{"item_type", "vip"}, {"type", id}, {"count", amount}}));
            }
        }
    }
    bool m_isCost = false;
    static const bool g_described;
};
const bool ResourceRewardList::g_described = Describe<ResourceRewardList>("ResourceRewardList").Set<&ResourceRewardList::m_isCost>("cost");

// Heroes and cars, by their ids in the tables.
class HeroRewardList : public ZT::UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        const Value items = Value::NewList();
        if (value.IsList())
            for (const Value& id : value.Items())
                if (const Value item = DescribeHeroOrCar(id.ToText()); !item.IsNull()) items.Add(item);
        GetBelow<ZT::UIResourceGridPopulator>(true)->Populate(items);
    }
    static const bool g_described;
};
const bool HeroRewardList::g_described = Describe<HeroRewardList>("HeroRewardList");
