#pragma once
// How content sets up one action of a state: its class, its constant fields, and the fields that stand for variables or name objects.
#include "engine/core/Type.h"
#include "engine/graph/GraphAction.h"
#include <memory>
#include <string>
#include <vector>

namespace engine {

class SceneObject;

struct GraphActionPlan {
    // Leads from the action to a field of it, of a record in it, or to one item of a list.
    struct Step {
        static constexpr size_t WHOLE = size_t(-1);
        const Field* m_field;
        size_t m_item = WHOLE;
    };
    struct VariableField {
        std::vector<Step> m_steps;
        size_t m_variable; // of the graph
    };
    struct PathField {
        std::vector<Step> m_steps;
        std::string m_path; // from the graph's object
    };

    // The constant fields are copied from the original; paths are followed now, and those that lead nowhere are logged.
    std::unique_ptr<GraphAction> Make(SceneObject& owner) const;
    static Value Get(GraphAction& action, const std::vector<Step>& steps);
    static void Set(GraphAction& action, const std::vector<Step>& steps, const Value& value);

    const Type* m_type = nullptr;
    std::unique_ptr<GraphAction> m_original;
    std::vector<const Field*> m_given;
    std::vector<VariableField> m_variables;
    std::vector<PathField> m_paths;
};

}
