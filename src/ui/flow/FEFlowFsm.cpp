/*
 * Ties a graph to the flow controller. It registers at the start, notes on a push which state of
 * the parent graph it was pushed from, and on a pop tells the parent only if that still stands
 * there. OnPushed has to come before OnPopped, which relies on the parent and state name kept by
 * it.
 */
#include "ui/flow/FEFlowFsm.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "ui/flow/FEFlowController.h"

namespace ZT {

using engine::Graph;
using engine::Ref;

Ref<Graph> FEFlowFsm::GetFsm() const { return Get<Graph>(); }

// A sub-flow that stands below the controller from the start sleeps until it is pushed. One that was made for a push starts on its stack.
void FEFlowFsm::Start()
{
    const Ref<FEFlowController> controller = FEFlowController::Instance();
    if (!controller) return;
    controller->RegisterSubFsm(*this);
    if (m_type == eType::Child && !controller->IsOnStack(*this)) Owner().SetActive(false);
}

void FEFlowFsm::OnDestroy()
{
    if (FEFlowController::Instance()) FEFlowController::Instance()->UnregisterSubFsm(*this);
}

void FEFlowFsm::OnPushed(Ref<Graph> parentFsm, std::string_view overrideEnterEvent)
{
    m_parentFSM = parentFsm;
    m_parentState = parentFsm ? parentFsm->ActiveStateName() : "";
    GetFsm()->SendEvent(overrideEnterEvent.empty() ? std::string_view(m_enterEvent) : overrideEnterEvent);
}

void FEFlowFsm::OnPopped(std::string_view exitEvent)
{
    // Pushed from a state Home, the parent hears ON_DONE only while it is in Home. Elsewhere the
    // same event could set off a transition meant for another sub-flow.
    if (m_parentFSM && m_parentFSM->ActiveStateName() == m_parentState) m_parentFSM->SendEvent(exitEvent);
}

const bool FEFlowFsm::g_described = engine::Describe<FEFlowFsm>("ZT.FEFlowFsm")
                                        .Set<&FEFlowFsm::m_type>("type")
                                        .Set<&FEFlowFsm::m_stackName>("stack")
                                        .Set<&FEFlowFsm::m_enterEvent>("enter_event")
                                        .Requires<Graph>();

}
