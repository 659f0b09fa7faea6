#pragma once
// Uses the controls through a crosshair: the pointer rests in the middle of a camera's view, and what lies under it moves as the camera
// turns. The first mouse button or finger presses.
#include "engine/ui/pointer/PointerInputModule.h"
#include <array>
#include <string>

namespace engine {
class Label;
}

namespace ZT {

class CrosshairInputModule : public engine::PointerInputModule {
public:
    bool IsControllerActive() const { return true; }
    bool ShouldStartDrag() const { return !m_isButtonPressedChanged && m_pressedDistance > m_dragThreshold; }
    bool MyIsButtonPressedThisFrame() const { return m_isButtonPressedChanged && m_isButtonPressed; }
    bool MyIsButtonReleasedThisFrame() const { return m_isButtonPressedChanged && !m_isButtonPressed; }

    void Start() override;
    void Process() override; // nothing without a camera

private:
    void Aim(engine::PointerEventData& pointer);
    void Drag(engine::PointerEventData& pointer);
    void ShowDebugLine(const std::string& line);

    engine::Ref<engine::Camera> m_uiCamera;
    float m_dragThreshold = 0.1f;
    engine::Ref<engine::Label> m_uiDebugText;  // shows the last lines about what happens
    std::array<std::string, 5> m_debugStrings; // the newest first
    bool m_isButtonPressed = false, m_isButtonPressedChanged = false;
    float m_pressedDistance = 0; // how far the view has moved since the press
    engine::Vector2 m_cameraCenter;
    engine::Vector3 m_lastRaycastHitPoint;
    static const bool g_described;
};

}
