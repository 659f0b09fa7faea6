#include "engine/ui/layout/LinearLayoutGroup.h"
#include "engine/core/Describe.h"
#include "engine/core/Scratch.h"

namespace engine {

LinearLayoutGroup::ChildSizes LinearLayoutGroup::SizesOf(const RectTransform& child, eAxis axis) const
{
    const float own = Along(axis, child.Size());
    ChildSizes sizes{own, own, 0, 1};
    if (Controls(axis)) {
        const LayoutSizes asked = Layout::SizesOf(child.Owner(), axis);
        sizes.m_min = std::max(0.0f, asked.m_min);
        if (asked.m_min >= 0 || asked.m_preferred >= 0) sizes.m_preferred = std::max(sizes.m_min, asked.m_preferred);
        sizes.m_flexible = std::max(0.0f, asked.m_flexible);
    }
    if (Expands(axis)) sizes.m_flexible = std::max(1.0f, sizes.m_flexible);
    if (UsesScale(axis)) {
        sizes.m_scale = axis == eAxis::Horizontal ? child.LocalScale().x : child.LocalScale().y;
        sizes.m_min *= sizes.m_scale;
        sizes.m_preferred *= sizes.m_scale;
        sizes.m_flexible *= sizes.m_scale;
    }
    return sizes;
}

LayoutSizes LinearLayoutGroup::MeasureChildren(eAxis axis)
{
    const float padding = PaddingAlong(axis);
    LayoutSizes total{0, 0, 0};
    for (const RectTransform* child : m_children) {
        const ChildSizes sizes = SizesOf(*child, axis);
        if (axis == m_direction) {
            total.m_min += sizes.m_min + m_spacing;
            total.m_preferred += sizes.m_preferred + m_spacing;
            total.m_flexible += sizes.m_flexible;
        } else {
            total.m_min = std::max(total.m_min, sizes.m_min);
            total.m_preferred = std::max(total.m_preferred, sizes.m_preferred);
            total.m_flexible = std::max(total.m_flexible, sizes.m_flexible);
        }
    }
    const float after = axis == m_direction && !m_children.empty() ? m_spacing : 0; // none behind the last
    total.m_min += padding - after;
    total.m_preferred = std::max(total.m_min, total.m_preferred + padding - after);
    return total;
}

void LinearLayoutGroup::Place(eAxis axis)
{
    if (axis == m_direction)
        PlaceAlong();
    else
        PlaceAcross(axis);
}

void LinearLayoutGroup::PlaceAlong()
{
    const eAxis axis = m_direction;
    const LayoutSizes total = Sizes(axis);
    const float room = Along(axis, RectTransform::Of(*this).Size()), surplus = room - total.m_preferred;
    float place = PaddingBefore(axis), perFlexible = 0;
    if (surplus > 0) {
        if (total.m_flexible > 0)
            perFlexible = surplus / total.m_flexible;
        else
            place += surplus * Share(axis);
    }
    const float range = total.m_preferred - total.m_min;
    const float fullness = range > 0 ? std::clamp((room - total.m_min) / range, 0.0f, 1.0f) : 0;
    Scratch<RectTransform*> children(m_children);
    if (m_isReversed) std::ranges::reverse(children);
    for (RectTransform* child : children) {
        const ChildSizes sizes = SizesOf(*child, axis);
        const float size = Lerp(sizes.m_min, sizes.m_preferred, fullness) + sizes.m_flexible * perFlexible;
        if (Controls(axis)) {
            PlaceChild(*child, axis, place, sizes.m_scale != 0 ? size / sizes.m_scale : size, sizes.m_scale);
        } else {
            const float own = Along(axis, child->Size()) * sizes.m_scale;
            PlaceChild(*child, axis, place + (size - own) * Share(axis), -1, sizes.m_scale);
        }
        place += size + m_spacing;
    }
}

void LinearLayoutGroup::PlaceAcross(eAxis axis)
{
    const float room = Along(axis, RectTransform::Of(*this).Size()), inside = room - PaddingAlong(axis);
    for (RectTransform* child : m_children) {
        const ChildSizes sizes = SizesOf(*child, axis);
        const float size = std::clamp(inside, sizes.m_min, std::max(sizes.m_min, sizes.m_flexible > 0 ? room : sizes.m_preferred));
        const float start = PaddingBefore(axis) + (inside - size) * Share(axis);
        if (Controls(axis)) {
            PlaceChild(*child, axis, start, sizes.m_scale != 0 ? size / sizes.m_scale : size, sizes.m_scale);
        } else {
            const float own = Along(axis, child->Size()) * sizes.m_scale;
            PlaceChild(*child, axis, start + (size - own) * Share(axis), -1, sizes.m_scale);
        }
    }
}

#define FLAG(axis, name)                                                                                                                   \
    Property<&LinearLayoutGroup::Flag<eAxis::axis, &LinearLayoutGroup::name>,                                                              \
             &LinearLayoutGroup::SetFlag<eAxis::axis, &LinearLayoutGroup::Set##name>>
const bool LinearLayoutGroup::g_described = Describe<LinearLayoutGroup>("LinearLayoutGroup")
                                                .Property<&LinearLayoutGroup::Spacing, &LinearLayoutGroup::SetSpacing>("spacing")
                                                .Property<&LinearLayoutGroup::IsReversed, &LinearLayoutGroup::SetReversed>("reversed")
                                                .FLAG(Horizontal, Controls)("control_width")
                                                .FLAG(Vertical, Controls)("control_height")
                                                .FLAG(Horizontal, Expands)("expand_width")
                                                .FLAG(Vertical, Expands)("expand_height")
                                                .FLAG(Horizontal, UsesScale)("scale_width")
                                                .FLAG(Vertical, UsesScale)("scale_height");
const bool HorizontalLayoutGroup::g_described = Describe<HorizontalLayoutGroup>("HorizontalLayoutGroup");
const bool VerticalLayoutGroup::g_described = Describe<VerticalLayoutGroup>("VerticalLayoutGroup");

}
