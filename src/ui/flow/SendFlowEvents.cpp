/*
 * Passes input and screen messages on to flow graphs, either by an event to a flow stack, by
 * pushing a sub-flow, or by an event straight to one graph. The back button and keys find their
 * stack through FlowStackOf, while clicks ask the layer above or use a name from content. The
 * components that listen to a Button subscribe in Awake and act in OnClick. Messages such as
 * OnBackButton and OnFocus reach their methods through the descriptions below.
 */
#include "ui/flow/SendFlowEvents.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "engine/ui/widgets/Button.h"
#include "foundation/Assert.h"
#include "ui/flow/FEFlowController.h"
#include "ui/flow/FlowStackOf.h"
#include "ui/screens/FELayer.h"

namespace ZT {

using engine::Button;
using engine::Describe;
using engine::Graph;

// Unlike FlowStackOf this does not ask for a screen first. Without a layer above, the name is
// empty.
static std::string StackOfLayer(const engine::Component& component)
{
    const engine::Ref<FELayer> layer = component.GetAbove<FELayer>();
    return layer ? layer->StackName() : "";
}

void SendFlowEventOnBackButton::OnBackButton()
{
    // The method is bound to a message by name, and a component that is switched off keeps quiet
    // by this test.
    if (IsEnabled()) SendFlowEvent(m_eventName, FlowStackOf(Owner()));
}

void SendFlowEventOnKeyPress::Update()
{
    if (engine::Input::Instance().WentDown(m_keyName)) SendFlowEvent(m_eventName, FlowStackOf(Owner()));
}

// Handles the pointer itself, so the object needs no Button, unlike with the components below.
void SendFlowEventOnClick::OnPointerClick(engine::PointerEventData&) { SendFlowEvent(m_eventName, StackOfLayer(*this)); }

// The object has to carry a Button, as for the other two that subscribe in their Awake.
void SendFlowEventToNamedStackOnClick::Awake() { Get<Button>()->m_onClick.Add(this, &SendFlowEventToNamedStackOnClick::OnClick); }
void SendFlowEventToNamedStackOnClick::OnClick() { SendFlowEvent(m_eventName, m_stackName); }

void PushFlowFsmOnClick::Awake() { Get<Button>()->m_onClick.Add(this, &PushFlowFsmOnClick::OnClick); }
// The layer is looked up at each click and not kept, so an object that was moved below another
// layer uses the stack of that one. FEFlowFsm::OnPushed takes an empty enter event to mean the
// sub-flow's own.
void PushFlowFsmOnClick::OnClick() { FEFlowController::Instance()->PushFlowFsm(m_fsmName, m_enterEvent, StackOfLayer(*this)); }

void SendFsmEventOnClick::Awake()
{
    if (!m_fsm) m_fsm = GetAbove<Graph>();
    // Reports a missing graph when the object wakes, together with its name, and not only once
    // somebody clicks.
    Assert::TestFormat(m_fsm, &Owner(), "SendFsmEventOnClick: Failed to find FSM. {}", Name());
    Get<Button>()->m_onClick.Add(this, &SendFsmEventOnClick::OnClick);
}

void SendFsmEventOnClick::OnClick()
{
    // Awake may have found no graph; the click then does nothing.
    if (m_fsm) m_fsm->SendEvent(m_eventName);
}

// The graph has to stand on the same object; none is searched for above.
void SendScreenTransitionEvents::SendToGraph(const std::string& event) { Get<Graph>()->SendEvent(event); }

const bool SendFlowEventOnBackButton::g_described = Describe<SendFlowEventOnBackButton>("ZT.SendFlowEventOnBackButton")
                                                        .Set<&SendFlowEventOnBackButton::m_eventName>("event")
                                                        .On<&SendFlowEventOnBackButton::OnBackButton>("OnBackButton");

const bool SendFlowEventOnKeyPress::g_described = Describe<SendFlowEventOnKeyPress>("ZT.SendFlowEventOnKeyPress")
                                                      .Set<&SendFlowEventOnKeyPress::m_keyName>("key")
                                                      .Set<&SendFlowEventOnKeyPress::m_eventName>("event");

const bool SendFlowEventOnClick::g_described =
    Describe<SendFlowEventOnClick>("ZT.SendFlowEventOnClick").Set<&SendFlowEventOnClick::m_eventName>("event");

const bool SendFlowEventToNamedStackOnClick::g_described = Describe<SendFlowEventToNamedStackOnClick>("ZT.SendFlowEventToNamedStackOnClick")
                                                               .Set<&SendFlowEventToNamedStackOnClick::m_eventName>("event")
                                                               .Set<&SendFlowEventToNamedStackOnClick::m_stackName>("stack");

const bool PushFlowFsmOnClick::g_described = Describe<PushFlowFsmOnClick>("ZT.PushFlowFsmOnClick")
                                                 .Set<&PushFlowFsmOnClick::m_fsmName>("fsm")
                                                 .Set<&PushFlowFsmOnClick::m_enterEvent>("enter_event");

const bool SendFsmEventOnClick::g_described = Describe<SendFsmEventOnClick>("ZT.SendFsmEventOnClick")
                                                  .Set<&SendFsmEventOnClick::m_fsm>("graph")
                                                  .Set<&SendFsmEventOnClick::m_eventName>("event");

using Events = SendScreenTransitionEvents;
// Each message gets its own instance of Send, with the member as template argument. OnFocus runs
// the one for m_focus, which reads the member at that moment and so sends ON_FOCUS or the name
// that content has set. A further message needs a member, a Set and an On together.
const bool Events::g_described = Describe<Events>("ZT.SendScreenTransitionEvents")
                                     .Set<&Events::m_transitionInStarted>("in_started")
                                     .Set<&Events::m_transitionInFinished>("in_finished")
                                     .Set<&Events::m_transitionOutStarted>("out_started")
                                     .Set<&Events::m_transitionOutFinished>("out_finished")
                                     .Set<&Events::m_focus>("focus")
                                     .Set<&Events::m_unfocus>("unfocus")
                                     .On<&Events::Send<&Events::m_transitionInStarted>>("OnTransitionInStarted")
                                     .On<&Events::Send<&Events::m_transitionInFinished>>("OnTransitionInFinished")
                                     .On<&Events::Send<&Events::m_transitionOutStarted>>("OnTransitionOutStarted")
                                     .On<&Events::Send<&Events::m_transitionOutFinished>>("OnTransitionOutFinished")
                                     .On<&Events::Send<&Events::m_focus>>("OnFocus")
                                     .On<&Events::Send<&Events::m_unfocus>>("OnUnfocus");

}
