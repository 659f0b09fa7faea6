#pragma once
// Plays one clip at a time, through a group of the mixer.
#include "engine/core/Component.h"
#include "engine/sound/Voice.h"

namespace engine {

class AudioSource : public Component {
public:
    void Play(); // from the start, also when it plays already
    void Stop();
    bool IsPlaying() const { return m_voice && m_voice->IsPlaying(); }
    float Time() const { return IsPlaying() ? m_voice->Time() : m_start; } // in seconds
    void SetTime(float seconds);                                           // where it plays on, or will begin next

    const std::shared_ptr<AudioClip>& Clip() const { return m_clip; }
    void SetClip(std::shared_ptr<AudioClip> clip); // ends what plays
    float Volume() const { return m_volume; }
    void SetVolume(float volume) { Change(m_volume, volume); }
    float Pitch() const { return m_pitch; }
    void SetPitch(float pitch) { Change(m_pitch, pitch); }
    bool IsLooping() const { return m_isLooping; }
    void SetLooping(bool isLooping) { Change(m_isLooping, isLooping); }
    int Priority() const { return m_priority; } // 0 to 256; the lowest is heard first
    void SetPriority(int priority) { Change(m_priority, priority); }
    const std::string& Group() const { return m_group; } // of the mixer
    void SetGroup(std::string group) { Change(m_group, std::move(group)); }
    float SpatialBlend() const { return m_spatialBlend; } // 0: the same everywhere; 1: from where it stands
    void SetSpatialBlend(float blend) { Change(m_spatialBlend, blend); }

    // Kept for whoever sets them: this mixer has no effects to pass by.
    bool m_bypassEffects = false, m_bypassListenerEffects = false, m_bypassReverbZones = false;

    void OnEnable() override;
    void OnDisable() override { Stop(); }
    void LateUpdate() override { Adjust(); }

private:
    template <class T> void Change(T& field, T value)
    {
        field = std::move(value);
        Adjust();
    }
    void Adjust(); // what plays, to the settings, the mixer and the listener
    std::shared_ptr<AudioClip> m_clip;
    std::shared_ptr<Voice> m_voice;
    std::string m_group;
    float m_volume = 1, m_pitch = 1, m_spatialBlend = 0, m_start = 0;
    float m_near = 5, m_far = 60; // full volume up to the one, none beyond the other
    int m_priority = 128;
    bool m_isLooping = false, m_playsOnAwake = false;
    static const bool g_described;
};

}
