#pragma once
// Stands on an object of its own whose graph directs one actor.
#include "engine/core/Component.h"
#include <string>

namespace engine {
class Graph;
}
class Actor;

class ActorBehaviour : public engine::Component {
public:
    void Init(Actor& actor, const std::string& templateName);
    const engine::Ref<Actor>& GetActor() const { return m_actor; }
    const engine::Ref<engine::Graph>& Fsm() const { return m_fsm; }

private:
    engine::Ref<Actor> m_actor;
    engine::Ref<engine::Graph> m_fsm;
    static const bool g_described;
};
