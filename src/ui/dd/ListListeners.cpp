// Listeners that hand one value to many things: tabs, children, lists.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "foundation/Debug.h"
#include "foundation/lists/ListExtensions.h"
#include "ui/dd/DD_DynamicTabList.h"
#include "ui/dd/Listeners.h"
#include "ui/dd/Variables.h"
#include "ui/lists/IGridPopulatorItem.h"
#include "ui/lists/UIGridPopulator.h"
#include "ui/lists/UIMultiGridTypePopulator.h"

using engine::Describe, engine::Ref, engine::SceneObject, engine::Value;

// As many children show as the list has items, or as the number says.
class DD_ActivateChildrenBasedOnCount : public ZT::UIDataDictionaryListener {
    // Children are switched in order, so the shown ones are the first in the row. With a count of
    // 2 and four children, indexes 0 and 1 become active, 2 and 3 inactive.
    void OnVariableUpdated(const Value& value) override
    {
        // A list or object counts by its size, whatever else by its number. The count stays signed
        // and the index is cast to match it, so -1 hides every child; compared as unsigned it
        // would be huge and show them all.
        const int64_t count = value.IsList() || value.IsObject() ? int64_t(value.Size()) : value.ToInt64();
        for (size_t i = 0; i < Owner().ChildCount(); ++i) Owner().Child(i).SetActive(int64_t(i) < count);
    }
    static const bool g_described;
};
// Nothing here reads the bool. It exists so that its initialiser calls Describe while the statics
// are set up, and the text is the name under which the type is described.
const bool DD_ActivateChildrenBasedOnCount::g_described = Describe<DD_ActivateChildrenBasedOnCount>("DD_ActivateChildrenBasedOnCount");

namespace ZT {

// Those that need a list.
class ListListener : public UIDataDictionaryListener {
    // Sorts out values that are no lists, so Show in a derived class may index its argument
    // without testing the kind. A wrong kind is only logged: Show is not called, and what was
    // shown before stays.
    void OnVariableUpdated(const Value& value) override
    {
        if (value.IsList())
            Show(value);
        else
            Debug::LogError("Variable is not a ICollection - " + m_variableName, this);
    }
    virtual void Show(const Value& list) = 0;
    static const bool g_described;
};
const bool ListListener::g_described = Describe<ListListener>("ZT.ListListener");

// Each item is an object of values for the dictionary of one child. Children go by their names, as texts are ordered.
class DD_PopulateChildDataDictionaries : public ListListener {
    void Show(const Value& list) override
    {
        // Only direct children that carry a Variables take part; others use up no item.
        std::vector<Ref<Variables>> targets;
        for (const auto& child : Owner().Children())
            if (const auto data = child->Get<Variables>()) targets.push_back(data);
        // Sorting makes the pairing independent of the order of the children. As names compare as
        // text, "Item10" comes before "Item2", so pad the numbers when there are ten or more.
        ListExtensions::SortAscending(targets, [](const Ref<Variables>& data) { return data->Name(); });
        // The shorter of the two sets the end. With three items and five targets the last two
        // targets keep their old values; with more items than targets the rest are dropped. The
        // reference is tested before each entry, not once per item, so one that turns empty part
        // way is no longer written to.
        for (size_t i = 0; i < std::min(list.Size(), targets.size()); ++i)
            for (const auto [key, item] : list[i].Entries())
                if (targets[i]) targets[i]->SetVariable(key, item);
    }
    static const bool g_described;
};
const bool DD_PopulateChildDataDictionaries::g_described =
    Describe<DD_PopulateChildDataDictionaries>("ZT.DD_PopulateChildDataDictionaries");

// Gives the items of the list to those children that hold an IGridPopulatorItem, in child order
// and not by name. Children left over when the list ends are not touched and keep their earlier
// content.
class DD_PopulateChildIGridPopulatorItems : public ListListener {
    void Show(const Value& list) override
    {
        // Counts the items apart from the children, so a child without the interface uses up none.
        // If the second of three children lacks it, the first gets item 0 and the third item 1.
        size_t next = 0;
        for (size_t i = 0; i < Owner().ChildCount() && next < list.Size(); ++i)
            if (Owner().Child(i).Get<IGridPopulatorItem>()) IGridPopulatorItem::InitAll(Owner().Child(i), Value(list[next++]));
    }
    static const bool g_described;
};
const bool DD_PopulateChildIGridPopulatorItems::g_described =
    Describe<DD_PopulateChildIGridPopulatorItems>("ZT.DD_PopulateChildIGridPopulatorItems");

// Serves both grid listeners below. The single-type populator is looked for first, so if both
// kinds are present only that one is filled; with neither, nothing happens and nothing is logged.
static void PopulateOn(const engine::Component& listener, const Value& list)
{
    if (const auto single = listener.Get<UIGridPopulator>())
        single->Populate(list);
    else if (const auto multi = listener.Get<UIMultiGridTypePopulator>())
        multi->Populate(list);
}

class DD_PopulateUIGridPopulator : public ListListener {
    void Show(const Value& list) override { PopulateOn(*this, list); }
    static const bool g_described;
};
const bool DD_PopulateUIGridPopulator::g_described = Describe<DD_PopulateUIGridPopulator>("ZT.DD_PopulateUIGridPopulator");

// Fills a grid by number alone, for cells that need no data of their own.
class DD_PopulateGridPopulatorFromCount : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        // A value of 3 becomes a list of three zeros, whose only meaning is its length. The clamp
        // to 0 must come before the cast, as a negative number would turn into an enormous size_t.
        // Zero still passes an empty list on.
        PopulateOn(*this, Value::NewList(std::vector<int>(size_t(std::max(0, value.ToInt32())))));
    }
    static const bool g_described;
};
const bool DD_PopulateGridPopulatorFromCount::g_described =
    Describe<DD_PopulateGridPopulatorFromCount>("ZT.DD_PopulateGridPopulatorFromCount");

