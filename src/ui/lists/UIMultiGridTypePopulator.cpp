/*
 * Supplies UIBasePopulator with objects of several kinds, picked by the type that the delegate
 * reads from the data. For each kind, m_items holds all copies and m_priorityItems the free ones:
 * PrePopulate frees all, PopulateItem takes from the front and DepopulateItem puts back at the
 * end.
 */
#include "ui/lists/UIMultiGridTypePopulator.h"
#include "engine/core/Describe.h"

namespace ZT {

using engine::Ref, engine::SceneObject;

void UIMultiGridTypePopulator::Awake()
{
    UIBasePopulator::Awake();
    Init();
}

void UIMultiGridTypePopulator::Init()
{
    // Whether a caller or Awake comes first, the start items are made once.
    if (std::exchange(m_init, true)) return;
    for (const auto& child : Owner().Children()) {
        // Children before the first template are fixed and stay in front: with a header, a line
        // and then a template, the offset is 2. This is counted before MakeStartItems adds
        // children.
        if (std::ranges::find(m_itemTypes, child.get(), [](const GridItem& type) { return type.m_itemTemplate.Get(); }) !=
            m_itemTypes.end())
            break;
        ++m_siblingIndexOffset;
    }
    MakeStartItems(Owner());
}

void UIMultiGridTypePopulator::PrePopulate()
{
    for (GridItem& type : m_itemTypes) type.m_priorityItems = type.m_items;
}

void UIMultiGridTypePopulator::DepopulateItem(SceneObject& item)
{
    // The item goes back to the kind that made it; an object that no kind knows is ignored.
    for (GridItem& type : m_itemTypes)
        if (std::ranges::find(type.m_items, &item, &Ref<SceneObject>::Get) != type.m_items.end())
            return type.m_priorityItems.emplace_back(&item), void();
}

Ref<SceneObject> UIMultiGridTypePopulator::PopulateItem(int index, const Value& data)
{
    // Without a delegate the empty name leads Find to the default kind.
    GridItem* type = Find(m_getTemplateIdOnEnable ? m_getTemplateIdOnEnable(data) : "");
    if (!type) return {};
    Ref<SceneObject> item;
    if (type->m_priorityItems.empty()) {
        // A copy made here also joins m_items, so the next PrePopulate counts it as free.
        item = &Take(*type, Owner());
    } else {
        item = type->m_priorityItems.front();
        type->m_priorityItems.erase(type->m_priorityItems.begin());
    }
    item->SetName(std::to_string(index));
    return item;
}

const bool UIMultiGridTypePopulator::g_described = engine::Describe<UIMultiGridTypePopulator>("ZT.UIMultiGridTypePopulator")
                                                       .Set<&UIMultiGridTypePopulator::m_typeVariableName>("type_variable")
                                                       .Set<&UIMultiGridTypePopulator::m_itemTypes>("items")
                                                       .Set<&UIMultiGridTypePopulator::m_defaultItemTypeIndex>("default");

}
