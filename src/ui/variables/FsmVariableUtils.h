#pragma once
// Copies values into the variables of graphs and back, by name. A variable keeps its kind: what can't be converted throws a ValueError.
#include "engine/graph/Graph.h"
#include <string_view>

namespace ZT {

class Variables;

namespace FsmVariableUtils {

using engine::Graph;
using engine::GraphVariable;
using engine::Value;
using GraphVariables = std::span<GraphVariable>; // of a graph

GraphVariable* FindVariable(GraphVariables variables, std::string_view name); // none when there is no such
Value GetVariableValue(const GraphVariable* variable);                        // null for none

// A name that the graph doesn't have is skipped.
void SetVariableFromObject(GraphVariables variables, std::string_view name, const Value& value);
void SetVaraiblesFromCollection(GraphVariables variables, const Value& map);
void SetVaraiblesFromDataDictionary(GraphVariables variables, const Variables& dictionary); // what it declares and has a value for
inline void SetVaraibleFromObject(Graph& graph, std::string_view name, const Value& value)
{
    SetVariableFromObject(graph.Variables(), name, value);
}
inline void SetVaraiblesFromCollection(Graph& graph, const Value& map) { SetVaraiblesFromCollection(graph.Variables(), map); }
inline void SetVaraiblesFromDataDictionary(Graph& graph, const Variables& dictionary)
{
    SetVaraiblesFromDataDictionary(graph.Variables(), dictionary);
}

// A name that the graph doesn't have is reported.
void SetBoolVariable(Graph& graph, std::string_view name, bool value);
void SetIntVariable(Graph& graph, std::string_view name, int value);
void SetStringVariable(Graph& graph, std::string_view name, std::string_view value);

}

// A variable that a graph asks for, as content lists it.
struct RequiredVariableItem {
    std::string ID;
};

}
