/*
 * Works out a rectangle from its parent's and its RectPlace, and converts points between its own
 * space, the world and the screen. The setters end in SetPlace, which ignores an equal place,
 * marks the transform as moved and reports a possible new size to the layout. The rectangle itself
 * is worked out in Arrange, so readers go through LocalRect or ToWorld, which bring m_rect up to
 * date first.
 */
#include "engine/ui/canvas/RectTransform.h"
#include "engine/core/Describe.h"
#include "engine/picture/Camera.h"
#include "engine/ui/canvas/Canvas.h"
#include "engine/ui/layout/Layout.h"

namespace engine {

// Compares type objects by address, which lets Of and ParentRect do with a static_cast.
static bool IsRect(const Transform& transform)
{
    static const Type& g_type = Type::Of<RectTransform>();
    return &transform.GetType() == &g_type;
}

RectTransform& RectTransform::Of(const SceneObject& object)
{
    if (!IsRect(object.GetTransform())) throw std::logic_error(object.Name() + " has no place on a canvas: it needs a rect");
    return static_cast<RectTransform&>(object.GetTransform());
}

void RectTransform::SetPlace(const RectPlace& place)
{
    if (place == m_place) return;
    // Has to be compared before m_place is overwritten. Anchors count because the size includes a
    // share of the parent's; pivot and position only shift the rectangle.
    const bool isResized =
        place.m_sizeDelta != m_place.m_sizeDelta || place.m_anchorMin != m_place.m_anchorMin || place.m_anchorMax != m_place.m_anchorMax;
    m_place = place;
    MarkMoved();
    if (isResized) Layout::NoteResized(*this);
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max)
{
    RectPlace place = m_place;
    place.m_anchorMin = min;
    place.m_anchorMax = max;
    SetPlace(place);
}

void RectTransform::SetPivot(Vector2 pivot)
{
    RectPlace place = m_place;
    place.m_pivot = pivot;
    SetPlace(place);
}

void RectTransform::SetAnchoredPosition(Vector2 position)
{
    RectPlace place = m_place;
    place.m_position = position;
    SetPlace(place);
}

void RectTransform::SetAnchoredPosition3D(Vector3 position)
{
    // The depth isn't part of RectPlace, so SetPlace wouldn't notice a change of z alone.
    if (std::exchange(m_position.z, position.z) != position.z) MarkMoved();
    SetAnchoredPosition(Vector2(position));
}

void RectTransform::SetSizeDelta(Vector2 delta)
{
    RectPlace place = m_place;
    place.m_sizeDelta = delta;
    SetPlace(place);
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max)
{
    RectPlace place = m_place;
    place.SetOffsets(min, max);
    SetPlace(place);
}

// Local positions count from the parent's origin, anchored ones from the anchor point, so the
// latter is taken off.
void RectTransform::SetLocalPosition(Vector3 position) { SetAnchoredPosition3D(position - Vector3(AnchorPoint())); }

RectTransform* RectTransform::ParentRect() const
{
    Transform* parent = ParentTransform();
    return parent && IsRect(*parent) ? static_cast<RectTransform*>(parent) : nullptr;
}

// The point between the anchors that the pivot picks out. In a parent reaching from -200 to 200,
// anchors 0 and 1 with pivot 0.5 give -200 + 400 * 0.5 = 0. Without a parent rectangle it is the
// origin.
Vector2 RectTransform::AnchorPoint() const
{
    const RectTransform* parent = ParentRect();
    if (!parent) return {};
    const Rect& area = parent->LocalRect();
    const Vector2 anchor = m_place.m_anchorMin + (m_place.m_anchorMax - m_place.m_anchorMin) * m_place.m_pivot;
    return area.Min() + area.Size() * anchor;
}

// The size is the area between the anchors plus the size delta. "stretch 12" in a parent 400 wide
// has a delta of -24, so the width is 376 and m_rect starts at -188. Only x and y of m_position
// are derived here; z stays as it was set.
void RectTransform::Arrange() const
{
    const RectTransform* parent = ParentRect();
    const Vector2 between = parent ? (m_place.m_anchorMax - m_place.m_anchorMin) * parent->LocalRect().Size() : Vector2();
    const Vector2 size = between + m_place.m_sizeDelta, position = AnchorPoint() + m_place.m_position;
    m_rect = {-m_place.m_pivot.x * size.x, -m_place.m_pivot.y * size.y, size.x, size.y};
    m_position.x = position.x;
    m_position.y = position.y;
}

const Rect& RectTransform::LocalRect() const
{
    // Called for its side effect: it brings m_rect up to date.
    ToWorld();
    return m_rect;
}

// Solves Arrange for the size delta: between anchors 0 and 1 of a parent 400 wide, a size of 300
// takes a delta of -100. Where the anchors lie apart, the size holds only until the parent's
// changes.
void RectTransform::SetSizeAlong(eAxis axis, float size)
{
    Vector2 delta = m_place.m_sizeDelta;
    const RectTransform* parent = ParentRect();
    const Vector2 between = m_place.m_anchorMax - m_place.m_anchorMin;
    Along(axis, delta) = size - (parent ? Along(axis, between) * Along(axis, parent->Size()) : 0);
    SetSizeDelta(delta);
}

void RectTransform::SetSize(Vector2 size)
{
    const RectTransform* parent = ParentRect();
    SetSizeDelta(parent ? size - (m_place.m_anchorMax - m_place.m_anchorMin) * parent->Size() : size);
}

void RectTransform::SetInset(eEdge edge, float distance, float size)
{
    const eAxis axis = edge == eEdge::Left || edge == eEdge::Right ? eAxis::Horizontal : eAxis::Vertical;
    const bool isUpper = edge == eEdge::Right || edge == eEdge::Top;
    RectPlace place = m_place;
    // With both anchors on one edge, the size delta is the whole size. The position is the
    // pivot's: distance 10, size 100 and pivot 0.5 give 60 from the left edge and -60 from the
    // right.
    Along(axis, place.m_anchorMin) = Along(axis, place.m_anchorMax) = isUpper ? 1 : 0;
    const float pivot = Along(axis, place.m_pivot);
    Along(axis, place.m_position) = isUpper ? -distance - size * (1 - pivot) : distance + size * pivot;
    Along(axis, place.m_sizeDelta) = size;
    SetPlace(place);
}

RectTransform::Corners RectTransform::WorldCorners() const
{
    // Comes before m_rect is read, since it refreshes that too.
    const Matrix4& place = ToWorld();
    const Rect& area = m_rect;
    return {place.Point({area.x, area.y}), place.Point({area.x, area.YMax()}), place.Point({area.XMax(), area.YMax()}),
            place.Point({area.XMax(), area.y})};
}

Vector3 RectTransform::WorldCentre() const { return TransformPoint(LocalRect().Centre()); }

std::optional<Vector3> RectTransform::ScreenToWorld(Vector2 point, const Camera* camera) const
{
    // Without a camera, world x and y are pixels, and the ray runs straight along z.
    const Ray ray = camera ? camera->ScreenToRay(point) : Ray{{point}, {0, 0, 1}};
    const Vector3 normal = Forward();
    const float slope = Dot(normal, ray.m_direction);
    if (std::abs(slope) < 1e-6f) return std::nullopt; // seen from the side
    const float distance = Dot(normal, Position() - ray.m_origin) / slope;
    // Without a camera the plane may lie on either side of the ray's start, so a negative distance
    // is a hit as well.
    if (camera && distance < 0) return std::nullopt; // behind the camera
    return ray.Point(distance);
}

std::optional<Vector2> RectTransform::ScreenToLocal(Vector2 point, const Camera* camera) const
{
    const Matrix4& place = ToWorld();
    // With neither axis turned or slanted, x and y can be solved apart: at scale 2 with the pivot
    // at 100, screen x 300 is local 100. A scale of 0 can't be divided by and takes the longer way
    // below.
    const bool isUpright = place.m[1] == 0 && place.m[2] == 0 && place.m[4] == 0 && place.m[6] == 0 && place.m[0] != 0 && place.m[5] != 0;
    if (!camera && isUpright) return Vector2{(point.x - place.m[12]) / place.m[0], (point.y - place.m[13]) / place.m[5]}; // nearly all
    const std::optional<Vector3> hit = ScreenToWorld(point, camera);
    return hit ? std::optional(Vector2(InverseTransformPoint(*hit))) : std::nullopt;
}

bool RectTransform::ContainsScreenPoint(Vector2 point, const Camera* camera) const
{
    // If the point has no place on the plane, as when it is seen from the side, it counts as
    // outside.
    const std::optional<Vector2> local = ScreenToLocal(point, camera);
    return local && LocalRect().Contains(*local);
}

Vector2 RectTransform::WorldToScreen(Vector3 point, const Camera* camera) { return Vector2(camera ? camera->WorldToScreen(point) : point); }

// The upright box around the four corners, also for a turned rectangle. It isn't cut to the
// screen, so it may reach below 0 or above 1.
Rect RectTransform::ViewportBounds(const Camera* camera) const
{
    const Vector2 screen = Picture::Instance().Size();
    Vector2 min{1e9f, 1e9f}, max{-1e9f, -1e9f};
    for (const Vector3& corner : WorldCorners()) {
        const Vector2 point = WorldToScreen(corner, camera);
        min = {std::min(min.x, point.x / screen.x), std::min(min.y, point.y / screen.y)};
        max = {std::max(max.x, point.x / screen.x), std::max(max.y, point.y / screen.y)};
    }
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

// Moving leaves the drawing order alone, so nothing needs collecting anew.
void RectTransform::OnMoved() { Canvas::NoteChange(); }

void RectTransform::OnChildrenChanged()
{
    if (!Owner().IsActive()) return;
    Canvas::NoteOrderChange(Owner());
    Layout::NoteChange(Owner());
}

// "size" sets the size delta, which is the real size only where the anchors meet.
const bool RectTransform::g_described = Describe<RectTransform>("RectTransform")
                                            .Property<&RectTransform::Place, &RectTransform::SetPlace>("rect")
                                            .Property<&RectTransform::AnchoredPosition3D, &RectTransform::SetAnchoredPosition3D>("position")
                                            .Property<&RectTransform::SizeDelta, &RectTransform::SetSizeDelta>("size")
                                            .Property<&RectTransform::Pivot, &RectTransform::SetPivot>("pivot");

}
