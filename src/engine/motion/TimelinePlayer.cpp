/*
 * Keeps a play position and the one playback built from the timeline, and moves both on with each
 * step. Play builds a playback and then registers for steps; a step advances the time and
 * evaluates the playback there. Starting, evaluating or ending a playback can call back into the
 * player, so state is set before such calls and looked at again after them.
 */
#include "engine/motion/TimelinePlayer.h"
#include "engine/core/Describe.h"
#include "engine/motion/TimelinePlayback.h"

namespace engine {

void TimelinePlayer::SetTimeline(std::shared_ptr<Timeline> timeline)
{
    // The new timeline is in place before Stop, since ending the old playback may already start
    // play again.
    m_timeline = std::move(timeline);
    Stop();
}

void TimelinePlayer::Play()
{
    if (m_isPlaying) Stop(); // which may switch it off
    if (!CanPlay()) return;
    m_isPlaying = m_isFresh = true;
    m_isAtEnd = false;
    Build(m_time);
    if (m_isPlaying) StartMoving(*this, eMoving::Timelines);
}

void TimelinePlayer::Stop()
{
    m_isPlaying = false;
    m_time = 0;
    // The member is emptied before End runs, so whatever that call builds is kept.
    if (const auto ended = std::exchange(m_playback, nullptr)) ended->End();
}

void TimelinePlayer::SetTime(double time)
{
    m_time = time;
    m_isAtEnd = false;
}

void TimelinePlayer::Build(double from)
{
    const auto built = std::allocate_shared<TimelinePlayback>(FromBlocks<TimelinePlayback>(), *this, m_timeline, from);
    if (const auto ended = std::exchange(m_playback, built)) ended->End();
    if (m_playback == built) built->Start(); // the end of the last one may have begun another
}

void TimelinePlayer::Evaluate()
{
    // A clip that calls Evaluate while it is being evaluated gets nothing, instead of a recursion.
    if (m_isEvaluating || !CanPlay()) return;
    if (!m_playback) Build(0);
    const std::shared_ptr<TimelinePlayback> held = m_playback; // a clip's call may drop it
    if (!held) return;
    m_isEvaluating = true;
    held->Evaluate(m_time);
    m_isEvaluating = false;
}

double TimelinePlayer::Duration() { return m_playback ? m_playback->Duration() : m_timeline ? m_timeline->Duration(*this) : 0; }

bool TimelinePlayer::Step(float seconds)
{
    if (!m_isPlaying) return false;
    // The previous step showed the last moment. Ending may have started play again, so the flag is
    // returned and not a plain false.
    if (m_isAtEnd) {
        Stop();
        return m_isPlaying;
    }
    // The first step after Play adds nothing and shows the starting time itself. Later ones stop
    // at the duration: at 0.98 of 1, a step of 0.05 gives 1.
    if (!std::exchange(m_isFresh, false)) m_time = std::min(m_time + double(seconds), Duration());
    // Set before Evaluate, so that a SetTime from within a clip can clear it again.
    m_isAtEnd = m_time >= Duration();
    Evaluate();
    return m_isPlaying;
}

void TimelinePlayer::Bind(std::string name, SceneObject* object)
{
    const auto found = std::ranges::find(m_bindings, name, &Binding::m_name);
    if (found == m_bindings.end())
        m_bindings.push_back({std::move(name), object});
    else
        found->m_object = object;
}

Ref<SceneObject> TimelinePlayer::Resolve(std::string_view reference) const
{
    if (reference.empty() || reference == ".") return &Owner();
    const auto found = std::ranges::find(m_bindings, reference, &Binding::m_name);
    // A bound name wins even when its object is null; the path is tried only for names without a
    // binding.
    return found == m_bindings.end() ? Owner().Find(reference) : found->m_object;
}

const bool TimelinePlayer::Binding::g_described = Describe<TimelinePlayer::Binding>("TimelinePlayer.Binding")
                                                      .Set<&TimelinePlayer::Binding::m_name>("name")
                                                      .Set<&TimelinePlayer::Binding::m_object>("to");
const bool TimelinePlayer::g_described =
    Describe<TimelinePlayer>("TimelinePlayer").Set<&TimelinePlayer::m_timeline>("timeline").Set<&TimelinePlayer::m_bindings>("bind");

}
