#include "ui/widgets/SimpleStateMachine.h"
#include "engine/core/Describe.h"
#include "engine/graph/GraphAction.h"
#include "foundation/Debug.h"
#include "foundation/scene/SceneObjectUtils.h"

namespace ZT {

using engine::Ref, engine::SceneObject;

// Each state wakes once, hidden ones too, so that what lies in it gets its data.
void SimpleStateMachine::Awake()
{
    SceneObjectUtils::ActivateChildren(Owner(), true);
    StartTask(ShowStateLater());
}

engine::Task SimpleStateMachine::ShowStateLater()
{
    co_await engine::NextFrame();
    for (size_t i = 0; i < Owner().ChildCount(); ++i)
        if (Owner().Child(i).Name() != m_state) Owner().Child(i).SetActive(false);
}

void SimpleStateMachine::ShowState()
{
    for (size_t i = 0; i < Owner().ChildCount(); ++i) Owner().Child(i).SetActive(Owner().Child(i).Name() == m_state);
}

void SimpleStateMachine::SetState(std::string_view state)
{
    if (m_state == state) return;
    m_state = state;
    ShowState();
}

Ref<SceneObject> SimpleStateMachine::GetStateObject(std::string_view state) const
{
    for (const auto& child : Owner().Children())
        if (child->Name() == state) return child.get();
    return {};
}

engine::Transform* SimpleStateMachine::GetCurrentStateTransform() const
{
    const Ref<SceneObject> state = GetCurrentStateSceneObject();
    return state ? &state->GetTransform() : nullptr;
}

const bool SimpleStateMachine::g_described =
    engine::Describe<SimpleStateMachine>("ZT.SimpleStateMachine").Set<&SimpleStateMachine::m_state>("state");

}

namespace ZT::Fsm {

class SetSimpleStateMachine : public engine::GraphAction {
    Ref<SimpleStateMachine> m_stateMachine;
    std::string m_state;
    void OnEnter() override
    {
        if (!m_stateMachine && Owner()) m_stateMachine = Owner()->Get<SimpleStateMachine>();
        if (m_stateMachine)
            m_stateMachine->SetState(m_state);
        else
            Debug::LogError(fmt::format("Null SimpleStateMachine in SetSimpleStateMachine action in {}", Owner() ? Owner()->Name() : ""),
                            Owner().Get());
        Finish();
    }
    static const bool g_described;
};
const bool SetSimpleStateMachine::g_described = engine::Describe<SetSimpleStateMachine>("ZT.Fsm.SetSimpleStateMachine")
                                                    .Set<&SetSimpleStateMachine::m_stateMachine>("machine")
                                                    .Set<&SetSimpleStateMachine::m_state>("state");

}
