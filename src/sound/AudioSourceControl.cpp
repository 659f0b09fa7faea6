#include "sound/AudioSourceControl.h"
#include "engine/core/Describe.h"
#include "sound/IAudioSourceProxy.h"

using engine::AudioSource, engine::Ref, engine::Task, engine::World;

Ref<AudioSource> AudioSourceControl::GetAudioSource() const
{
    if (const auto own = Get<AudioSource>()) return own;
    const auto proxy = Get<IAudioSourceProxy>();
    return proxy ? proxy->GetAudioSource() : nullptr;
}

void AudioSourceControl::FadeToVolume(float volume, float time, CurveUtils::CurveType transitionType)
{
    Component::Stop(m_volumeCoroutine);
    const auto source = GetAudioSource();
    if (source) StartTask(m_volumeCoroutine, Fade(source->Volume(), volume, time, transitionType, &AudioSource::SetVolume));
}

void AudioSourceControl::FadeToPitch(float pitch, float time, CurveUtils::CurveType transitionType)
{
    Component::Stop(m_pitchCoroutine);
    const auto source = GetAudioSource();
    if (source) StartTask(m_pitchCoroutine, Fade(source->Pitch(), pitch, time, transitionType, &AudioSource::SetPitch));
}

Task AudioSourceControl::Fade(float from, float to, float time, CurveUtils::CurveType type, Setter set)
{
    const Ref<AudioSource> source = GetAudioSource();
    for (float way = 0; way < 1 && source;) {
        way = time > 0 ? way + World::Current().DeltaTime() / time : 1;
        (source.Get()->*set)(way < 1 ? engine::Lerp(from, to, CurveUtils::ApplyCurve(type, way)) : to);
        co_await engine::NextFrame();
    }
}

void AudioSourceControl::ControlledPlay(std::string_view id)
{
    const auto found = std::ranges::find(m_controlledPlayParams, id, &ControlledPlayParams::m_id);
    Component::Stop(m_pitchCoroutine);
    Component::Stop(m_play);
    if (found != m_controlledPlayParams.end()) StartTask(m_play, Play(*found));
}

Task AudioSourceControl::Play(ControlledPlayParams params)
{
    const Ref<AudioSource> source = GetAudioSource();
    if (!source) co_return;
    const bool hasVolume = params.m_volume.length() > 1, hasPitch = params.m_pitch.length() > 1;
    const float playTime =
        params.m_playTime > 0 ? params.m_playTime : std::max(hasPitch ? params.m_pitch.m_maxX : 0, hasVolume ? params.m_volume.m_maxX : 0);
    source->SetTime(0);
    source->Play();
    for (float elapsed = 0; elapsed <= playTime && source;) {
        elapsed += World::Current().DeltaTime();
        if (hasVolume) source->SetVolume(params.m_volume.Evaluate(elapsed));
        if (hasPitch) source->SetPitch(params.m_pitch.Evaluate(elapsed));
        co_await engine::NextFrame();
    }
    if (params.m_stopOnEnd && source) source->Stop();
}

void AudioSourceControl::Stop()
{
    OnDisable();
    if (const auto source = GetAudioSource()) source->Stop();
}

void AudioSourceControl::OnDisable()
{
    for (engine::TaskHandle* task : {&m_volumeCoroutine, &m_pitchCoroutine, &m_play}) Component::Stop(*task);
}

const bool AudioSourceControl::ControlledPlayParams::g_described =
    engine::Describe<ControlledPlayParams>("AudioSourceControl.ControlledPlayParams")
        .Set<&ControlledPlayParams::m_id>("id")
        .Set<&ControlledPlayParams::m_volume>("volume")
        .Set<&ControlledPlayParams::m_pitch>("pitch")
        .Set<&ControlledPlayParams::m_playTime>("play_time")
        .Set<&ControlledPlayParams::m_stopOnEnd>("stop_on_end");
const bool AudioSourceControl::g_described =
    engine::Describe<AudioSourceControl>("AudioSourceControl").Set<&AudioSourceControl::m_controlledPlayParams>("play");
