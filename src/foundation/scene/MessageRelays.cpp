/*
 * Forwards engine messages that arrive at one object to listeners elsewhere. Collisions go to code
 * through events and then to the target objects as messages; triggers go to events alone;
 * visibility goes to a single target under names that content can choose. The descriptions at the
 * end bind the engine's message names to the private handlers, so a handler without its entry
 * there would not be described as a receiver.
 */
#include "foundation/scene/MessageRelays.h"
#include "engine/core/Describe.h"
#include "engine/physics/RigidBody.h"
#include "foundation/Assert.h"

namespace ZT {

void RelayCollisionMessages::Awake()
{
    // An owner named in content is kept. It is passed along with each event, so a listener can
    // tell which object the touch belongs to even if the relay sits on a part of it.
    if (!m_owner) m_owner = &Owner();
}

// Checks the setup once, at the start, and names the object, instead of leaving a relay that stays
// silent without a reason.
void RelayCollisionMessages::Start() { Assert::Test(Get<engine::RigidBody>(), "Collision events require a rigidbody", &Owner()); }

void RelayCollisionMessages::Relay(TouchEvent& events, std::string_view message, const engine::Value& collision)
{
    // Subscribers hear of the touch before the targets do, so what they change is already in place
    // when the messages go out.
    events(collision, m_owner);
    // The list is copied because a target's answer may change it, and each target is checked at
    // its turn because an earlier answer may have destroyed it.
    for (const engine::Ref<engine::SceneObject>& target : std::vector(m_targets))
        if (target) target->Send(message, collision);
}

void RelayTriggerMessages::Awake()
{
    if (!m_owner) m_owner = &Owner();
}

void RelayVisibilityMessages::Relay(const std::string& message)
{
    // Without a target the change of visibility is simply dropped.
    if (m_target) m_target->Send(message);
}

const bool RelayCollisionMessages::g_described = engine::Describe<RelayCollisionMessages>("ZT.RelayCollisionMessages")
                                                     .Set<&RelayCollisionMessages::m_owner>("owner")
                                                     .Set<&RelayCollisionMessages::m_targets>("targets")
                                                     .On<&RelayCollisionMessages::OnCollisionEnter>("OnCollisionEnter")
                                                     .On<&RelayCollisionMessages::OnCollisionStay>("OnCollisionStay")
                                                     .On<&RelayCollisionMessages::OnCollisionExit>("OnCollisionExit");
const bool RelayTriggerMessages::g_described = engine::Describe<RelayTriggerMessages>("ZT.RelayTriggerMessages")
                                                   .Set<&RelayTriggerMessages::m_owner>("owner")
                                                   .On<&RelayTriggerMessages::OnTriggerEnter>("OnTriggerEnter")
                                                   .On<&RelayTriggerMessages::OnTriggerStay>("OnTriggerStay")
                                                   .On<&RelayTriggerMessages::OnTriggerExit>("OnTriggerExit");
const bool RelayVisibilityMessages::g_described = engine::Describe<RelayVisibilityMessages>("ZT.RelayVisibilityMessages")
                                                      .Set<&RelayVisibilityMessages::m_target>("target")
                                                      .Set<&RelayVisibilityMessages::m_onBecameVisibleMessage>("visible")
                                                      .Set<&RelayVisibilityMessages::m_onBecameInvisibleMessage>("invisible")
                                                      .On<&RelayVisibilityMessages::OnBecameVisible>("OnBecameVisible")
                                                      .On<&RelayVisibilityMessages::OnBecameInvisible>("OnBecameInvisible");

}
