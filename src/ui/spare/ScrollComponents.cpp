// Small helpers of scroll views.
#include "engine/core/Describe.h"
#include "engine/ui/widgets/ScrollView.h"
#include "ui/widgets/SimpleStateMachine.h"

using engine::Describe, engine::PointerEventData, engine::Ref, engine::ScrollView, engine::Vector2;

// Shows the middle of the list in the first frame after each enabling.
class AlignScrollOnEnable : public engine::Component {
    void OnEnable() override { m_isArmed = true; }
    void Update() override
    {
        if (!std::exchange(m_isArmed, false)) return;
        engine::RectTransform& content = *Get<ScrollView>()->Content();
        content.SetAnchoredPosition({0, content.Size().y * -0.5f});
    }
    bool m_isArmed = false;
    static const bool g_described;
};
const bool AlignScrollOnEnable::g_described = Describe<AlignScrollOnEnable>("AlignScrollOnEnable");

// Marks that tell whether there is more above and below: in the state "True" or "False", and in none while all of the list fits.
class ScrollIndicators : public engine::Component {
    void Update() override
    {
        const ScrollView& scroll = *Get<ScrollView>();
        const bool fits = m_margin > scroll.Content()->Size().y - scroll.Viewport().Size().y;
        const float place = fits ? 0 : scroll.NormalisedPosition().y;
        if (m_up) m_up->SetState(fits ? "" : place < 1 ? "True" : "False");
        if (m_down) m_down->SetState(fits ? "" : place > 0 ? "True" : "False");
    }
    Ref<ZT::SimpleStateMachine> m_up, m_down;
    float m_margin = 0;
    static const bool g_described;
};
const bool ScrollIndicators::g_described = Describe<ScrollIndicators>("ScrollIndicators")
                                               .Set<&ScrollIndicators::m_up>("up")
                                               .Set<&ScrollIndicators::m_down>("down")
                                               .Set<&ScrollIndicators::m_margin>("margin");

namespace ZT {

// Drags on its own area move another scroll view.
class DragOtherScrollRect : public engine::Component,
                            public engine::IInitializePotentialDragHandler,
                            public engine::IBeginDragHandler,
                            public engine::IDragHandler,
                            public engine::IEndDragHandler {
    void OnInitializePotentialDrag(PointerEventData& data) override { m_scroll->OnInitializePotentialDrag(data); }
    void OnBeginDrag(PointerEventData& data) override
    {
        m_scroll->OnBeginDrag(data);
        m_pointerStartPos = PlaceOf(data).value_or(m_pointerStartPos);
    }
    void OnDrag(PointerEventData& data) override
    {
        if (data.m_pointerId < PointerEventData::MOUSE || !m_scroll || !m_scroll->Owner().IsActive()) return; // only the first button
        const std::optional<Vector2> place = PlaceOf(data);
        if (!place) return;
        const float step = m_scroll->WheelStep(); // so that the list goes with the finger
        const Vector2 before = std::exchange(data.m_scrollDelta, (*place - m_pointerStartPos) / Vector2{step, -step});
        m_scroll->OnScroll(data);
        data.m_scrollDelta = before;
        m_pointerStartPos = *place;
    }
    void OnEndDrag(PointerEventData& data) override { m_scroll->OnEndDrag(data); }
    std::optional<Vector2> PlaceOf(const PointerEventData& data) const
    {
        return engine::RectTransform::Of(*this).ScreenToLocal(data.m_position, data.PressCamera());
    }
    Ref<ScrollView> m_scroll;
    Vector2 m_pointerStartPos;
    static const bool g_described;
};
const bool DragOtherScrollRect::g_described =
    Describe<DragOtherScrollRect>("ZT.DragOtherScrollRect").Set<&DragOtherScrollRect::m_scroll>("scroll");

}
