#include "engine/graph/Graph.h"
#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "engine/graph/GraphFrames.h"

namespace engine {

static const GraphTransition* FindAnswer(std::span<const GraphTransition> transitions, std::string_view event)
{
    const auto found = std::ranges::find(transitions, event, &GraphTransition::m_event);
    return found == transitions.end() ? nullptr : &*found;
}

void Graph::Prepare()
{
    if (!m_asset || !m_actions.empty()) return;
    m_variables = m_asset->m_variables;
    m_actions.resize(m_asset->m_states.size());
}

// Its order number makes it wake after the components beside and below it, so that its actions find them awake.
void Graph::OnEnable()
{
    if (!m_asset) return;
    if (m_orders.empty() || m_isLeaving)
        GraphFrames::Add(*this);
    else
        Begin();
}

void Graph::OnDisable()
{
    m_hasBegun = false;
    m_orders.clear();
    if (m_isLeaving) return; // by an action on its way out; the rest of them follow
    Leave();
    m_state = nullptr;
}

void Graph::OnDestroy()
{
    for (Actions& actions : m_actions)
        for (auto& action : actions) action->End();
}

void Graph::SendEvent(std::string_view event)
{
    if (event.empty() || !m_asset || MustWait(event, false) || !IsRunning()) return;
    Begin();
    const GraphTransition* answer = FindAnswer(ActiveTransitions(), event);
    if (!answer) answer = FindAnswer(m_asset->m_transitions, event);
    if (answer) Enter(m_asset->m_states[answer->m_target]);
}

void Graph::SetState(std::string_view name)
{
    const GraphState* state = m_asset ? m_asset->FindState(name) : nullptr;
    if (!state || MustWait(name, true) || !IsRunning()) return;
    m_hasBegun = true;
    Enter(*state);
}

void Graph::Restart()
{
    if (m_asset) SetState(m_asset->m_states[m_asset->m_start].m_name);
}

// While a state is being left, and between the waking of the components beside it and its own, it can't act yet.
bool Graph::MustWait(std::string_view name, bool isState)
{
    const bool isSwitchedOn = IsEnabled() && Owner().IsActive();
    if (!isSwitchedOn || (IsRunning() && !m_isLeaving)) return false;
    m_orders.push_back({std::string(name), isState});
    return true;
}

void Graph::FollowOrders()
{
    while (!m_orders.empty()) {
        const Order order = std::move(m_orders.front());
        m_orders.erase(m_orders.begin());
        order.m_isState ? SetState(order.m_name) : SendEvent(order.m_name);
    }
}

const GraphState* Graph::StateNow() const
{
    if (m_state) return m_state;
    return m_asset && IsRunning() ? &m_asset->m_states[m_asset->m_start] : nullptr;
}

const std::string& Graph::ActiveStateName() const
{
    static const std::string g_none;
    const GraphState* state = StateNow();
    return state ? state->m_name : g_none;
}

std::span<const GraphTransition> Graph::ActiveTransitions() const
{
    const GraphState* state = StateNow();
    return state ? std::span(state->m_transitions) : std::span<const GraphTransition>();
}

std::span<const GraphTransition> Graph::GlobalTransitions() const
{
    return m_asset ? std::span(m_asset->m_transitions) : std::span<const GraphTransition>();
}

std::span<GraphVariable> Graph::Variables()
{
    Prepare();
    return m_variables;
}

GraphVariable* Graph::FindVariable(std::string_view name)
{
    const auto found = std::ranges::find(Variables(), name, &GraphVariable::Name);
    return found == Variables().end() ? nullptr : &*found;
}

GraphVariable* Graph::FindVariable(std::string_view name, eVariable kind)
{
    for (GraphVariable& variable : Variables())
        if (variable.Kind() == kind && variable.Name() == name) return &variable;
    return nullptr;
}

void Graph::Begin()
{
    if (!std::exchange(m_hasBegun, true)) Enter(m_asset->m_states[m_asset->m_start]);
}

void Graph::Enter(const GraphState& state)
{
    if (m_depth == 0) m_chain = 0;
    if (++m_chain > LONGEST_CHAIN) return LogError("{}: its graph goes round in circles, now from {}", Owner().Path(), ActiveStateName());
    ++m_depth;
    Leave();
    if (m_hasBegun)
        EnterActions(state);
    else
        m_state = nullptr; // leaving has deactivated it
    --m_depth;
}

void Graph::EnterActions(const GraphState& state)
{
    const uint32_t visit = ++m_visit;
    m_state = &state;
    m_active = &ActionsOf(state);
    m_hasFinished = false;
    m_enteredInFrame = World::Current().Frame();
    for (auto& action : *m_active) {
        action->m_visit = visit;
        action->m_isActive = action->m_wasEntered = action->m_wantsUpdates = true;
        Call(*action, &GraphAction::OnEnter);
        if (m_visit != visit) return;
    }
    FollowOrders();
    if (m_visit == visit) CheckFinished();
    if (m_visit == visit) GraphFrames::Add(*this);
}

void Graph::Leave()
{
    if (!m_state) return;
    ++m_visit;
    m_isLeaving = true;
    for (auto& action : *m_active) {
        action->m_isActive = action->m_wantsFixedSteps = false;
        for (TaskHandle& task : action->m_tasks) Stop(task);
        action->m_tasks.clear();
        if (std::exchange(action->m_wasEntered, false)) Call(*action, &GraphAction::OnExit);
    }
    m_isLeaving = false;
}

// The action that is being made finds its graph here.
static const WorldLocal<Graph*> g_maker;

GraphAction::GraphAction() : m_graph(*g_maker) {}

Graph::Actions& Graph::ActionsOf(const GraphState& state)
{
    Prepare();
    Actions& actions = m_actions[size_t(&state - m_asset->m_states.data())];
    if (actions.empty()) {
        Graph* const outer = std::exchange(*g_maker, this);
        for (const GraphActionPlan& plan : state.m_actions) {
            try {
                GraphAction& action = *actions.emplace_back(plan.Make(Owner()));
                action.m_plan = &plan;
                action.m_place = actions.size() - 1;
                action.m_bound.resize(plan.m_variables.size());
            } catch (...) { // the state goes without it
                World::Current().Report(fmt::format("{}, state {}", Owner().Path(), state.m_name), std::current_exception());
            }
        }
        *g_maker = outer;
    }
    return actions;
}

void Graph::Call(GraphAction& action, Step step)
{
    const uint32_t outer = std::exchange(action.m_callVisit, action.m_visit);
    try {
        action.TakeVariables();
        (action.*step)();
        action.GiveVariables();
    } catch (...) {
        World::Current().Report(fmt::format("{}, state {}, {}", Owner().Path(), ActiveStateName(), action.Name()),
                                std::current_exception());
        action.SetFinished(); // the graph goes on
    }
    action.m_callVisit = outer;
}

bool Graph::CallAll(Step step, bool GraphAction::* isWanted)
{
    const uint32_t visit = m_visit;
    for (auto& action : *m_active) {
        if (action->m_isActive && (*action).*isWanted) Call(*action, step);
        if (m_visit != visit) return false;
    }
    return true;
}

bool Graph::IsAnyActive(bool GraphAction::* isWanted) const
{
    return m_state && std::ranges::any_of(*m_active, [&](auto& action) { return action->m_isActive && (*action).*isWanted; });
}

void Graph::CheckFinished()
{
    if (!m_state || m_hasFinished || IsAnyActive(&GraphAction::m_isActive)) return;
    m_hasFinished = true;
    SendEvent("FINISHED");
}

bool Graph::RunFrame(uint64_t frame)
{
    if (!IsRunning()) return false;
    Begin();
    if (m_state && m_enteredInFrame != frame && !CallAll(&GraphAction::OnUpdate, &GraphAction::m_wantsUpdates)) return true;
    CheckFinished();
    return IsAnyActive(&GraphAction::m_wantsUpdates);
}

Task Graph::RunFixedSteps()
{
    while (IsAnyActive(&GraphAction::m_wantsFixedSteps)) {
        co_await FixedStep();
        if (m_state && CallAll(&GraphAction::OnFixedStep, &GraphAction::m_wantsFixedSteps)) CheckFinished();
    }
}

const bool Graph::g_described = Describe<Graph>("Graph").Order(100).Set<&Graph::m_asset>("graph");

}
