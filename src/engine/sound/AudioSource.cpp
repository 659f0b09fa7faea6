/*
 * Plays a clip through a voice that it shares with the speakers. Play makes a new voice each time,
 * and Adjust writes volume, direction and pitch into it, worked out from the mixer and the current
 * listener. The source lets go of its voice in Stop, which Play and a change of clip go through as
 * well.
 */
#include "engine/sound/AudioSource.h"
#include "engine/core/Describe.h"
#include "engine/sound/AudioListener.h"
#include "engine/sound/AudioMixer.h"
#include "engine/sound/Speakers.h"

namespace engine {

void AudioSource::OnEnable()
{
    if (m_playsOnAwake) Play();
}

void AudioSource::Play()
{
    // The start set by SetTime serves one Play and is used up even if nothing can play. One at or
    // beyond the end becomes 0.
    const float start = std::exchange(m_start, 0.0f);
    Stop();
    if (!m_clip || !Owner().IsActive() || !IsEnabled()) return;
    m_voice = std::make_shared<Voice>(m_clip, start < m_clip->Length() ? start : 0);
    // Before the speakers get the voice, so that it doesn't begin with unset volumes.
    Adjust();
    Speakers::Instance().Play(m_voice);
}

void AudioSource::Stop()
{
    if (m_voice) m_voice->Stop();
    m_voice.reset();
}

void AudioSource::SetTime(float seconds)
{
    m_start = std::max(seconds, 0.0f);
    // A running voice isn't moved: Play replaces it with one that begins at m_start.
    if (IsPlaying()) Play();
}

void AudioSource::SetClip(std::shared_ptr<AudioClip> clip)
{
    if (clip != m_clip) Stop();
    m_clip = std::move(clip);
}

void AudioSource::Adjust()
{
    if (!m_voice) return;
    float gain = m_volume * AudioMixer::Main().Gain(m_group), side = 0;
    const AudioListener* listener = m_spatialBlend > 0 ? AudioListener::Current().Get() : nullptr;
    if (listener) {
        const Vector3 place = listener->GetTransform().InverseTransformPoint(GetTransform().Position());
        const float distance = place.Length();
        // 1 up to m_near, 0 from m_far on. Near 1, far 11 and distance 6 give 0.5, squared 0.25.
        // The lower bound avoids dividing by 0 when both are equal.
        const float heard = 1 - std::clamp((distance - m_near) / std::max(m_far - m_near, 0.01f), 0.0f, 1.0f);
        gain *= Lerp(1, heard * heard, m_spatialBlend);
        // A source right at the listener has no direction and stays in the middle.
        if (distance > 0) side = place.x / distance * m_spatialBlend * 0.7f;
    }
    // The nearer side is never raised above gain, only the other lowered: fully to the right, left
    // gets 0.3 and right 1.
    m_voice->m_left = gain * std::min(1 - side, 1.0f);
    m_voice->m_right = gain * std::min(1 + side, 1.0f);
    m_voice->m_pitch = m_pitch;
    m_voice->m_priority = m_priority;
    m_voice->m_isLooping = m_isLooping;
}

const bool AudioSource::g_described = Describe<AudioSource>("AudioSource")
                                          .Property<&AudioSource::Clip, &AudioSource::SetClip>("clip")
                                          .Set<&AudioSource::m_volume>("volume")
                                          .Set<&AudioSource::m_pitch>("pitch")
                                          .Set<&AudioSource::m_isLooping>("loop")
                                          .Set<&AudioSource::m_priority>("priority")
                                          .Set<&AudioSource::m_group>("group")
                                          .Set<&AudioSource::m_spatialBlend>("spatial")
                                          .Set<&AudioSource::m_near>("near")
                                          .Set<&AudioSource::m_far>("far")
                                          .Set<&AudioSource::m_playsOnAwake>("plays");

}
