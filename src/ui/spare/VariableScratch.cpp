/*
 * Keeps the shared table of named values and links it to the server. Awake makes the component the
 * current instance, and a task started afterwards registers for the server's command once there is
 * a server controller. Pushed values then go through the same SetVariable as those of graphs and
 * buttons.
 */
#include "ui/spare/VariableScratch.h"
#include "engine/core/Describe.h"
#include "engine/core/Json.h"
#include "server/ServerController.h"
#include "server/ServerTransactionController.h"

namespace ZT {

using engine::Value;

static const engine::WorldLocal<engine::Ref<VariableScratch>> g_instance;
static constexpr std::string_view COMMAND = "setScratchVariables";

engine::Ref<VariableScratch> VariableScratch::Instance() { return *g_instance; }

// The latest one to awake takes over from an earlier one.
void VariableScratch::Awake() { *g_instance = this; }

engine::Task VariableScratch::Register()
{
    co_await engine::Until([] { return bool(ServerController::Instance()); });
    ServerTransactionController::RegisterResponse(COMMAND, {this, &VariableScratch::SetScratchVariables});
}

void VariableScratch::OnDestroy()
{
    // One that has been replaced must leave the instance and the registration alone.
    if (*g_instance != this) return;
    *g_instance = nullptr;
    // The controller may already be gone when this is destroyed.
    if (ServerTransactionController::Instance())
        ServerTransactionController::UnregisterResponse(COMMAND, {this, &VariableScratch::SetScratchVariables});
}

Value VariableScratch::GetVariable(std::string_view variableName, bool) const { return m_variables[variableName]; }

const Value& VariableScratch::GetObject(std::string_view key) const
{
    // Find tells an absent key from a stored null, which GetVariable can't.
    const Value* value = m_variables.Find(key);
    if (!value) throw std::out_of_range("no scratch variable " + std::string(key));
    return *value;
}

std::string VariableScratch::GetString(std::string_view key, std::string_view defaultVal) const
{
    // The default stands in for an absent key only; a stored value that is no text still gives an
    // empty string.
    return ContainsKey(key) ? GetString(key) : std::string(defaultVal);
}

void VariableScratch::SetScratchVariables(const std::string& json, TransactionLogic*)
{
    const Value pushed = engine::ReadJson(json);
    for (auto [name, value] : pushed.Entries()) SetVariable(name, value);
}

void SetStringScratchVariableOnClick::OnPointerClick(engine::PointerEventData&)
{
    VariableScratch::Instance()->SetVariable(m_scratchVariableName, m_value);
}

const bool VariableScratch::g_described = engine::Describe<VariableScratch>("ZT.VariableScratch");
const bool SetStringScratchVariableOnClick::g_described =
    engine::Describe<SetStringScratchVariableOnClick>("ZT.SetStringScratchVariableOnClick")
        .Set<&SetStringScratchVariableOnClick::m_scratchVariableName>("variable")
        .Set<&SetStringScratchVariableOnClick::m_value>("value");

}
