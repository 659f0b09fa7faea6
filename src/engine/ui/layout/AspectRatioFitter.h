#pragma once
// Keeps the shape of its object: width over height.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

enum class eAspect : uint8_t { None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent };
ENUM_NAMES(eAspect, None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent);

class AspectRatioFitter : public Component, public ILayoutController {
public:
    float AspectRatio() const { return m_ratio; }
    void SetAspectRatio(float ratio);
    eAspect Mode() const { return m_mode; }
    void SetMode(eAspect mode);

    void Place(eAxis axis) override;
    bool PlacesItself() const override { return true; }
    void OnEnable() override { Layout::Add(*this); }
    void OnDisable() override { Layout::Remove(*this); }

private:
    float m_ratio = 1;
    eAspect m_mode = eAspect::FitInParent;
    Vector2 m_side{0.5f, 0.5f}; // of the parent, at which it stands when there is room
    static const bool g_described;
};

}
