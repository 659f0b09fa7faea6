#pragma once
// A state machine as its content file describes it. Loaded once; every Graph component that runs it has variables and actions of its own.
//
//     <graph start="Loading">
//         <variable name="mission" type="string"/>
//         <on event="ON_LOAD_FRONTEND" to="Home"/>           answers in every state that has no answer of its own
//         <ignore event="ON_HOME"/>                          sent to it, and meant to do nothing
//         <state name="Loading"> <Wait seconds="1"/> <on event="FINISHED" to="Home"/> </state>
//         <state name="Home"> <SetNamedScreenStack stack="" screens="HomeScreen $extra"/> </state>
//         <state name="Locked" forced="true"/>               only entered by name, from code
//     </graph>
//
// A fault is an error with file and line: a state that nothing leads to, a target, action, field or variable that isn't there, an event
// of an action that nothing answers.
#include "engine/core/Asset.h"
#include "engine/graph/GraphActionPlan.h"
#include "engine/graph/GraphVariable.h"
#include <span>

namespace engine {

struct GraphTransition {
    std::string m_event;
    size_t m_target; // state
};

struct GraphState {
    std::string m_name;
    std::vector<GraphTransition> m_transitions;
    std::vector<GraphActionPlan> m_actions;
};

class GraphAsset : public Asset {
public:
    static std::shared_ptr<GraphAsset> FromFile(const std::string& file);

    const GraphState* FindState(std::string_view name) const;
    bool Answers(std::string_view event) const; // some state does, or it is listed as ignored
    // What is wrong with a graph of the content, with file and line; empty when nothing is. Some events are known to be sent by code.
    static std::string Check(std::string_view path, std::span<const std::string_view> eventsOfCode = {});

    std::vector<GraphVariable> m_variables;     // by kind
    std::vector<GraphTransition> m_transitions; // of every state
    std::vector<GraphState> m_states;
    std::vector<std::string> m_ignored;
    size_t m_start = 0;

private:
    static const bool g_kind;
};

}
