// What flow graphs do with other flow graphs.
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/graph/GraphAction.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FEFlowFsm.h"
#include "ui/flow/ScreensAhead.h"

namespace ZTGUI::Fsm {

using engine::Describe;
using engine::GraphAction;
using ZT::FEFlowController;

// <ZTGUI.Fsm.SendFEFlowEvent event="ON_HOME"/>, to the primary stack
class SendFEFlowEvent : public GraphAction {
    std::string m_eventID;
    void OnEnter() override
    {
        // Finish comes first, so that the action is already done when the event goes out and may
        // move a graph on.
        Finish();
        ZT::SendFlowEvent(m_eventID);
    }
    static const bool g_described;
};
const bool SendFEFlowEvent::g_described = Describe<SendFEFlowEvent>("ZTGUI.Fsm.SendFEFlowEvent").Set<&SendFEFlowEvent::m_eventID>("event");

// Like SendFEFlowEvent, but content names the stack.
class SendFEFlowEventToStack : public GraphAction {
    std::string m_eventID, m_stackName;
    void OnEnter() override
    {
        Finish();
        ZT::SendFlowEvent(m_eventID, m_stackName);
    }
    static const bool g_described;
};
const bool SendFEFlowEventToStack::g_described = Describe<SendFEFlowEventToStack>("ZTGUI.Fsm.SendFEFlowEventToStack")
                                                     .Set<&SendFEFlowEventToStack::m_eventID>("event")
                                                     .Set<&SendFEFlowEventToStack::m_stackName>("stack");

// <ZTGUI.Fsm.PushFlowFsm fsm="HeroCard"/>, on the graph's own stack. The state waits for the event with which the sub-flow ends.
class PushFlowFsm : public GraphAction, public ZT::ShowsScreens {
    std::string m_fsmName, m_overrideEnterEvent;
    // Looks ahead without pushing anything. For HeroCard the template FEFlowFsms/HeroCard is asked
    // for its graph, and the names are those of the screens to which its enter event leads. A
    // template that is not found, or has no graph asset, adds none.
    void AddScreensTo(std::vector<std::string>& names) const override
    {
        const engine::SceneObject* flow = engine::World::Current().FindTemplate("FEFlowFsms/" + m_fsmName);
        const engine::Ref<engine::Graph> graph = flow ? flow->Get<engine::Graph>() : nullptr;
        // An override goes first, as in FEFlowFsm::OnPushed. ON_ENTER is what m_enterEvent holds
        // there by default.
        const std::string_view event = m_overrideEnterEvent.empty() ? "ON_ENTER" : std::string_view(m_overrideEnterEvent);
        if (graph && graph->Asset()) ZT::ScreensAhead::AddFrom(*graph->Asset(), event, names);
    }
    void OnEnter() override
    {
        Finish();
        // The graph needs an FEFlowFsm beside it, as the stack name is read from there. The
        // sub-flow thus lands on the stack of the flow that pushes it.
        FEFlowController::Instance()->PushFlowFsm(m_fsmName, m_overrideEnterEvent, GetGraph().Get<ZT::FEFlowFsm>()->StackName());
    }
    static const bool g_described;
};
const bool PushFlowFsm::g_described = Describe<PushFlowFsm>("ZTGUI.Fsm.PushFlowFsm")
                                          .Set<&PushFlowFsm::m_fsmName>("fsm")
                                          .Set<&PushFlowFsm::m_overrideEnterEvent>("enter_event");

// Ends the sub-flow that it stands in.
class PopFlowFsm : public GraphAction {
    // The state that pushed the sub-flow needs a transition for this event, or it goes on waiting
    // after the pop.
    std::string m_parentExitEvent = "ON_DONE";
    void OnEnter() override
    {
        Finish();
        // The sub-flow is named by the object on which the graph stands, not by the graph's asset.
        FEFlowController::Instance()->PopFlowFsm(Owner()->Name(), m_parentExitEvent, GetGraph().Get<ZT::FEFlowFsm>()->StackName());
    }
    static const bool g_described;
};
const bool PopFlowFsm::g_described = Describe<PopFlowFsm>("ZTGUI.Fsm.PopFlowFsm").Set<&PopFlowFsm::m_parentExitEvent>("exit_event");

}
