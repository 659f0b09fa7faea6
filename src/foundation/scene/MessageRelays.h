#pragma once
// Pass on what happens to their own object: touches of bodies and volumes, and whether a camera sees it.
#include "engine/core/Event.h"
#include "engine/core/SceneObject.h"
#include "engine/core/Value.h"
#include <string>
#include <vector>

namespace ZT {

using TouchEvent = engine::Event<const engine::Value&, engine::Ref<engine::SceneObject>>; // what touched it, and the relay's owner

class RelayCollisionMessages : public engine::Component {
public:
    engine::Ref<engine::SceneObject> m_owner; // its own object when content names none
    TouchEvent m_collisionEnterEvents, m_collisionStayEvents, m_collisionExitEvents;

private:
    void Awake() override;
    void Start() override;
    void OnCollisionEnter(engine::Value collision) { Relay(m_collisionEnterEvents, "OnCollisionEnter", collision); }
    void OnCollisionStay(engine::Value collision) { Relay(m_collisionStayEvents, "OnCollisionStay", collision); }
    void OnCollisionExit(engine::Value collision) { Relay(m_collisionExitEvents, "OnCollisionExit", collision); }
    void Relay(TouchEvent& events, std::string_view message, const engine::Value& collision); // to the targets as if they had been touched
    std::vector<engine::Ref<engine::SceneObject>> m_targets;
    static const bool g_described;
};

class RelayTriggerMessages : public engine::Component {
public:
    engine::Ref<engine::SceneObject> m_owner;
    TouchEvent m_triggerEnterEvents, m_triggerStayEvents, m_triggerExitEvents;

private:
    void Awake() override;
    void OnTriggerEnter(engine::Value other) { m_triggerEnterEvents(other, m_owner); }
    void OnTriggerStay(engine::Value other) { m_triggerStayEvents(other, m_owner); }
    void OnTriggerExit(engine::Value other) { m_triggerExitEvents(other, m_owner); }
    static const bool g_described;
};

class RelayVisibilityMessages : public engine::Component {
public:
    engine::Ref<engine::SceneObject> m_target;
    std::string m_onBecameVisibleMessage = "OnBecameVisible", m_onBecameInvisibleMessage = "OnBecameInvisible";

private:
    void OnBecameVisible() { Relay(m_onBecameVisibleMessage); }
    void OnBecameInvisible() { Relay(m_onBecameInvisibleMessage); }
    void Relay(const std::string& message);
    static const bool g_described;
};

}
