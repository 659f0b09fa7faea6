#include "engine/ui/widgets/CallOnClick.h"
#include "engine/core/BoundCall.h"
#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/Toggle.h"

namespace engine {

void CallOnClick::Awake()
{
    if (const auto toggle = Get<Toggle>())
        toggle->m_onChosen.Add(this, &CallOnClick::OnClick);
    else
        Get<Button>()->m_onClick.Add(this, &CallOnClick::OnClick);
}

void CallOnClick::OnClick()
{
    SceneObject& target = m_target ? *m_target : Owner();
    if (!CallNearest(target, m_operation, m_object ? Value(m_object) : m_with))
        LogError("{}: nothing above {} has an operation {}", Owner().Path(), target.Name(), m_operation);
}

const bool CallOnClick::g_described = Describe<CallOnClick>("CallOnClick")
                                          .Set<&CallOnClick::m_operation>("operation")
                                          .Set<&CallOnClick::m_with>("with")
                                          .Set<&CallOnClick::m_object>("object")
                                          .Set<&CallOnClick::m_target>("on");

}
