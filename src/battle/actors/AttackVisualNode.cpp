#include "battle/actors/AttackVisualNode.h"
#include "engine/core/Describe.h"

namespace AttackVisuals {

const bool AttackVisualNode::g_described =
    engine::Describe<AttackVisualNode>("AttackVisuals.AttackVisualNode").Set<&AttackVisualNode::m_id>("id");

}
