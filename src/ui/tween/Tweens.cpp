/*
 * Connects the tweeners to the components whose properties they move. Alpha, colour and fill look
 * up their component on first use and keep it, and both reading and writing go through that
 * lookup. Where the component is missing, reading gives 1 or white and writing does nothing, so
 * such a tweener runs without effect. Position and rotation go straight to the transform.
 */
#include "ui/tween/Tweens.h"
#include "engine/core/Describe.h"
#include "engine/ui/canvas/RectTransform.h"
#include "foundation/Debug.h"

namespace ZT {

using engine::Color, engine::Describe, engine::Graphic, engine::Image, engine::RectTransform;

void TweenAlpha::Find() const
{
    // exchange gives back the old flag and sets it, so the lookup happens once even if it finds
    // nothing. A component that is added later goes unnoticed.
    if (std::exchange(mCached, true)) return;
    m_graphic = Get<Graphic>();
    m_canvasGroup = Get<engine::CanvasGroup>();
}

float TweenAlpha::Value() const
{
    Find();
    if (m_target == eTarget::CanvasGroup) return m_canvasGroup ? m_canvasGroup->Alpha() : 1;
    if (!m_graphic) return 1;
    return m_target == eTarget::Graphic ? m_graphic->Alpha() : m_graphic->TintAlpha();
}

void TweenAlpha::SetValue(float value)
{
    Find();
    if (m_target == eTarget::CanvasGroup) {
        if (m_canvasGroup) m_canvasGroup->SetAlpha(value);
    } else if (m_graphic) {
        m_target == eTarget::Graphic ? m_graphic->SetAlpha(value) : m_graphic->SetTintAlpha(value);
    }
}

Graphic* TweenColour::Find() const
{
    if (!std::exchange(mCached, true)) m_graphic = Get<Graphic>();
    return m_graphic;
}

Color TweenColour::Value() const
{
    const Graphic* graphic = Find();
    if (!graphic) return Color::White();
    return m_target == eTarget::Graphic ? graphic->GetColor() : graphic->Tint();
}

void TweenColour::SetValue(Color value)
{
    Graphic* graphic = Find();
    if (!graphic) return;
    // Takes the alpha that the target has at this moment, so something else can fade it meanwhile:
    // red with alpha 0 over a current alpha of 0.4 is written as red with 0.4.
    if (m_type == eType::ColourOnly) value.a = Value().a;
    m_target == eTarget::Graphic ? graphic->SetColor(value) : graphic->SetTint(value);
}

Image* TweenFill::Find() const
{
    // Without a flag of its own, a search that found nothing is repeated at the next call. The
    // check of the type below runs only when an image has just been found, which keeps the error
    // from being logged on every step.
    if (m_image) return m_image;
    m_image = Get<Image>();
    if (m_image && m_image->GetImageType() != engine::eImageType::Filled)
        Debug::LogError("TweenFill currently supports Images set to type Filled", this);
    return m_image;
}

// Find has to come first, as it is what fills m_image.
float TweenFill::Value() const { return Find() ? m_image->FillAmount() : 1; }

void TweenFill::SetValue(float value)
{
    if (Find()) m_image->SetFillAmount(value);
}

engine::Vector2 TweenAnchoredPosition::Value() const { return RectTransform::Of(*this).AnchoredPosition(); }
void TweenAnchoredPosition::SetValue(engine::Vector2 value) { RectTransform::Of(*this).SetAnchoredPosition(value); }

void TweenRotation::OnUpdate(float factor, bool)
{
    factor = std::clamp(factor, 0.f, 1.f);
    // From 350 to 10 degrees about one axis, halfway is 0 by quaternions, but 180 when the angle
    // itself is blended.
    if (quaternionLerp)
        GetTransform().SetLocalRotation(engine::Quaternion::Slerp(engine::Quaternion::Euler(from), engine::Quaternion::Euler(to), factor));
    else
        SetValue(engine::Lerp(from, to, factor));
}

// TweenOf has no description of its own, so each kind lists from and to itself.
const bool TweenAlpha::g_described =
    Describe<TweenAlpha>("ZT.TweenAlpha").Set<&TweenAlpha::from>("from").Set<&TweenAlpha::to>("to").Set<&TweenAlpha::m_target>("target");
const bool TweenColour::g_described = Describe<TweenColour>("ZT.TweenColour")
                                          .Set<&TweenColour::from>("from")
                                          .Set<&TweenColour::to>("to")
                                          .Set<&TweenColour::m_target>("target")
                                          .Set<&TweenColour::m_type>("type");
const bool TweenFill::g_described = Describe<TweenFill>("ZT.TweenFill").Set<&TweenFill::from>("from").Set<&TweenFill::to>("to");
const bool TweenPosition::g_described =
    Describe<TweenPosition>("ZT.TweenPosition").Set<&TweenPosition::from>("from").Set<&TweenPosition::to>("to");
const bool TweenAnchoredPosition::g_described = Describe<TweenAnchoredPosition>("ZT.TweenAnchoredPosition")
                                                    .Set<&TweenAnchoredPosition::from>("from")
                                                    .Set<&TweenAnchoredPosition::to>("to");
const bool TweenRotation::g_described = Describe<TweenRotation>("ZT.TweenRotation")
                                            .Set<&TweenRotation::from>("from")
                                            .Set<&TweenRotation::to>("to")
                                            .Set<&TweenRotation::quaternionLerp>("quaternion_lerp");
const bool TweenScale::g_described = Describe<TweenScale>("ZT.TweenScale").Set<&TweenScale::from>("from").Set<&TweenScale::to>("to");

}
