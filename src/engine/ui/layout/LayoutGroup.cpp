#include "engine/ui/layout/LayoutGroup.h"
#include "engine/core/Describe.h"
#include "engine/ui/layout/LayoutElement.h"

namespace engine {

void LayoutGroup::MarkChanged()
{
    if (IsRunning()) Layout::NoteChange(Owner());
}

void LayoutGroup::SetPadding(Vector4 padding)
{
    if (std::exchange(m_padding, padding) != padding) MarkChanged();
}

void LayoutGroup::SetAlignment(eAnchor alignment)
{
    if (std::exchange(m_alignment, alignment) != alignment) MarkChanged();
}

float LayoutGroup::Share(eAxis axis) const
{
    const Vector2 fraction = Fraction(m_alignment);
    return axis == eAxis::Horizontal ? fraction.x : 1 - fraction.y;
}

void LayoutGroup::Measure(eAxis axis)
{
    if (axis == eAxis::Horizontal) {
        m_children.clear();
        for (const auto& child : Owner().Children()) {
            const LayoutElement* element = child->IsActive() ? child->Get<LayoutElement>() : nullptr;
            if (child->IsActive() && !(element && element->IsIgnored())) m_children.push_back(&RectTransform::Of(*child));
        }
    }
    m_sizes[size_t(axis)] = MeasureChildren(axis);
}

void LayoutGroup::PlaceChild(RectTransform& child, eAxis axis, float start, float size, float scale)
{
    RectPlace place = child.Place();
    if (size < 0) size = Along(axis, child.Size());
    const bool isAcross = axis == eAxis::Horizontal;
    Along(axis, place.m_anchorMin) = Along(axis, place.m_anchorMax) = isAcross ? 0 : 1;
    Along(axis, place.m_sizeDelta) = size;
    const float pivot = Along(axis, place.m_pivot);
    Along(axis, place.m_position) = isAcross ? start + size * scale * pivot : -start - size * scale * (1 - pivot);
    child.SetPlace(place);
}

const bool LayoutGroup::g_described = Describe<LayoutGroup>("LayoutGroup")
                                          .Property<&LayoutGroup::Padding, &LayoutGroup::SetPadding>("padding")
                                          .Property<&LayoutGroup::Alignment, &LayoutGroup::SetAlignment>("align");

}
