#include "engine/ui/widgets/CallOnClick.h"
#include "engine/core/BoundCall.h"
#include "engine/core/Describe.h"
#include "engine/core/Log.h"
#include "engine/ui/widgets/Button.h"

namespace engine {

void CallOnClick::Awake() { Get<Button>()->m_onClick.Add(this, &CallOnClick::OnClick); }

void CallOnClick::OnClick()
{
    if (!CallNearest(Owner(), m_operation, m_with)) LogError("{}: nothing above has an operation {}", Owner().Path(), m_operation);
}

const bool CallOnClick::g_described =
    Describe<CallOnClick>("CallOnClick").Set<&CallOnClick::m_operation>("operation").Set<&CallOnClick::m_with>("with");

}
