/*
 * Turns wheel steps and two-finger pinches into a new local scale and position of the content, and
 * passes one-finger drags on to the scroll view. m_drags holds the pointers that are down, and its
 * size decides between the two, so pressing, dragging and releasing all keep it up to date. Wheel
 * and pinch meet in ZoomAbout, which first clamps the scale and then the position. Awake has to
 * run first, as it finds the scroll view and takes the smallest scale from the object.
 */
#include "ui/scrolling/UIZoomImage.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"
#include "engine/ui/widgets/ScrollView.h"

using engine::PointerEventData, engine::Vector2, engine::Vector3;

static constexpr double INERTIA_BLOCK = 0.1; // seconds, so that the speed of a pinch doesn't throw the content away

void UIZoomImage::Awake()
{
    initialScale = GetTransform().LocalScale();
    m_rect = &engine::RectTransform::Of(*this);
    m_scroll = GetAbove<engine::ScrollView>();
}

void UIZoomImage::OnDisable()
{
    // The wait in BlockInertia may still be under way, and the scroll view mustn't be left without
    // inertia.
    if (m_scroll) m_scroll->SetInertia(true);
}

void UIZoomImage::OnApplicationPause(bool paused)
{
    if (paused) m_drags.clear();
}

void UIZoomImage::SetMinZoomScale(float minZoomScale)
{
    // maxZoom is a multiple of the smallest scale, so it has to change before initialScale does.
    // From a smallest of 1 and a maxZoom of 10, a new smallest of 0.5 gives 20, and the largest is
    // still 10. Zero isn't allowed.
    maxZoom = initialScale.x / minZoomScale * maxZoom;
    initialScale = {minZoomScale, minZoomScale, minZoomScale};
}

void UIZoomImage::ApplyScale(Vector3 scale)
{
    const auto kept = [this](float part, float smallest) { return std::clamp(part, smallest, std::max(smallest, smallest * maxZoom)); };
    ApplyScaleUnclamped({kept(scale.x, initialScale.x), kept(scale.y, initialScale.y), kept(scale.z, initialScale.z)});
}

Vector3 UIZoomImage::RestrictScrollPos(Vector3 pos, float zoom) const
{
    // Half of what sticks out of the view: 1000 wide at zoom 2 in a view of 800 gives (2000 - 800)
    // / 2 = 600, so x may go from -600 to 600.
    const Vector2 spare = (m_rect->Size() * zoom - m_scroll->Viewport().Size()) / 2;
    // With less content than view there is no place between the limits: it goes to one of them.
    const auto kept = [](float place, float limit) { return place < -limit ? -limit : std::min(place, limit); };
    return {kept(pos.x, spare.x), kept(pos.y, spare.y), pos.z};
}

// What is under the point stays there, as far as the edges allow.
void UIZoomImage::ZoomAbout(Vector2 point, const PointerEventData& data, Vector3 scale)
{
    const std::optional<Vector2> local = m_rect->ScreenToLocal(point, data.PressCamera());
    if (!local) return;
    const float before = CurrentZoom();
    const Vector3 offset = Vector3(*local) * Vector3(GetTransform().LocalScale().x, GetTransform().LocalScale().y, 0);
    const Vector3 anchor = GetTransform().LocalPosition() + offset;
    ApplyScale(scale);
    // The zoom is read again because ApplyScale may have clamped it; at a limit the ratio is 1 and
    // nothing drifts. From position 0 and zoom 1, a point at 100 zoomed to 2 gives 100 - 100 * 2 =
    // -100, and the point is at -100 + 200 = 100 as before.
    if (before != 0) GetTransform().SetLocalPosition(RestrictScrollPos(anchor - offset * (CurrentZoom() / before), CurrentZoom()));
}

void UIZoomImage::OnScroll(PointerEventData& data)
{
    const float step = data.m_scrollDelta.y * zoomSpeed;
    ZoomAbout(data.m_position, data, GetTransform().LocalScale() + Vector3(step, step, step));
}

float UIZoomImage::PinchDistance() const { return (m_drags[0].m_pointer->m_position - m_drags[1].m_pointer->m_position).Length(); }

