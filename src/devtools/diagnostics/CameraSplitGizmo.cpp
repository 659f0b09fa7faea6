/*
 * Finds eight evenly spaced points across the camera's view at a set distance, then draws an
 * upright line on the panel through the place where each appears on screen.
 */
#include "devtools/diagnostics/CameraSplitGizmo.h"
#include "devtools/panel/DebugGui.h"
#include "engine/core/Describe.h"
#include "engine/picture/Camera.h"
#include <numbers>

using engine::Camera, engine::Vector3;

std::array<Vector3, CameraSplitGizmo::STRIPS + 1> CameraSplitGizmo::Ends() const
{
    const Camera& camera = *Get<Camera>();
    const engine::Transform& place = Owner().GetTransform();
    // Half the view's width: the field of view is in degrees, so dividing by 360 halves the angle
    // too. With 60 degrees, distance 10 and aspect 2 it is about 11.5.
    const float width = m_distance * std::tan(camera.FieldOfView() * std::numbers::pi_v<float> / 360) * camera.Aspect();
    std::array<Vector3, STRIPS + 1> ends;
    for (int i = 0; i <= STRIPS; ++i)
        ends[size_t(i)] = place.Position() + place.Right() * std::lerp(-width, width, float(i) / STRIPS) + place.Forward() * m_distance;
    return ends;
}

// Seen from the camera itself each of them is a point: the line goes up and down from there.
void CameraSplitGizmo::OnDrawGizmos(float scale) const
{
    const Camera& camera = *Get<Camera>();
    // Screen pixels divided by the scale give the panel's units.
    const float height = engine::Picture::Instance().Size().y / scale;
    for (const Vector3 end : Ends()) {
        const float x = camera.WorldToScreen(end).x / scale;
        DebugGui::Line({x, 0}, {x, height}, {255, 214, 90, 200});
    }
}

const bool CameraSplitGizmo::g_described =
    engine::Describe<CameraSplitGizmo>("CameraSplitGizmo").Set<&CameraSplitGizmo::m_distance>("distance");
