#include "engine/ui/pointer/PointerInputModule.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/input/Input.h"
#include "engine/picture/Picture.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/pointer/EventSystem.h"
#include "engine/ui/widgets/Selectable.h"

namespace engine {

static constexpr double DOUBLE_CLICK = 0.3; // seconds from click to click
static constexpr double TO_SEE_IT = 0.5;    // seconds that a player needs to notice what has come under the finger
static constexpr double ANSWER = 0.3;       // seconds within which a screen that a click asks for is there
static constexpr float NEAR = 0.4f;         // inches from tap to tap
static constexpr double HASTE = 1.5;        // seconds after a click in which the next may still be meant for the same

PointerEventData& PointerInputModule::GetPointer(int id)
{
    auto& pointer = m_pointers[id];
    if (!pointer) {
        pointer = std::make_shared<PointerEventData>();
        pointer->m_pointerId = id;
    }
    return *pointer;
}

void PointerInputModule::DeactivateModule()
{
    for (auto& [id, pointer] : std::exchange(m_pointers, {})) {
        pointer->m_pressed = pointer->m_rawPressed = pointer->m_dragged = nullptr;
        pointer->m_isDragging = pointer->m_isEligibleForClick = false;
        MovePointerTo(*pointer, nullptr);
    }
    if (EventSystem* system = Get<EventSystem>()) system->Select(nullptr);
}

void PointerInputModule::Process()
{
    SendUpdateSelected();
    ProcessKeys();
    if (!IsRunning()) return;
    WatchLastPlace();
    if (Input::Instance().Touches().empty())
        ProcessMouse();
    else
        ProcessTouches();
}

void PointerInputModule::Aim(PointerEventData& data, Vector2 position)
{
    data.m_delta = position - data.m_position;
    data.m_position = position;
    data.m_isUsed = false;
    const Scratch<RaycastHit> hits = EventSystem::Raycast(position);
    data.m_currentRaycast = hits.empty() ? RaycastHit() : hits.front();
}

void PointerInputModule::TakePresses(const Canvas& own)
{
    for (auto& [id, pointer] : m_pointers)
        if (pointer->m_pressRaycast.m_canvas != &own) pointer->m_isEligibleForClick = false;
}

static double Now() { return World::Current().GetClock().UnscaledTime(); }

static SceneObject* FindClickable(const Scratch<RaycastHit>& hits)
{
    return hits.empty() ? nullptr : Events::FindHandler<IPointerClickHandler>(hits.front().m_object).Get();
}

// What moved there together with what lay there before has been seen since it was shown.
static double SeenSince(const SceneObject* object, const SceneObject* before)
{
    const Ref<Selectable> control = object ? object->Get<Selectable>() : nullptr;
    const bool hasMoved = control && before && before->IsActive() && before->GetAbove<Canvas>() == object->GetAbove<Canvas>();
    return hasMoved ? control->ShownSince() : Now();
}

void PointerInputModule::WatchLastPlace()
{
    if (Now() > m_last.m_time + HASTE) return;
    SceneObject* object = FindClickable(EventSystem::Raycast(m_last.m_position));
    if (m_last.m_object == object) return;
    m_last.m_since = std::max(SeenSince(object, m_last.m_object.Get()), m_last.m_time); // the click itself may have moved it
    m_last.m_object = object;
}

bool PointerInputModule::HasJustCome(SceneObject* pressed, Vector2 place) const
{
    if (!pressed || m_last.m_object != pressed || m_last.m_clicked == pressed || Now() >= m_last.m_since + TO_SEE_IT) return false;
    return (place - m_last.m_position).Length() < Picture::Instance().Density() * NEAR;
}

// A screen that comes by itself may cover a button in the moment in which the finger reaches it.
bool PointerInputModule::IsMeantForWhatWasThere(Vector2 place) const
{
    const double since = std::max(Now() - TO_SEE_IT, m_last.m_time + ANSWER);
    const Scratch<RaycastHit> catching = EventSystem::Raycast(place);
    return std::ranges::any_of(EventSystem::Raycast(place, since), [&](const RaycastHit& hit) {
        return !std::ranges::count(catching, hit.m_object, &RaycastHit::m_object) &&
               Events::FindHandler<IPointerClickHandler>(hit.m_object);
    });
}

void PointerInputModule::ProcessTouches()
{
    for (const Touch& touch : Scratch(Input::Instance().Touches())) {
        const bool pressed = touch.m_phase == Touch::ePhase::Began, released = touch.m_phase >= Touch::ePhase::Ended;
        const std::shared_ptr<PointerEventData> data = GetPointer(touch.m_finger).shared_from_this();
        if (pressed) data->m_position = touch.m_position;
        Aim(*data, touch.m_position);
        if (touch.m_phase == Touch::ePhase::Cancelled) data->m_currentRaycast = {};
        ProcessPress(*data, pressed, released);
        if (!released) {
            MovePointerTo(*data, data->m_currentRaycast.m_object);
            ProcessDrag(*data);
        } else {
            m_pointers.erase(touch.m_finger);
        }
    }
}

void PointerInputModule::ProcessMouse()
{
    const Input& input = Input::Instance();
    const std::shared_ptr<PointerEventData> data = GetPointer(PointerEventData::MOUSE).shared_from_this();
    Aim(*data, input.MousePosition());
    data->m_scrollDelta = input.Wheel();
    ProcessPress(*data, input.WentDown(eMouse::Left), input.WentUp(eMouse::Left));
    MovePointerTo(*data, data->m_currentRaycast.m_object);
    ProcessDrag(*data);
    if (data->m_scrollDelta != Vector2()) Events::SendUp(data->m_currentRaycast.m_object, &IScrollHandler::OnScroll, *data);
}

void PointerInputModule::ProcessPress(PointerEventData& data, bool pressed, bool released)
{
    if (pressed) Press(data);
    if (!released) return;
    ProcessDrag(data); // the last of its way came with the same frame
    Release(data);
}

void PointerInputModule::Press(PointerEventData& data)
{
    SceneObject* object = data.m_currentRaycast.m_object;
    data.m_isEligibleForClick =
        !HasJustCome(Events::FindHandler<IPointerClickHandler>(object), data.m_position) && !IsMeantForWhatWasThere(data.m_position);
    data.m_delta = {};
    data.m_isDragging = false;
    data.m_usesDragThreshold = true;
    data.m_pressPosition = data.m_position;
    data.m_pressRaycast = data.m_currentRaycast;
    ClearSelectionUnless(object, data);
    MovePointerTo(data, object);
    const Ref<SceneObject> pressedObject = object;
    Ref<SceneObject> pressed = Events::SendUp(object, &IPointerDownHandler::OnPointerDown, data);
    if (!pressed) pressed = Events::FindHandler<IPointerClickHandler>(pressedObject);
    const double now = Now();
    const bool isAgain = pressed == data.m_lastPressed && now - data.m_clickTime < DOUBLE_CLICK;
    data.m_clickCount = isAgain ? data.m_clickCount + 1 : 1;
    data.m_clickTime = now;
    data.m_pressed = pressed;
    data.m_rawPressed = pressedObject;
    data.m_dragged = Events::FindHandler<IDragHandler>(pressedObject);
    Events::Send(data.m_dragged, &IInitializePotentialDragHandler::OnInitializePotentialDrag, data);
}

// What bobs or shrinks when it is pressed may have left the finger, which rests where it was.
bool PointerInputModule::IsStillOnIt(const PointerEventData& data) const
{
    if (data.m_pressed == Events::FindHandler<IPointerClickHandler>(data.m_currentRaycast.m_object)) return true;
    const EventSystem* system = Get<EventSystem>();
    const bool rests = system && (data.m_position - data.m_pressPosition).Length() < float(system->DragThreshold());
    return rests && data.m_currentRaycast.m_canvas && data.m_currentRaycast.m_canvas == data.m_pressRaycast.m_canvas;
}

void PointerInputModule::Release(PointerEventData& data)
{
    const Ref<SceneObject> under = data.m_currentRaycast.m_object;
    Events::Send(data.m_pressed, &IPointerUpHandler::OnPointerUp, data);
    if (data.m_pressed && data.m_isEligibleForClick && IsStillOnIt(data)) {
        m_last = {data.m_position, data.m_pressed, data.m_pressed, Now(), -TO_SEE_IT};
        Events::Send(data.m_pressed, &IPointerClickHandler::OnPointerClick, data);
    } else if (data.m_dragged && data.m_isDragging) {
        Events::SendUp(under, &IDropHandler::OnDrop, data);
    }
    data.m_isEligibleForClick = false;
    data.m_lastPressed = std::exchange(data.m_pressed, nullptr);
    data.m_rawPressed = nullptr;
    if (std::exchange(data.m_isDragging, false)) Events::Send(data.m_dragged, &IEndDragHandler::OnEndDrag, data);
    data.m_dragged = nullptr;
    MovePointerTo(data, data.m_pointerId < 0 ? under.Get() : nullptr);
}

void PointerInputModule::ProcessDrag(PointerEventData& data)
{
    if (!data.IsMoving() || !data.m_dragged) return;
    const EventSystem* system = Get<EventSystem>();
    const float threshold = system && data.m_usesDragThreshold ? float(system->DragThreshold()) : 0;
    if (!data.m_isDragging && (data.m_position - data.m_pressPosition).Length() >= threshold) {
        data.m_isDragging = true;
        Events::Send(data.m_dragged, &IBeginDragHandler::OnBeginDrag, data);
    }
    if (!data.m_isDragging) return;
    if (data.m_pressed != data.m_dragged) { // what was pressed lets go: no click any more
        Events::Send(data.m_pressed, &IPointerUpHandler::OnPointerUp, data);
        data.m_isEligibleForClick = false;
        data.m_pressed = data.m_rawPressed = nullptr;
    }
    Events::Send(data.m_dragged, &IDragHandler::OnDrag, data);
}

// The first control of the topmost canvas that has any.
static Selectable* FirstControl()
{
    for (const Canvas* canvas : Canvas::FromTheTop())
        for (const Ref<Selectable>& control : canvas->Owner().GetAllBelow<Selectable>())
            if (control->TakesKeys()) return control;
    return nullptr;
}

void PointerInputModule::ProcessKeys()
{
    const EventSystem* system = Get<EventSystem>();
    if (!system) return;
    const Ref<SceneObject> selected = system->Selected();
    Input& input = Input::Instance();
    MoveEventData move;
    move.m_direction.x = float(input.WentDown(eKey::Right)) - float(input.WentDown(eKey::Left));
    move.m_direction.y = float(input.WentDown(eKey::Up)) - float(input.WentDown(eKey::Down));
    if (!selected || !selected->IsActive()) {
        Selectable* first = move.m_direction != Vector2() || input.WentDown(eKey::Tab) ? FirstControl() : nullptr;
        if (first) first->Select();
        return;
    }
    EventData data;
    if (input.WentDown(eKey::Enter)) Events::Send(selected, &ISubmitHandler::OnSubmit, data);
    if (input.WentDown(eKey::Escape)) {
        data.m_isUsed = false;
        Events::Send(selected, &ICancelHandler::OnCancel, data);
        if (data.m_isUsed) input.Take(eKey::Escape);
    }
    if (move.m_direction != Vector2()) Events::Send(selected, &IMoveHandler::OnMove, move);
}

const bool PointerInputModule::g_described = Describe<PointerInputModule>("PointerInputModule");

}
