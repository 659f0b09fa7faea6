#include "ui/spare/CrosshairInputModule.h"
#include "engine/core/Describe.h"
#include "engine/input/Input.h"
#include "engine/picture/Camera.h"
#include "engine/ui/graphics/Label.h"
#include "engine/ui/pointer/EventSystem.h"
#include <fmt/ranges.h>

namespace ZT {

using engine::PointerEventData;

void CrosshairInputModule::Start()
{
    if (!m_uiCamera) return;
    const engine::Vector2 size = m_uiCamera->PixelRect().Size();
    m_cameraCenter = {float(int(size.x) / 2), float(int(size.y) / 2)};
    ShowDebugLine(fmt::format("Camera center: {}, {}", m_cameraCenter.x, m_cameraCenter.y));
}

void CrosshairInputModule::Process()
{
    if (!m_uiCamera) return;
    SendUpdateSelected();
    const bool isPressed = engine::Input::Instance().IsDown(engine::eMouse::Left);
    m_isButtonPressedChanged = std::exchange(m_isButtonPressed, isPressed) != isPressed;
    const std::shared_ptr<PointerEventData> pointer = GetPointer(PointerEventData::MOUSE).shared_from_this();
    Aim(*pointer);
    if (m_isButtonPressedChanged) m_pressedDistance = 0;
    ProcessPress(*pointer, MyIsButtonPressedThisFrame(), MyIsButtonReleasedThisFrame());
    MovePointerTo(*pointer, pointer->m_currentRaycast.m_object);
    Drag(*pointer);
}

// The pointer moves by how far the point under it has moved since the last frame, squared.
void CrosshairInputModule::Aim(PointerEventData& pointer)
{
    const engine::Scratch<engine::RaycastHit> hits = engine::EventSystem::Raycast(m_cameraCenter);
    pointer.m_currentRaycast = hits.empty() ? engine::RaycastHit() : hits.front();
    const engine::Transform& camera = m_uiCamera->GetTransform();
    const engine::Vector3 point = camera.Position() + camera.Forward() * pointer.m_currentRaycast.m_distance;
    const float distance = (point - std::exchange(m_lastRaycastHitPoint, point)).Length();
    pointer.m_position = m_cameraCenter;
    pointer.m_delta = {distance * distance, 0};
    if (!hits.empty()) ShowDebugLine("Raycast hit " + hits.front().m_object->Name());
}

void CrosshairInputModule::Drag(PointerEventData& pointer)
{
    ShowDebugLine(fmt::format("{}", pointer.m_delta.x * pointer.m_delta.x));
    if (!pointer.m_isDragging && pointer.m_dragged) m_pressedDistance += pointer.m_delta.x;
    pointer.m_usesDragThreshold = false; // its own decides
    if (pointer.m_isDragging || ShouldStartDrag()) ProcessDrag(pointer);
}

void CrosshairInputModule::ShowDebugLine(const std::string& line)
{
    if (!m_uiDebugText) return;
    std::ranges::copy_backward(std::span(m_debugStrings).first(m_debugStrings.size() - 1), m_debugStrings.end());
    m_debugStrings[0] = line;
    m_uiDebugText->SetText(fmt::format("{}", fmt::join(m_debugStrings, "\n")));
}

const bool CrosshairInputModule::g_described = engine::Describe<CrosshairInputModule>("ZT.CrosshairInputModule")
                                                   .Set<&CrosshairInputModule::m_uiCamera>("camera")
                                                   .Set<&CrosshairInputModule::m_dragThreshold>("drag_threshold")
                                                   .Set<&CrosshairInputModule::m_uiDebugText>("debug_text");

}
