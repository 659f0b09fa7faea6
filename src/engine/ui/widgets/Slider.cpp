#include "engine/ui/widgets/Slider.h"
#include "engine/core/Describe.h"
#include "engine/ui/graphics/Image.h"

namespace engine {

void Slider::SetValue(float value)
{
    if (m_isWhole) value = std::nearbyint(value);
    value = std::clamp(value, m_min, std::max(m_min, m_max));
    if (value == m_value) return;
    m_value = value;
    Show();
    const Ref<Slider> self = this; // listeners may end it
    CallAll(m_calls, value);
    if (self) m_onChanged(value);
}

void Slider::SetRange(float min, float max)
{
    m_min = min;
    m_max = max;
    SetValue(m_value);
    Show();
}

float Slider::NormalisedValue() const { return m_max > m_min ? (m_value - m_min) / (m_max - m_min) : 0; }

void Slider::Show()
{
    if (m_fill) m_fill->SetFillAmount(NormalisedValue());
    if (m_handle) m_handle->SetAnchors({NormalisedValue(), m_handle->AnchorMin().y}, {NormalisedValue(), m_handle->AnchorMax().y});
}

void Slider::Follow(const PointerEventData& data)
{
    const RectTransform* way = m_handle ? m_handle->ParentRect() : nullptr;
    if (!way) way = &RectTransform::Of(*this);
    const std::optional<Vector2> place = way->ScreenToLocal(data.m_position, data.PressCamera());
    if (!IsInteractable() || !place || way->Size().x <= 0) return;
    SetValue(Lerp(m_min, m_max, (place->x - way->LocalRect().x) / way->Size().x));
}

void Slider::OnPointerDown(PointerEventData& data)
{
    Selectable::OnPointerDown(data);
    Follow(data);
}

void Slider::OnInitializePotentialDrag(PointerEventData& data) { data.m_usesDragThreshold = false; }

void Slider::OnDrag(PointerEventData& data) { Follow(data); }

void Slider::OnMove(MoveEventData& data)
{
    constexpr float STEPS = 10;
    if (data.m_direction.x == 0)
        Selectable::OnMove(data);
    else if (IsInteractable())
        SetValue(m_value + data.m_direction.x * (m_isWhole ? 1 : (m_max - m_min) / STEPS));
}

void Slider::OnEnable()
{
    Selectable::OnEnable();
    Show();
}

const bool Slider::g_described = Describe<Slider>("Slider")
                                     .Set<&Slider::m_min>("min")
                                     .Set<&Slider::m_max>("max")
                                     .Set<&Slider::m_value>("value")
                                     .Set<&Slider::m_isWhole>("whole")
                                     .Set<&Slider::m_fill>("fill")
                                     .Set<&Slider::m_handle>("handle")
                                     .Set<&Slider::m_calls>("changed");

}
