#include "engine/graph/GraphAction.h"
#include "engine/core/Log.h"
#include "engine/core/SceneObject.h"
#include "engine/graph/Graph.h"
#include "engine/graph/GraphFrames.h"

namespace engine {

GraphAction::~GraphAction() = default;

const std::string& GraphAction::Name() const { return m_plan->m_type->Name(); }

Ref<SceneObject> GraphAction::Owner() const { return m_graph ? &m_graph->Owner() : nullptr; }

const std::string& GraphAction::StateName() const { return m_graph->ActiveStateName(); }

bool GraphAction::IsAnotherActive() const
{
    return std::ranges::any_of(*m_graph->m_active, [&](auto& action) { return action.get() != this && action->m_isActive; });
}

void GraphAction::Finish()
{
    GiveVariables();
    SetFinished();
}

void GraphAction::SetFinished()
{
    const bool isFromEarlierVisit = m_callVisit && m_callVisit != m_visit; // the state was left and entered again within the call
    if (!m_isActive || isFromEarlierVisit) return;
    m_isActive = false;
    GraphFrames::Add(*m_graph);
}

void GraphAction::SendEvent(std::string_view event)
{
    GiveVariables();
    m_graph->SendEvent(event);
}

void GraphAction::UseFixedSteps()
{
    m_wantsFixedSteps = true;
    if (!m_graph->m_fixedSteps) m_graph->StartTask(m_graph->m_fixedSteps, m_graph->RunFixedSteps());
}

void GraphAction::StartTask(Task task)
{
    std::erase_if(m_tasks, [](const TaskHandle& handle) { return !handle; });
    m_graph->StartTask(m_tasks.emplace_back(), std::move(task)); // the state may be left within its first part
}

void GraphAction::LogError(std::string_view message) const
{
    engine::LogError("{}, state {}, {}: {}", m_graph->Owner().Path(), StateName(), Name(), message);
}

void GraphAction::TakeVariables()
{
    for (size_t i = 0; i < m_bound.size(); ++i) {
        const GraphVariable& variable = m_graph->m_variables[m_plan->m_variables[i].m_variable];
        if (m_bound[i].m_changes == variable.Changes()) continue;
        const auto& steps = m_plan->m_variables[i].m_steps;
        GraphActionPlan::Set(*this, steps, variable.Get());
        m_bound[i] = {variable.Changes(), GraphActionPlan::Get(*this, steps)};
    }
}

void GraphAction::GiveVariables()
{
    for (size_t i = 0; i < m_bound.size(); ++i) {
        const Value value = GraphActionPlan::Get(*this, m_plan->m_variables[i].m_steps);
        if (value == m_bound[i].m_value) continue;
        GraphVariable& variable = m_graph->m_variables[m_plan->m_variables[i].m_variable];
        variable.Set(value);
        m_bound[i] = {variable.Changes(), value};
    }
}

}
