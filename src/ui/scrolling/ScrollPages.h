#pragma once
// Beside a horizontal scroll view: lets go of a drag at the next page in its direction. The pages are the active children of the content.
#include "engine/core/Component.h"
#include "engine/ui/pointer/Handlers.h"
#include <vector>

namespace engine {
class RectTransform;
class ScrollView;
}

namespace ZT {

class ScrollPages : public engine::Component, public engine::IBeginDragHandler, public engine::IEndDragHandler {
public:
    void SetPage(int page); // at once
    void ScrollToPage(int page, float seconds);
    bool IsScrolling() const { return m_state == eState::Scrolling; }
    int GetClosestPage() const;
    int GetLeftChildIndexAtScroll() const; // the page before the middle of the view
    int GetNumPages() const { return int(Pages().size()); }
    float GetFirstPagePosition() const;
    float GetLastPagePosition() const;
    float GetNormalisedPosition() const;

    void Awake() override;
    void OnEnable() override;
    void Update() override;
    void OnBeginDrag(engine::PointerEventData&) override { m_state = eState::Dragging; }
    void OnEndDrag(engine::PointerEventData&) override;

private:
    enum class eState { Idle, Dragging, Scrolling };
    std::vector<engine::RectTransform*> Pages() const;
    float TargetOf(const engine::RectTransform& page) const; // of the content, for that page
    void MoveTo(const engine::RectTransform& page, float speed);
    float ContentX() const;
    void SetContentX(float x);

    bool m_setToClosestOnEnable = true;
    float m_minSpeed = 0;
    engine::Ref<engine::ScrollView> m_scrollRect;
    eState m_state = eState::Idle;
    float m_targetX = 0, m_speed = 0, m_easeDistance = 0;
    static const bool g_described;
};

}
