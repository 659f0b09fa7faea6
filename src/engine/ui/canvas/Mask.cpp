/*
 * Reports a mask that goes on or off, or has a setting set, as a change of order and not just of
 * look, because the canvas's list keeps masks as scopes around the graphics below them.
 */
#include "engine/ui/canvas/Mask.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/Canvas.h"

namespace engine {

void RectMask::OnEnable() { Canvas::NoteOrderChange(Owner()); }
void RectMask::OnDisable() { Canvas::NoteOrderChange(Owner()); }

void Mask::SetShowsGraphic(bool shows)
{
    m_showsGraphic = shows;
    Canvas::NoteOrderChange(Owner());
}

void Mask::SetHole(bool isHole)
{
    m_isHole = isHole;
    Canvas::NoteOrderChange(Owner());
}

void Mask::OnEnable() { Canvas::NoteOrderChange(Owner()); }
void Mask::OnDisable() { Canvas::NoteOrderChange(Owner()); }

const bool RectMask::g_described = Describe<RectMask>("RectMask");
const bool Mask::g_described = Describe<Mask>("Mask").Set<&Mask::m_showsGraphic>("shows_graphic").Set<&Mask::m_isHole>("hole");

}
