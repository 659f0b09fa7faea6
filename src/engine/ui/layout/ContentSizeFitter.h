#pragma once
// Gives its object the size that its content asks for.
#include "engine/core/Component.h"
#include "engine/core/Enum.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

enum class eFit : uint8_t { Unconstrained, MinSize, PreferredSize };
ENUM_NAMES(eFit, Unconstrained, MinSize, PreferredSize);

class ContentSizeFitter : public Component, public ILayoutController {
public:
    eFit Fit(eAxis axis) const { return axis == eAxis::Horizontal ? m_horizontal : m_vertical; }
    void SetFit(eAxis axis, eFit fit);

    void Place(eAxis axis) override;
    bool PlacesItself() const override { return true; }
    void OnEnable() override { Layout::Add(*this); }
    void OnDisable() override { Layout::Remove(*this); }

private:
    eFit m_horizontal = eFit::Unconstrained, m_vertical = eFit::Unconstrained;
    static const bool g_described;
};

}
