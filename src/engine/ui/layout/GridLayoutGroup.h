#pragma once
// Children in cells of one size, row by row from the top left.
#include "engine/ui/layout/LayoutGroup.h"

namespace engine {

class GridLayoutGroup : public LayoutGroup {
public:
    Vector2 CellSize() const { return m_cell; }
    void SetCellSize(Vector2 size);
    Vector2 Spacing() const { return m_spacing; }
    void SetSpacing(Vector2 spacing);
    int Columns() const { return m_columns; } // 0: as many as fit
    void SetColumns(int columns);

    void Place(eAxis axis) override;

protected:
    LayoutSizes MeasureChildren(eAxis axis) override;

private:
    int ColumnsFor(float width) const;
    Vector2 m_cell{100, 100}, m_spacing;
    int m_columns = 0;
    static const bool g_described;
};

}
