#include "engine/graph/GraphReader.h"
#include "engine/content/Documents.h"
#include "engine/core/Words.h"
#include <filesystem>
#include <fmt/format.h>

namespace engine {

GraphReader::GraphReader(const std::string& file, GraphAsset& graph) : m_scope(Documents::Open(file)), m_graph(graph) {}

// A misspelt attribute must not go unnoticed.
static void CheckAttributes(const Element& element, std::initializer_list<std::string_view> known)
{
    for (const auto& [name, text] : element.Attributes())
        if (std::ranges::find(known, name) == known.end()) element.Fail(fmt::format("{} has no {}", element.Name(), name));
}

void GraphReader::Read()
{
    const Element graph = Element::Root(m_scope);
    CheckAttributes(graph, {"name", "start"});
    const std::string fileName = std::filesystem::path(m_scope.m_file).stem();
    if (graph.Text("name", fileName) != fileName) graph.Fail(fmt::format("it is called {}", fileName));
    std::vector<Element> states;
    for (const Element& child : graph.Children()) {
        if (child.Name() == "variable") {
            ReadVariable(child);
        } else if (child.Name() == "state") {
            GraphState& state = m_graph.m_states.emplace_back();
            state.m_name = child.NeededText("name");
            if (m_graph.FindState(state.m_name) != &state) child.Fail(fmt::format("a second state {}", state.m_name));
            states.push_back(child);
        } else if (child.Name() == "ignore") {
            CheckAttributes(child, {"event"});
            m_graph.m_ignored.push_back(child.NeededText("event"));
        } else if (child.Name() != "on") {
            child.Fail(fmt::format("a graph has no {}", child.Name()));
        }
    }
    std::ranges::stable_sort(m_graph.m_variables, {}, &GraphVariable::Kind);
    m_graph.m_start = FindState(graph, graph.NeededText("start"));
    for (const Element& child : graph.Children())
        if (child.Name() == "on") m_graph.m_transitions.push_back(ReadTransition(child, m_graph.m_transitions));
    for (size_t i = 0; i < states.size(); ++i) ReadState(states[i], m_graph.m_states[i]);
    CheckWays(states);
    for (const Sent& sent : m_sent)
        if (!m_graph.Answers(sent.m_event)) sent.m_element.Fail(fmt::format("nothing answers {}", sent.m_event));
}

void GraphReader::ReadVariable(const Element& element)
{
    CheckAttributes(element, {"name", "type", "value"});
    const std::string type = element.NeededText("type");
    const std::optional<eVariable> kind = GraphVariable::FindKind(type);
    if (!kind) element.Fail(fmt::format("no type {}", type));
    GraphVariable& variable = m_graph.m_variables.emplace_back(element.NeededText("name"), *kind);
    const char* value = element.Find("value");
    if (value && !variable.Read(value)) element.Fail(fmt::format("value cannot be \"{}\"", value));
}

size_t GraphReader::FindVariable(const Element& element, std::string_view name) const
{
    const auto found = std::ranges::find(m_graph.m_variables, name, &GraphVariable::Name);
    if (found == m_graph.m_variables.end()) element.Fail(fmt::format("no variable {}", name));
    return size_t(found - m_graph.m_variables.begin());
}

size_t GraphReader::FindState(const Element& element, std::string_view name) const
{
    const GraphState* state = m_graph.FindState(name);
    if (!state) element.Fail(fmt::format("no state {}", name));
    return size_t(state - m_graph.m_states.data());
}

GraphTransition GraphReader::ReadTransition(const Element& element, const std::vector<GraphTransition>& known) const
{
    CheckAttributes(element, {"event", "to"});
    const std::string event = element.NeededText("event");
    if (std::ranges::find(known, event, &GraphTransition::m_event) != known.end())
        element.Fail(fmt::format("a second answer to {}", event));
    return {event, FindState(element, element.NeededText("to"))};
}

void GraphReader::ReadState(const Element& element, GraphState& state)
{
    CheckAttributes(element, {"name", "forced"});
    for (const Element& child : element.Children()) {
        if (child.Name() == "on")
            state.m_transitions.push_back(ReadTransition(child, state.m_transitions));
        else
            ReadAction(child, state.m_actions.emplace_back());
    }
}

void GraphReader::ReadAction(const Element& element, GraphActionPlan& plan)
{
    plan.m_type = Type::Find(element.Name());
    if (!plan.m_type || !plan.m_type->Is<GraphAction>())
        element.Fail(fmt::format("unknown action {}{}", element.Name(), Type::Meant(element.Name(), typeid(GraphAction))));
    plan.m_original = plan.m_type->Make<GraphAction>();
    Steps steps;
    ReadFields(element, *plan.m_type, dynamic_cast<void*>(plan.m_original.get()), steps, plan);
    for (const Field& field : plan.m_type->m_fields) {
        if (element.Find(field.m_name) || !field.m_kind || *field.m_kind != typeid(GraphEvent)) continue;
        const Value usual = field.Get(dynamic_cast<void*>(plan.m_original.get()));
        if (!usual.AsText().empty()) m_sent.push_back({std::string(usual.AsText()), element});
    }
}

void GraphReader::ReadFields(const Element& element, const Type& type, void* object, Steps& steps, GraphActionPlan& plan)
{
    auto give = [&](const Field& field) {
        if (steps.empty() && std::ranges::find(plan.m_given, &field) == plan.m_given.end()) plan.m_given.push_back(&field);
    };
    for (const auto& [name, text] : element.Attributes()) {
        const Field& field = element.NeededField(type, name);
        if (!field.m_isPath) give(field);
        steps.push_back({&field});
        ReadField(element, field, static_cast<char*>(object) + field.m_offset, std::string(text), steps, plan);
        steps.pop_back();
    }
    std::map<const Field*, size_t> counts;
    for (const Element& child : element.Children()) {
        const Field* field = type.FindField(child.Name());
        if (!field || !field->m_item) child.Fail(fmt::format("{} has no records {}", type.Name(), child.Name()));
        const size_t index = counts[field]++;
        const FieldItem item = field->m_item(static_cast<char*>(object) + field->m_offset, index);
        if (!item.m_record) child.Fail(fmt::format("{} is written as an attribute", child.Name()));
        give(*field);
        steps.push_back({field, index});
        ReadFields(child, *item.m_record, item.m_place, steps, plan);
        steps.pop_back();
    }
}

void GraphReader::ReadField(const Element& element, const Field& field, void* place, const std::string& text, const Steps& steps,
                            GraphActionPlan& plan)
{
    if (text.starts_with('$') && field.m_set) {
        plan.m_variables.push_back({steps, FindVariable(element, std::string_view(text).substr(1))});
        return;
    }
    if (field.m_isPath) {
        plan.m_paths.push_back({steps, text});
        return;
    }
    element.ReadField(field, place, text, {});
    if (field.m_item) ReadItems(element, field, place, text, steps, plan);
    if (field.m_kind && *field.m_kind == typeid(GraphEvent) && !text.empty()) m_sent.push_back({text, element});
}

// Words of a list may be variables.
void GraphReader::ReadItems(const Element& element, const Field& field, void* place, std::string_view text, Steps steps,
                            GraphActionPlan& plan)
{
    size_t index = 0;
    for (std::string_view word; NextWord(text, word); ++index) {
        if (!word.starts_with('$')) continue;
        if (!field.m_item(place, index).m_set) element.Fail(fmt::format("{} can't have variables in it", field.m_name));
        steps.back().m_item = index;
        plan.m_variables.push_back({steps, FindVariable(element, word.substr(1))});
    }
}

// Every state can be reached: from the start, by an answer that holds in every state, or by name.
void GraphReader::CheckWays(const std::vector<Element>& states) const
{
    std::vector<bool> isReached(states.size());
    std::vector<size_t> open{m_graph.m_start};
    for (const GraphTransition& transition : m_graph.m_transitions) open.push_back(transition.m_target);
    for (size_t i = 0; i < states.size(); ++i)
        if (states[i].Flag("forced")) open.push_back(i);
    while (!open.empty()) {
        const size_t state = open.back();
        open.pop_back();
        if (isReached[state]) continue;
        isReached[state] = true;
        for (const GraphTransition& transition : m_graph.m_states[state].m_transitions) open.push_back(transition.m_target);
    }
    for (size_t i = 0; i < states.size(); ++i)
        if (!isReached[i]) states[i].Fail(fmt::format("nothing leads to {}", m_graph.m_states[i].m_name));
}

}
