#pragma once
// One of the pieces that an attack effect is made of: it moves the effect, places it, or plays something. They stand on the effect's root;
// those that belong to one side of the attacker on its children "front", "rear", "left" and "right".
#include "battle/around/BattleVisuals.h"

namespace AttackVisuals {

class IAttackVisualBehaviour {
public:
    virtual void PlayFire(BattleActor* owner, const BattleActors& targets) = 0; // leaves its owner; battle items have none
    virtual void PlayLand(BattleActor* owner, BattleActor& target) = 0;
    virtual void PlayLand(BattleActor* owner, const BattleActors& targets) = 0; // on all at once
    virtual void Stop() = 0;                                                    // the effect is back in its pool

protected:
    ~IAttackVisualBehaviour() = default;
};

}
