#include "engine/ui/layout/GridLayoutGroup.h"
#include "engine/core/Describe.h"

namespace engine {

void GridLayoutGroup::SetCellSize(Vector2 size)
{
    if (std::exchange(m_cell, size) != size) MarkChanged();
}

void GridLayoutGroup::SetSpacing(Vector2 spacing)
{
    if (std::exchange(m_spacing, spacing) != spacing) MarkChanged();
}

void GridLayoutGroup::SetColumns(int columns)
{
    if (std::exchange(m_columns, columns) != columns) MarkChanged();
}

int GridLayoutGroup::ColumnsFor(float width) const
{
    if (m_columns > 0) return m_columns;
    constexpr float SPACE_FOR_ROUNDING = 0.001f;
    const float inside = width - PaddingAlong(eAxis::Horizontal) + m_spacing.x + SPACE_FOR_ROUNDING;
    return std::max(1, int(inside / std::max(1.0f, m_cell.x + m_spacing.x)));
}

LayoutSizes GridLayoutGroup::MeasureChildren(eAxis axis)
{
    const auto count = int(m_children.size());
    int fewest = 1, wanted = std::max(1, m_columns > 0 ? std::min(m_columns, count) : int(std::ceil(std::sqrt(float(count)))));
    if (m_columns > 0) fewest = wanted;
    if (axis == eAxis::Vertical) {
        const int columns = ColumnsFor(RectTransform::Of(*this).Size().x);
        fewest = wanted = (count + columns - 1) / columns;
    }
    auto size = [&](int cells) {
        return PaddingAlong(axis) + float(cells) * (Along(axis, m_cell) + Along(axis, m_spacing)) - (cells ? Along(axis, m_spacing) : 0);
    };
    return {size(fewest), size(wanted), -1};
}

void GridLayoutGroup::Place(eAxis axis)
{
    const Vector2 room = RectTransform::Of(*this).Size();
    const auto count = int(m_children.size());
    const int columns = ColumnsFor(room.x);
    const int cells = axis == eAxis::Horizontal ? std::min(columns, count) : (count + columns - 1) / columns;
    const float step = Along(axis, m_cell) + Along(axis, m_spacing);
    const float taken = float(cells) * step - Along(axis, m_spacing);
    const float start = PaddingBefore(axis) + (Along(axis, room) - PaddingAlong(axis) - taken) * Share(axis);
    for (int i = 0; i < count; ++i) {
        const int cell = axis == eAxis::Horizontal ? i % columns : i / columns;
        PlaceChild(*m_children[size_t(i)], axis, start + float(cell) * step, Along(axis, m_cell));
    }
}

const bool GridLayoutGroup::g_described = Describe<GridLayoutGroup>("GridLayoutGroup")
                                              .Property<&GridLayoutGroup::CellSize, &GridLayoutGroup::SetCellSize>("cell")
                                              .Property<&GridLayoutGroup::Spacing, &GridLayoutGroup::SetSpacing>("spacing")
                                              .Property<&GridLayoutGroup::Columns, &GridLayoutGroup::SetColumns>("columns");

}
