#pragma once
// Turns input into events for what is on the canvases. An event system runs one module a frame.
#include "engine/ui/pointer/Handlers.h"

namespace engine {

class Canvas;
class EventSystem;

class InputModule : public Component {
public:
    virtual void ActivateModule() {}   // when the event system begins to use it
    virtual void DeactivateModule() {} // when it stops, or is disabled
    virtual void Process() = 0;        // once a frame
    virtual void TakePresses(const Canvas& own) { (void)own; }

protected:
    // Moves the pointer from what it entered to what is under it now; both keep their common ancestors.
    void MovePointerTo(PointerEventData& data, SceneObject* object);
    void ClearSelectionUnless(SceneObject* pressed, PointerEventData& data); // pressed would keep it
    void SendUpdateSelected();
};

}
