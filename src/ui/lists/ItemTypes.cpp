/*
 * Keeps a pool of copies for each kind of item. A type's name leads through Find to its GridItem,
 * and Take then gives a copy that is inactive or makes one. Being inactive is what marks a copy as
 * free here, so the caller has to activate what it took before it takes the next.
 */
#include "ui/lists/ItemTypes.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"

namespace ZT {

using engine::SceneObject, engine::World;

GetTemplateIdDelegate ItemTypes::ByVariable() const
{
    // The name is copied into the function, which may therefore outlive this object.
    return [name = m_typeVariableName](const engine::Value& data) { return data[name].ToText(); };
}

GridItem* ItemTypes::Find(const std::string& typeId)
{
    // An index outside the list, such as -1, means that data without a type gets no item.
    if (typeId.empty())
        return m_defaultItemTypeIndex >= 0 && m_defaultItemTypeIndex < int(m_itemTypes.size())
                   ? &m_itemTypes[size_t(m_defaultItemTypeIndex)]
                   : nullptr;
    const auto found = std::ranges::find(m_itemTypes, typeId, &GridItem::m_type);
    // This points into m_itemTypes, so it holds only until that vector changes.
    return found == m_itemTypes.end() ? nullptr : &*found;
}

void ItemTypes::MakeStartItems(SceneObject& parent)
{
    for (GridItem& type : m_itemTypes) {
        // The template is hidden, not counted: m_items holds copies alone.
        HideTemplate(type.m_itemTemplate);
        while (int(type.m_items.size()) < type.m_numStartItems) Make(type, parent);
    }
}

SceneObject& ItemTypes::Take(GridItem& type, SceneObject& parent)
{
    for (const auto& item : type.m_items)
        if (item && !item->IsActiveSelf()) return *item;
    return Make(type, parent);
}

SceneObject& ItemTypes::Make(GridItem& type, SceneObject& parent)
{
    SceneObject& item = World::Current().InstantiateAsleep(*type.m_itemTemplate, &parent);
    type.m_items.emplace_back(&item);
    return item;
}

void HideTemplate(const engine::Ref<SceneObject>& original)
{
    if (original && !original->IsTemplate()) original->SetActive(false);
}

const bool GridItem::g_described = engine::Describe<GridItem>("GridItem")
                                       .Set<&GridItem::m_type>("type")
                                       .Set<&GridItem::m_itemTemplate>("item")
                                       .Set<&GridItem::m_numStartItems>("start");

}
