#pragma once
// What a special does, decided but not seen yet. What waits on a target happens when an effect reaches it, the rest when all have arrived.
#include "battle/around/BattleVisuals.h"
#include "engine/core/Event.h"
#include "gamedata/effects/ActorSpecial.h"
#include <memory>
#include <string>
#include <vector>

struct SpecialVisual;

using SpecialEffects = std::vector<std::shared_ptr<ActorSpecial::Effect>>; // shared with the buffs that they cast
using SpecialTargets = engine::Scratch<BattleActors>;                      // for each effect

// One visual of a special with its targets. Each target waits for exactly one visual.
struct EffectWithTargets {
    AttackVisualsParams::VisualDefinition m_visual;
    BattleActors m_targets, m_resolveTargets;
};

class DelayedEffects {
public:
    using Effect = engine::Action<>;

    DelayedEffects() = default;
    DelayedEffects(const std::vector<SpecialVisual>& visuals, const SpecialEffects& specialEffects, const SpecialTargets& targets);
    DelayedEffects(const AttackVisualsParams::MultiVisualDefinition* visual, const SpecialEffects& specialEffects,
                   const SpecialTargets& targets);

    void AddEffect(BattleActor* actor, Effect effect); // without an actor it waits for the end
    void Resolve(BattleActor& target);
    void Resolve(const BattleActors& targets);
    void Resolve(); // whatever still waits; each happens once

    engine::Scratch<EffectWithTargets> m_visuals;

private:
    using Effects = engine::Scratch<Effect>;
    struct Waiting {
        engine::Ref<BattleActor> m_actor;
        Effects m_effects;
    };
    static void Run(Effects effects);
    engine::Scratch<Waiting> m_targetResolves; // in the order in which their first effect was added
    Effects m_resolveEvent;
};
