#pragma once
// The place of an object on a canvas: a rectangle tied to its parent's by anchors. Its rotation and scale work as everywhere, about the
// pivot. The field "rect" takes the short form of RectPlace.h; "position" counts from the anchors.
#include "engine/core/Transform.h"
#include "engine/ui/canvas/RectPlace.h"
#include <array>
#include <optional>

namespace engine {

class Camera;

enum class eAxis : uint8_t { Horizontal, Vertical };
constexpr float& Along(eAxis axis, Vector2& v) { return axis == eAxis::Horizontal ? v.x : v.y; }
constexpr float Along(eAxis axis, const Vector2& v) { return axis == eAxis::Horizontal ? v.x : v.y; }

class RectTransform : public Transform {
public:
    static RectTransform& Of(const SceneObject& object); // throws when it isn't on a canvas
    static RectTransform& Of(const Component& component) { return Of(component.Owner()); }

    const RectPlace& Place() const { return m_place; }
    void SetPlace(const RectPlace& place);
    Vector2 AnchorMin() const { return m_place.m_anchorMin; }
    Vector2 AnchorMax() const { return m_place.m_anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    Vector2 Pivot() const { return m_place.m_pivot; }
    void SetPivot(Vector2 pivot);
    Vector2 AnchoredPosition() const { return m_place.m_position; }
    void SetAnchoredPosition(Vector2 position);
    Vector3 AnchoredPosition3D() const { return {m_place.m_position, m_position.z}; }
    void SetAnchoredPosition3D(Vector3 position);
    Vector2 SizeDelta() const { return m_place.m_sizeDelta; }
    void SetSizeDelta(Vector2 delta);
    Vector2 OffsetMin() const { return m_place.OffsetMin(); } // of its lower left corner from the anchors'
    Vector2 OffsetMax() const { return m_place.OffsetMax(); } // of its upper right one
    void SetOffsets(Vector2 min, Vector2 max);
    void SetLocalPosition(Vector3 position) override;

    const Rect& LocalRect() const; // around the pivot, which is at (0, 0)
    Vector2 Size() const { return LocalRect().Size(); }
    void SetSizeAlong(eAxis axis, float size); // keeps the anchors
    void SetSize(Vector2 size);
    // At that distance from an edge of the parent, with that size; the anchors move to the edge.
    enum class eEdge : uint8_t { Left, Right, Top, Bottom };
    void SetInset(eEdge edge, float distance, float size);

    using Corners = std::array<Vector3, 4>; // bottom left, top left, top right, bottom right
    Corners WorldCorners() const;
    Vector3 WorldCentre() const;

    // Screen points are pixels from the bottom left. A camera is needed for what stands in the world, none for what lies on the screen.
    std::optional<Vector3> ScreenToWorld(Vector2 point, const Camera* camera = nullptr) const; // on the rectangle's plane
    std::optional<Vector2> ScreenToLocal(Vector2 point, const Camera* camera = nullptr) const;
    bool ContainsScreenPoint(Vector2 point, const Camera* camera = nullptr) const;
    static Vector2 WorldToScreen(Vector3 point, const Camera* camera = nullptr);
    Rect ViewportBounds(const Camera* camera = nullptr) const; // 0 to 1 across and up the screen

    RectTransform* ParentRect() const; // none when the parent is no rectangle
    void OnChildrenChanged() override;

protected:
    void OnMoved() override;
    void Arrange() const override;

private:
    Vector2 AnchorPoint() const; // in the parent's space
    RectPlace m_place;
    mutable Rect m_rect;
    static const bool g_described;
};

}
