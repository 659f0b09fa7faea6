/*
 * Keeps a graphic's tint and tells the canvas when it differs.
 */
#include "engine/ui/canvas/CanvasRenderer.h"
#include "engine/ui/canvas/Canvas.h"

namespace engine {

void CanvasRenderer::SetTint(Color tint)
{
    if (tint == m_tint) return;
    m_tint = tint;
    Canvas::NoteChange();
}

}
