#pragma once
// The usual input module: the mouse, any number of fingers, and the keys that move the selection, submit and cancel.
#include "engine/ui/pointer/InputModule.h"
#include <map>

namespace engine {

class PointerInputModule : public InputModule {
public:
    void DeactivateModule() override; // forgets all pointers and the selection
    void Process() override;
    void TakePresses(const Canvas& own) override;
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
    bool IsStillOnIt(const PointerEventData& data) const;
    void Aim(PointerEventData& data, Vector2 position);
    void WatchLastPlace();
    bool HasJustCome(SceneObject* pressed, Vector2 place) const;
    bool IsMeantForWhatWasThere(Vector2 place) const;

    // Where the last click was, and what lies there since: a second tap is not meant for what has only just come.
    struct ClickedPlace {
        Vector2 m_position;
        Ref<SceneObject> m_clicked, m_object;
        double m_time = -60, m_since = -60; // of the click; since when the object is seen
    };
    ClickedPlace m_last;
    std::map<int, std::shared_ptr<PointerEventData>> m_pointers;
    static const bool g_described;
};

}
