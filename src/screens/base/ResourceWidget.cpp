/*
 * Writes a resource's type, name key and owned amount into a data dictionary. SetResourceData is
 * static and serves other screens' dictionaries too, while the Populate methods add a count in the
 * component's own.
 */
#include "screens/base/ResourceWidget.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"
#include "player/PlayerData.h"
#include "player/PlayerResources.h"
#include "ui/dd/UIDataDictionary.h"

bool ResourceWidget::SetResourceData(ZT::UIDataDictionary& dd, eResourceType resource)
{
    // NUM and above are no resources; nothing has been written yet at this point.
    if (resource >= eResourceType::NUM) return false;
    const std::string name = engine::EnumText(resource);
    dd.SetVariable("type", name);
    // Without a player "num_owned" isn't written and keeps what it held.
    if (PlayerData::Instance()) dd.SetVariable("num_owned", PlayerData::GetResources()->GetResource(resource));
    dd.SetVariable("name", "TEXT_ResourceName_" + name);
    return true;
}

void ResourceWidget::Populate(eResourceType type, int num)
{
    ZT::UIDataDictionary& dd = *Get<ZT::UIDataDictionary>();
    dd.SetVariable("count", num);
    SetResourceData(dd, type);
}

void ResourceWidget::Populate(const ResourceCollection& collection)
{
    Debug::LogError("Resource Widget being used for collection", this);
    // The error doesn't stop it: the amount for m_type is still shown.
    Populate(m_type, collection.GetResourceCost(m_type));
}

void ResourceWidget::Populate(const engine::Value& amounts)
{
    Debug::LogError("Resource Widget being used for dictionary", this);
    Populate(m_type, amounts[engine::EnumText(m_type)].ToInt32());
}

const bool ResourceWidget::g_described =
    engine::Describe<ResourceWidget>("ResourceWidget").Set<&ResourceWidget::m_type>("type").Requires<ZT::UIDataDictionary>();
