#pragma once
// What an object weighs and how hard it is to turn. Plain data: nothing here falls or bounces.
#include "engine/core/Component.h"
#include "engine/core/Vectors.h"

namespace ZT {

class RigidBody : public engine::Component {
public:
    float m_mass = 1;
    engine::Vector3 m_centreOfMass, m_inertiaTensor{1, 1, 1};
    engine::Quaternion m_inertiaTensorRotation;
    engine::Vector3 m_shapeInertia{1, 1, 1}; // what its shape gives
    void ResetInertiaTensor() { m_inertiaTensor = m_shapeInertia; }

private:
    static const bool g_described;
};

namespace PhysicsUtils { // of solid boxes

engine::Vector3 DimensionsToInertia(const RigidBody& body, engine::Vector3 dimensions);
engine::Vector3 InertiaToDimensions(const RigidBody& body, engine::Vector3 inertia);
void ScaleInertia(RigidBody& body, engine::Vector3 scale); // as if its shape had that much more of each dimension

}

}
