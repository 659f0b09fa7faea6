#pragma once
// Says in content how large an object wants to be, or that layouts leave it alone.
#include "engine/core/Component.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

class LayoutElement : public Component, public ILayoutElement {
public:
    bool IsIgnored() const { return m_isIgnored; }
    void SetIgnored(bool isIgnored);
    void SetSizes(eAxis axis, LayoutSizes sizes);

    LayoutSizes Sizes(eAxis axis) const override { return axis == eAxis::Horizontal ? m_width : m_height; }
    int LayoutPriority() const override { return m_priority; }
    void OnEnable() override { Layout::NoteChange(Owner()); }
    void OnDisable() override { Layout::NoteChange(Owner()); }

private:
    template <auto AXIS, auto PART> float Part() const { return this->*AXIS.*PART; }
    template <auto AXIS, auto PART> void SetPart(float size);
    LayoutSizes m_width, m_height;
    int m_priority = 1; // above what graphics and groups ask for
    bool m_isIgnored = false;
    static const bool g_described;
};

}
