/*
 * Splits event forwarding into three components by kind: presses, drags, and the rest. Each is a
 * handler only for the interfaces it inherits, so the drag one alone takes no presses. They share
 * no state: each has its own target and, but for drags, its own flags, which content sets through
 * the descriptions.
 */
#pragma once
// Components that pass on what their object receives to another one, so that something on top of a list lets the list have its drags.
#include "engine/core/Component.h"
#include "engine/ui/pointer/Handlers.h"

namespace ZT {

// A press handler even with all flags off: the flags are tested inside the handlers, so they
// decide what is passed on, not what the component receives.
class UIForwardPressEvents : public engine::Component,
                             public engine::IPointerDownHandler,
                             public engine::IPointerUpHandler,
                             public engine::IPointerClickHandler {
public:
    void OnPointerDown(engine::PointerEventData& data) override;
    void OnPointerUp(engine::PointerEventData& data) override;
    void OnPointerClick(engine::PointerEventData& data) override;

private:
    engine::Ref<engine::SceneObject> m_target;
    // Off by default, so a newly added component passes nothing on until content turns a flag on.
    bool m_pointerDown = false, m_pointerUp = false, m_pointerClick = false;
    static const bool g_described;
};

class UIForwardDragEvents : public engine::Component,
                            public engine::IInitializePotentialDragHandler,
                            public engine::IBeginDragHandler,
                            public engine::IDragHandler,
                            public engine::IEndDragHandler {
public:
    void OnInitializePotentialDrag(engine::PointerEventData& data) override;
    void OnBeginDrag(engine::PointerEventData& data) override;
    void OnDrag(engine::PointerEventData& data) override;
    void OnEndDrag(engine::PointerEventData& data) override;

private:
    // There is no flag beside it, so having the component is the whole choice.
    engine::Ref<engine::SceneObject> m_target;
    static const bool g_described;
};

// Mixes pointer events with those that carry no pointer: submit, cancel, select, deselect and
// update-selected take plain EventData, and move takes MoveEventData.
class UIForwardOtherEvents : public engine::Component,
                             public engine::IPointerEnterHandler,
                             public engine::IPointerExitHandler,
                             public engine::ISubmitHandler,
                             public engine::ICancelHandler,
                             public engine::IScrollHandler,
                             public engine::ISelectHandler,
                             public engine::IDeselectHandler,
                             public engine::IUpdateSelectedHandler,
                             public engine::IMoveHandler,
                             public engine::IDropHandler {
public:
    void OnPointerEnter(engine::PointerEventData& data) override;
    void OnPointerExit(engine::PointerEventData& data) override;
    void OnSubmit(engine::EventData& data) override;
    void OnCancel(engine::EventData& data) override;
    void OnScroll(engine::PointerEventData& data) override;
    void OnSelect(engine::EventData& data) override;
    void OnDeselect(engine::EventData& data) override;
    void OnUpdateSelected(engine::EventData& data) override;
    void OnMove(engine::MoveEventData& data) override;
    void OnDrop(engine::PointerEventData& data) override;

private:
    engine::Ref<engine::SceneObject> m_target;
    // Eight flags serve ten handlers, as enter with exit and select with deselect share one each.
    bool m_pointerEnterExit = false, m_submit = false, m_cancel = false, m_scroll = false, m_selectAndDeselect = false;
    bool m_updateSelected = false, m_axisMove = false, m_drop = false;
    static const bool g_described;
};

}
