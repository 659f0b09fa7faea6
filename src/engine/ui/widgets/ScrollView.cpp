#include "engine/ui/widgets/ScrollView.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"

namespace engine {

static constexpr float SPRING_TIME = 0.1f;  // seconds, about, to come back from beyond an end
static constexpr float KEPT_SPEED = 0.135f; // after a second of running on
static constexpr float SLOWEST = 1;         // units a second

Rect ScrollView::ContentBounds() const
{
    const Matrix4 toView = Viewport().ToWorld().Inverse();
    Vector2 min{1e9f, 1e9f}, max{-1e9f, -1e9f};
    for (const Vector3& corner : m_content->WorldCorners()) {
        const Vector3 place = toView.Point(corner);
        min = {std::min(min.x, place.x), std::min(min.y, place.y)};
        max = {std::max(max.x, place.x), std::max(max.y, place.y)};
    }
    // What is smaller than the view counts as large as that; its pivot tells where it stays.
    const Vector2 spare{std::max(0.0f, Viewport().Size().x - max.x + min.x), std::max(0.0f, Viewport().Size().y - max.y + min.y)};
    const Vector2 corner = min - spare * m_content->Pivot(), size = max - min + spare;
    return {corner.x, corner.y, size.x, size.y};
}

Vector2 ScrollView::Overshoot(Vector2 move) const
{
    if (m_ends == eScroll::Unrestricted || !m_content) return {};
    const Rect &view = Viewport().LocalRect(), content = ContentBounds();
    Vector2 back;
    if (m_isHorizontal) {
        const float left = content.x + move.x, right = content.XMax() + move.x;
        if (left > view.x)
            back.x = view.x - left;
        else if (right < view.XMax())
            back.x = view.XMax() - right;
    }
    if (m_isVertical) {
        const float bottom = content.y + move.y, top = content.YMax() + move.y;
        if (top < view.YMax())
            back.y = view.YMax() - top;
        else if (bottom > view.y)
            back.y = view.y - bottom;
    }
    return back;
}

void ScrollView::MoveTo(Vector2 position)
{
    const Vector2 now = m_content->AnchoredPosition();
    m_content->SetAnchoredPosition({m_isHorizontal ? position.x : now.x, m_isVertical ? position.y : now.y});
}

static float NormalisedAlong(float viewMin, float viewSize, float contentMin, float contentSize)
{
    constexpr float NOTHING = 1e-3f;
    if (contentSize - viewSize <= NOTHING) return viewMin > contentMin + NOTHING ? 1 : 0;
    return (viewMin - contentMin) / (contentSize - viewSize);
}

Vector2 ScrollView::NormalisedPosition() const
{
    if (!m_content) return {};
    const Rect &view = Viewport().LocalRect(), content = ContentBounds();
    return {NormalisedAlong(view.x, view.width, content.x, content.width), NormalisedAlong(view.y, view.height, content.y, content.height)};
}

void ScrollView::SetNormalisedPosition(Vector2 position)
{
    if (!m_content) return;
    const Rect &view = Viewport().LocalRect(), content = ContentBounds();
    const Vector2 hidden{std::max(0.0f, content.width - view.width), std::max(0.0f, content.height - view.height)};
    const Vector2 move{view.x - position.x * hidden.x - content.x, view.y - position.y * hidden.y - content.y};
    const Vector2 now = m_content->AnchoredPosition();
    // An axis without anything hidden stays where it is.
    MoveTo({hidden.x > 0 ? now.x + move.x : now.x, hidden.y > 0 ? now.y + move.y : now.y});
    StopMovement();
}

void ScrollView::OnInitializePotentialDrag(PointerEventData&) { StopMovement(); }

void ScrollView::OnBeginDrag(PointerEventData& data)
{
    if (!IsRunning() || !m_content) return;
    const std::optional<Vector2> place = Viewport().ScreenToLocal(data.m_position, data.PressCamera());
    if (!place) return;
    m_pressPlace = *place;
    m_pressPosition = m_content->AnchoredPosition();
    m_isDragging = true;
}

// The further it is pulled, the less it gives.
static float Stretched(float beyond, float view)
{
    if (view <= 0) return 0;
    const float sign = beyond < 0 ? -1.0f : 1.0f;
    return (1 - 1 / (std::abs(beyond) * 0.55f / view + 1)) * view * sign;
}

void ScrollView::OnDrag(PointerEventData& data)
{
    if (!m_isDragging || !IsRunning() || !m_content) return;
    const std::optional<Vector2> place = Viewport().ScreenToLocal(data.m_position, data.PressCamera());
    if (!place) return;
    Vector2 position = m_pressPosition + *place - m_pressPlace;
    const Vector2 back = Overshoot(position - m_content->AnchoredPosition()), view = Viewport().Size();
    position += back;
    if (m_ends == eScroll::Elastic) position -= Vector2{Stretched(back.x, view.x), Stretched(back.y, view.y)};
    MoveTo(position);
}

void ScrollView::OnEndDrag(PointerEventData&) { m_isDragging = false; }

void ScrollView::OnScroll(PointerEventData& data)
{
    if (!IsRunning() || !m_content) return;
    Vector2 move = data.m_scrollDelta * Vector2{m_wheelStep, -m_wheelStep};
    if (m_isHorizontal && !m_isVertical && move.x == 0) move.x = -move.y;
    MoveTo(m_content->AnchoredPosition() + move);
    MoveTo(m_content->AnchoredPosition() + Overshoot());
    StopMovement();
}

// A critically damped spring towards the end, or a run that slows down.
float ScrollView::Coast(eAxis axis, float position, float overshoot, float seconds)
{
    float& velocity = Along(axis, m_velocity);
    if (m_ends == eScroll::Elastic && overshoot != 0) {
        const float stiffness = 2 / SPRING_TIME, way = -overshoot;
        const float decay = std::exp(-stiffness * seconds), pull = (velocity + stiffness * way) * seconds;
        velocity = (velocity - stiffness * pull) * decay;
        const float left = (way + pull) * decay;
        if (std::abs(velocity) >= SLOWEST || std::abs(left) > 0.1f) return position + overshoot + left;
        velocity = 0;
        return position + overshoot;
    }
    if (!m_hasInertia) return velocity = 0, position;
    velocity *= std::pow(KEPT_SPEED, seconds);
    if (std::abs(velocity) < SLOWEST) velocity = 0;
    return position + velocity * seconds;
}

void ScrollView::LateUpdate()
{
    if (!m_content) return;
    const auto seconds = World::Current().GetClock().UnscaledDeltaTime();
    if (seconds > 0) {
        const Vector2 back = Overshoot();
        if (!m_isDragging && (back != Vector2() || m_velocity != Vector2())) {
            const Vector2 now = m_content->AnchoredPosition();
            MoveTo({Coast(eAxis::Horizontal, now.x, back.x, seconds), Coast(eAxis::Vertical, now.y, back.y, seconds)});
            if (m_ends == eScroll::Clamped) MoveTo(m_content->AnchoredPosition() + Overshoot());
        }
        if (m_isDragging && m_hasInertia) {
            const Vector2 velocity = (m_content->AnchoredPosition() - m_lastPosition) / seconds;
            m_velocity = Lerp(m_velocity, velocity, std::min(1.0f, seconds * 10));
        }
    }
    m_lastPosition = m_content->AnchoredPosition();
    if (const Rect bounds = ContentBounds(); std::exchange(m_lastBounds, bounds) != bounds) m_onChanged(NormalisedPosition());
}

void ScrollView::OnEnable()
{
    if (m_content) m_lastPosition = m_content->AnchoredPosition();
}

void ScrollView::OnDisable()
{
    m_isDragging = false;
    StopMovement();
}

const bool ScrollView::g_described = Describe<ScrollView>("ScrollView")
                                         .Set<&ScrollView::m_content>("content")
                                         .Set<&ScrollView::m_viewport>("viewport")
                                         .Set<&ScrollView::m_isHorizontal>("horizontal")
                                         .Set<&ScrollView::m_isVertical>("vertical")
                                         .Set<&ScrollView::m_hasInertia>("inertia")
                                         .Set<&ScrollView::m_ends>("ends")
                                         .Set<&ScrollView::m_wheelStep>("wheel_step");

}
