/*
 * Hands the pointer, drag and selection events that an object receives to a target object set in
 * content. Each handler passes the event data it was given to Events::Send or Events::SendUp,
 * naming the interface method to call, and keeps nothing between events. Press and other events go
 * on only when their flag is set; drags go on whenever they come. Exit, scroll and drop take
 * SendUp, the rest Send.
 */
#include "ui/pointer/ForwardEvents.h"
#include "engine/core/Describe.h"

namespace ZT {

using namespace engine;

void UIForwardPressEvents::OnPointerDown(PointerEventData& data)
{
    // Down, up and click have a flag each, so a target can be given the click alone.
    if (m_pointerDown) Events::Send(m_target, &IPointerDownHandler::OnPointerDown, data);
}
void UIForwardPressEvents::OnPointerUp(PointerEventData& data)
{
    if (m_pointerUp) Events::Send(m_target, &IPointerUpHandler::OnPointerUp, data);
}
void UIForwardPressEvents::OnPointerClick(PointerEventData& data)
{
    if (m_pointerClick) Events::Send(m_target, &IPointerClickHandler::OnPointerClick, data);
}

void UIForwardDragEvents::OnInitializePotentialDrag(PointerEventData& data)
{
    // No flag here: a drag is one sequence of initialise, begin, drag and end, and a target given
    // just some of these steps couldn't follow it from start to finish.
    Events::Send(m_target, &IInitializePotentialDragHandler::OnInitializePotentialDrag, data);
}
void UIForwardDragEvents::OnBeginDrag(PointerEventData& data) { Events::Send(m_target, &IBeginDragHandler::OnBeginDrag, data); }
void UIForwardDragEvents::OnDrag(PointerEventData& data) { Events::Send(m_target, &IDragHandler::OnDrag, data); }
void UIForwardDragEvents::OnEndDrag(PointerEventData& data) { Events::Send(m_target, &IEndDragHandler::OnEndDrag, data); }

void UIForwardOtherEvents::OnPointerEnter(PointerEventData& data)
{
    // Entering and leaving share one flag, so content can't turn on one without the other.
    if (m_pointerEnterExit) Events::Send(m_target, &IPointerEnterHandler::OnPointerEnter, data);
}
void UIForwardOtherEvents::OnPointerExit(PointerEventData& data)
{
    if (m_pointerEnterExit) Events::SendUp(m_target, &IPointerExitHandler::OnPointerExit, data);
}
void UIForwardOtherEvents::OnSubmit(EventData& data)
{
    if (m_submit) Events::Send(m_target, &ISubmitHandler::OnSubmit, data);
}
void UIForwardOtherEvents::OnCancel(EventData& data)
{
    if (m_cancel) Events::Send(m_target, &ICancelHandler::OnCancel, data);
}
void UIForwardOtherEvents::OnScroll(PointerEventData& data)
{
    if (m_scroll) Events::SendUp(m_target, &IScrollHandler::OnScroll, data);
}
void UIForwardOtherEvents::OnSelect(EventData& data)
{
    // Shares its flag with OnDeselect, so a target that is told of a selection is also told when
    // it ends.
    if (m_selectAndDeselect) Events::Send(m_target, &ISelectHandler::OnSelect, data);
}
void UIForwardOtherEvents::OnDeselect(EventData& data)
{
    if (m_selectAndDeselect) Events::Send(m_target, &IDeselectHandler::OnDeselect, data);
}
void UIForwardOtherEvents::OnUpdateSelected(EventData& data)
{
    if (m_updateSelected) Events::Send(m_target, &IUpdateSelectedHandler::OnUpdateSelected, data);
}
void UIForwardOtherEvents::OnMove(MoveEventData& data)
{
    if (m_axisMove) Events::Send(m_target, &IMoveHandler::OnMove, data);
}
void UIForwardOtherEvents::OnDrop(PointerEventData& data)
{
    if (m_drop) Events::SendUp(m_target, &IDropHandler::OnDrop, data);
}

// Ties names in content to private members; their addresses can be taken here because g_described
// is itself a static member of the class.
const bool UIForwardPressEvents::g_described = Describe<UIForwardPressEvents>("ZT.UIForwardPressEvents")
                                                   .Set<&UIForwardPressEvents::m_target>("target")
                                                   .Set<&UIForwardPressEvents::m_pointerDown>("down")
                                                   .Set<&UIForwardPressEvents::m_pointerUp>("up")
                                                   .Set<&UIForwardPressEvents::m_pointerClick>("click");
const bool UIForwardDragEvents::g_described =
    Describe<UIForwardDragEvents>("ZT.UIForwardDragEvents").Set<&UIForwardDragEvents::m_target>("target");
// The names differ from the members in places: "move" sets m_axisMove, while "enter_exit" and
// "select" each cover two handlers.
const bool UIForwardOtherEvents::g_described = Describe<UIForwardOtherEvents>("ZT.UIForwardOtherEvents")
                                                   .Set<&UIForwardOtherEvents::m_target>("target")
                                                   .Set<&UIForwardOtherEvents::m_pointerEnterExit>("enter_exit")
                                                   .Set<&UIForwardOtherEvents::m_submit>("submit")
                                                   .Set<&UIForwardOtherEvents::m_cancel>("cancel")
                                                   .Set<&UIForwardOtherEvents::m_scroll>("scroll")
                                                   .Set<&UIForwardOtherEvents::m_selectAndDeselect>("select")
                                                   .Set<&UIForwardOtherEvents::m_updateSelected>("update_selected")
                                                   .Set<&UIForwardOtherEvents::m_axisMove>("move")
                                                   .Set<&UIForwardOtherEvents::m_drop>("drop");

}
