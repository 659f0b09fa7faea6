#include "engine/core/Transform.h"
#include "engine/core/Describe.h"

namespace engine {

void Transform::SetLocalPosition(Vector3 position)
{
    m_position = position;
    MarkMoved();
}

void Transform::SetLocalRotation(Quaternion rotation)
{
    m_rotation = rotation;
    MarkMoved();
}

void Transform::SetLocalScale(Vector3 scale)
{
    m_scale = scale;
    MarkMoved();
}

Transform* Transform::ParentTransform() const
{
    const SceneObject* parent = Owner().Parent();
    return parent ? &parent->GetTransform() : nullptr;
}

void Transform::MarkMoved()
{
    if (m_isStale) return;
    MarkStale();
    OnMoved();
}

void Transform::MarkStale()
{
    if (m_isStale) return;
    m_isStale = true;
    ++m_version;
    for (const auto& child : Owner().Children()) child->GetTransform().MarkStale();
}

const Matrix4& Transform::ToWorld() const
{
    if (!m_isStale) return m_toWorld;
    const Transform* parent = ParentTransform();
    const Matrix4* above = parent ? &parent->ToWorld() : nullptr;
    Arrange();
    m_toWorld = Matrix4::Placement(m_position, m_rotation, m_scale);
    if (above) m_toWorld = *above * m_toWorld;
    m_isStale = false;
    return m_toWorld;
}

Quaternion Transform::Rotation() const
{
    const Transform* parent = ParentTransform();
    return parent ? parent->Rotation() * m_rotation : m_rotation;
}

Vector3 Transform::LossyScale() const
{
    const Transform* parent = ParentTransform();
    return parent ? parent->LossyScale() * m_scale : m_scale;
}

void Transform::SetPosition(Vector3 position)
{
    const Transform* parent = ParentTransform();
    SetLocalPosition(parent ? parent->InverseTransformPoint(position) : position);
}

void Transform::SetRotation(Quaternion rotation)
{
    const Transform* parent = ParentTransform();
    SetLocalRotation(parent ? (parent->Rotation().Inverse() * rotation).Normalised() : rotation);
}

void Transform::LookAt(Vector3 target, Vector3 up) { SetRotation(Quaternion::LookRotation(target - Position(), up)); }

const bool Transform::g_described = Describe<Transform>("Transform")
                                        .Property<&Transform::LocalPosition, &Transform::SetLocalPosition>("position")
                                        .Property<&Transform::LocalRotation, &Transform::SetLocalRotation>("rotation")
                                        .Property<&Transform::LocalScale, &Transform::SetLocalScale>("scale");

}
