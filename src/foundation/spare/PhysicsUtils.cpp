/*
 * Turns the dimensions of a solid box into its inertia and back, which lets ScaleInertia treat a
 * body as such a box.
 */
#include "foundation/spare/PhysicsUtils.h"

namespace ZT::PhysicsUtils {

using engine::RigidBody;
using engine::Vector3;

Vector3 DimensionsToInertia(const RigidBody& body, Vector3 dimensions)
{
    const Vector3 square = dimensions * dimensions;
    return Vector3(square.y + square.z, square.x + square.z, square.x + square.y) * (body.m_mass / 12);
}

Vector3 InertiaToDimensions(const RigidBody& body, Vector3 inertia)
{
    const Vector3 v = inertia * 12 / body.m_mass;
    // Dimensions 1, 2, 3 give v = (13, 10, 5), and (10 + 5 - 13) / 2 = 1, the square of x.
    const Vector3 square = Vector3(v.y + v.z - v.x, v.x + v.z - v.y, v.x + v.y - v.z) * 0.5f;
    return {std::sqrt(square.x), std::sqrt(square.y), std::sqrt(square.z)};
}

void ScaleInertia(RigidBody& body, Vector3 scale)
{
    body.ResetInertiaTensor();
    body.m_inertiaTensor = DimensionsToInertia(body, InertiaToDimensions(body, body.m_inertiaTensor) * scale);
}

}
