/*
 * Holds back the effects of a special until its visuals arrive. The constructors work out which
 * targets each visual shows and which of them it resolves. Rules then add effects under an actor
 * or under none, and the Resolve calls run them, by target or all at once. Effects are taken out
 * of the lists before they run, so none happens twice.
 */
#include "battle/rules/DelayedEffects.h"
#include "battle/actors/BattleActor.h"

static bool Contains(const BattleActors& list, const BattleActor* actor) { return std::ranges::find(list, actor) != list.end(); }

DelayedEffects::DelayedEffects(const std::vector<SpecialVisual>& visuals, const SpecialEffects& specialEffects,
                               const SpecialTargets& targets)
{
    // Targets that an earlier visual already resolves. A later visual may still show them, but
    // doesn't resolve them again.
    BattleActors claimed;
    for (const SpecialVisual& visual : visuals) {
        EffectWithTargets& shown = m_visuals.emplace_back(visual.m_visualDef);
        for (size_t i = 0; i < specialEffects.size(); ++i) {
            if (specialEffects[i]->m_target != visual.m_target) continue;
            // With targets A, A from the first effect and A, B from the second, the visual shows
            // A, A, B and resolves A, B.
            const bool isFirst = shown.m_targets.empty(); // one that is chosen twice is shown twice
            for (const auto& target : targets[i]) {
                if (isFirst || !Contains(shown.m_targets, target)) shown.m_targets.push_back(target);
                if (Contains(claimed, target)) continue;
                claimed.push_back(target);
                shown.m_resolveTargets.push_back(target);
            }
        }
    }
}

DelayedEffects::DelayedEffects(const AttackVisualsParams::MultiVisualDefinition* visual, const SpecialEffects& specialEffects,
                               const SpecialTargets& targets)
{
    if (!visual || visual->m_visuals.empty()) return;
    EffectWithTargets& shown = m_visuals.emplace_back(visual->m_visuals.front());
    for (size_t i = 0; i < specialEffects.size(); ++i) {
        // There is just one visual here, so only effects aimed like the first one add their
        // targets to it.
        if (specialEffects[i]->m_target != specialEffects.front()->m_target) continue;
        for (const auto& target : targets[i])
            if (!Contains(shown.m_targets, target)) shown.m_targets.push_back(target);
    }
    shown.m_resolveTargets = shown.m_targets;
}

void DelayedEffects::AddEffect(BattleActor* actor, Effect effect)
{
    if (!actor) return m_resolveEvent.push_back(std::move(effect));
    auto waiting = std::ranges::find_if(m_targetResolves, [&](const Waiting& one) { return one.m_actor == actor; });
    // Inserting at the end keeps the actors in the order in which they first got an effect.
    if (waiting == m_targetResolves.end()) waiting = m_targetResolves.insert(waiting, {actor, {}});
    waiting->m_effects.push_back(std::move(effect));
}

void DelayedEffects::Run(Effects effects)
{
    for (const Effect& effect : effects) effect();
}

void DelayedEffects::Resolve(BattleActor& target)
{
    const auto waiting = std::ranges::find_if(m_targetResolves, [&](const Waiting& one) { return one.m_actor == &target; });
    if (waiting == m_targetResolves.end()) return;
    // Moved out and erased first, because an effect may add or resolve others, which would change
    // the list under this iterator.
    Effects effects = std::move(waiting->m_effects);
    m_targetResolves.erase(waiting);
    Run(std::move(effects));
}

void DelayedEffects::Resolve(const BattleActors& targets)
{
    for (const auto& target : targets)
        if (target) Resolve(*target);
}

void DelayedEffects::Resolve()
{
    // Target effects go before the general ones. An effect added without an actor during this loop
    // still runs in the next step; one added for an actor waits for another Resolve.
    for (Waiting& waiting : std::exchange(m_targetResolves, {})) Run(std::move(waiting.m_effects));
    Run(std::exchange(m_resolveEvent, {}));
}
