#pragma once
// One sound as it plays: what a source has asked for, and how far the speakers are.
#include "engine/sound/AudioClip.h"
#include <atomic>

namespace engine {

class Voice {
public:
    // The world's thread sets these at any time; the speakers follow within a moment.
    std::atomic<float> m_left = 1, m_right = 1, m_pitch = 1;
    std::atomic<int> m_priority = 128; // the lowest number is heard when there are too many
    std::atomic<bool> m_isLooping = false;

    explicit Voice(std::shared_ptr<AudioClip> clip, float startSeconds);
    const std::shared_ptr<AudioClip>& Clip() const { return m_clip; }
    bool IsPlaying() const { return m_isPlaying; }
    void Stop() { m_isPlaying = false; }
    float Time() const { return float(m_at.load() / m_clip->Rate()); } // in seconds

    // For whoever lets it sound.
    void Mix(float* stereo, int frames, int rate); // adds to what is there; fades out once it was stopped
    void Skip(double seconds);                     // the same without a sound
    bool IsOver() const { return !m_isPlaying && m_isSilent; }

private:
    void Open();
    bool Advance(double& at, double frames); // false when it has come to its end
    void Fetch(int64_t frame);
    float At(int64_t frame, int channel) const { return float(m_window[size_t((frame - m_windowStart) * m_channels + channel)]); }

    std::shared_ptr<AudioClip> m_clip;
    const int m_channels;
    std::atomic<double> m_at; // frame of the clip
    std::atomic<bool> m_isPlaying = true;
    bool m_isNew = true, m_isSilent = false;
    float m_lastLeft = 0, m_lastRight = 0;
    std::unique_ptr<SoundReader> m_reader; // of a long clip
    std::vector<int16_t> m_unpacked;       // the part of it that is being played
    const int16_t* m_window = nullptr;
    int64_t m_windowStart = 0, m_windowEnd = 0;
};

}
