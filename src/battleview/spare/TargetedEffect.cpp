/*
 * Shows a set of effects stretched between two places and then switches its own object off. Play
 * starts Run, which waits, starts a Show for each effect and waits until the shared count
 * m_activeEffects is back at 0.
 */
#include "battleview/spare/TargetedEffect.h"
#include "battleview/visuals/EffectPlaces.h"
#include "engine/core/Describe.h"
#include "engine/core/World.h"

namespace Places = AttackVisuals::EffectPlaces;
using engine::Vector2;

void TargetedEffect::Play(float delay, Vector2 source, Vector2 destination) { StartTask(Run(delay, source, destination)); }

engine::Task TargetedEffect::Run(float delay, Vector2 source, Vector2 destination)
{
    HideAll();
    co_await engine::Seconds(double(delay));
    // The delays count from the same moment, so they decide whether effects overlap or follow each
    // other.
    for (const Effect& effect : m_effects) StartTask(Show(effect, Vector2(Places::ToScreen(destination - source))));
    co_await engine::Until([this] { return m_activeEffects == 0; });
    Owner().SetActive(false);
}

// The effect comes by value because the task outlives the loop that started it.
engine::Task TargetedEffect::Show(Effect effect, Vector2 way)
{
    if (!effect.m_effect) co_return;
    // Counted before its delay, so Run also waits for effects that haven't appeared yet.
    ++m_activeEffects;
    effect.m_effect->SetActive(false);
    co_await engine::Seconds(double(effect.m_delay));
    Places::Span(effect.m_effect->GetTransform(), GetTransform().ParentTransform(), way, m_scale);
    effect.m_effect->SetActive(true);
    co_await engine::Seconds(double(effect.m_duration));
    effect.m_effect->SetActive(false);
    --m_activeEffects;
}

void TargetedEffect::HideAll() const
{
    for (const Effect& effect : m_effects)
        if (effect.m_effect) effect.m_effect->SetActive(false);
}

void TargetedEffect::OnDisable()
{
    HideAll();
    // A Show that was cut short wouldn't take itself off the count, and the next Run would wait
    // for ever.
    m_activeEffects = 0;
}

const bool TargetedEffect::Effect::g_described = engine::Describe<TargetedEffect::Effect>("TargetedEffect.Effect")
                                                     .Set<&TargetedEffect::Effect::m_effect>("object")
                                                     .Set<&TargetedEffect::Effect::m_delay>("delay")
                                                     .Set<&TargetedEffect::Effect::m_duration>("duration");
const bool TargetedEffect::g_described =
    engine::Describe<TargetedEffect>("TargetedEffect").Set<&TargetedEffect::m_effects>("effect").Set<&TargetedEffect::m_scale>("scale");
