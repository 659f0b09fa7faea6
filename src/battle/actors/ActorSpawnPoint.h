#pragma once
// A place in a stage where an actor can appear.
#include "battle/BattleEnums.h"
#include "engine/core/Component.h"
#include <string>

class ActorSpawnPoint : public engine::Component {
public:
    eActorType m_actorType = eActorType::ENEMY; // of whoever appears here
    std::string m_groupId;

private:
    static const bool g_described;
};
