/*
 * In each fixed step asks the collider beside it what it overlaps, keeps the solid ones and has
 * Touches send the messages.
 */
#include "engine/physics/RigidBody.h"
#include "engine/core/Describe.h"

namespace engine {

void RigidBody::FixedUpdate()
{
    const Ref<BoxCollider> shape = Get<BoxCollider>();
    // The touches remembered so far stay as they are, and the next report compares with them.
    if (!shape || !shape->IsSolid() || !shape->IsRunning()) return;
    std::vector<Ref<BoxCollider>> touched = shape->Touched();
    std::erase_if(touched, [](const Ref<BoxCollider>& other) { return !other->IsSolid(); });
    m_touches.Report(Owner(), "OnCollision", touched);
}

const bool RigidBody::g_described = Describe<RigidBody>("RigidBody")
                                        .Set<&RigidBody::m_mass>("mass")
                                        .Set<&RigidBody::m_centreOfMass>("centre_of_mass")
                                        .Set<&RigidBody::m_inertiaTensor>("inertia")
                                        .Set<&RigidBody::m_inertiaTensorRotation>("inertia_rotation")
                                        .Set<&RigidBody::m_shapeInertia>("shape_inertia");

}
