#pragma once
// Reads and checks one graph file.
#include "engine/core/Element.h"
#include "engine/graph/GraphAsset.h"

namespace engine {

class GraphReader {
public:
    GraphReader(const std::string& file, GraphAsset& graph);
    void Read();

private:
    using Steps = std::vector<GraphActionPlan::Step>;
    struct Sent {
        std::string m_event;
        Element m_element;
    };

    void ReadVariable(const Element& element);
    void ReadState(const Element& element, GraphState& state);
    GraphTransition ReadTransition(const Element& element, const std::vector<GraphTransition>& known) const;
    void ReadAction(const Element& element, GraphActionPlan& plan);
    void ReadFields(const Element& element, const Type& type, void* object, Steps& steps, GraphActionPlan& plan);
    void ReadField(const Element& element, const Field& field, void* place, const std::string& text, const Steps& steps,
                   GraphActionPlan& plan);
    void ReadItems(const Element& element, const Field& field, void* place, std::string_view text, Steps steps, GraphActionPlan& plan);
    size_t FindVariable(const Element& element, std::string_view name) const;
    size_t FindState(const Element& element, std::string_view name) const;
    void CheckWays(const std::vector<Element>& states) const;

    ElementScope m_scope;
    GraphAsset& m_graph;
    std::vector<Sent> m_sent; // events that actions send
};

}
