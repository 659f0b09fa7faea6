/*
 * Mixes a world's playing voices into one stereo stream and lets go of them once they are over. A
 * lock guards the list, because the sound card asks for samples on its own thread while the
 * world's thread adds voices. Time reaches a voice in one of two ways: through the card's callback
 * into Mix when a device is open, or through Advance in each frame when there is none.
 */
#include "engine/sound/Speakers.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include <SDL.h>

namespace engine {

void Speakers::Play(std::shared_ptr<Voice> voice)
{
    const std::lock_guard lock(m_lock);
    m_voices.push_back(std::move(voice));
}

// The caller holds m_lock already; it isn't recursive, so it must not be locked here again.
void Speakers::DropFinished()
{
    std::erase_if(m_voices, [](const auto& voice) { return voice->IsOver(); });
}

void Speakers::Advance(double seconds)
{
    const std::lock_guard lock(m_lock);
    for (const auto& voice : m_voices) voice->Skip(seconds);
    DropFinished();
}

// What is too loud is pressed together: cut off, it would crackle.
static float Rounded(float value)
{
    constexpr float UNTOUCHED = 0.7f, REST = 1 - UNTOUCHED;
    const float beyond = std::abs(value) - UNTOUCHED;
    // Bends what lies above 0.7 towards 1: for 1.0, beyond is 0.3, which gives 0.7 + 0.3 * 0.3 /
    // 0.6 = 0.85.
    return beyond <= 0 ? value : std::copysign(UNTOUCHED + REST * beyond / (beyond + REST), value);
}

void Speakers::Mix(float* stereo, int frames, int rate)
{
    const std::lock_guard lock(m_lock);
    std::fill_n(stereo, frames * 2, 0.0f);
    // Stable, so that among equal priorities the voices heard so far stay in front and don't
    // change places from one buffer to the next.
    if (m_voices.size() > MOST_HEARD) std::ranges::stable_sort(m_voices, {}, [](const auto& voice) { return voice->m_priority.load(); });
    for (size_t i = 0; i < m_voices.size(); ++i) {
        if (i < MOST_HEARD)
            m_voices[i]->Mix(stereo, frames, rate);
        else
            m_voices[i]->Skip(double(frames) / rate);
    }
    for (int i = 0; i < frames * 2; ++i) stereo[i] = Rounded(stereo[i]);
    DropFinished();
}

class SoundCard : public Speakers {
public:
    SoundCard()
    {
        if (SDL_InitSubSystem(SDL_INIT_AUDIO)) return;
        SDL_AudioSpec wanted{}, given{};
        wanted.freq = 44100, wanted.format = AUDIO_F32SYS, wanted.channels = 2, wanted.samples = 1024;
        wanted.userdata = this;
        wanted.callback = [](void* card, Uint8* bytes, int size) {
            auto& self = *static_cast<SoundCard*>(card);
            self.Mix(reinterpret_cast<float*>(bytes), size / int(2 * sizeof(float)), self.m_rate);
        };
        // Only the rate may differ from what was asked, so the callback can count on pairs of
        // floats: 8192 bytes are 1024 frames.
        m_device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &given, SDL_AUDIO_ALLOW_FREQUENCY_CHANGE);
        if (!m_device) return;
        m_rate = given.freq;
        // A device opens paused, so m_rate is set before the first callback reads it.
        SDL_PauseAudioDevice(m_device, 0);
    }
    ~SoundCard() override
    {
        // Ends the callbacks before the base class destroys the voices and the lock that they use.
        if (m_device) SDL_CloseAudioDevice(m_device);
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
    }
    bool IsReal() const override { return m_device; }

private:
    void Advance(double seconds) override
    {
        // With a device the callback moves the voices on; doing it here too would count their time
        // twice.
        if (!m_device) return Speakers::Advance(seconds);
        const bool isPaused = World::Current().IsPaused(); // no music from a window that nobody sees
        if (std::exchange(m_isPaused, isPaused) != isPaused) SDL_PauseAudioDevice(m_device, isPaused);
    }
    SDL_AudioDeviceID m_device = 0;
    bool m_isPaused = false;
    int m_rate = 44100;
};

static const WorldLocal<std::unique_ptr<Speakers>> g_speakers;

Speakers& Speakers::Instance()
{
    std::unique_ptr<Speakers>& speakers = *g_speakers;
    if (speakers) return *speakers;
    World& world = World::Current();
    if (world.Options().picture == ePicture::Window)
        speakers = std::make_unique<SoundCard>();
    else
        speakers = std::make_unique<Speakers>();
    world.AddToFrame(ePhase::Begin, [] { Instance().Advance(World::Current().GetClock().UnscaledDeltaTime()); });
    return *speakers;
}

}
