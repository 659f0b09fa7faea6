#pragma once
// Makes the content of a scroll view, on which it stands, one to zoom into: with two fingers, or with the wheel. One finger moves it as ever.
// The content always covers the view.
#include "engine/core/Event.h"
#include "engine/ui/canvas/RectTransform.h"
#include "engine/ui/pointer/Handlers.h"
#include <memory>
#include <vector>

namespace engine {
class ScrollView;
}

class UIZoomImage : public engine::Component,
                    public engine::IScrollHandler,
                    public engine::IInitializePotentialDragHandler,
                    public engine::IBeginDragHandler,
                    public engine::IDragHandler,
                    public engine::IEndDragHandler {
public:
    engine::Event<> m_onDragStartEvent; // a pointer went down and may drag
    bool SupressPlayerInput = false;    // but for the wheel

    float CurrentZoom() const { return GetTransform().LocalScale().x; }
    float MaxZoom() const { return initialScale.x * maxZoom; }
    void SetMaxZoomScale(float maxZoomScale) { maxZoom = maxZoomScale; } // as a multiple of the smallest
    void SetMinZoomScale(float minZoomScale);                            // the largest stays as it is
    void ApplyScale(engine::Vector3 scale);                              // within the limits
    void ApplyScaleUnclamped(engine::Vector3 scale) { GetTransform().SetLocalScale(scale); }
    engine::Vector3 RestrictScrollPos(engine::Vector3 pos, float zoom) const;

    void Awake() override;
    void OnDisable() override;
    void OnApplicationPause(bool paused) override;
    void OnScroll(engine::PointerEventData& data) override;
    void OnInitializePotentialDrag(engine::PointerEventData& data) override;
    void OnBeginDrag(engine::PointerEventData& data) override;
    void OnDrag(engine::PointerEventData& data) override;
    void OnEndDrag(engine::PointerEventData& data) override;

private:
    struct Drag {
        std::shared_ptr<engine::PointerEventData> m_pointer;
        uint64_t m_lastFrame = 0;                                                       // in which it moved
        bool IsStale() const { return !m_pointer->m_pressed && !m_pointer->m_dragged; } // lifted without a word
    };
    float PinchDistance() const;
    void ZoomAbout(engine::Vector2 point, const engine::PointerEventData& data, engine::Vector3 scale);
    void PanWithBoth(engine::PointerEventData& data);
    void Release(size_t index);
    engine::Task BlockInertia();

    engine::Vector3 initialScale{1, 1, 1}; // the smallest
    float zoomSpeed = 0.1f, maxZoom = 10;
    std::vector<Drag> m_drags; // in the order in which they went down
    float m_initialPinchScale = 1, m_initialPinchDistance = 0;
    engine::Ref<engine::RectTransform> m_rect;
    engine::Ref<engine::ScrollView> m_scroll;
    engine::TaskHandle m_inertiaBlock;
    static const bool g_described;
};