void UIZoomImage::OnInitializePotentialDrag(PointerEventData& data)
{
    if (SupressPlayerInput) return;
    m_onDragStartEvent();
    m_scroll->OnInitializePotentialDrag(data);
    // Leftovers would make one finger count as two.
    std::erase_if(m_drags, [&](const Drag& drag) { return drag.m_pointer->m_pointerId == data.m_pointerId || drag.IsStale(); });
    m_drags.push_back({data.shared_from_this()});
    if (m_drags.size() != 2) return;
    m_initialPinchScale = CurrentZoom();
    m_initialPinchDistance = PinchDistance();
}

void UIZoomImage::OnBeginDrag(PointerEventData& data)
{
    if (!SupressPlayerInput && m_drags.size() == 1) m_scroll->OnBeginDrag(data);
}

void UIZoomImage::OnDrag(PointerEventData& data)
{
    if (SupressPlayerInput) return;
    // Backwards, since Release erases the entry at i.
    for (size_t i = m_drags.size(); i-- > 0;) {
        if (m_drags[i].m_pointer.get() == &data)
            m_drags[i].m_lastFrame = engine::World::Current().Frame();
        else if (m_drags[i].IsStale())
            Release(i);
    }
    if (m_drags.size() == 1) return m_scroll->OnDrag(data);
    if (m_drags.size() != 2 || m_initialPinchDistance == 0) return;
    // True at the second of the two events in a frame, when both deltas are fresh. If one finger
    // rests, there is no pan.
    if (m_drags[0].m_lastFrame == m_drags[1].m_lastFrame) PanWithBoth(data);
    const PointerEventData& other = *m_drags[m_drags[0].m_pointer.get() == &data ? 1 : 0].m_pointer;
    // Measured from the start of the pinch, so errors don't add up: a scale of 1.5 and a distance
    // grown from 200 to 300 give 2.25.
    const float scale = m_initialPinchScale * (PinchDistance() / m_initialPinchDistance);
    ZoomAbout(other.m_position, data, {scale, scale, scale});
}

// By the mean way of both fingers across the line between them; along it they zoom.
void UIZoomImage::PanWithBoth(PointerEventData& data)
{
    const PointerEventData &one = *m_drags[0].m_pointer, &other = *m_drags[1].m_pointer;
    const Vector2 line = (one.m_position - one.m_delta) - (other.m_position - other.m_delta);
    if (line.Length() == 0) return;
    const Vector2 along = line / line.Length(), across{along.y, -along.x};
    const Vector2 place = data.m_position, shift = across * ((Dot(one.m_delta, across) + Dot(other.m_delta, across)) / 2);
    // The scroll view is made to begin a drag short of the finger and then to drag up to it, which
    // moves the content by the shift. The true position has to be back before the pinch is
    // measured.
    data.m_position = place - shift;
    m_scroll->OnBeginDrag(data);
    data.m_position = place;
    m_scroll->OnDrag(data);
}

void UIZoomImage::OnEndDrag(PointerEventData& data)
{
    if (SupressPlayerInput) return;
    const auto found = std::ranges::find(m_drags, &data, [](const Drag& drag) { return drag.m_pointer.get(); });
    if (found != m_drags.end()) Release(size_t(found - m_drags.begin()));
}

void UIZoomImage::Release(size_t index)
{
    // Keeps the event data alive after its entry is erased.
    const std::shared_ptr<PointerEventData> pointer = m_drags[index].m_pointer;
    m_drags.erase(m_drags.begin() + ptrdiff_t(index));
    if (m_drags.empty()) return m_scroll->OnEndDrag(*pointer);
    if (m_drags.size() > 1) return;
    m_scroll->OnBeginDrag(*m_drags[0].m_pointer); // it goes on from where that one is
    // An older block still waiting would turn inertia on too early.
    Stop(m_inertiaBlock);
    if (IsRunning()) StartTask(m_inertiaBlock, BlockInertia());
}

engine::Task UIZoomImage::BlockInertia()
{
    m_scroll->SetInertia(false);
    co_await engine::Seconds(INERTIA_BLOCK);
    m_scroll->SetInertia(true);
}

const bool UIZoomImage::g_described =
    engine::Describe<UIZoomImage>("UIZoomImage").Set<&UIZoomImage::zoomSpeed>("zoom_speed").Set<&UIZoomImage::maxZoom>("max_zoom");
