/*
 * Converts between the size of a solid box and its moments of inertia, so that a body's resistance
 * to turning can be scaled through its dimensions. ScaleInertia goes from inertia to dimensions,
 * scales those, and goes back.
 */
#include "foundation/scene/RigidBody.h"
#include "engine/core/Describe.h"

namespace ZT {

using engine::Vector3;

Vector3 PhysicsUtils::DimensionsToInertia(const RigidBody& body, Vector3 dimensions)
{
    const Vector3 square = dimensions * dimensions;
    // Each axis takes the two dimensions across it. Mass 12 and dimensions 1, 2, 3 give 13, 10, 5.
    return Vector3(square.y + square.z, square.x + square.z, square.x + square.y) * (body.m_mass / 12);
}

Vector3 PhysicsUtils::InertiaToDimensions(const RigidBody& body, Vector3 inertia)
{
    // Undoes the formula above, so the mass must not be zero. 13, 10, 5 at mass 12 give squares of
    // 1, 4, 9 and so 1, 2, 3 again. No moment may exceed the sum of the other two, or a root is
    // taken of a negative number.
    const Vector3 v = inertia * 12 / body.m_mass;
    const Vector3 square = Vector3(v.y + v.z - v.x, v.x + v.z - v.y, v.x + v.y - v.z) * 0.5f;
    return {std::sqrt(square.x), std::sqrt(square.y), std::sqrt(square.z)};
}

void PhysicsUtils::ScaleInertia(RigidBody& body, Vector3 scale)
{
    // Starts from the shape's own inertia, so scales don't pile up: scaling by 2 twice is the same
    // as once.
    body.ResetInertiaTensor();
    body.m_inertiaTensor = DimensionsToInertia(body, InertiaToDimensions(body, body.m_inertiaTensor) * scale);
}

const bool RigidBody::g_described = engine::Describe<RigidBody>("ZT.RigidBody")
                                        .Set<&RigidBody::m_mass>("mass")
                                        .Set<&RigidBody::m_centreOfMass>("centre_of_mass")
                                        .Set<&RigidBody::m_inertiaTensor>("inertia")
                                        .Set<&RigidBody::m_inertiaTensorRotation>("inertia_rotation")
                                        .Set<&RigidBody::m_shapeInertia>("shape_inertia");

}
