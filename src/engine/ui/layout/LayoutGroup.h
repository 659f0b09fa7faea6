#pragma once
// Places the children of its object. What it needs for them is what it asks for itself, so groups can hold groups. Inactive children take
// no room; switched off it leaves all where they are.
#include "engine/core/Component.h"
#include "engine/ui/Anchor.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

class LayoutGroup : public Component, public ILayoutElement, public ILayoutController {
public:
    const Vector4& Padding() const { return m_padding; } // left, bottom, right, top
    void SetPadding(Vector4 padding);
    eAnchor Alignment() const { return m_alignment; } // of the children where room is left
    void SetAlignment(eAnchor alignment);

    void Measure(eAxis axis) override;
    LayoutSizes Sizes(eAxis axis) const override { return m_sizes[size_t(axis)]; }
    void OnEnable() override { Layout::Add(*this); }
    void OnDisable() override { Layout::Remove(*this); }

protected:
    virtual LayoutSizes MeasureChildren(eAxis axis) = 0; // with the padding
    void MarkChanged();
    float PaddingBefore(eAxis axis) const { return axis == eAxis::Horizontal ? m_padding.x : m_padding.w; } // at the left and at the top
    float PaddingAlong(eAxis axis) const { return axis == eAxis::Horizontal ? m_padding.x + m_padding.z : m_padding.y + m_padding.w; }
    float Share(eAxis axis) const; // of the room that goes before the children: 0, 0.5 or 1
    // Counted from the left or from the top. With no size it keeps its own.
    static void PlaceChild(RectTransform& child, eAxis axis, float start, float size, float scale = 1);
    std::vector<RectTransform*> m_children; // that take part; as of the last measuring

private:
    Vector4 m_padding;
    eAnchor m_alignment = eAnchor::TopLeft;
    LayoutSizes m_sizes[2];
    static const bool g_described;
};

}
