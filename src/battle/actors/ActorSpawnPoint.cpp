#include "battle/actors/ActorSpawnPoint.h"
#include "engine/core/Describe.h"

const bool ActorSpawnPoint::g_described = engine::Describe<ActorSpawnPoint>("ActorSpawnPoint")
                                              .Set<&ActorSpawnPoint::m_actorType>("type")
                                              .Set<&ActorSpawnPoint::m_groupId>("group");
