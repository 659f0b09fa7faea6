#pragma once
// Where an object is: its place in its parent, and in the world. Every object has one; on a canvas it is a RectTransform.
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"

namespace engine {

class Transform : public Component {
public:
    Vector3 LocalPosition() const
    {
        Arrange();
        return m_position;
    }
    Quaternion LocalRotation() const { return m_rotation; }
    Vector3 LocalEulerAngles() const { return m_rotation.EulerAngles(); }
    Vector3 LocalScale() const { return m_scale; }
    virtual void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
    void SetLocalScale(Vector3 scale);

    Vector3 Position() const { return ToWorld().Point({}); }
    Quaternion Rotation() const;
    Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
    Vector3 LossyScale() const; // exact while no ancestor is both turned and scaled unevenly
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }
    Vector3 Right() const { return Rotation() * Vector3(1, 0, 0); }
    Vector3 Up() const { return Rotation() * Vector3(0, 1, 0); }
    Vector3 Forward() const { return Rotation() * Vector3(0, 0, 1); }
    void LookAt(Vector3 target, Vector3 up = {0, 1, 0});

    const Matrix4& ToWorld() const; // places a local point in the world
    Vector3 TransformPoint(Vector3 local) const { return ToWorld().Point(local); }
    Vector3 TransformDirection(Vector3 local) const { return Rotation() * local; }
    Vector3 InverseTransformPoint(Vector3 world) const { return ToWorld().Inverse().Point(world); }
    Vector3 InverseTransformDirection(Vector3 world) const { return Rotation().Inverse() * world; }

    Transform* ParentTransform() const;
    uint32_t Version() const { return m_version; } // another number whenever the place in the world may have changed
    void MarkMoved();                              // this and all below it
    // A child came, went, woke, fell asleep or changed its place among the others.
    virtual void OnChildrenChanged() {}

protected:
    virtual void OnMoved() {} // once for a whole branch, at its top
    // Called before a local value is used: a place that depends on others is worked out here.
    virtual void Arrange() const {}
    mutable Vector3 m_position, m_scale{1, 1, 1};
    Quaternion m_rotation;

private:
    void MarkStale();
    mutable Matrix4 m_toWorld;
    uint32_t m_version = 0;
    mutable bool m_isStale = true; // when this is stale, so is everything below it
    static const bool g_described;
};

}
