#include "engine/ui/widgets/Selectable.h"
#include "engine/core/Curve.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/canvas/CanvasGroup.h"
#include "engine/ui/canvas/CanvasRaycaster.h"
#include "engine/ui/canvas/Graphic.h"
#include "engine/ui/pointer/EventSystem.h"

namespace engine {

static constexpr float PRESSED_SCALE = 0.94f;
static const Curve RELEASED_SCALE({{0, PRESSED_SCALE, 0, 1.6f}, {0.07f, 1.03f, 0, 0}, {0.16f, 1, 0, 0}}); // over the seconds since then
static constexpr Color PRESSED{0.8f, 0.8f, 0.85f, 1}, DISABLED{0.45f, 0.47f, 0.52f, 1};

bool Selectable::IsInteractable() const
{
    if (!m_isInteractable) return false;
    for (const SceneObject* object = &Owner(); object; object = object->Parent())
        for (const Ref<CanvasGroup>& group : object->GetAll<CanvasGroup>()) {
            if (!group->IsRunning()) continue;
            if (!group->IsInteractable()) return false;
            if (group->IgnoresGroupsAbove()) return true;
        }
    return true;
}

bool Selectable::TakesKeys() const
{
    if (!IsRunning() || !IsInteractable()) return false;
    const Ref<CanvasRaycaster> raycaster = Owner().GetAbove<CanvasRaycaster>();
    return !raycaster || raycaster->IsRunning();
}

void Selectable::SetInteractable(bool isInteractable)
{
    m_isInteractable = isInteractable;
    if (IsRunning()) RefreshLook();
}

void Selectable::Select()
{
    if (EventSystem* system = EventSystem::Current()) system->Select(&Owner());
}

void Selectable::RefreshLook()
{
    const bool isInteractable = IsInteractable(), isPressed = isInteractable && IsPressed();
    const Color shade = !isInteractable ? DISABLED : isPressed ? PRESSED : Color::White();
    if (std::exchange(m_shade, shade) != shade) Canvas::NoteChange();
    if (m_shrinks && m_face && isPressed != m_isShrunk) ShowPressed(isPressed);
    if (m_focus) m_focus->SetEnabled(isInteractable && ShowsFocus());
}

// At once down, and back with a spring: the finger has left by then.
void Selectable::ShowPressed(bool isPressed)
{
    m_isShrunk = isPressed;
    Stop(m_springBack);
    if (!isPressed && IsRunning())
        StartTask(m_springBack, SpringBack());
    else
        SetFaceScale(isPressed ? PRESSED_SCALE : 1);
}

Task Selectable::SpringBack()
{
    const Clock& clock = World::Current().GetClock();
    for (float gone = clock.UnscaledDeltaTime(); gone < RELEASED_SCALE.Length(); gone += clock.UnscaledDeltaTime()) {
        SetFaceScale(RELEASED_SCALE.Evaluate(gone));
        co_await NextFrame();
    }
    SetFaceScale(1);
}

void Selectable::SetFaceScale(float scale)
{
    if (m_face) m_face->GetTransform().SetLocalScale({scale, scale, scale});
}

void Selectable::OnPointerDown(PointerEventData&)
{
    if (!IsInteractable()) return;
    m_isPressed = m_isInside = true;
    Select();
    RefreshLook();
}

void Selectable::OnPointerUp(PointerEventData&)
{
    m_isPressed = false;
    RefreshLook();
}

void Selectable::OnPointerEnter(PointerEventData&)
{
    m_isInside = true;
    if (m_isPressed) RefreshLook();
}

void Selectable::OnPointerExit(PointerEventData& data)
{
    m_isInside = false;
    if (!m_isPressed) return;
    m_isPressed = data.m_pressed; // none when input was switched off during the press
    RefreshLook();
}

void Selectable::OnSelect(EventData&)
{
    m_isSelected = true;
    m_isSelectedByPress = m_isPressed;
    RefreshLook();
}

void Selectable::OnDeselect(EventData&)
{
    m_isSelected = false;
    RefreshLook();
}

// The nearest control in that direction; what lies straight ahead counts as nearer than what lies aside.
void Selectable::OnMove(MoveEventData& data)
{
    const Vector3 from = GetTransform().Position(), direction = data.m_direction;
    Selectable* best = nullptr;
    float bestScore = 0;
    for (const Ref<Selectable>& other : World::Current().FindAll<Selectable>()) {
        const Vector3 way = other->GetTransform().Position() - from;
        const float ahead = Dot(way, direction);
        if (other == this || ahead <= 0 || !other->TakesKeys()) continue;
        if (const float score = ahead / Dot(way, way); score > bestScore) {
            best = other;
            bestScore = score;
        }
    }
    if (best) best->Select();
}

void Selectable::OnEnable()
{
    m_shownSince = World::Current().GetClock().UnscaledTime();
    Canvas::NoteOrderChange(Owner());
    RefreshLook();
}

void Selectable::OnDisable()
{
    Canvas::NoteOrderChange(Owner());
    m_isPressed = m_isInside = false;
    if (std::exchange(m_isShrunk, false) || m_springBack) SetFaceScale(1);
    if (!std::exchange(m_isSelected, false)) return; // it is told nothing any more
    if (EventSystem* system = EventSystem::Current()) system->Select(nullptr);
}

const bool Selectable::g_described = Describe<Selectable>("Selectable")
                                         .Set<&Selectable::m_isInteractable>("interactable")
                                         .Set<&Selectable::m_face>("face")
                                         .Set<&Selectable::m_shrinks>("shrinks")
                                         .Set<&Selectable::m_focus>("focus");

}
