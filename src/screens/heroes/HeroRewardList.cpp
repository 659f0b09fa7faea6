// Heroes and cars that were won, by their ids in the tables, in a row of rewards below it.
#include "engine/core/Describe.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/heroes/HeroParams.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include "ui/lists/UIResourceGridPopulator.h"

using engine::Value;

class HeroRewardList : public ZT::UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        const Value items = Value::NewList();
        if (value.IsList())
            for (const Value& id : value.Items())
                if (const Value item = Describe(id.ToText()); !item.IsNull()) items.Add(item);
        GetBelow<ZT::UIResourceGridPopulator>(true)->Populate(items);
    }
    static Value Describe(const std::string& id)
    {
        const auto describe = [&id](const char* kind, const std::string& image, const auto& definition) {
            return Value::NewObject({{"def_id", id},
                                     {"item_type", kind},
                                     {"stars", int(definition.m_rarity) + 1},
                                     {"color", definition.m_element},
                                     {"image", image}});
        };
        if (const auto car = CarParams::Instance()->GetCarDef(id)) return describe("car", car->m_vehicleTemplate, *car);
        if (const auto hero = HeroParams::Instance()->GetHeroDef(id)) return describe("hero", id, *hero);
        return {};
    }
    static const bool g_described;
};
const bool HeroRewardList::g_described = engine::Describe<HeroRewardList>("HeroRewardList");
