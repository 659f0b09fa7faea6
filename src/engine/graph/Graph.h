#pragma once
// Runs a state machine on an object. Several may stand on one object.
//
// It enters its start state with the first event sent to it after its activation, at the latest before the frame's late updates, and
// starts again when it is activated again. Events act at once, also those that an action sends while another is under way: what was still
// to be done in the state that is left is dropped. A state's own answer to an event goes before one that holds in every state.
#include "engine/core/Component.h"
#include "engine/graph/GraphAsset.h"

namespace engine {

class Graph : public Component {
public:
    void SendEvent(std::string_view event); // ignored on an inactive object
    void SetState(std::string_view state);  // whatever leads there or not; an unknown name changes nothing
    void Restart();
    // Of the active state; of the start state while that is still to be entered. Empty when the graph doesn't run.
    const std::string& ActiveStateName() const;
    std::span<const GraphTransition> ActiveTransitions() const;
    std::span<const GraphTransition> GlobalTransitions() const;
    const GraphAsset* Asset() const { return m_asset.get(); } // none when it has no file

    // They exist from the start, on an inactive object too.
    std::span<GraphVariable> Variables();               // by kind
    GraphVariable* FindVariable(std::string_view name); // none when there is no such
    GraphVariable* FindVariable(std::string_view name, eVariable kind);

private:
    friend class GraphAction;
    friend class GraphFrames;
    static constexpr int LONGEST_CHAIN = 500; // of states entered within one call
    using Actions = std::vector<std::unique_ptr<GraphAction>>;
    using Step = void (GraphAction::*)();
    struct Order {
        std::string m_name;
        bool m_isState;
    };

    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;
    void Prepare();
    const GraphState* StateNow() const;
    void Begin();
    void Enter(const GraphState& state);
    void EnterActions(const GraphState& state);
    void Leave();
    Actions& ActionsOf(const GraphState& state);
    void Call(GraphAction& action, Step step);
    bool CallAll(Step step, bool GraphAction::* isWanted); // false when the state was left meanwhile
    bool IsAnyActive(bool GraphAction::* isWanted) const;
    bool MustWait(std::string_view name, bool isState);
    void FollowOrders();
    void CheckFinished();
    bool RunFrame(uint64_t frame); // false when the state has nothing to do in later frames
    Task RunFixedSteps();

    std::shared_ptr<GraphAsset> m_asset;
    std::vector<GraphVariable> m_variables;
    std::vector<Actions> m_actions;      // of each state, made when it is first entered
    const GraphState* m_state = nullptr; // the active one
    Actions* m_active = nullptr;         // its actions
    std::vector<Order> m_orders;         // events and forced states that came while one was being left, or before the graph woke
    TaskHandle m_fixedSteps;
    uint64_t m_enteredInFrame = 0;
    uint32_t m_visit = 0; // another number whenever a state is entered or left
    int m_depth = 0, m_chain = 0;
    bool m_hasBegun = false, m_isLeaving = false, m_hasFinished = false, m_isInFrames = false;
    static const bool g_described;
};

}
