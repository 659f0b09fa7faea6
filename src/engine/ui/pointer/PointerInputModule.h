#pragma once
// The usual input module: the mouse, any number of fingers, and the keys that move the selection, submit and cancel.
#include "engine/ui/pointer/InputModule.h"
#include <map>

namespace engine {

class PointerInputModule : public InputModule {
public:
    void DeactivateModule() override; // forgets all pointers and the selection
    void Process() override;
    const std::map<int, std::shared_ptr<PointerEventData>>& Pointers() const { return m_pointers; }

protected:
    PointerEventData& GetPointer(int id);
    void ProcessPress(PointerEventData& data, bool pressed, bool released);
    void ProcessDrag(PointerEventData& data);

private:
    void ProcessTouches();
    void ProcessMouse();
    void ProcessKeys();
    void Press(PointerEventData& data);
    void Release(PointerEventData& data);
    void Aim(PointerEventData& data, Vector2 position);
    std::map<int, std::shared_ptr<PointerEventData>> m_pointers;
    static const bool g_described;
};

}
