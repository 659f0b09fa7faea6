// What graphs can do with sounds, music and the mixer.
#include "engine/core/Describe.h"
#include "engine/graph/Graph.h"
#include "foundation/Assert.h"
#include "sound/AudioMixerManager.h"
#include "sound/AudioSourceControl.h"
#include "sound/MusicManager.h"
#include "sound/SoundManager2D.h"

namespace ZTAudio::Fsm {

using engine::AudioSource, engine::Describe, engine::Ref, engine::SceneObject;

class PlaySound : public engine::GraphAction {
    std::string m_soundId;
    void OnEnter() override
    {
        if (const auto manager = SoundManager2D::Instance()) manager->PlaySound(m_soundId, true);
        Finish();
    }
    static const bool g_described;
};
const bool PlaySound::g_described = Describe<PlaySound>("ZTAudio.Fsm.PlaySound").Set<&PlaySound::m_soundId>("sound");

class StopSound : public engine::GraphAction {
    std::string m_soundId;
    void OnEnter() override
    {
        if (const auto manager = SoundManager2D::Instance()) manager->StopSound(m_soundId);
        Finish();
    }
    static const bool g_described;
};
const bool StopSound::g_described = Describe<StopSound>("ZTAudio.Fsm.StopSound").Set<&StopSound::m_soundId>("sound");

class PlayMusicAlbum : public engine::GraphAction {
    std::string m_albumName, m_transition;
    bool m_ignoreSameAlbumChange = true;
    void OnEnter() override
    {
        if (const auto manager = MusicManager::Instance())
            m_transition.empty() ? manager->PlayMusic(m_albumName)
                                 : manager->TransitionMusic(m_albumName, m_transition, m_ignoreSameAlbumChange);
        Finish();
    }
    static const bool g_described;
};
const bool PlayMusicAlbum::g_described = Describe<PlayMusicAlbum>("ZTAudio.Fsm.PlayMusicAlbum")
                                             .Set<&PlayMusicAlbum::m_albumName>("album")
                                             .Set<&PlayMusicAlbum::m_transition>("transition")
                                             .Set<&PlayMusicAlbum::m_ignoreSameAlbumChange>("ignore_same");

class StopMusic : public engine::GraphAction {
    std::string m_transition;
    void OnEnter() override
    {
        if (const auto manager = MusicManager::Instance()) manager->StopMusic(m_transition);
        Finish();
    }
    static const bool g_described;
};
const bool StopMusic::g_described = Describe<StopMusic>("ZTAudio.Fsm.StopMusic").Set<&StopMusic::m_transition>("transition");

class TransitionToSnapshot : public engine::GraphAction {
    std::string m_soundId; // the snapshot's name
    float m_time = 0.5f;
    void OnEnter() override
    {
        if (const auto manager = AudioMixerManager::Instance()) manager->TransitionToSnapshot(m_soundId, m_time);
        Finish();
    }
    static const bool g_described;
};
const bool TransitionToSnapshot::g_described = Describe<TransitionToSnapshot>("ZTAudio.Fsm.TransitionToSnapshot")
                                                   .Set<&TransitionToSnapshot::m_soundId>("snapshot")
                                                   .Set<&TransitionToSnapshot::m_time>("time");

// What fading the volume and the pitch have in common.
class FadeAudioSource : public engine::GraphAction {
protected:
    virtual void SetAtOnce(AudioSource& source) = 0;
    virtual void Fade(AudioSourceControl& control) = 0;
    virtual bool IsFading(const AudioSourceControl& control) const = 0;
    Ref<SceneObject> m_source = Owner();
    float m_time = 0.5f;
    CurveUtils::CurveType m_transitionType = CurveUtils::CurveType::kSineInOut;
    bool m_waitForFinish = true;
    static const bool g_described;

private:
    void OnEnter() override
    {
        if (!m_source) return Finish();
        m_control = m_source->Get<AudioSourceControl>();
        if (m_time <= 0) {
            Ref<AudioSource> source = m_source->Get<AudioSource>();
            if (!source && m_control) source = m_control->GetAudioSource();
            ZT::Assert::Test(bool(source), "Failed to find audio source");
            if (source) SetAtOnce(*source);
            return Finish();
        }
        if (!m_control) m_control = &m_source->Add<AudioSourceControl>();
        Fade(*m_control);
        if (!m_waitForFinish) Finish();
    }
    void OnUpdate() override
    {
        if (!m_control || !IsFading(*m_control)) Finish();
    }
    Ref<AudioSourceControl> m_control;
};
const bool FadeAudioSource::g_described = Describe<FadeAudioSource>("ZTAudio.Fsm.FadeAudioSource")
                                              .Set<&FadeAudioSource::m_source>("source")
                                              .Set<&FadeAudioSource::m_time>("time")
                                              .Set<&FadeAudioSource::m_transitionType>("transition")
                                              .Set<&FadeAudioSource::m_waitForFinish>("wait");

class FadeAudioSourceVolume : public FadeAudioSource {
    void SetAtOnce(AudioSource& source) override { source.SetVolume(m_volume); }
    void Fade(AudioSourceControl& control) override { control.FadeToVolume(m_volume, m_time, m_transitionType); }
    bool IsFading(const AudioSourceControl& control) const override { return control.IsVolumeBusy(); }
    float m_volume = 0;
    static const bool g_described;
};
const bool FadeAudioSourceVolume::g_described =
    Describe<FadeAudioSourceVolume>("ZTAudio.Fsm.FadeAudioSourceVolume").Set<&FadeAudioSourceVolume::m_volume>("volume");

class FadeAudioSourcePitch : public FadeAudioSource {
    void SetAtOnce(AudioSource& source) override { source.SetPitch(m_pitch); }
    void Fade(AudioSourceControl& control) override { control.FadeToPitch(m_pitch, m_time, m_transitionType); }
    bool IsFading(const AudioSourceControl& control) const override { return control.IsPitchBusy(); }
    float m_pitch = 0;
    static const bool g_described;
};
const bool FadeAudioSourcePitch::g_described =
    Describe<FadeAudioSourcePitch>("ZTAudio.Fsm.FadeAudioSourcePitch").Set<&FadeAudioSourcePitch::m_pitch>("pitch");

class PlayControlledAudioSource : public engine::GraphAction {
    Ref<SceneObject> m_source = Owner();
    std::string m_id;
    bool m_waitForFinish = false;
    Ref<AudioSourceControl> m_control;
    void OnEnter() override
    {
        m_control = m_source ? m_source->Get<AudioSourceControl>() : nullptr;
        if (m_control) m_control->ControlledPlay(m_id);
        if (!m_waitForFinish) Finish();
    }
    void OnUpdate() override
    {
        if (!m_control || !m_control->IsPitchBusy()) Finish();
    }
    static const bool g_described;
};
const bool PlayControlledAudioSource::g_described = Describe<PlayControlledAudioSource>("ZTAudio.Fsm.PlayControlledAudioSource")
                                                        .Set<&PlayControlledAudioSource::m_source>("source")
                                                        .Set<&PlayControlledAudioSource::m_id>("id")
                                                        .Set<&PlayControlledAudioSource::m_waitForFinish>("wait");

class StopControlledAudioSource : public engine::GraphAction {
    Ref<SceneObject> m_source = Owner();
    void OnEnter() override
    {
        if (m_source) m_source->GetOrAdd<AudioSourceControl>().Stop();
        Finish();
    }
    static const bool g_described;
};
const bool StopControlledAudioSource::g_described =
    Describe<StopControlledAudioSource>("ZTAudio.Fsm.StopControlledAudioSource").Set<&StopControlledAudioSource::m_source>("source");

}
