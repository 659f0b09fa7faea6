#include "ui/dd/UIDataDictionary.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "ui/dd/UIDataDictionaryListener.h"

namespace ZT {

// One that can't show its value is reported and keeps it from nobody else.
static void Tell(UIDataDictionaryListener& listener, const engine::Value& value)
{
    try {
        listener.OnVariableUpdated(value);
    } catch (...) {
        engine::World::Current().Report(listener, std::current_exception());
    }
}

// While one runs, listeners that leave only leave a gap, so that nobody is passed over.
template <class F> void UIDataDictionary::ForEachListener(F deliver)
{
    struct Running {
        explicit Running(UIDataDictionary& dictionary) : m_dictionary(dictionary) { ++dictionary.m_deliveries; }
        ~Running()
        {
            if (--m_dictionary.m_deliveries || !std::exchange(m_dictionary.m_hasGaps, false)) return;
            std::erase_if(m_dictionary.m_listeners, [](const Listener& listener) { return !listener; });
        }
        UIDataDictionary& m_dictionary;
    } running(*this);
    const size_t count = m_listeners.size();
    for (size_t i = 0; i < count; ++i)
        if (UIDataDictionaryListener* listener = m_listeners[i]) deliver(*listener);
}

void UIDataDictionary::SetVariable(std::string_view id, Value value, bool updateListeners)
{
    m_dictionary.Set(id, value);
    if (!updateListeners) return;
    ForEachListener([&](UIDataDictionaryListener& listener) {
        if (listener.m_variableName == id) {
            if (const auto waiting = std::ranges::find(m_pushDataNextUpdate, &listener, &Listener::Get);
                waiting != m_pushDataNextUpdate.end())
                *waiting = {}; // they may be handed out right now
            Tell(listener, value);
        } else if (listener.ShowsToo(id)) {
            if (const Value* own = m_dictionary.Find(listener.m_variableName)) Tell(listener, Value(*own));
        }
    });
}

void UIDataDictionary::SetVariables(std::string_view variablePrefix, const Value& collection, bool updateVariables)
{
    for (const auto [key, value] : collection.Entries())
        if (std::ranges::find(m_variableNames, key) != m_variableNames.end())
            variablePrefix.empty() ? SetVariable(key, value, updateVariables)
                                   : SetVariable(std::string(variablePrefix).append(key), value, updateVariables);
}

engine::Value UIDataDictionary::GetVariable(std::string_view id, const Value& defaultVal) const
{
    const Value* found = m_dictionary.Find(id);
    return found ? *found : defaultVal;
}

void UIDataDictionary::UpdateVariables()
{
    m_pushDataNextUpdate.clear();
    ForEachListener([&](UIDataDictionaryListener& listener) {
        if (const Value* value = m_dictionary.Find(listener.m_variableName)) Tell(listener, Value(*value));
    });
}

void UIDataDictionary::UpdateVariable(std::string_view variableName)
{
    const Value* found = m_dictionary.Find(variableName);
    if (!found) return;
    const Value value = *found;
    ForEachListener([&](UIDataDictionaryListener& listener) {
        if (listener.m_variableName == variableName) Tell(listener, value);
    });
}

void UIDataDictionary::LinkListener(UIDataDictionaryListener& listener)
{
    m_listeners.emplace_back(&listener);
    if (m_dictionary.Contains(listener.m_variableName)) m_pushDataNextUpdate.emplace_back(&listener);
}

void UIDataDictionary::UnlinkListener(UIDataDictionaryListener& listener)
{
    const auto found = std::ranges::find(m_listeners, &listener, &Listener::Get);
    if (found == m_listeners.end()) return;
    if (m_deliveries) {
        *found = {};
        m_hasGaps = true;
    } else {
        m_listeners.erase(found);
    }
}

bool UIDataDictionary::IsLinked(const UIDataDictionaryListener& listener) const
{
    return std::ranges::find(m_listeners, &listener, &Listener::Get) != m_listeners.end();
}

void UIDataDictionary::Update()
{
    for (size_t i = 0; i < m_pushDataNextUpdate.size(); ++i) { // more may join meanwhile
        const Listener listener = m_pushDataNextUpdate[i];
        if (listener) Tell(*listener, GetVariable(listener->m_variableName, {}));
    }
    m_pushDataNextUpdate.clear();
}

const bool UIDataDictionary::g_described = engine::Describe<UIDataDictionary>("ZT.UIDataDictionary")
                                               .Set<&UIDataDictionary::m_variableNames>("variables")
                                               .Set<&UIDataDictionary::m_listeners>("listeners")
                                               .Fills<Variables>();

}
