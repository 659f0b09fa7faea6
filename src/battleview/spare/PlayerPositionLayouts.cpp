/*
 * Ties the names used in data to the fields of a layout and to the list of layouts; there is no
 * other logic here, and the choice of a layout is left to whoever reads m_layouts.
 */
#include "battleview/spare/PlayerPositionLayouts.h"
#include "engine/core/Describe.h"

namespace Match3 {

const bool PlayerPositionLayouts::Layout::g_described = engine::Describe<Layout>("PlayerPositionLayouts.Layout")
                                                            .Set<&Layout::m_name>("name")
                                                            .Set<&Layout::m_positions>("place")
                                                            .Set<&Layout::m_special>("special")
                                                            .Set<&Layout::m_teamSpecial>("team_special");
const bool PlayerPositionLayouts::g_described =
    engine::Describe<PlayerPositionLayouts>("Match3.PlayerPositionLayouts").Set<&PlayerPositionLayouts::m_layouts>("layout");

}
