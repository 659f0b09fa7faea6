#pragma once
// Makes the content of the scroll view on its object a row of pages as large as the view: the active children, one behind the other. A quick
// swipe turns a page; any other drag ends at the nearest one. Buttons may turn pages too, and a row of marks may show which one it is.
#include "engine/core/Component.h"
#include "engine/picture/Sprite.h"
#include "engine/ui/canvas/RectTransform.h"
#include "engine/ui/pointer/Handlers.h"
#include <vector>

namespace engine {
class Image;
class ScrollView;
}

namespace ZT {

class ScrollSnapRect : public engine::Component,
                       public engine::IBeginDragHandler,
                       public engine::IDragHandler,
                       public engine::IEndDragHandler {
public:
    int m_startingPage = 0;
    void Refresh(); // also by itself when a page comes or goes
    void SetPage(int page);
    void LerpToPage(int page);
    void NextScreen() { LerpToPage(m_currentPage + 1); }
    void PreviousScreen() { LerpToPage(m_currentPage - 1); }
    int GetCurrentPage() const { return m_currentPage; }
    int GetNearestPage() const;

    void Awake() override;
    void Start() override;
    void Update() override;
    void OnBeginDrag(engine::PointerEventData& data) override;
    void OnDrag(engine::PointerEventData& data) override;
    void OnEndDrag(engine::PointerEventData& data) override;

private:
    int Kept(int page) const; // within the pages
    void Choose(int page);    // the buttons show where it goes on
    void PlacePages();
    void FindPageIcons();
    void ShowPageIcon(int page);
    engine::eAxis Axis() const { return m_horizontal ? engine::eAxis::Horizontal : engine::eAxis::Vertical; }

    float m_fastSwipeThresholdTime = 0.3f, m_decelerationRate = 10;
    int m_fastSwipeThresholdDistance = 100;
    engine::Ref<engine::SceneObject> m_prevButton, m_nextButton;
    std::shared_ptr<engine::Sprite> m_unselectedPage, m_selectedPage;
    engine::Ref<engine::SceneObject> m_pageSelectionIcons;

    int m_fastSwipeThresholdMaxLimit = 0; // the size of a page
    engine::Ref<engine::ScrollView> m_scrollRectComponent;
    engine::Ref<engine::RectTransform> m_container;
    bool m_horizontal = true, m_lerp = false, m_dragging = false;
    int m_pageCount = 0, m_currentPage = 0, m_oldChildCount = -1;
    engine::Vector2 m_lerpTo, m_startPosition;
    std::vector<engine::Vector2> m_pagePositions;
    double m_timeStamp = 0;
    int m_previousPageSelectionIndex = -1;
    std::vector<engine::Ref<engine::Image>> m_pageSelectionImages; // none: no marks
    static const bool g_described;
};

}
