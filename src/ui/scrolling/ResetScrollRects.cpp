// Shows lists from their beginning, or another place, whenever they appear.
#include "engine/core/Describe.h"
#include "engine/ui/widgets/ScrollView.h"

using engine::Describe, engine::Ref, engine::ScrollView, engine::Vector2;

namespace ZT {

class ResetScrollRects : public engine::Component {
    void Reset()
    {
        for (const Ref<ScrollView>& scroll : m_scrollRects)
            if (scroll) scroll->SetNormalisedPosition(m_resetPosition);
    }
    void OnTransitionInStarted()
    {
        if (m_resetOnTransitionIn) Reset();
    }
    void OnEnable() override
    {
        if (m_resetOnEnable) Reset();
    }
    std::vector<Ref<ScrollView>> m_scrollRects;
    Vector2 m_resetPosition;
    bool m_resetOnTransitionIn = true, m_resetOnEnable = false;
    static const bool g_described;
};
const bool ResetScrollRects::g_described = Describe<ResetScrollRects>("ZT.ResetScrollRects")
                                               .Set<&ResetScrollRects::m_scrollRects>("scrolls")
                                               .Set<&ResetScrollRects::m_resetPosition>("position")
                                               .Set<&ResetScrollRects::m_resetOnTransitionIn>("on_transition_in")
                                               .Set<&ResetScrollRects::m_resetOnEnable>("on_enable")
                                               .On<&ResetScrollRects::Reset>("Reset")
                                               .On<&ResetScrollRects::OnTransitionInStarted>("OnTransitionInStarted");

}
