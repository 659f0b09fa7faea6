#pragma once
// The data of a screen, a card or a list item, as named values. Its owner only stores them; listeners at or below its object turn them into
// texts, pictures, colours and lists:
//
//     m_dd->SetVariable("cash", 1200);
//     <object name="Cash"> <ZT.UIDataDictionary/> <object> <Label/> <ZT.DD_SetLabel variable="cash"/> </object> </object>
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <string>
#include <string_view>
#include <vector>

namespace ZT {

class UIDataDictionaryListener;

class UIDataDictionary : public engine::Component {
public:
    using Value = engine::Value;

    void SetVariable(std::string_view id, Value value, bool updateListeners = true); // an equal value is delivered again
    // The entries of an object whose keys this dictionary declares; the prefix comes before the name under which each is stored.
    void SetVariables(const Value& collection, bool updateVariables = true) { SetVariables({}, collection, updateVariables); }
    void SetVariables(std::string_view variablePrefix, const Value& collection, bool updateVariables);

    bool ContainsVariableId(std::string_view id) const { return m_dictionary.Contains(id); }
    Value GetVariable(std::string_view id, const Value& defaultVal = {}) const;
    // Converted; what can't be converted throws a ValueError.
    int GetInt(std::string_view id, const Value& defaultVal = {}) const { return GetVariable(id, defaultVal).ToInt32(); }
    float GetFloat(std::string_view id, const Value& defaultVal = {}) const { return GetVariable(id, defaultVal).ToFloat(); }
    double GetDouble(std::string_view id, const Value& defaultVal = {}) const { return GetVariable(id, defaultVal).ToDouble(); }
    bool GetBool(std::string_view id, const Value& defaultVal = {}) const { return GetVariable(id, defaultVal).ToBool(); }
    std::string GetString(std::string_view id, const Value& defaultVal = {}) const { return GetVariable(id, defaultVal).ToText(); }

    void UpdateVariables();                             // delivers all that is stored once more
    void UpdateVariable(std::string_view variableName); // or one

    void LinkListener(UIDataDictionaryListener& listener); // it gets what is stored for it in the next frame
    void UnlinkListener(UIDataDictionaryListener& listener);
    bool IsLinked(const UIDataDictionaryListener& listener) const;
    const std::vector<std::string>& VariableNames() const { return m_variableNames; }

    void Update() override; // hands out what listeners still wait for

private:
    using Listener = engine::Ref<UIDataDictionaryListener>;
    template <class F> void ForEachListener(F deliver); // that is linked now and still there when its turn comes
    std::vector<std::string> m_variableNames;
    std::vector<Listener> m_listeners;
    Value m_dictionary = Value::NewObject();
    std::vector<Listener> m_pushDataNextUpdate;
    int m_deliveries = 0; // that run now, one inside another
    bool m_hasGaps = false;
    static const bool g_described;
};

}
