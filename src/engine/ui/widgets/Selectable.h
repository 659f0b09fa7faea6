#pragma once
// What all controls share: they can be pressed, selected, moved to with the arrow keys, and switched off, and they show it. The look of a
// state covers the face: the object that it names, else its own, with everything below.
#include "engine/ui/canvas/Shade.h"
#include "engine/ui/pointer/Handlers.h"

namespace engine {

class Graphic;

class Selectable : public Component,
                   public IShade,
                   public IPointerDownHandler,
                   public IPointerUpHandler,
                   public IPointerEnterHandler,
                   public IPointerExitHandler,
                   public ISelectHandler,
                   public IDeselectHandler,
                   public IMoveHandler {
public:
    bool IsInteractable() const; // also by the canvas groups above
    void SetInteractable(bool isInteractable);
    bool TakesKeys() const; // it runs, on a canvas that takes input
    bool IsPressed() const { return m_isPressed && m_isInside; }
    bool IsSelected() const { return m_isSelected; }
    double ShownSince() const { return m_shownSince; } // unscaled time
    void Select();
    void RefreshLook();

    Color Shade() const override { return m_shade; }
    const SceneObject& ShadedObject() const override { return m_face ? *m_face.Get() : Owner(); }
    void OnPointerDown(PointerEventData& data) override;
    void OnPointerUp(PointerEventData& data) override;
    void OnPointerEnter(PointerEventData& data) override;
    void OnPointerExit(PointerEventData& data) override;
    void OnSelect(EventData& data) override;
    void OnDeselect(EventData& data) override;
    void OnMove(MoveEventData& data) override;

    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual bool ShowsFocus() const { return m_isSelected && !m_isSelectedByPress; }

private:
    void ShowPressed(bool isPressed);
    Task SpringBack();
    void SetFaceScale(float scale);
    bool m_isInteractable = true, m_isPressed = false, m_isInside = false, m_isSelected = false, m_isSelectedByPress = false;
    bool m_shrinks = true; // while pressed
    bool m_isShrunk = false;
    double m_shownSince = 0;
    TaskHandle m_springBack;
    Color m_shade = Color::White();
    Ref<SceneObject> m_face;
    Ref<Graphic> m_focus; // shows that the keys go here; after a press that is plain to see
    static const bool g_described;
};

}
