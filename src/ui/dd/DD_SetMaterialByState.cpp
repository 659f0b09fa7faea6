/*
 * Finds the material row for a value, or else the default state's, and sets the material and
 * raises the event only when the row changes.
 */
#include "ui/dd/DD_SetMaterialByState.h"
#include "engine/core/Describe.h"

namespace ZT {

void DD_SetMaterialByState::OnVariableUpdated(const engine::Value& value)
{
    const auto* row = FindRow(m_states, value);
    if (!row) row = FindRow(m_states, m_defaultState);
    // Rows are compared by address, so m_states must stay put once one is shown.
    if (!row || std::exchange(m_shown, row) == row) return;
    if (!m_renderer) m_renderer = Get<engine::Renderer>();
    m_renderer->SetMaterial(row->m_value);
    OnMaterialChanged();
}

const bool DD_SetMaterialByState::g_described = engine::Describe<DD_SetMaterialByState>("ZT.DD_SetMaterialByState")
                                                    .Set<&DD_SetMaterialByState::m_states>("state")
                                                    .Set<&DD_SetMaterialByState::m_defaultState>("default");

}
