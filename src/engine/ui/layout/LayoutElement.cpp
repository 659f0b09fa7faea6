#include "engine/ui/layout/LayoutElement.h"
#include "engine/core/Describe.h"

namespace engine {

void LayoutElement::SetIgnored(bool isIgnored)
{
    m_isIgnored = isIgnored;
    Layout::NoteChange(Owner());
}

void LayoutElement::SetSizes(eAxis axis, LayoutSizes sizes)
{
    (axis == eAxis::Horizontal ? m_width : m_height) = sizes;
    Layout::NoteChange(Owner());
}

template <auto AXIS, auto PART> void LayoutElement::SetPart(float size)
{
    this->*AXIS.*PART = size;
    if (IsRunning()) Layout::NoteChange(Owner());
}

#define SIZE(axis, part)                                                                                                                   \
    Property<&LayoutElement::Part<&LayoutElement::axis, &LayoutSizes::part>,                                                               \
             &LayoutElement::SetPart<&LayoutElement::axis, &LayoutSizes::part>>
const bool LayoutElement::g_described = Describe<LayoutElement>("LayoutElement")
                                            .SIZE(m_width, m_min)("min_width")
                                            .SIZE(m_width, m_preferred)("width")
                                            .SIZE(m_width, m_flexible)("flexible_width")
                                            .SIZE(m_height, m_min)("min_height")
                                            .SIZE(m_height, m_preferred)("height")
                                            .SIZE(m_height, m_flexible)("flexible_height")
                                            .Set<&LayoutElement::m_priority>("priority")
                                            .Set<&LayoutElement::m_isIgnored>("ignored");

}
