#include "screens/base/resources/ResourceWidget.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "foundation/text/Localization.h"
#include "gamedata/base/ResourceParams.h"
#include "gamedata/heroes/CarParams.h"
#include "gamedata/missions/BattleItemParams.h"
#include "player/PlayerResources.h"
#include "player/WhoPlays.h"
#include "ui/dd/UIDataDictionaryListener.h"
#include "ui/dd/Variables.h"

struct Description {
    int m_stars = 0;
    std::string m_element = "None";
    std::string m_location, m_usage; // texts, or their keys
};

static std::string TextIfThere(const std::string& key) { return ZT::Localization::Exists(key) ? ZT::Localization::Get(key) : ""; }

// The first table that knows the resource describes it.
static Description Describe(eResourceType resource)
{
    const std::string name = engine::EnumText(resource);
    const ResourceParams& resources = *ResourceParams::Instance();
    if (const auto item = resources.GetItemDef(resource)) {
        const bool hasColour = item->m_element <= eElement::Yellow;
        return {item->m_stars, hasColour ? engine::EnumText(item->m_element) : "None", item->GetLocationDesc(), item->GetUsageDesc()};
    }
    if (const auto item = FindRow(BattleItemParams::Instance()->m_items, &BattleItemParams::BattleItemDefinition::m_id, resource))
        return {int(item->m_rarity) + 1, "None", "TEXT_ResourceLoc_TechLab", "TEXT_ResourceDesc_" + name};
    if (const auto item = FindRow(resources.m_generalItems, &ResourceParams::GeneralItemDefinition::m_id, resource))
        return {item->m_stars, "None", item->m_locationDesc, "TEXT_ResourceDesc_" + name};
    if (const auto part = CarParams::Instance()->GetCarComponentDef(resource))
        return {int(part->m_rarity) + 1, "None", part->m_locationDescription, part->m_usageDescription};
    return {0, "None", TextIfThere("TEXT_ResourceLoc_" + name), TextIfThere("TEXT_ResourceDesc_" + name)};
}

bool ResourceWidget::SetResourceData(ZT::Variables& dd, eResourceType resource)
{
    if (resource >= eResourceType::NUM) return false;
    const std::string name = engine::EnumText(resource);
    dd.SetVariable("type", name);
    if (PlayerData::Instance()) dd.SetVariable("num_owned", PlayerData::GetResources()->GetResource(resource));
    dd.SetVariable("name", "TEXT_ResourceName_" + name);
    const Description description = Describe(resource);
    dd.SetVariable("stars", description.m_stars);
    dd.SetVariable("element", description.m_element);
    dd.SetVariable("location", description.m_location);
    dd.SetVariable("usage", description.m_usage);
    return true;
}

engine::Value ResourceWidget::ListOf(const ResourceCollection& collection)
{
    const engine::Value list = engine::Value::NewList();
    for (const auto& [type, amount] : collection.m_items)
        list.Add(engine::Value::NewObject({{"type", engine::EnumText(type)}, {"count", amount}}));
    return list;
}

void ResourceWidget::Populate(eResourceType type, int num)
{
    ZT::Variables& dd = *Get<ZT::Variables>();
    dd.SetVariable("count", num);
    SetResourceData(dd, type);
}

void ResourceWidget::Populate(const ResourceCollection& collection)
{
    Debug::LogError("Resource Widget being used for collection", this);
    Populate(m_type, collection.GetResourceCost(m_type));
}

void ResourceWidget::Populate(const engine::Value& amounts)
{
    Debug::LogError("Resource Widget being used for dictionary", this);
    Populate(m_type, amounts[engine::EnumText(m_type)].ToInt32());
}

const bool ResourceWidget::g_described =
    engine::Describe<ResourceWidget>("ResourceWidget").Set<&ResourceWidget::m_type>("type").Requires<ZT::Variables>();

class DD_PopulateResourceWidget : public ZT::UIDataDictionaryListener {
    void OnVariableUpdated(const engine::Value& value) override
    {
        ResourceWidget& widget = *Get<ResourceWidget>();
        if (value.IsObject()) return widget.Populate(value);
        if (value.Kind() != engine::eKind::Record) return;
        if (const auto collection = value.AsRecord<const ResourceCollection>())
            widget.Populate(*collection);
        else if (const auto item = value.AsRecord<const ResourceCollection::Item>())
            widget.Populate(*item);
    }
    static const bool g_described;
};
const bool DD_PopulateResourceWidget::g_described = engine::Describe<DD_PopulateResourceWidget>("DD_PopulateResourceWidget");
