/*
 * Decodes Ogg Vorbis from a file held in memory. SoundReader hands itself to vorbisfile, which
 * fetches bytes through three callbacks that move m_at, while Seek and Read work in frames.
 * AudioClip opens one reader for the key figures and unpacks short sounds once; for long ones each
 * Open gives a reader with its own position on the same shared bytes.
 */
#include "engine/sound/AudioClip.h"
#include "engine/storage/Files.h"
#include <stdexcept>
#include <vorbis/vorbisfile.h>

namespace engine {

static size_t ReadBytes(void* into, size_t size, size_t count, void* reader)
{
    return static_cast<SoundReader*>(reader)->TakeBytes(into, size * count) / size;
}

static int SeekByte(void* reader, ogg_int64_t offset, int from) { return static_cast<SoundReader*>(reader)->GoToByte(offset, from); }
static long TellByte(void* reader) { return long(static_cast<SoundReader*>(reader)->AtByte()); }

SoundReader::SoundReader(std::shared_ptr<const std::string> file) : m_file(std::move(file)), m_vorbis(std::make_unique<OggVorbis_File>())
{
    // The library keeps this as its data source, so a reader must stay at its address. No close
    // callback is needed, since m_file owns the bytes.
    if (ov_open_callbacks(this, m_vorbis.get(), nullptr, 0, {ReadBytes, SeekByte, nullptr, TellByte}))
        throw std::runtime_error("this is no Ogg Vorbis sound");
    const vorbis_info* info = ov_info(m_vorbis.get(), -1);
    m_channels = info->channels, m_rate = int(info->rate);
    m_frameCount = ov_pcm_total(m_vorbis.get(), -1);
}

SoundReader::~SoundReader() { ov_clear(m_vorbis.get()); }

size_t SoundReader::TakeBytes(void* into, size_t count)
{
    // m_at never passes the size, as GoToByte refuses such places, so the difference can't wrap.
    // At the end 0 bytes tell the library that the file is over.
    count = std::min(count, m_file->size() - m_at);
    std::memcpy(into, m_file->data() + m_at, count);
    m_at += count;
    return count;
}

int SoundReader::GoToByte(int64_t offset, int from)
{
    const int64_t start = from == SEEK_SET ? 0 : from == SEEK_CUR ? int64_t(m_at) : int64_t(m_file->size());
    // The place just behind the last byte is allowed: the library goes there to learn the length.
    if (start + offset < 0 || start + offset > int64_t(m_file->size())) return -1;
    m_at = size_t(start + offset);
    return 0;
}

void SoundReader::Seek(int64_t frame) { ov_pcm_seek(m_vorbis.get(), frame); }

int SoundReader::Read(int16_t* frames, int most)
{
    constexpr int LITTLE_ENDIAN_BYTES = 0, SAMPLE_BYTES = 2, SIGNED = 1;
    const int frameBytes = m_channels * SAMPLE_BYTES;
    int done = 0, part = 0;
    // ov_read often gives less than asked for, so it is called until the frames are full. A hole
    // in the data is skipped; the end or another error stops with what there is.
    while (done < most) {
        char* into = reinterpret_cast<char*>(frames) + ptrdiff_t(done) * frameBytes;
        const long bytes = ov_read(m_vorbis.get(), into, (most - done) * frameBytes, LITTLE_ENDIAN_BYTES, SAMPLE_BYTES, SIGNED, &part);
        if (bytes == OV_HOLE) continue;
        if (bytes <= 0) break;
        done += int(bytes) / frameBytes;
    }
    return done;
}

AudioClip::AudioClip(std::string file) : m_file(std::make_shared<const std::string>(std::move(file)))
{
    const SoundReader reader(m_file);
    m_channels = reader.Channels(), m_rate = reader.Rate();
    m_frameCount = reader.FrameCount();
}

void AudioClip::LoadAudioData()
{
    if (IsStreaming()) return;
    // Threads that come meanwhile wait here until the frames are complete. The flag is set last,
    // so Bytes doesn't look at m_frames while they are being filled.
    std::call_once(m_unpacking, [this] {
        m_frames.resize(size_t(m_frameCount) * size_t(m_channels));
        SoundReader(m_file).Read(m_frames.data(), int(m_frameCount));
        m_isUnpacked = true;
    });
}

static std::shared_ptr<AudioClip> FromFile(const std::string& file) { return std::make_shared<AudioClip>(ReadFile(file)); }

const bool AudioClip::g_kind = Assets::AddKind<AudioClip>({{"", "sounds/", {".ogg"}}}, &FromFile);

}
