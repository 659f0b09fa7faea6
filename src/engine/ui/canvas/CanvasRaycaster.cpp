/*
 * Finds what a pointer meets at a screen point by asking the nearest canvas above that has its own
 * order, and remembers when it stopped catching.
 */
#include "engine/ui/canvas/CanvasRaycaster.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/Graphic.h"

namespace engine {

Canvas* CanvasRaycaster::GetCanvas() const { return GetAbove<Canvas>(); }

Scratch<Ref<Graphic>> CanvasRaycaster::Raycast(Vector2 point) const
{
    Scratch<Ref<Graphic>> hits;
    // Without such a canvas the hits stay empty.
    Canvas* canvas = GetCanvas();
    while (canvas && !canvas->HasOwnOrder()) canvas = canvas->Owner().Parent()->GetAbove<Canvas>();
    if (canvas) canvas->Content().FindHits(point, canvas->GetCamera(), hits);
    return hits;
}

// Unscaled, as the times that HasCaughtSince compares it with.
void CanvasRaycaster::OnDisable() { m_stoppedAt = World::Current().GetClock().UnscaledTime(); }

const bool CanvasRaycaster::g_described = Describe<CanvasRaycaster>("CanvasRaycaster");

}
