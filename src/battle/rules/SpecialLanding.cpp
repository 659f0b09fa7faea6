#include "battle/rules/SpecialLanding.h"
#include "battle/actors/BattleActor.h"
#include "engine/core/World.h"

using engine::World;

std::shared_ptr<SpecialLanding> SpecialLanding::Play(std::shared_ptr<DelayedEffects> effects, BattleActor* owner, bool isHeld)
{
    const auto landing = std::allocate_shared<SpecialLanding>(engine::FromBlocks<SpecialLanding>());
    landing->m_effects = effects;
    landing->m_owner = owner;
    landing->m_isHeld = isHeld;
    landing->m_deadline = World::Current().Time() + double(TIMEOUT);
    for (const EffectWithTargets& visual : effects->m_visuals)
        landing->m_pending.insert(landing->m_pending.end(), visual.m_resolveTargets.begin(), visual.m_resolveTargets.end());
    for (const EffectWithTargets& visual : effects->m_visuals)
        BattleVisuals::Current().PlayFireEffect(visual.m_visual, owner, visual.m_targets,
                                                {[landing, &visual](const BattleActors& reached) { landing->Arrive(visual, reached); }});
    return landing;
}

bool SpecialLanding::IsOver() const { return m_pending.empty() || World::Current().Time() >= m_deadline; }

void SpecialLanding::Arrive(const EffectWithTargets& visual, const BattleActors& reached)
{
    if (m_isHeld) {
        auto held = std::ranges::find(m_held, &visual, &std::pair<const EffectWithTargets*, BattleActors>::first);
        if (held == m_held.end()) held = m_held.insert(held, {&visual, {}});
        held->second.insert(held->second.end(), reached.begin(), reached.end());
        return;
    }
    const auto land = [self = shared_from_this(), &visual](const BattleActors& landed) { self->Land(visual.m_resolveTargets, landed); };
    BattleVisuals::Current().PlayLandEffect(visual.m_visual, m_owner, reached, land);
}

void SpecialLanding::Release()
{
    m_isHeld = false;
    for (const auto& [visual, reached] : std::exchange(m_held, {})) Arrive(*visual, reached);
}

void SpecialLanding::Land(const BattleActors& resolveTargets, const BattleActors& landed)
{
    for (const auto& target : landed) {
        if (!target || std::ranges::find(resolveTargets, target) == resolveTargets.end()) continue;
        std::erase(m_pending, target);
        m_effects->Resolve(*target);
    }
}
