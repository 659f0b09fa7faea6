#include "ui/scrolling/ScrollSnapRect.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/graphics/Image.h"
#include "engine/ui/widgets/Button.h"
#include "engine/ui/widgets/ScrollView.h"

namespace ZT {

using engine::RectTransform, engine::Vector2, engine::World;

static constexpr float NEAR_ENOUGH = 0.1f; // squared, to snap into place

static float SquareOf(Vector2 way) { return Dot(way, way); }

void ScrollSnapRect::Awake()
{
    m_scrollRectComponent = Get<engine::ScrollView>();
    m_container = m_scrollRectComponent->Content();
    m_horizontal = m_scrollRectComponent->IsHorizontal() || !m_scrollRectComponent->IsVertical();
}

void ScrollSnapRect::Start()
{
    if (m_nextButton) m_nextButton->Get<engine::Button>()->m_onClick.Add(this, &ScrollSnapRect::NextScreen);
    if (m_prevButton) m_prevButton->Get<engine::Button>()->m_onClick.Add(this, &ScrollSnapRect::PreviousScreen);
}

void ScrollSnapRect::Update()
{
    if (m_container && int(m_container->Owner().ChildCount()) != m_oldChildCount) Refresh();
    if (!m_lerp) return;
    m_scrollRectComponent->StopMovement();
    const float share = std::min(m_decelerationRate * World::Current().DeltaTime(), 1.0f);
    m_container->SetAnchoredPosition(Lerp(m_container->AnchoredPosition(), m_lerpTo, share));
    if (SquareOf(m_container->AnchoredPosition() - m_lerpTo) < NEAR_ENOUGH) {
        m_container->SetAnchoredPosition(m_lerpTo);
        m_lerp = false;
    }
    ShowPageIcon(GetNearestPage());
}

void ScrollSnapRect::Refresh()
{
    if (!m_container) return;
    m_oldChildCount = int(m_container->Owner().ChildCount());
    m_lerp = false;
    PlacePages();
    SetPage(m_startingPage);
    FindPageIcons();
    ShowPageIcon(m_startingPage);
}

void ScrollSnapRect::PlacePages()
{
    std::vector<RectTransform*> pages;
    for (const auto& child : m_container->Owner().Children())
        if (child->IsActiveSelf()) pages.push_back(&RectTransform::Of(*child));
    m_pageCount = int(pages.size());
    m_fastSwipeThresholdMaxLimit = int(Along(Axis(), RectTransform::Of(*this).Size()));
    const int page = m_fastSwipeThresholdMaxLimit, whole = page * m_pageCount;
    m_container->SetSizeAlong(Axis(), float(whole));
    m_pagePositions.clear();
    for (int i = 0; i < m_pageCount; ++i) {
        const auto along = float(i * page - whole / 2 + page / 2);
        const Vector2 place = m_horizontal ? Vector2{along, 0} : Vector2{0, -along};
        pages[size_t(i)]->SetAnchors({0.5f, 0.5f}, {0.5f, 0.5f});
        pages[size_t(i)]->SetAnchoredPosition(place);
        m_pagePositions.push_back(-place);
    }
}

int ScrollSnapRect::Kept(int page) const { return std::clamp(page, 0, std::max(0, m_pageCount - 1)); }

void ScrollSnapRect::Choose(int page)
{
    m_currentPage = Kept(page);
    if (m_prevButton) m_prevButton->Get<engine::Button>()->SetInteractable(m_currentPage > 0);
    if (m_nextButton) m_nextButton->Get<engine::Button>()->SetInteractable(m_currentPage + 1 < m_pageCount);
}

void ScrollSnapRect::SetPage(int page)
{
    Choose(page);
    if (m_pageCount > 0) m_container->SetAnchoredPosition(m_pagePositions[size_t(m_currentPage)]);
}

void ScrollSnapRect::LerpToPage(int page)
{
    Choose(page);
    if (m_pageCount == 0) return;
    m_lerpTo = m_pagePositions[size_t(m_currentPage)];
    m_lerp = true;
}

int ScrollSnapRect::GetNearestPage() const
{
    if (m_pagePositions.empty()) return m_currentPage;
    const Vector2 now = m_container->AnchoredPosition();
    return int(std::ranges::min_element(m_pagePositions, {}, [now](Vector2 place) { return SquareOf(place - now); }) -
               m_pagePositions.begin());
}

// Marks show only when there is one for each page.
void ScrollSnapRect::FindPageIcons()
{
    m_pageSelectionImages.clear();
    m_previousPageSelectionIndex = -1;
    if (!m_unselectedPage || !m_selectedPage || !m_pageSelectionIcons || int(m_pageSelectionIcons->ChildCount()) != m_pageCount) return;
    for (const auto& child : m_pageSelectionIcons->Children())
        if (const auto image = child->Get<engine::Image>(); image && child->IsActiveSelf()) m_pageSelectionImages.push_back(image);
}

void ScrollSnapRect::ShowPageIcon(int page)
{
    const auto show = [this](int index, const std::shared_ptr<engine::Sprite>& sprite) {
        if (index < 0 || index >= int(m_pageSelectionImages.size())) return;
        m_pageSelectionImages[size_t(index)]->SetSprite(sprite);
        m_pageSelectionImages[size_t(index)]->SetNativeSize();
    };
    if (page == m_previousPageSelectionIndex) return;
    show(m_previousPageSelectionIndex, m_unselectedPage);
    show(page, m_selectedPage);
    m_previousPageSelectionIndex = page;
}

void ScrollSnapRect::OnBeginDrag(engine::PointerEventData&) { m_lerp = m_dragging = false; }

void ScrollSnapRect::OnDrag(engine::PointerEventData&)
{
    if (!m_container) return;
    if (std::exchange(m_dragging, true)) return ShowPageIcon(GetNearestPage());
    m_timeStamp = World::Current().GetClock().UnscaledTime();
    m_startPosition = m_container->AnchoredPosition();
}

void ScrollSnapRect::OnEndDrag(engine::PointerEventData&)
{
    if (!m_container) return;
    const Vector2 moved = m_container->AnchoredPosition() - m_startPosition;
    const float distance = m_horizontal ? -moved.x : moved.y;
    const bool isQuick = World::Current().GetClock().UnscaledTime() - m_timeStamp < double(m_fastSwipeThresholdTime);
    if (std::exchange(m_dragging, false) && isQuick && std::abs(distance) > float(m_fastSwipeThresholdDistance) &&
        std::abs(distance) < float(m_fastSwipeThresholdMaxLimit))
        distance > 0 ? NextScreen() : PreviousScreen();
    else
        LerpToPage(GetNearestPage());
}

const bool ScrollSnapRect::g_described = engine::Describe<ScrollSnapRect>("ZT.ScrollSnapRect")
                                             .Set<&ScrollSnapRect::m_startingPage>("start")
                                             .Set<&ScrollSnapRect::m_fastSwipeThresholdTime>("swipe_time")
                                             .Set<&ScrollSnapRect::m_fastSwipeThresholdDistance>("swipe_distance")
                                             .Set<&ScrollSnapRect::m_decelerationRate>("deceleration")
                                             .Set<&ScrollSnapRect::m_prevButton>("previous")
                                             .Set<&ScrollSnapRect::m_nextButton>("next")
                                             .Set<&ScrollSnapRect::m_unselectedPage>("unselected")
                                             .Set<&ScrollSnapRect::m_selectedPage>("selected")
                                             .Set<&ScrollSnapRect::m_pageSelectionIcons>("marks");

}
