#pragma once
#include "battle/BattleEnums.h"

class ActorHealth;

// Is told of every hit, heal and revival of an actor that it is registered with.
class IDamageHandler {
public:
    virtual void OnDamaged(ActorHealth& health, float amount, eHitType hitType) = 0; // positive: damage

protected:
    ~IDamageHandler() = default;
};
