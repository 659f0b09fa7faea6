#include "engine/ui/layout/AspectRatioFitter.h"
#include "engine/core/Describe.h"

namespace engine {

void AspectRatioFitter::SetAspectRatio(float ratio)
{
    m_ratio = ratio;
    if (IsRunning()) Layout::NoteChange(Owner());
}

void AspectRatioFitter::SetMode(eAspect mode)
{
    m_mode = mode;
    if (IsRunning()) Layout::NoteChange(Owner());
}

void AspectRatioFitter::Place(eAxis axis)
{
    RectTransform& rect = RectTransform::Of(*this);
    if (m_ratio <= 0) return;
    if (m_mode == eAspect::WidthControlsHeight && axis == eAxis::Vertical) rect.SetSizeAlong(axis, rect.Size().x / m_ratio);
    if (m_mode == eAspect::HeightControlsWidth && axis == eAxis::Vertical) rect.SetSizeAlong(eAxis::Horizontal, rect.Size().y * m_ratio);
    if (m_mode < eAspect::FitInParent || !rect.ParentRect()) return;
    const Vector2 parent = rect.ParentRect()->Size();
    const bool isWiderThanParent = m_ratio * parent.y > parent.x;
    const bool fillsWidth = isWiderThanParent == (m_mode == eAspect::FitInParent);
    RectPlace place{.m_pivot = rect.Pivot(),
                    .m_sizeDelta = fillsWidth ? Vector2{parent.x, parent.x / m_ratio} : Vector2{parent.y * m_ratio, parent.y}};
    place.m_position =
        place.m_sizeDelta * (place.m_pivot - Vector2{0.5f, 0.5f}) + (parent - place.m_sizeDelta) * (m_side - Vector2{0.5f, 0.5f});
    rect.SetPlace(place);
}

const bool AspectRatioFitter::g_described = Describe<AspectRatioFitter>("AspectRatioFitter")
                                                .Set<&AspectRatioFitter::m_side>("side")
                                                .Property<&AspectRatioFitter::AspectRatio, &AspectRatioFitter::SetAspectRatio>("ratio")
                                                .Property<&AspectRatioFitter::Mode, &AspectRatioFitter::SetMode>("mode");

}
