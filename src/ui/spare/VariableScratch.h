#pragma once
// One table of named values for the whole game: graphs, screens and buttons leave each other values here, and the server fills in some.
#include "engine/core/Component.h"
#include "engine/core/Value.h"
#include "engine/ui/pointer/Handlers.h"
#include <string>
#include <string_view>

class TransactionLogic;

namespace ZT {

class VariableScratch : public engine::Component {
public:
    static constexpr int CAPACITY = 32;
    static engine::Ref<VariableScratch> Instance();

    void SetVariable(std::string_view variableName, engine::Value value) { m_variables.Set(variableName, std::move(value)); }
    bool ContainsKey(std::string_view variableName) const { return m_variables.Contains(variableName); }
    engine::Value GetVariable(std::string_view variableName, bool errorOnNotFound = false) const; // null when absent; never logs
    void RemoveVariable(std::string_view variableName) { m_variables.Remove(variableName); }
    void Clear() { m_variables.Clear(); }

    // These throw when there is no such key.
    const engine::Value& GetObject(std::string_view key) const;
    int GetInt(std::string_view key) const { return GetObject(key).ToInt32(); }
    float GetFloat(std::string_view key) const { return GetObject(key).ToFloat(); }
    double GetDouble(std::string_view key) const { return GetObject(key).ToDouble(); }
    std::string GetString(std::string_view key) const { return std::string(GetObject(key).AsText()); } // empty when it is no text
    std::string GetString(std::string_view key, std::string_view defaultVal) const;                    // takes an absent key

    void SetScratchVariables(const std::string& json, TransactionLogic* logic); // pushed by the server; the other values stay

    void Awake() override;
    void Start() override { StartTask(Register()); }
    void OnDestroy() override;

private:
    engine::Task Register();
    engine::Value m_variables = engine::Value::NewObject(CAPACITY);
    static const bool g_described;
};

// Stores a text when its object is clicked.
class SetStringScratchVariableOnClick : public engine::Component, public engine::IPointerClickHandler {
public:
    void OnPointerClick(engine::PointerEventData& data) override;

private:
    std::string m_scratchVariableName, m_value;
    static const bool g_described;
};

}
