#pragma once
// Shows specials: an effect that leaves the attacker, and one that arrives at each target. A special lands when its effect does: whoever plays
// one is called back with the targets that it has reached, all at once or one by one, maybe within the call. Without anybody to show them,
// effects arrive at once.
#include "engine/core/Event.h"
#include "engine/core/Scratch.h"
#include "foundation/Around.h"
#include "gamedata/missions/AttackVisualsParams.h"
#include <string>
#include <vector>

class BattleActor;
using BattleActors = engine::Scratch<engine::Ref<BattleActor>>;

class BattleVisuals : public Around<BattleVisuals> {
public:
    using VisualDefinition = AttackVisualsParams::VisualDefinition;
    using Contact = engine::Action<const BattleActors&>;
    virtual ~BattleVisuals() = default;

    // An owner may be missing: battle items have none.
    virtual void PlayFireEffect(const VisualDefinition&, BattleActor* /*owner*/, BattleActors targets, Contact contact)
    {
        contact(targets);
    }
    virtual float PlayLandEffect(const VisualDefinition&, BattleActor* /*owner*/, BattleActors targets, Contact contact)
    {
        if (!targets.empty()) contact(targets);
        return 0; // seconds until the last contact
    }
    virtual void PreWarmEffects(BattleActor&) {}
    virtual void PreWarmEffect(const std::string& /*effect*/) {}
    virtual void StopAll() {} // also what has not landed yet: the next stage begins
};
