#pragma once
// What components implement to receive events. They go to all handlers on one object: the one under the pointer, or its nearest ancestor
// that has any.
#include "engine/ui/pointer/PointerEventData.h"

namespace engine {

class IPointerEnterHandler {
public:
    virtual void OnPointerEnter(PointerEventData& data) = 0;
};
class IPointerExitHandler {
public:
    virtual void OnPointerExit(PointerEventData& data) = 0;
};
class IPointerDownHandler {
public:
    virtual void OnPointerDown(PointerEventData& data) = 0;
};
class IPointerUpHandler {
public:
    virtual void OnPointerUp(PointerEventData& data) = 0;
};
class IPointerClickHandler {
public:
    virtual void OnPointerClick(PointerEventData& data) = 0;
};
class IInitializePotentialDragHandler { // a press that may become a drag
public:
    virtual void OnInitializePotentialDrag(PointerEventData& data) = 0;
};
class IBeginDragHandler {
public:
    virtual void OnBeginDrag(PointerEventData& data) = 0;
};
class IDragHandler {
public:
    virtual void OnDrag(PointerEventData& data) = 0;
};
class IEndDragHandler {
public:
    virtual void OnEndDrag(PointerEventData& data) = 0;
};
class IDropHandler { // something dragged was let go over it
public:
    virtual void OnDrop(PointerEventData& data) = 0;
};
class IScrollHandler {
public:
    virtual void OnScroll(PointerEventData& data) = 0;
};
class ISelectHandler {
public:
    virtual void OnSelect(EventData& data) = 0;
};
class IDeselectHandler {
public:
    virtual void OnDeselect(EventData& data) = 0;
};
class IUpdateSelectedHandler { // each frame while selected
public:
    virtual void OnUpdateSelected(EventData& data) = 0;
};
class ISubmitHandler {
public:
    virtual void OnSubmit(EventData& data) = 0;
};
class ICancelHandler {
public:
    virtual void OnCancel(EventData& data) = 0;
};
class IMoveHandler {
public:
    virtual void OnMove(MoveEventData& data) = 0;
};

// Sending them: Send(target, &IPointerDownHandler::OnPointerDown, data).
namespace Events {

template <class Handler> bool CanHandle(const SceneObject* target)
{
    if (target && target->IsActive())
        for (const auto& component : target->Components())
            if (component->IsRunning() && component->GetType().Is(typeid(Handler))) return true;
    return false;
}

// To that object only. Whether anything there handles it.
template <class Handler, class Data, class Given> bool Send(const Ref<SceneObject>& target, void (Handler::*event)(Data&), Given& data)
{
    if (!CanHandle<Handler>(target)) return false;
    for (const Ref<Handler>& handler : target->GetAll<Handler>()) {
        Component* component = handler ? dynamic_cast<Component*>(handler.Get()) : nullptr; // an earlier one may have ended it
        if (component && component->IsRunning()) (handler.Get()->*event)(data);
    }
    return true;
}

// The object or its nearest ancestor that handles such events.
template <class Handler> Ref<SceneObject> FindHandler(SceneObject* object)
{
    while (object && !CanHandle<Handler>(object)) object = object->Parent();
    return object;
}

template <class Handler, class Data, class Given> Ref<SceneObject> SendUp(SceneObject* object, void (Handler::*event)(Data&), Given& data)
{
    const Ref<SceneObject> target = FindHandler<Handler>(object);
    Send(target, event, data);
    return target;
}

}

}
