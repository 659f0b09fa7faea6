#pragma once
// How variables are stored and handed to their listeners. Everybody else knows them as Variables.
#include "ui/dd/Variables.h"

namespace ZT {

class UIDataDictionary : public Variables {
public:
    void SetVariable(std::string_view id, Value value, bool updateListeners) override;
    void SetVariables(std::string_view variablePrefix, const Value& collection, bool updateVariables) override;
    const std::vector<std::string>& VariableNames() const override { return m_variableNames; }
    bool ContainsVariableId(std::string_view id) const override { return m_dictionary.Contains(id); }
    Value GetVariable(std::string_view id, const Value& defaultVal) const override;
    void UpdateVariables() override;
    void UpdateVariable(std::string_view variableName) override;
    void LinkListener(UIDataDictionaryListener& listener) override;
    void UnlinkListener(UIDataDictionaryListener& listener) override;
    bool IsLinked(const UIDataDictionaryListener& listener) const override;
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
