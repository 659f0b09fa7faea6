#include "battle/actors/Actor.h"
#include "battle/actors/ActorHealth.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "engine/physics/BoxCollider.h"
#include "engine/picture/Camera.h"
#include "foundation/Debug.h"

using engine::Bounds;
using engine::Vector3;

void Actor::Awake() { Health = Get<ActorHealth>(); }

void Actor::Init(const std::string& actorId, eActorType actorType)
{
    m_actorId = actorId;
    m_actorType = actorType;
    ControlFSM = Get<engine::Graph>();
}

void Actor::CalculateBounds()
{
    if (m_bounds.m_extents != Vector3()) return;
    bool isFirst = true;
    for (const auto& box : Owner().GetAllBelow<engine::BoxCollider>()) {
        const engine::Transform& place = box->GetTransform();
        const Vector3 scale = place.LossyScale();
        const engine::Quaternion rotation = GetTransform().Rotation().Inverse() * place.Rotation();
        const Bounds one{GetTransform().InverseTransformPoint(place.Position()) + rotation * (box->Centre() * scale),
                         box->Size() * scale * 0.5f};
        if (std::exchange(isFirst, false))
            m_bounds = one;
        else
            m_bounds.Encapsulate(one);
    }
    const bool isSeen = Owner().IsActive(); // who comes beaten already isn't
    if (isFirst && isSeen && std::exchange(m_noColliderWarning, false)) Debug::LogErrorFormat("No box colliders on {}", Name());
}

Vector3 Actor::GetBoundsLocalCentre()
{
    CalculateBounds();
    return m_bounds.m_centre;
}

Vector3 Actor::GetBoundsLocalSize()
{
    CalculateBounds();
    return m_bounds.m_extents * 2;
}

Vector3 Actor::GetBoundsWorldCentre() { return GetWorldBounds().m_centre; }
Bounds Actor::GetWorldBounds() { return GetBoundsAtPosition(GetTransform().Position()); }

Bounds Actor::GetBoundsAtPosition(Vector3 position)
{
    CalculateBounds();
    return {position + GetTransform().Rotation() * m_bounds.m_centre, m_bounds.m_extents};
}

Bounds Actor::GetViewportBounds(const engine::Camera& camera)
{
    const Bounds box = GetWorldBounds();
    Bounds seen;
    for (int corner = 0; corner < 8; ++corner) {
        const Vector3 side(corner & 4 ? 1.f : -1.f, corner & 2 ? 1.f : -1.f, corner & 1 ? 1.f : -1.f);
        const Vector3 point = camera.WorldToViewport(box.m_centre + side * box.m_extents);
        if (corner == 0) seen.m_centre = point;
        seen.Encapsulate(point);
    }
    return seen;
}

Vector3 Actor::GetBoundsViewportTop(const engine::Camera& camera)
{
    const Bounds seen = GetViewportBounds(camera);
    return {seen.m_centre.x, seen.Max().y, seen.m_centre.z};
}

const bool Actor::g_described = engine::Describe<Actor>("Actor").Order(-20);
