#pragma once
// Moves its content behind its viewport: by dragging, with the wheel, or by the program. Let go in motion it runs on; pulled beyond an end
// it comes back.
#include "engine/core/Event.h"
#include "engine/ui/canvas/RectTransform.h"
#include "engine/ui/pointer/Handlers.h"

namespace engine {

enum class eScroll : uint8_t { Elastic, Clamped, Unrestricted }; // at the ends
ENUM_NAMES(eScroll, Elastic, Clamped, Unrestricted);

class ScrollView : public Component,
                   public IInitializePotentialDragHandler,
                   public IBeginDragHandler,
                   public IDragHandler,
                   public IEndDragHandler,
                   public IScrollHandler {
public:
    Event<Vector2> m_onChanged; // the new normalised position
    RectTransform* Content() const { return m_content; }
    void SetContent(RectTransform* content) { m_content = content; }
    RectTransform* OwnViewport() const { return m_viewport; } // none unless set
    void SetViewport(RectTransform* viewport) { m_viewport = viewport; }
    RectTransform& Viewport() const { return m_viewport ? *m_viewport.Get() : RectTransform::Of(*this); }
    bool IsHorizontal() const { return m_isHorizontal; }
    void SetHorizontal(bool isHorizontal) { m_isHorizontal = isHorizontal; }
    bool IsVertical() const { return m_isVertical; }
    void SetVertical(bool isVertical) { m_isVertical = isVertical; }
    bool HasInertia() const { return m_hasInertia; }
    void SetInertia(bool hasInertia) { m_hasInertia = hasInertia; }
    float WheelStep() const { return m_wheelStep; } // how far one step of the wheel moves it, in units
    void SetWheelStep(float step) { m_wheelStep = step; }

    Vector2 Velocity() const { return m_velocity; } // units a second
    void SetVelocity(Vector2 velocity) { m_velocity = velocity; }
    void StopMovement() { m_velocity = {}; }
    Vector2 NormalisedPosition() const; // 0 is the left and the bottom, 1 the right and the top
    void SetNormalisedPosition(Vector2 position);

    void OnInitializePotentialDrag(PointerEventData& data) override;
    void OnBeginDrag(PointerEventData& data) override;
    void OnDrag(PointerEventData& data) override;
    void OnEndDrag(PointerEventData& data) override;
    void OnScroll(PointerEventData& data) override;
    void LateUpdate() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Rect ContentBounds() const;                 // in the viewport's units
    Vector2 Overshoot(Vector2 move = {}) const; // the way back, when the content has moved by that
    void MoveTo(Vector2 position);
    float Coast(eAxis axis, float position, float overshoot, float seconds);

    Ref<RectTransform> m_content, m_viewport;
    bool m_isHorizontal = false, m_isVertical = true, m_hasInertia = true, m_isDragging = false;
    eScroll m_ends = eScroll::Elastic;
    float m_wheelStep = 120;
    Vector2 m_velocity, m_pressPlace, m_pressPosition, m_lastPosition;
    Rect m_lastBounds;
    static const bool g_described;
};

}
