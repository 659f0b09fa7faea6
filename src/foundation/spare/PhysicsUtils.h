#pragma once
// How hard solid boxes are to turn.
#include "engine/physics/RigidBody.h"

namespace ZT::PhysicsUtils {

engine::Vector3 DimensionsToInertia(const engine::RigidBody& body, engine::Vector3 dimensions);
engine::Vector3 InertiaToDimensions(const engine::RigidBody& body, engine::Vector3 inertia);
void ScaleInertia(engine::RigidBody& body, engine::Vector3 scale); // as if its shape had that much more of each dimension

}
