#include "engine/ui/layout/ContentSizeFitter.h"
#include "engine/core/Describe.h"

namespace engine {

void ContentSizeFitter::SetFit(eAxis axis, eFit fit)
{
    (axis == eAxis::Horizontal ? m_horizontal : m_vertical) = fit;
    if (IsRunning()) Layout::NoteChange(Owner());
}

void ContentSizeFitter::Place(eAxis axis)
{
    if (Fit(axis) == eFit::Unconstrained) return;
    const LayoutSizes sizes = Layout::SizesOf(Owner(), axis);
    const float size = Fit(axis) == eFit::MinSize ? sizes.m_min : std::max(sizes.m_min, sizes.m_preferred);
    RectTransform::Of(*this).SetSizeAlong(axis, std::max(0.0f, size));
}

const bool ContentSizeFitter::g_described = Describe<ContentSizeFitter>("ContentSizeFitter")
                                                .Set<&ContentSizeFitter::m_horizontal>("width")
                                                .Set<&ContentSizeFitter::m_vertical>("height");

}
