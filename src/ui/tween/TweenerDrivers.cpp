/*
 * Sets tweeners going, or puts them at a given point, in answer to a press, to being enabled or to
 * the fill of an image. All three components work on a list of tweeners that Awake fills, so Awake
 * has to run before their other methods have anything to move. The press component and the fill
 * component place tweeners directly with Sample, whereas presses and enabling start them playing.
 */
#include "ui/tween/TweenerDrivers.h"
#include "engine/core/Describe.h"
#include "foundation/Debug.h"

namespace ZT {

using engine::Describe, engine::Ref;

// Adds to the tweeners that were set through the description and doesn't look for duplicates: one
// that is named there and also sits on a listed object gets every call twice. An empty object is
// reported and passed over.
void UIPressTweeners::Awake()
{
    for (const Ref<engine::SceneObject>& object : m_tweenedObjects) {
        if (object)
            for (const Ref<UITweener>& tweener : object->GetAll<UITweener>()) m_tweeners.push_back(tweener);
        else
            Debug::LogError(fmt::format("{} ({}) has empty reference in tweenedObject list", Name(), GetType().Name()), this);
    }
}

void UIPressTweeners::OnEnable()
{
    // When a press plays backwards and the release forwards, the resting place is the end, 1. Any
    // other pair of directions rests at the start, 0.
    const bool isPressedAtRest = m_pressDirection == UITweener::Direction::Reverse && m_releaseDirection == UITweener::Direction::Forward;
    for (const Ref<UITweener>& tweener : m_tweeners)
        if (tweener) tweener->Sample(isPressedAtRest ? 1 : 0, false);
}

void UIPressTweeners::Play(UITweener::Direction direction)
{
    for (const Ref<UITweener>& tweener : m_tweeners)
        if (tweener) tweener->Play(direction);
}

void UIPressTweeners::OnPointerDown(engine::PointerEventData&)
{
    // The two switches are independent: with m_pointerUp off, letting go plays nothing back.
    if (m_pointerDown) Play(m_pressDirection);
}

void UIPressTweeners::OnPointerUp(engine::PointerEventData&)
{
    if (m_pointerUp) Play(m_releaseDirection);
}

void ResetTweensOnEnable::OnEnable()
{
    for (const Ref<UITweener>& tweener : m_tweeners) {
        if (!tweener) continue;
        // Toggle is called just for a tweener that is set to reverse, and before the reset;
        // starting it comes last.
        if (tweener->direction() == UITweener::Direction::Reverse) tweener->Toggle();
        tweener->ResetToBeginning();
        tweener->PlayForward();
    }
}

void SetTweensByFillAmount::Awake()
{
    // The search begins at the parent, so an image on this very object isn't picked up by itself.
    if (!m_filledImage && Owner().Parent()) m_filledImage = Owner().Parent()->GetAbove<engine::Image>();
    if (m_filledImage && m_filledImage->GetImageType() != engine::eImageType::Filled)
        Debug::LogError("TweenFill currently supports Images set to type Filled", this);
    m_tweeners = Owner().GetAll<UITweener>();
    // Must follow the filling of m_tweeners: Update notes the fill it has handled and would not
    // pass the same value on again.
    Update();
}

void SetTweensByFillAmount::Update()
{
    // Comparing floats exactly is right here, since m_fill is a copy of the value last read. A
    // change from 0.25 to 0.4 samples the tweeners once at 0.4.
    if (!m_filledImage || m_filledImage->FillAmount() == m_fill) return;
    m_fill = m_filledImage->FillAmount();
    for (const Ref<UITweener>& tweener : m_tweeners)
        if (tweener) tweener->Sample(m_fill, false);
}

const bool UIPressTweeners::g_described = Describe<UIPressTweeners>("ZT.UIPressTweeners")
                                              .Set<&UIPressTweeners::m_tweenedObjects>("objects")
                                              .Set<&UIPressTweeners::m_tweeners>("tweeners")
                                              .Set<&UIPressTweeners::m_pointerDown>("pointer_down")
                                              .Set<&UIPressTweeners::m_pressDirection>("press")
                                              .Set<&UIPressTweeners::m_pointerUp>("pointer_up")
                                              .Set<&UIPressTweeners::m_releaseDirection>("release");
const bool ResetTweensOnEnable::g_described = Describe<ResetTweensOnEnable>("ZT.ResetTweensOnEnable");
// Just the image is described; the fill and the tweeners are found at run time.
const bool SetTweensByFillAmount::g_described =
    Describe<SetTweensByFillAmount>("ZT.SetTweensByFillAmount").Set<&SetTweensByFillAmount::m_filledImage>("image");

}
