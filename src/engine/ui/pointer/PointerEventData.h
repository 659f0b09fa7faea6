#pragma once
// What handlers are told. One record serves a pointer from its first press to its last event, so a handler may keep it (shared_from_this)
// and look at it later.
#include "engine/core/SceneObject.h"
#include "engine/core/Vectors.h"
#include <memory>

namespace engine {

class Canvas;
class Camera;
class Graphic;

struct EventData {
    bool m_isUsed = false; // a handler took it: Escape then goes no further
};

struct MoveEventData : EventData {
    Vector2 m_direction; // of the arrow key: -1, 0 or 1
};

// What a pointer meets.
struct RaycastHit {
    Ref<SceneObject> m_object;
    Ref<Graphic> m_graphic;
    Ref<Canvas> m_canvas;
    float m_distance = 0; // from the camera; 0 on the screen
    Vector3 m_place;      // in the world
};

struct PointerEventData : EventData, std::enable_shared_from_this<PointerEventData> {
    static constexpr int MOUSE = -1; // and -2, -3 for its other buttons; fingers count from 0
    int m_pointerId = MOUSE;
    Vector2 m_position, m_delta, m_pressPosition, m_scrollDelta; // screen pixels from the bottom left
    RaycastHit m_currentRaycast, m_pressRaycast;
    Ref<SceneObject> m_entered;              // what lies under the pointer
    Ref<SceneObject> m_pressed;              // what handles the press
    Ref<SceneObject> m_rawPressed;           // what was under the pointer when it went down
    Ref<SceneObject> m_lastPressed;          // before this press
    Ref<SceneObject> m_dragged;              // what handles the drag, also before it has begun
    std::vector<Ref<SceneObject>> m_hovered; // entered with it: its ancestors
    bool m_isEligibleForClick = false, m_isDragging = false, m_usesDragThreshold = true;
    double m_clickTime = 0; // unscaled
    int m_clickCount = 0;

    Camera* PressCamera() const; // through which the press was seen, none on the screen
    bool IsMoving() const { return m_delta != Vector2(); }
};

}
