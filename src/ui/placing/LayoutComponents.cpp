// Layouts beyond the engine's own.
#include "engine/core/Describe.h"
#include "engine/ui/layout/LinearLayoutGroup.h"

using engine::Describe, engine::eAxis, engine::ILayoutElement, engine::RectTransform, engine::Ref;

// Caps the size that another element on its object would like to have. 0 is no limit.
class LimitLayoutElementSize : public engine::Component, public ILayoutElement {
    engine::LayoutSizes Sizes(eAxis axis) const override
    {
        const ILayoutElement* wrapped = Wrapped();
        if (!wrapped) return {0, 0, -1};
        engine::LayoutSizes sizes = wrapped->Sizes(axis);
        const float limit = axis == eAxis::Horizontal ? m_maxWidth : m_maxHeight;
        if (limit > 0) sizes.m_preferred = std::min(sizes.m_preferred, limit);
        return sizes;
    }
    int LayoutPriority() const override { return Wrapped() ? Wrapped()->LayoutPriority() + 1 : 0; }
    void OnEnable() override { engine::Layout::NoteChange(Owner()); }
    void OnDisable() override { engine::Layout::NoteChange(Owner()); }
    const ILayoutElement* Wrapped() const
    {
        if (!m_layout)
            for (const Ref<ILayoutElement>& element : Owner().GetAll<ILayoutElement>())
                if (element.Get() != this) m_layout = element; // the last one
        return m_layout;
    }
    float m_maxWidth = 0, m_maxHeight = 0;
    mutable Ref<ILayoutElement> m_layout;
    static const bool g_described;
};
const bool LimitLayoutElementSize::g_described = Describe<LimitLayoutElementSize>("LimitLayoutElementSize")
                                                     .Set<&LimitLayoutElementSize::m_maxWidth>("width")
                                                     .Set<&LimitLayoutElementSize::m_maxHeight>("height");

class SetSizeToSmallestRect : public engine::Component {
    void Update() override
    {
        constexpr float NONE = std::numeric_limits<float>::max();
        engine::Vector2 smallest{NONE, NONE};
        for (const Ref<RectTransform>& rect : m_rects)
            if (rect) smallest = {std::min(smallest.x, rect->Size().x), std::min(smallest.y, rect->Size().y)};
        if (smallest.x == NONE) return;
        RectTransform& own = RectTransform::Of(*this);
        if (m_width) own.SetSizeAlong(eAxis::Horizontal, smallest.x);
        if (m_height) own.SetSizeAlong(eAxis::Vertical, smallest.y);
    }
    bool m_width = false, m_height = false;
    std::vector<Ref<RectTransform>> m_rects;
    static const bool g_described;
};
const bool SetSizeToSmallestRect::g_described = Describe<SetSizeToSmallestRect>("SetSizeToSmallestRect")
                                                    .Set<&SetSizeToSmallestRect::m_width>("width")
                                                    .Set<&SetSizeToSmallestRect::m_height>("height")
                                                    .Set<&SetSizeToSmallestRect::m_rects>("rects");

namespace ZT {

// The last child comes first.
class ReverseDirectionLayoutGroup : public engine::LinearLayoutGroup {
protected:
    explicit ReverseDirectionLayoutGroup(eAxis direction) : LinearLayoutGroup(direction)
    {
        SetReversed(true);
        for (const eAxis axis : {eAxis::Horizontal, eAxis::Vertical}) SetExpands(axis, true);
    }

private:
    static const bool g_described;
};
const bool ReverseDirectionLayoutGroup::g_described = Describe<ReverseDirectionLayoutGroup>("ZT.ReverseDirectionLayoutGroup");

class ReverseHorizontalLayoutGroup : public ReverseDirectionLayoutGroup {
public:
    ReverseHorizontalLayoutGroup() : ReverseDirectionLayoutGroup(eAxis::Horizontal) {}

private:
    static const bool g_described;
};
const bool ReverseHorizontalLayoutGroup::g_described = Describe<ReverseHorizontalLayoutGroup>("ZT.ReverseHorizontalLayoutGroup");

}
