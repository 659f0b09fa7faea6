#include "ui/scrolling/ScrollPages.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/ScrollView.h"
#include "foundation/maths/MathUtils.h"

namespace ZT {

using engine::RectTransform;

static constexpr float EASE_SHARE = 0.25f; // of a page's width, over which it slows down
static constexpr float SLOWEST = 0.02f;    // share of the speed on arrival
static constexpr float ARRIVED = 0.0001f;
static constexpr float SPEEDING_UP = 2;

void ScrollPages::Awake() { m_scrollRect = Get<engine::ScrollView>(); }

void ScrollPages::OnEnable()
{
    m_state = eState::Idle;
    if (m_setToClosestOnEnable) SetPage(GetClosestPage());
}

std::vector<RectTransform*> ScrollPages::Pages() const
{
    std::vector<RectTransform*> pages;
    for (const auto& child : m_scrollRect->Content()->Owner().Children())
        if (child->IsActiveSelf()) pages.push_back(&RectTransform::Of(*child));
    return pages;
}

float ScrollPages::ContentX() const { return m_scrollRect->Content()->LocalPosition().x; }

void ScrollPages::SetContentX(float x)
{
    const engine::Vector3 place = m_scrollRect->Content()->LocalPosition();
    m_scrollRect->Content()->SetLocalPosition({x, place.y, place.z});
}

float ScrollPages::TargetOf(const RectTransform& page) const
{
    const float scale = m_scrollRect->Content()->LocalScale().x;
    return scale == 0 ? ContentX() : -page.LocalPosition().x / scale;
}

int ScrollPages::GetClosestPage() const
{
    const std::vector<RectTransform*> pages = Pages();
    const float middle = m_scrollRect->GetTransform().Position().x;
    const auto closest = std::ranges::min_element(pages, {}, [&](const auto* page) { return std::abs(page->Position().x - middle); });
    return closest == pages.end() ? 0 : int(closest - pages.begin());
}

static int LeftOf(const std::vector<RectTransform*>& pages, float middle)
{
    const auto right = std::ranges::find_if(pages, [&](const auto* page) { return page->Position().x >= middle; });
    return std::max(0, int(right - pages.begin()) - 1);
}

int ScrollPages::GetLeftChildIndexAtScroll() const { return LeftOf(Pages(), m_scrollRect->GetTransform().Position().x); }

void ScrollPages::SetPage(int page)
{
    const std::vector<RectTransform*> pages = Pages();
    if (page >= 0 && page < int(pages.size())) SetContentX(TargetOf(*pages[size_t(page)]));
}

void ScrollPages::ScrollToPage(int page, float seconds)
{
    const std::vector<RectTransform*> pages = Pages();
    if (page < 0 || page >= int(pages.size())) return;
    const RectTransform& wanted = *pages[size_t(page)];
    MoveTo(wanted, std::abs(TargetOf(wanted) - ContentX()) / std::max(seconds, 0.001f));
}

void ScrollPages::MoveTo(const RectTransform& page, float speed)
{
    m_targetX = TargetOf(page);
    m_speed = speed;
    m_easeDistance = page.Size().x * EASE_SHARE;
    m_state = eState::Scrolling;
}

void ScrollPages::OnEndDrag(engine::PointerEventData&)
{
    std::vector<RectTransform*> pages = Pages();
    m_state = eState::Idle;
    if (pages.empty()) return;
    const float velocity = m_scrollRect->Velocity().x;
    const RectTransform* page = pages[size_t(GetClosestPage())]; // who has only pressed, or dragged up and down, stays there
    if (velocity != 0) {
        std::ranges::sort(pages, {}, [](const auto* one) { return one->Position().x; }); // a layout may begin at the right
        const int left = LeftOf(pages, m_scrollRect->GetTransform().Position().x);
        page = pages[size_t(velocity < 0 ? std::min(left + 1, int(pages.size()) - 1) : left)];
    }
    MoveTo(*page, std::max(std::abs(velocity), page->Size().x));
}

void ScrollPages::Update()
{
    if (m_state != eState::Scrolling) return;
    m_scrollRect->StopMovement();
    const float left = std::abs(m_targetX - ContentX()), seconds = engine::World::Current().DeltaTime();
    if (left <= ARRIVED) {
        SetContentX(m_targetX);
        m_state = eState::Idle;
        return;
    }
    if (m_speed < m_minSpeed) m_speed = MathUtils::MoveTowards(m_speed, m_minSpeed, SPEEDING_UP * seconds);
    const float ease = m_easeDistance > 0 ? std::clamp(left / m_easeDistance, 0.0f, 1.0f) : 1;
    SetContentX(MathUtils::MoveTowards(ContentX(), m_targetX, m_speed * engine::Lerp(SLOWEST, 1, ease) * seconds));
}

float ScrollPages::GetFirstPagePosition() const
{
    const std::vector<RectTransform*> pages = Pages();
    return pages.empty() ? 0 : pages.front()->LocalPosition().x;
}

float ScrollPages::GetLastPagePosition() const
{
    const std::vector<RectTransform*> pages = Pages();
    return pages.empty() ? 0 : pages.back()->LocalPosition().x;
}

float ScrollPages::GetNormalisedPosition() const
{
    const float first = GetFirstPagePosition(), last = GetLastPagePosition();
    return first == last ? 0 : (ContentX() - last) / (first - last);
}

const bool ScrollPages::g_described = engine::Describe<ScrollPages>("ZT.ScrollPages")
                                          .Set<&ScrollPages::m_setToClosestOnEnable>("closest")
                                          .Set<&ScrollPages::m_minSpeed>("min_speed");

}
