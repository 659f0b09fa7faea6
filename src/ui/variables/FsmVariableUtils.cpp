#include "ui/variables/FsmVariableUtils.h"
#include "foundation/Assert.h"
#include "ui/dd/Variables.h"

namespace ZT::FsmVariableUtils {

GraphVariable* FindVariable(GraphVariables variables, std::string_view name) // they stand by kind, in the order of their look-up
{
    const auto found = std::ranges::find(variables, name, &GraphVariable::Name);
    return found == variables.end() ? nullptr : &*found;
}

Value GetVariableValue(const GraphVariable* variable) { return variable ? variable->Get() : Value(); }

void SetVariableFromObject(GraphVariables variables, std::string_view name, const Value& value)
{
    if (GraphVariable* variable = FindVariable(variables, name)) variable->Set(value);
}

void SetVaraiblesFromCollection(GraphVariables variables, const Value& map)
{
    for (auto [name, value] : map.Entries()) SetVariableFromObject(variables, name, value);
}

void SetVaraiblesFromDataDictionary(GraphVariables variables, const Variables& dictionary)
{
    for (const std::string& name : dictionary.VariableNames()) {
        const Value value = dictionary.GetVariable(name);
        if (!value.IsNull()) SetVariableFromObject(variables, name, value);
    }
}

static void Set(Graph& graph, std::string_view name, engine::eVariable kind, const Value& value)
{
    GraphVariable* variable = graph.FindVariable(name, kind);
    Assert::TestFormat(variable, &graph.Owner(), "Couldn't find fsm variable {}", name);
    if (variable) variable->Set(value);
}

void SetBoolVariable(Graph& graph, std::string_view name, bool value) { Set(graph, name, engine::eVariable::Bool, value); }
void SetIntVariable(Graph& graph, std::string_view name, int value) { Set(graph, name, engine::eVariable::Int, value); }
void SetStringVariable(Graph& graph, std::string_view name, std::string_view value) { Set(graph, name, engine::eVariable::String, value); }

}
