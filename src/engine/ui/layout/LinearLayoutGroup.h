#pragma once
// Children in a row or a column, one behind the other.
#include "engine/ui/layout/LayoutGroup.h"

namespace engine {

class LinearLayoutGroup : public LayoutGroup {
public:
    float Spacing() const { return m_spacing; }
    void SetSpacing(float spacing) { Set(m_spacing, spacing); }
    bool IsReversed() const { return m_isReversed; } // the last child comes first
    void SetReversed(bool isReversed) { Set(m_isReversed, isReversed); }
    // Whether it sets the size of its children along an axis, or takes them as they are. A child that asks for no size keeps its own.
    bool Controls(eAxis axis) const { return m_controls[size_t(axis)]; }
    void SetControls(eAxis axis, bool controls) { Set(m_controls[size_t(axis)], controls); }
    bool Expands(eAxis axis) const { return m_expands[size_t(axis)]; } // all children share the room that is left
    void SetExpands(eAxis axis, bool expands) { Set(m_expands[size_t(axis)], expands); }
    bool UsesScale(eAxis axis) const { return m_usesScale[size_t(axis)]; } // a child scaled down takes less room
    void SetUsesScale(eAxis axis, bool usesScale) { Set(m_usesScale[size_t(axis)], usesScale); }

    void Place(eAxis axis) override;

protected:
    explicit LinearLayoutGroup(eAxis direction) : m_direction(direction) {}
    LayoutSizes MeasureChildren(eAxis axis) override;

private:
    struct ChildSizes {
        float m_min, m_preferred, m_flexible, m_scale;
    };
    template <class T> void Set(T& field, T value)
    {
        if (std::exchange(field, value) != value) MarkChanged();
    }
    template <eAxis AXIS, auto GET> bool Flag() const { return (this->*GET)(AXIS); }
    template <eAxis AXIS, auto SET> void SetFlag(bool value) { (this->*SET)(AXIS, value); }
    ChildSizes SizesOf(const RectTransform& child, eAxis axis) const;
    void PlaceAlong();
    void PlaceAcross(eAxis axis);

    const eAxis m_direction;
    float m_spacing = 0;
    bool m_isReversed = false;
    bool m_controls[2] = {true, true}, m_expands[2] = {false, false}, m_usesScale[2] = {false, false};
    static const bool g_described;
};

class HorizontalLayoutGroup : public LinearLayoutGroup {
public:
    HorizontalLayoutGroup() : LinearLayoutGroup(eAxis::Horizontal) {}

private:
    static const bool g_described;
};

class VerticalLayoutGroup : public LinearLayoutGroup {
public:
    VerticalLayoutGroup() : LinearLayoutGroup(eAxis::Vertical) {}

private:
    static const bool g_described;
};

}
