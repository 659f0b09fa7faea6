#pragma once
// A number that is chosen by dragging a handle along its object, or with the arrow keys.
#include "engine/core/BoundCall.h"
#include "engine/core/Event.h"
#include "engine/ui/widgets/Selectable.h"

namespace engine {

class Image;
class RectTransform;

class Slider : public Selectable, public IInitializePotentialDragHandler, public IDragHandler {
public:
    Event<float> m_onChanged;
    float Value() const { return m_value; }
    void SetValue(float value); // kept between the ends
    float Min() const { return m_min; }
    float Max() const { return m_max; }
    void SetRange(float min, float max);
    float NormalisedValue() const;

    void OnPointerDown(PointerEventData& data) override;
    void OnInitializePotentialDrag(PointerEventData& data) override;
    void OnDrag(PointerEventData& data) override;
    void OnMove(MoveEventData& data) override;
    void OnEnable() override;

private:
    void Follow(const PointerEventData& data);
    void Show();
    float m_value = 0, m_min = 0, m_max = 1;
    bool m_isWhole = false;
    Ref<Image> m_fill;
    Ref<RectTransform> m_handle; // its anchors move along its parent
    std::vector<BoundCall> m_calls;
    static const bool g_described;
};

}
