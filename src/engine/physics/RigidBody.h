#pragma once
// Gives the BoxCollider beside it a body. In each fixed step its object hears of the solid boxes that it runs into: OnCollisionEnter,
// OnCollisionStay, OnCollisionExit. What it weighs is plain data: nothing here falls or bounces.
#include "engine/core/Vectors.h"
#include "engine/physics/Touches.h"

namespace engine {

class RigidBody : public Component {
public:
    float m_mass = 1;
    Vector3 m_centreOfMass, m_inertiaTensor{1, 1, 1};
    Quaternion m_inertiaTensorRotation;
    Vector3 m_shapeInertia{1, 1, 1}; // what its shape gives
    void ResetInertiaTensor() { m_inertiaTensor = m_shapeInertia; }

    void FixedUpdate() override;
    void OnDisable() override { m_touches.Forget(); }

private:
    Touches m_touches;
    static const bool g_described;
};

}
