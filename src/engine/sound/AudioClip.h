#pragma once
// A sound of the content: "Pop", "Music/Night". Short ones are unpacked when they are first heard, and kept; long ones while they play.
#include "engine/core/Asset.h"
#include <atomic>
#include <cstdint>
#include <mutex>
#include <string>
#include <vector>

struct OggVorbis_File;

namespace engine {

// Unpacks a file that lies in memory, from any place on.
class SoundReader {
public:
    explicit SoundReader(std::shared_ptr<const std::string> file); // throws when it is no sound
    ~SoundReader();
    SoundReader(const SoundReader&) = delete;
    int Channels() const { return m_channels; }
    int Rate() const { return m_rate; } // frames a second
    int64_t FrameCount() const { return m_frameCount; }
    void Seek(int64_t frame);
    int Read(int16_t* frames, int most); // how many there were; 0 at the end

    // For the unpacking library: the file's bytes.
    size_t TakeBytes(void* into, size_t count);
    int GoToByte(int64_t offset, int from);
    size_t AtByte() const { return m_at; }

private:
    std::shared_ptr<const std::string> m_file;
    size_t m_at = 0;
    std::unique_ptr<OggVorbis_File> m_vorbis;
    int m_channels = 0, m_rate = 0;
    int64_t m_frameCount = 0;
};

class AudioClip : public Asset {
public:
    static constexpr float LONGEST_KEPT = 2; // seconds

    explicit AudioClip(std::string file);
    std::string Name() const { return Path().substr(Path().rfind('/') + 1); }
    float Length() const { return float(double(m_frameCount) / m_rate); } // in seconds
    bool IsStreaming() const { return Length() > LONGEST_KEPT; }
    int Channels() const { return m_channels; }
    int Rate() const { return m_rate; }
    int64_t FrameCount() const { return m_frameCount; }
    size_t Bytes() const override { return m_file->size() + (m_isUnpacked ? m_frames.size() * sizeof(int16_t) : 0); }
    void LoadAudioData(); // unpacks a short one; any thread may call it
    const std::vector<int16_t>& Frames() const { return m_frames; }
    std::unique_ptr<SoundReader> Open() const { return std::make_unique<SoundReader>(m_file); }

private:
    std::shared_ptr<const std::string> m_file;
    std::once_flag m_unpacking;
    std::atomic<bool> m_isUnpacked = false;
    std::vector<int16_t> m_frames;
    int m_channels = 0, m_rate = 0;
    int64_t m_frameCount = 0;
    static const bool g_kind;
};

}
