#include "engine/sound/Voice.h"

namespace engine {

static constexpr int STREAM_FRAMES = 8192;

Voice::Voice(std::shared_ptr<AudioClip> clip, float startSeconds)
    : m_clip(std::move(clip)), m_channels(m_clip->Channels()), m_at(double(startSeconds) * m_clip->Rate())
{
}

// By whoever lets it sound: the game doesn't wait, and what nobody hears stays packed.
void Voice::Open()
{
    m_clip->LoadAudioData();
    if (m_clip->IsStreaming()) {
        m_reader = m_clip->Open();
        m_unpacked.resize(size_t(STREAM_FRAMES + 1) * size_t(m_channels));
    } else {
        m_window = m_clip->Frames().data();
        m_windowEnd = m_clip->FrameCount();
    }
}

// Unpacks the part of a long clip that starts there, and the frame behind it: what is heard lies between two.
void Voice::Fetch(int64_t frame)
{
    if (!m_reader || (frame >= m_windowStart && frame < m_windowEnd)) return;
    m_reader->Seek(frame);
    int count = m_reader->Read(m_unpacked.data(), STREAM_FRAMES + 1);
    if (count > STREAM_FRAMES) {
        count = STREAM_FRAMES;
    } else { // the end, which in a loop goes over into the beginning
        m_reader->Seek(0);
        m_reader->Read(m_unpacked.data() + ptrdiff_t(count) * m_channels, 1);
    }
    m_windowStart = frame, m_windowEnd = frame + count;
    m_window = m_unpacked.data();
}

bool Voice::Advance(double& at, double frames)
{
    const auto length = double(m_clip->FrameCount());
    at += frames;
    if (at < length) return true;
    at = length > 0 && m_isLooping ? std::fmod(at, length) : 0;
    if (length > 0 && m_isLooping) return true;
    m_isPlaying = false, m_isSilent = true;
    return false;
}

void Voice::Skip(double seconds)
{
    if (!m_isPlaying) return void(m_isSilent = true);
    double at = m_at;
    Advance(at, seconds * m_clip->Rate() * std::max(m_pitch.load(), 0.0f));
    m_at = at;
}

void Voice::Mix(float* stereo, int frames, int rate)
{
    constexpr float FULL = 1.0f / 32768;
    if (!m_window) Open();
    const bool isStopping = !m_isPlaying;
    const float left = isStopping ? 0 : m_left.load(), right = isStopping ? 0 : m_right.load();
    const double step = double(std::max(m_pitch.load(), 0.0f)) * m_clip->Rate() / rate;
    const int rightChannel = m_channels > 1 ? 1 : 0;
    double at = m_at;
    if (std::exchange(m_isNew, false) && at == 0) m_lastLeft = left, m_lastRight = right; // the file has its own way to begin
    for (int i = 0; i < frames; ++i) {
        const auto frame = int64_t(at);
        const auto part = float(at - double(frame));
        Fetch(frame);
        if (frame >= m_windowEnd) { // the file holds less than it says
            at = double(m_clip->FrameCount());
            Advance(at, 0);
            break;
        }
        const int64_t next = m_reader || frame + 1 < m_windowEnd ? frame + 1 : 0;
        const float share = float(i + 1) / float(frames); // volumes change without a click
        const auto sample = [&](int channel) { return (At(frame, channel) * (1 - part) + At(next, channel) * part) * FULL; };
        stereo[i * 2] += sample(0) * (m_lastLeft + (left - m_lastLeft) * share);
        stereo[i * 2 + 1] += sample(rightChannel) * (m_lastRight + (right - m_lastRight) * share);
        if (!Advance(at, step)) break;
    }
    m_at = at;
    m_lastLeft = left, m_lastRight = right;
    m_isSilent |= isStopping;
}

}
