#pragma once
// Brings pointers and keys to what is on the canvases, through the input module on the same object, and knows which control is selected.
// Disabling it switches off all such input. One serves a world; a second one waits until the first has ended.
#include "engine/core/Scratch.h"
#include "engine/ui/pointer/PointerEventData.h"
#include <cmath>

namespace engine {

class InputModule;

class EventSystem : public Component {
public:
    static EventSystem* Current(); // none when none runs

    const Ref<SceneObject>& Selected() const { return m_selected; }
    void Select(SceneObject* object, EventData& data);
    void Select(SceneObject* object);

    // What is pressed now on other canvases will not be clicked: the press was only meant to close something.
    void TakePresses(const Canvas& own);

    // How far a press moves before it becomes a drag, in pixels.
    int DragThreshold() const { return m_dragThreshold; }
    void SetDragThreshold(int pixels) { m_dragThreshold = pixels; }

    // Everything that catches pointers there, on all canvases, the nearest first. With a time also what did so then or later.
    static Scratch<RaycastHit> Raycast(Vector2 screenPoint, double since = INFINITY);

    void Awake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    friend struct EventSystems;
    void Process();
    int m_dragThreshold = 0;
    Ref<SceneObject> m_selected;
    Ref<InputModule> m_module;
    bool m_isSelecting = false;
    static const bool g_described;
};

}
