/*
 * Drives the clip player on the same object. Numbers are turned into names first, so both ways of
 * calling end in the same code. Playing is left to the player, while sampling switches states on
 * just long enough to write a pose. Apart from Awake, the methods use the player without a check,
 * so they need one beside the helper and must come after Awake.
 */
#include "foundation/scene/AnimationHelper.h"
#include "engine/core/Describe.h"

namespace ZT {

using engine::ClipState;

void AnimationHelper::Awake()
{
    m_animation = Get<engine::ClipPlayer>();
    AnimationClips.clear();
    if (!m_animation) return;
    for (const auto& state : m_animation->States()) AnimationClips.push_back(state->SharedClip());
}

// The number counts the player's states, in the order in which Awake filled AnimationClips.
std::string_view AnimationHelper::NameOf(int index) const { return m_animation->States().at(size_t(index))->Name(); }

void AnimationHelper::PlayClipByIndex(int index) { PlayClip(NameOf(index)); }
void AnimationHelper::PlayClip(std::string_view name) { m_animation->PlayAlone(name); }

void AnimationHelper::SampleClipByIndex(int index, float normalisedT) { SampleClip(NameOf(index), normalisedT, true); }

void AnimationHelper::SampleClip(std::string_view name, float time, bool isNormalisedTime)
{
    // The chosen state gets the full weight and the others none, so that no other clip blends into
    // the pose.
    for (const auto& state : m_animation->States()) {
        const bool isSampled = state->Name() == name;
        state->SetWeight(isSampled ? 1 : 0);
        state->SetEnabled(isSampled);
        if (isSampled) isNormalisedTime ? state->SetNormalisedTime(time) : state->SetTime(time);
    }
    m_animation->Sample();
    // Left enabled, the sampled state could play on from here by itself.
    for (const auto& state : m_animation->States()) state->SetEnabled(false);
}

bool AnimationHelper::UpdateAndSample(int index, float seconds) { return UpdateAndSample(NameOf(index), seconds); }

// Touches just the one state, unlike SampleClip: other states that are enabled keep their weights
// and can still share in the pose.
bool AnimationHelper::UpdateAndSample(std::string_view name, float seconds)
{
    const engine::Ref<ClipState> state = m_animation->Find(name);
    state->Advance(seconds);
    state->SetWeight(1); // another clip's pose may have taken it
    state->SetEnabled(true);
    m_animation->Sample();
    state->SetEnabled(false);
    return state->NormalisedTime() >= 1;
}

const bool AnimationHelper::g_described = engine::Describe<AnimationHelper>("ZT.AnimationHelper");

}
