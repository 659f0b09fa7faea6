#pragma once
// The data of a screen, a card or a list item, as named values. Its owner only stores them; listeners at or below its object turn them into
// texts, pictures, colours and lists. In content it is a UIDataDictionary, the class behind it:
//
//     Get<ZT::Variables>()->SetVariable("cash", 1200);
//     <object name="Cash"> <ZT.UIDataDictionary/> <object> <Label/> <ZT.DD_SetLabel variable="cash"/> </object> </object>
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include <string>
#include <string_view>
#include <vector>

namespace ZT {

class UIDataDictionaryListener;

class Variables : public engine::Component {
public:
    using Value = engine::Value;

    virtual void SetVariable(std::string_view id, Value value, bool updateListeners = true) = 0; // an equal value is delivered again
    // The entries of an object whose keys content declares here; the prefix comes before the name under which each is stored.
    void SetVariables(const Value& collection, bool updateVariables = true) { SetVariables({}, collection, updateVariables); }
    virtual void SetVariables(std::string_view variablePrefix, const Value& collection, bool updateVariables) = 0;
    virtual const std::vector<std::string>& VariableNames() const = 0; // those that content declares

    virtual bool ContainsVariableId(std::string_view id) const = 0;
    virtual Value GetVariable(std::string_view id, const Value& defaultVal = {}) const = 0;
    // Converted; what can't be converted throws a ValueError.
    int GetInt(std::string_view id, const Value& defaultVal = {}) const { return GetVariable(id, defaultVal).ToInt32(); }
    float GetFloat(std::string_view id, const Value& defaultVal = {}) const { return GetVariable(id, defaultVal).ToFloat(); }
    double GetDouble(std::string_view id, const Value& defaultVal = {}) const { return GetVariable(id, defaultVal).ToDouble(); }
    bool GetBool(std::string_view id, const Value& defaultVal = {}) const { return GetVariable(id, defaultVal).ToBool(); }
    std::string GetString(std::string_view id, const Value& defaultVal = {}) const { return GetVariable(id, defaultVal).ToText(); }

    virtual void UpdateVariables() = 0;                             // delivers all that is stored once more
    virtual void UpdateVariable(std::string_view variableName) = 0; // or one

    virtual void LinkListener(UIDataDictionaryListener& listener) = 0; // it gets what is stored for it in the next frame
    virtual void UnlinkListener(UIDataDictionaryListener& listener) = 0;
    virtual bool IsLinked(const UIDataDictionaryListener& listener) const = 0;
};

}
