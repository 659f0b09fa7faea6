#pragma once
// The kinds of items that a list can show, each with its template and the copies made of it.
#include "engine/core/SceneObject.h"
#include "engine/core/Value.h"
#include <functional>
#include <string>
#include <vector>

namespace ZT {

using GetTemplateIdDelegate = std::function<std::string(const engine::Value& data)>; // which kind of item shows it

struct GridItem {
    std::string m_type;
    engine::Ref<engine::SceneObject> m_itemTemplate;
    int m_numStartItems = 20;
    std::vector<engine::Ref<engine::SceneObject>> m_items, m_priorityItems; // free ones that are taken first
    static const bool g_described;
};

struct ItemTypes {
    std::string m_typeVariableName = "item_type";
    std::vector<GridItem> m_itemTypes;
    int m_defaultItemTypeIndex = 0; // for data without a type; negative: none

    GetTemplateIdDelegate ByVariable() const; // reads the type in the data
    GridItem* Find(const std::string& typeId);
    void MakeStartItems(engine::SceneObject& parent);
    static engine::SceneObject& Take(GridItem& type, engine::SceneObject& parent); // an inactive one, else a new one
    static engine::SceneObject& Make(GridItem& type, engine::SceneObject& parent);
};

// A template that stands in the scene is itself no item. One from a file stays as it is for others.
void HideTemplate(const engine::Ref<engine::SceneObject>& original);

}