class TabListener : public UIDataDictionaryListener {
protected:
    // The lookup runs on every call and keeps nothing. Either the reference is set or a
    // DD_DynamicTabList sits on the same object; the result is dereferenced on that condition.
    DD_DynamicTabList& TabList() const { return m_tabList ? *m_tabList : *Get<DD_DynamicTabList>(); }

private:
    Ref<DD_DynamicTabList> m_tabList; // that on its own object unless set
    static const bool g_described;
};
const bool TabListener::g_described = Describe<TabListener>("ZT.TabListener").Set<&TabListener::m_tabList>("tabs");

class DD_PassVariableToTabList : public TabListener {
    // The variable's name goes along with the value, so one tab list can tell several of these
    // listeners apart.
    void OnVariableUpdated(const Value& value) override { TabList().OnVariableUpdated(m_variableName, value); }
    static const bool g_described;
};
const bool DD_PassVariableToTabList::g_described = Describe<DD_PassVariableToTabList>("ZT.DD_PassVariableToTabList");

// Puts a badge on one tab: with the value as its count, or by the state that the value names.
class DD_SetTabPip : public TabListener {
    struct Mapping {
        std::string m_state;
        std::shared_ptr<engine::Sprite> m_sprite;
        // Names another variable of the dictionary that holds the number; empty means a badge
        // without one.
        std::string m_countVariable;
        static const bool g_described;
    };
    void OnVariableUpdated(const Value& value) override
    {
        if (m_isCountVariable) {
            // In this mode the value is the number itself, and only the first mapping's sprite
            // matters; its state is ignored. A value of 5 passes that sprite with 5, while 0, a
            // negative number or an empty mapping list passes no sprite and 0.
            const int count = m_mappings.empty() ? 0 : std::max(0, value.ToInt32());
            return TabList().SetTabPip(m_tab, count > 0 ? m_mappings[0].m_sprite : nullptr, count);
        }
        // A null value or an unknown state finds no row, which passes no sprite and 0 and so
        // replaces an earlier badge. The count is read from the dictionary at this moment, and
        // only for a row that names a variable.
        const Mapping* mapping = FindRow(m_mappings, value);
        const bool hasCount = mapping && !mapping->m_countVariable.empty();
        TabList().SetTabPip(m_tab, mapping ? mapping->m_sprite : nullptr,
                            hasCount ? m_dataDictionary->GetInt(mapping->m_countVariable) : 0);
    }
    std::string m_tab;
    bool m_isCountVariable = false;
    std::vector<Mapping> m_mappings;
    static const bool g_described;
};
const bool DD_SetTabPip::Mapping::g_described = Describe<Mapping>("ZT.DD_SetTabPip.Mapping")
                                                    .Set<&Mapping::m_state>("is")
                                                    .Set<&Mapping::m_sprite>("sprite")
                                                    .Set<&Mapping::m_countVariable>("count");
