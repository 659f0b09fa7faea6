#include "engine/motion/ClipPlayer.h"
#include "engine/core/Describe.h"
#include <climits>

namespace engine {

ClipState::ClipState(ClipPlayer& player, std::string name, std::shared_ptr<const Clip> clip)
    : m_player(&player), m_name(std::move(name)), m_run(std::move(clip))
{
}

void ClipState::SetEnabled(bool enabled)
{
    m_isEnabled = enabled;
    if (enabled) m_player->StartMoving(*m_player, eMoving::Clips);
}

void ClipState::SetTime(float time)
{
    m_time = time;
    m_isShown = false;
    m_run.JumpTo(time);
}

void ClipState::Advance(float seconds)
{
    m_time += seconds;
    m_time = std::min(m_time, GetClip().End());
    m_isShown = false;
}

void ClipState::Start()
{
    if (IsOver()) SetTime(0);
    m_weight = 1;
    m_isBound = false; // the object may have changed since
    SetEnabled(true);
}

void ClipState::Stop()
{
    m_isEnabled = false;
    SetTime(0);
}

void ClipState::Step(float seconds)
{
    if (!m_isEnabled) return;
    if (IsOver())
        Stop();
    else
        Advance(seconds * m_speed);
}

const Scratch<std::unique_ptr<ClipState>>& ClipPlayer::States()
{
    if (std::exchange(m_hasStates, true)) return m_states;
    if (m_clip && std::ranges::find(m_clips, m_clip) == m_clips.end()) m_clips.insert(m_clips.begin(), m_clip);
    for (const std::shared_ptr<const Clip>& clip : m_clips)
        if (clip) AddClip(clip);
    return m_states;
}

Ref<ClipState> ClipPlayer::Find(std::string_view name)
{
    for (const auto& state : States())
        if (state->Name() == name) return state.get();
    return {};
}

void ClipPlayer::AddClip(std::shared_ptr<const Clip> clip, std::string name)
{
    if (name.empty()) name = clip->Name();
    ClipState* state = Find(name);
    if (!state) {
        m_states.push_back(std::make_unique<ClipState>(*this, std::move(name), std::move(clip)));
    } else if (state->m_run.Shared() != clip) {
        state->m_run = ClipRun(std::move(clip));
        state->m_isBound = false;
        state->SetTime(0);
    }
}

void ClipPlayer::SetDefaultClip(std::shared_ptr<const Clip> clip)
{
    m_clip = std::move(clip);
    if (m_clip) AddClip(m_clip);
}

bool ClipPlayer::Play(ClipState* started, bool isAlone)
{
    if (!started) return false;
    for (const auto& state : m_states)
        if (state.get() != started && (isAlone || state->m_layer == started->m_layer)) state->Stop();
    started->Start();
    return true;
}

bool ClipPlayer::Play() { return m_clip && Play(m_clip->Name()); }
bool ClipPlayer::Play(std::string_view name) { return Play(Find(name), false); }
bool ClipPlayer::PlayAlone(std::string_view name) { return Play(Find(name), true); }

void ClipPlayer::Stop()
{
    for (const auto& state : m_states) state->Stop();
}

void ClipPlayer::Stop(std::string_view name)
{
    if (ClipState* state = Find(name)) state->Stop();
}

bool ClipPlayer::IsPlaying() const { return std::ranges::any_of(m_states, &ClipState::IsEnabled); }

bool ClipPlayer::IsPlaying(std::string_view name)
{
    const ClipState* state = Find(name);
    return state && state->m_isEnabled;
}

void ClipPlayer::Sample()
{
    int next = INT_MAX; // the higher have the last word
    for (const auto& state : m_states)
        if (state->m_isEnabled) next = std::min(next, state->m_layer);
    while (next != INT_MAX) {
        const int layer = std::exchange(next, INT_MAX);
        for (const auto& state : m_states) {
            if (!state->m_isEnabled) continue;
            if (state->m_layer > layer) next = std::min(next, state->m_layer);
            if (state->m_layer != layer) continue;
            if (!std::exchange(state->m_isBound, true)) state->m_run.FindTargets(Owner());
            if (state->m_weight > 0) state->m_run.Pose(state->m_time, state->m_weight);
            state->m_isShown = true;
        }
    }
}

void ClipPlayer::OnEnable()
{
    if (IsPlaying()) // it was told to while it was off
        StartMoving(*this, eMoving::Clips);
    else if (m_playsAutomatically && Play() && m_delay > 0)
        Find(m_clip->Name())->SetTime(-m_delay);
}

bool ClipPlayer::Step(float seconds)
{
    if (!IsRunning()) return false;
    for (const auto& state : m_states) state->Step(seconds);
    Sample();
    for (size_t i = 0; i < m_states.size(); ++i) // by number: a call may add clips
        if (m_states[i]->m_isEnabled) m_states[i]->m_run.CallMarks(m_states[i]->m_time, Owner());
    return IsPlaying();
}

const bool ClipPlayer::g_described = Describe<ClipPlayer>("ClipPlayer")
                                         .Set<&ClipPlayer::m_clip>("clip")
                                         .Set<&ClipPlayer::m_clips>("clips")
                                         .Set<&ClipPlayer::m_playsAutomatically>("auto")
                                         .Set<&ClipPlayer::m_delay>("delay");

}
