#include "engine/physics/spare/TriggerBox.h"
#include "engine/core/Describe.h"

namespace engine {

void TriggerBox::FixedUpdate() { m_touches.Report(Owner(), "OnTrigger", Touched()); }

void TriggerBox::OnDisable()
{
    BoxCollider::OnDisable();
    m_touches.Forget();
}

const bool TriggerBox::g_described = Describe<TriggerBox>("TriggerBox");

}