const bool DD_SetTabPip::g_described = Describe<DD_SetTabPip>("ZT.DD_SetTabPip")
                                           .Set<&DD_SetTabPip::m_tab>("tab")
                                           .Set<&DD_SetTabPip::m_isCountVariable>("counts")
                                           .Set<&DD_SetTabPip::m_mappings>("state");

// Has a child of its own while the value names its state.
class DD_InstantiateChildOnState : public UIDataDictionaryListener {
    void OnVariableUpdated(const Value& value) override
    {
        // Null is ruled out first, so it never matches, not even when m_state is empty.
        const bool isWanted = !value.IsNull() && value.ToText() == m_state;
        // Whether the child exists is the only memory of the last state, so a repeated value
        // neither makes a second child nor destroys one twice.
        if (isWanted == bool(m_child)) return;
        // The exchange empties m_child before Destroy runs, so the member no longer refers to the
        // object while it is being destroyed.
        if (!isWanted) return engine::World::Current().Destroy(*std::exchange(m_child, {}));
        m_child = &engine::World::Current().Instantiate(*m_template, GetTransform().Position(), GetTransform().Rotation(), &Owner());
        // Index 0 puts the child before its siblings.
        if (m_orderAtBegining) m_child->SetSiblingIndex(0);
    }
    std::string m_state;
    Ref<SceneObject> m_template, m_child;
    bool m_orderAtBegining = false;
    static const bool g_described;
};
const bool DD_InstantiateChildOnState::g_described = Describe<DD_InstantiateChildOnState>("ZT.DD_InstantiateChildOnState")
                                                         .Set<&DD_InstantiateChildOnState::m_state>("state")
                                                         .Set<&DD_InstantiateChildOnState::m_template>("template")
                                                         .Set<&DD_InstantiateChildOnState::m_orderAtBegining>("first");

// Hands an object of values to the dictionary on its own object, which takes what it declares.
class DD_SetDataDictionaryFromIDictionary : public UIDataDictionaryListener {
    // A value that is not an object leaves the dictionary as it was. Otherwise a Variables must
    // sit on the same object.
    void OnVariableUpdated(const Value& value) override
    {
        if (!value.IsObject()) return;
        Variables& data = *Get<Variables>();
        data.SetVariables(value, false);
        // Runs after the whole object has been set, so the update works on the complete new values
        // and not on a mix of old and new.
        if (m_updateVariables) data.UpdateVariables();
    }
    bool m_updateVariables = true;
    static const bool g_described;
};
const bool DD_SetDataDictionaryFromIDictionary::g_described =
    Describe<DD_SetDataDictionaryFromIDictionary>("ZT.DD_SetDataDictionaryFromIDictionary")
        .Set<&DD_SetDataDictionaryFromIDictionary::m_updateVariables>("updates");

// Adds only a second described name. The behaviour is the base's, so it too writes to the
// dictionary on its own object and not to one on a child.
class DD_SetChildDataDictionary : public DD_SetDataDictionaryFromIDictionary {
    static const bool g_described;
};
const bool DD_SetChildDataDictionary::g_described = Describe<DD_SetChildDataDictionary>("ZT.DD_SetChildDataDictionary");

}
