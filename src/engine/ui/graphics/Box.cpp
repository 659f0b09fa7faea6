/*
 * Draws a panel as at most two shapes: a shadow, if there is one, and over it the box with its rim
 * and its two colours. The setters mark the graphic as changed only when the value differs from
 * the old one.
 */
#include "engine/ui/graphics/Box.h"
#include "engine/core/Describe.h"
#include "engine/picture/UiShapes.h"

namespace engine {

void Box::SetRadius(float radius)
{
    if (std::exchange(m_radius, radius) != radius) MarkChanged();
}

void Box::SetRimColor(Color color)
{
    if (std::exchange(m_rimColor, color) != color) MarkChanged();
}

void Box::SetBottomColor(Color color)
{
    if (std::exchange(m_bottom, color) != color) MarkChanged();
}

void Box::Populate(UiMesh& mesh)
{
    const Rect& area = GetRect().LocalRect();
    // A shadow without softness still shows if it is dropped, as a hard edge below the box.
    if (m_shadow > 0 || m_shadowDrop != 0) {
        // Heights grow upwards, so a positive drop lowers the shadow. It has to be added before
        // the box to lie under it.
        const Rect below{area.x, area.y - m_shadowDrop, area.width, area.height};
        AddShadow(mesh.m_vertices, {below, m_radius, 0, m_shadowColor, m_shadowColor}, m_shadow);
    }
    // Only the alpha decides: a bottom colour with alpha 0 gives a box of one colour, whatever its
    // other parts are.
    const Color bottom = m_bottom.a > 0 ? m_bottom : m_color;
    AddBox(mesh.m_vertices, {area, m_radius, m_rim, m_color, bottom, m_rimColor});
}

const bool Box::g_described = Describe<Box>("Box")
                                  .Property<&Box::Radius, &Box::SetRadius>("radius")
                                  .Set<&Box::m_rim>("rim")
                                  .Property<&Box::RimColor, &Box::SetRimColor>("rim_color")
                                  .Property<&Box::BottomColor, &Box::SetBottomColor>("bottom_color")
                                  .Set<&Box::m_shadow>("shadow")
                                  .Set<&Box::m_shadowDrop>("shadow_drop")
                                  .Set<&Box::m_shadowColor>("shadow_color");

}
