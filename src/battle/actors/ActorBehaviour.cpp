#include "battle/actors/ActorBehaviour.h"
#include "battle/actors/Actor.h"
#include "battle/actors/ActorController.h"
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "foundation/Assert.h"

void ActorBehaviour::Init(Actor& actor, const std::string& templateName)
{
    Owner().SetName(templateName + " - " + actor.ActorId());
    m_actor = &actor;
    m_fsm = Get<engine::Graph>();
    engine::GraphVariable* id = m_fsm ? m_fsm->FindVariable("actor_id", engine::eVariable::String) : nullptr;
    ZT::Assert::TestFormat(id, this, "No fsm variable 'actor_id' on {}", templateName);
    if (id) id->Set(actor.ActorId());
    ActorController::Instance()->RegisterBehaviour(actor.ActorId(), *this);
}

const bool ActorBehaviour::g_described = engine::Describe<ActorBehaviour>("ActorBehaviour");
