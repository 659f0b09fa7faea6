/*
 * Runs one playback of a timeline for its player. Start builds a behaviour for each clip, Evaluate
 * brings them to a new time and then tells the marks passed since the last one, and End pauses
 * what is on and stops the rest. Behaviours, mixers and receivers are called through Call, because
 * they may throw or end the playback themselves. Once it returns false, the steps of Start and
 * Evaluate return without touching further clips.
 */
#include "engine/motion/TimelinePlayback.h"
#include "engine/core/Type.h"
#include "engine/core/World.h"
#include "engine/motion/TimelinePlayer.h"
#include <cmath>
#include <fmt/format.h>

namespace engine {

// What lies exactly at the first moment has not passed yet.
TimelinePlayback::TimelinePlayback(TimelinePlayer& player, std::shared_ptr<Timeline> timeline, double from)
    : m_player(player), m_timeline(std::move(timeline)), m_duration(m_timeline->Duration(player)), m_time(std::nextafter(from, -1))
{
    // One flag for each mark, so that none is told twice even if the time goes back.
    m_told.resize(m_timeline->Marks().size());
}

template <class F> bool TimelinePlayback::Call(F action)
{
    try {
        action();
    } catch (...) {
        World::Current().Report(m_timeline->Name(), std::current_exception());
    }
    // An exception is reported but doesn't end the playback. Only End makes this false, and the
    // action itself may have led to it.
    return !m_isOver;
}

void TimelinePlayback::Start()
{
    m_tracks.reserve(m_timeline->Tracks().size());
    // All tracks are built before the first OnStart is called.
    for (const auto& source : m_timeline->Tracks()) {
        Build(*source);
        if (m_isOver) return;
    }
    for (const Track& track : m_tracks)
        for (const Clip& clip : track.m_clips)
            if (!Call([&] { clip.m_behaviour->OnStart(); })) return;
}

void TimelinePlayback::Build(TimelineTrack& source)
{
    Track& track = m_tracks.emplace_back();
    track.m_bound = m_player.Resolve(source.m_bind);
    const ClipContext context{m_player, track.m_bound};
    for (const auto& clip : source.m_clips)
        if (!Call([&] { track.m_clips.push_back(Build(*clip, context)); })) return;
    // Needs the whole track, since each clip is fitted to its neighbours.
    Arrange(track.m_clips);
    Call([&] { track.m_mixer = source.CreateTrackMixer(context); });
}

TimelinePlayback::Clip TimelinePlayback::Build(TimelineClip& source, const ClipContext& context)
{
    const double length = source.Length(context);
    // The last two values, m_from and m_to, say when the clip is shown. They begin as its own span
    // and Arrange may widen them, while m_start and m_length go on giving the time within it.
    Clip clip{&source, source.CreatePlayable(context), {}, source.m_start, length, source.m_start, source.m_start + length};
    FindFields(clip);
    return clip;
}

void TimelinePlayback::FindFields(Clip& clip)
{
    if (clip.m_clip->m_keys.empty()) return;
    const ClipBehaviour& behaviour = *clip.m_behaviour;
    // The typeid of a reference gives the derived class, whose fields the keys name.
    const Type* type = Type::Find(typeid(behaviour));
    for (const Keys& keys : clip.m_clip->m_keys) {
        const Field* field = type ? type->FindField(keys.FieldName()) : nullptr;
        // Throwing, rather than skipping the key, keeps m_fields in step with m_keys: ShowFrame
        // pairs them by index.
        if (!field || !field->m_numbers) throw std::logic_error(fmt::format("a clip has no {} that moves", keys.FieldName()));
        clip.m_fields.push_back(field);
    }
}

// Where clips overlap they blend; endless ones, and what one holds, last up to their neighbour.
void TimelinePlayback::Arrange(Scratch<Clip>& clips)
{
    for (size_t i = 0; i < clips.size(); ++i) {
        if (i + 1 < clips.size()) {
            // Must come before the overlap is worked out, or an endless clip would overlap its
            // neighbour. One that starts at 1 before another at 3 gets length 2 and overlap 0.
            if (clips[i].m_length == TimelineClip::ENDLESS) {
                clips[i].m_length = clips[i + 1].m_start - clips[i].m_start;
                clips[i].m_to = clips[i + 1].m_start;
            }
            const double overlap = clips[i].m_start + clips[i].m_length - clips[i + 1].m_start;
            // A clip from 0 to 2 and the next from 1.5 to 2.5 both fade for 0.5. The minimum keeps
            // the fade within the next clip if the earlier one outlasts it.
            if (overlap > 0) clips[i].m_fadeOut = clips[i + 1].m_fadeIn = std::min(overlap, clips[i + 1].m_length);
        }
        if (clips[i].m_clip->m_holdsAfter)
            clips[i].m_to = i + 1 < clips.size() ? std::max(clips[i].m_to, clips[i + 1].m_start) : TimelineClip::ENDLESS;
        // The previous clip's m_to is final by now, so if both would hold through a gap, the
        // earlier one fills it.
        if (clips[i].m_clip->m_holdsBefore) clips[i].m_from = i > 0 ? std::min(clips[i].m_from, clips[i - 1].m_to) : 0;
    }
}

void TimelinePlayback::Evaluate(double time)
{
    const double last = std::exchange(m_time, time);
    for (Track& track : m_tracks) {
        for (Clip& clip : track.m_clips)
            if (!Update(track, clip, last, time)) return;
        // The mixer comes after all clips of the track, when their weights for this time are set.
        if (track.m_mixer && !Mix(track)) return;
    }
    Notify(last, time);
}

bool TimelinePlayback::Update(const Track& track, Clip& clip, double last, double time)
{
    // m_to itself is normally outside, but a clip that reaches the timeline's end stays on at that
    // moment instead of being paused.
    const bool isAtVeryEnd = time == m_duration && clip.m_to >= time;
    const bool isOn = time >= clip.m_from && (time < clip.m_to || isAtVeryEnd);
    const bool hasPassed = clip.m_from <= time && clip.m_to > last && time > last; // its end shows even if it lay between two frames
    clip.m_weight = 0;
    if (isOn || hasPassed) {
        if (!std::exchange(clip.m_isOn, true) && !Call([&] { clip.m_behaviour->OnBehaviourPlay(); })) return false;
        if (!ShowFrame(track, clip, time)) return false;
    }
    // A clip from 0.50 to 0.51 between frames at 0.49 and 0.52 is played, shown and paused within
    // this one call.
    if (isOn || !std::exchange(clip.m_isOn, false)) return true;
    // ShowFrame may have set a weight, but to the mixer a clip that has just ended must count as
    // off.
    clip.m_weight = 0;
    return Call([&] { clip.m_behaviour->OnBehaviourPause(); });
}

bool TimelinePlayback::ShowFrame(const Track& track, Clip& clip, double time)
{
    // While a clip holds, its time stays at 0 or at its length, which shows its first or last
    // moment.
    const double inClip = std::clamp(time - clip.m_start, 0.0, clip.m_length);
    const auto share = [](double part, double whole) { return whole > 0 ? float(std::clamp(part / whole, 0.0, 1.0)) : 1.0f; };
    const float fadeIn = share(inClip, clip.m_fadeIn);
    // A fade of 0 counts as complete. With clips from 0 to 2 and 1.5 to 2.5, at 1.75 the earlier
    // has 0.25 / 0.5 = 0.5 left and the later is 0.5 in, together 1.
    clip.m_weight = std::min(fadeIn, share(clip.m_length - inClip, clip.m_fadeOut));
    const ClipFrame frame{inClip, std::exchange(clip.m_previous, inClip), clip.m_length, clip.m_weight, fadeIn, track.m_bound};
    return Call([&] {
        // Keys are written first, so that OnFrame finds the fields as they are at this time.
        for (size_t i = 0; i < clip.m_fields.size(); ++i)
            clip.m_clip->m_keys[i].Write(*clip.m_fields[i], dynamic_cast<void*>(clip.m_behaviour.get()), float(inClip));
        clip.m_behaviour->OnFrame(frame);
    });
}

bool TimelinePlayback::Mix(const Track& track)
{
    Scratch<TrackMixer::Input> inputs;
    for (const Clip& clip : track.m_clips) inputs.push_back({*clip.m_behaviour, clip.m_weight});
    return Call([&] { track.m_mixer->OnFrame(inputs); });
}

bool TimelinePlayback::Notify(double last, double time)
{
    const auto& marks = m_timeline->Marks();
    for (size_t i = 0; i < marks.size(); ++i) {
        const TimelineMark& mark = *marks[i];
        // The span excludes its beginning and includes its end: from 0.4 to 0.5 a mark at 0.5 is
        // told and one at 0.4 isn't, so neighbouring frames don't share a mark.
        if (mark.m_at <= last || mark.m_at > time || m_told[i]) continue;
        // Set before anyone is told, so a receiver that causes another evaluation doesn't get the
        // mark again.
        m_told[i] = true;
        for (const Ref<MarkReceiver>& receiver : m_player.Owner().GetAll<MarkReceiver>())
            if (receiver && !Call([&] { receiver->OnNotify(mark, m_player); })) return false;
        if (mark.m_message.empty()) continue;
        if (SceneObject* target = m_player.Resolve(mark.m_to)) target->Send(mark.m_message, mark.m_with);
        // The message may have ended the playback as well.
        if (m_isOver) return false;
    }
    return true;
}

void TimelinePlayback::End()
{
    // Set first, so that an End called from one of the behaviours below returns at once. Call
    // still runs its actions, and its result, now false, is ignored here.
    if (std::exchange(m_isOver, true)) return;
    for (Track& track : m_tracks)
        for (Clip& clip : track.m_clips)
            if (std::exchange(clip.m_isOn, false)) Call([&] { clip.m_behaviour->OnBehaviourPause(); });
    for (const Track& track : m_tracks)
        for (const Clip& clip : track.m_clips) Call([&] { clip.m_behaviour->OnStop(); });
}

}
