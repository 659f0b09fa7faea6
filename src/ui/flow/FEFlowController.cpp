#include "ui/flow/FEFlowController.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/graph/Graph.h"
#include "engine/ui/widgets/FlowEvents.h"
#include "foundation/Assert.h"
#include "foundation/Debug.h"
#include "foundation/scene/SceneObjectUtils.h"
#include "ui/flow/FEFlowFsm.h"
#include "ui/flow/FlowStackOf.h"

namespace ZT {

using engine::Graph;
using engine::Ref;
using engine::SceneObject;

static const engine::WorldLocal<Ref<FEFlowController>> g_instance;

Ref<FEFlowController> FEFlowController::Instance() { return *g_instance; }

void FEFlowController::Awake()
{
    Assert::Test(!*g_instance, "Flow controller already exists", *g_instance);
    *g_instance = this;
    for (const Ref<FEFlowFsm>& fsm : Owner().GetAllBelow<FEFlowFsm>()) {
        if (fsm->Type() == FEFlowFsm::eType::Primary) m_fsmStack.insert(m_fsmStack.begin(), {fsm});
        if (fsm->Type() == FEFlowFsm::eType::Secondary) m_fsmStack.push_back({fsm});
    }
    engine::FlowEvents::SetSender([](SceneObject& source, const std::string& event) {
        if (Instance()) Instance()->SendFlowEvent(event, FlowStackOf(source));
    });
}

void FEFlowController::OnDestroy()
{
    if (*g_instance == this) *g_instance = nullptr;
}

// Stacks

FEFlowController::Stack* FEFlowController::FindStack(std::string_view stackName)
{
    for (Stack& stack : m_fsmStack)
        if (stack.front()->StackName() == stackName) return &stack;
    return m_fsmStack.empty() ? nullptr : &m_fsmStack.front();
}

const FEFlowController::Stack& FEFlowController::GetStack(std::string_view stackName) const
{
    static const Stack g_none;
    const Stack* stack = const_cast<FEFlowController*>(this)->FindStack(stackName);
    return stack ? *stack : g_none;
}

bool FEFlowController::IsOnStack(const FEFlowFsm& fsm) const
{
    return std::ranges::any_of(m_fsmStack, [&](const Stack& stack) { return std::ranges::find(stack, &fsm) != stack.end(); });
}

Ref<Graph> FEFlowController::GetCurrentFsm(std::string_view stackName) const
{
    const Stack& stack = GetStack(stackName);
    return stack.empty() ? Ref<Graph>() : stack.back()->GetFsm();
}

std::string FEFlowController::GetCurrentFsmName(std::string_view stackName) const
{
    const Stack& stack = GetStack(stackName);
    return stack.empty() ? "none" : stack.back()->Name();
}

std::string FEFlowController::GetCurrentStateName(std::string_view stackName) const
{
    const Ref<Graph> graph = GetCurrentFsm(stackName);
    return graph ? graph->ActiveStateName() : "none";
}

bool FEFlowController::IsAtState(std::string_view stateName, std::string_view stackName) const
{
    return GetCurrentStateName(stackName) == stateName;
}

void FEFlowController::SetState(std::string_view stateName, std::string_view stackName)
{
    if (const Ref<Graph> graph = GetCurrentFsm(stackName)) graph->SetState(stateName);
    Assert::TestFormat(IsAtState(stateName, stackName), this, "Failed to set state {}", stateName);
}

bool FEFlowController::SendFlowEvent(std::string_view eventName, std::string_view stackName)
{
    const Ref<Graph> graph = GetCurrentFsm(stackName);
    if (!graph) return false;
    const auto answers = [&](std::span<const engine::GraphTransition> transitions) {
        return std::ranges::find(transitions, eventName, &engine::GraphTransition::m_event) != transitions.end();
    };
    const bool isHandled = answers(graph->ActiveTransitions()) || answers(graph->GlobalTransitions());
    graph->SendEvent(eventName);
    return isHandled;
}

// Sub-flows

void FEFlowController::RegisterSubFsm(FEFlowFsm& fsm) { m_subFlowFsms[fsm.Name()] = &fsm; }

void FEFlowController::UnregisterSubFsm(FEFlowFsm& fsm)
{
    const auto found = m_subFlowFsms.find(fsm.Name());
    if (found != m_subFlowFsms.end() && found->second == &fsm) m_subFlowFsms.erase(found);
    for (Stack& stack : m_fsmStack) std::erase(stack, &fsm);
    std::erase_if(m_fsmStack, [](const Stack& stack) { return stack.empty(); });
}

Ref<FEFlowFsm> FEFlowController::FindFsm(std::string_view fsmName)
{
    const auto found = m_subFlowFsms.find(fsmName);
    if (found != m_subFlowFsms.end() && found->second) return found->second;
    if (const Ref<FEFlowFsm> child = SceneObjectUtils::GetChildComponent<FEFlowFsm>(Owner(), fsmName)) return child;
    engine::World& world = engine::World::Current();
    const SceneObject* original = world.FindTemplate("FEFlowFsms/" + std::string(fsmName));
    if (!original || !original->Get<FEFlowFsm>()) return {};
    SceneObject& object = world.Instantiate(*original, &Owner());
    object.SetName(std::string(fsmName));
    return object.Get<FEFlowFsm>();
}

void FEFlowController::PushFlowFsm(std::string_view fsmName, std::string_view overrideEnterEvent, std::string_view stackName)
{
    const Ref<FEFlowFsm> fsm = m_fsmStack.empty() ? Ref<FEFlowFsm>() : FindFsm(fsmName);
    if (!fsm) return Debug::LogErrorCat("Couldn't find sub fsm ", fsmName);
    fsm->Owner().SetActive(true);
    Stack& stack = *FindStack(stackName);
    const Ref<Graph> parent = stack.back()->GetFsm();
    stack.push_back(fsm);
    fsm->SetStackName(stack.front()->StackName());
    fsm->OnPushed(parent, overrideEnterEvent);
}

void FEFlowController::PopFlowFsm(std::string_view fsmName, std::string_view exitEvent, std::string_view stackName)
{
    Stack* stack = FindStack(stackName);
    if (!stack || stack->size() < 2 || stack->back()->Name() != fsmName) return;
    const Ref<FEFlowFsm> fsm = stack->back();
    stack->pop_back();
    fsm->OnPopped(exitEvent);
    if (fsm && !IsOnStack(*fsm)) fsm->Owner().SetActive(false); // the parent may have pushed it again
}

void FEFlowController::RemoveAllChildFsms(std::string_view stackName)
{
    const Stack before = GetStack(stackName);
    for (size_t i = before.size(); i-- > 1;) {
        if (!before[i] || before[i]->Type() != FEFlowFsm::eType::Child) continue;
        before[i]->Owner().SetActive(false);
        if (Stack* stack = FindStack(stackName)) std::erase(*stack, before[i]);
    }
}

const bool FEFlowController::g_described = engine::Describe<FEFlowController>("ZT.FEFlowController");

}
