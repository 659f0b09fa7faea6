#include "engine/core/World.h"
#include "engine/sound/AudioMixer.h"
#include "engine/sound/AudioSource.h"
#include "engine/sound/Speakers.h"
#include <gtest/gtest.h>

namespace engine {

class Sound : public testing::Test {
protected:
    std::vector<float> Hear(int frames)
    {
        std::vector<float> stereo(size_t(frames) * 2);
        Speakers::Instance().Mix(stereo.data(), frames, 44100);
        return stereo;
    }
    float Loudness(int frames = 4410)
    {
        const std::vector<float> stereo = Hear(frames);
        float sum = 0;
        for (const float value : stereo) sum += value * value;
        return std::sqrt(sum / float(stereo.size()));
    }
    World m_world{{.content = "content"}};
    AudioSource& m_source = m_world.Create("Sound").Add<AudioSource>();
};

TEST_F(Sound, PlaysAsLongAsItsClip)
{
    m_source.SetClip(Assets::Load<AudioClip>("coin"));
    const float length = m_source.Clip()->Length();
    EXPECT_NEAR(length, 0.45f, 0.01f);
    m_source.Play();
    m_world.Step(length * 0.6);
    EXPECT_TRUE(m_source.IsPlaying());
    EXPECT_NEAR(m_source.Time(), length * 0.6f, 0.001f);
    m_world.Step(length * 0.6);
    EXPECT_FALSE(m_source.IsPlaying());

    m_source.SetPitch(2);
    m_source.Play();
    m_world.Step(length * 0.6);
    EXPECT_FALSE(m_source.IsPlaying());

    m_source.SetLooping(true);
    m_source.Play();
    m_world.Step(length * 0.6);
    EXPECT_NEAR(m_source.Time(), length * 0.2f, 0.001f);
    m_source.Owner().SetActive(false);
    EXPECT_FALSE(m_source.IsPlaying());
}

TEST_F(Sound, IsHeardThroughItsGroup)
{
    AudioMixer& mixer = AudioMixer::Main();
    m_source.SetClip(Assets::Load<AudioClip>("engine"));
    m_source.SetLooping(true);
    m_source.SetGroup("Battle");
    m_source.Play();
    Loudness();
    const float full = Loudness();
    EXPECT_GT(full, 0.02f);
    mixer.SetFloat("SFXVolume", -20);
    m_world.Step(0.1);
    Loudness();
    EXPECT_NEAR(Loudness() / full, 0.1f, 0.02f);

    const AudioMixerSnapshot* quiet = mixer.FindSnapshot("no_sfx");
    const AudioMixerSnapshot* usual = mixer.FindSnapshot("default");
    const float whole = 1;
    mixer.TransitionToSnapshots({&quiet, 1}, {&whole, 1}, 1);
    m_world.Step(0.5);
    EXPECT_NEAR(mixer.Gain("Battle"), 0.001f, 0.0001f); // 20 and half of 80 decibels
    m_world.Step(0.6);
    EXPECT_EQ(mixer.Gain("Battle"), 0);
    EXPECT_NEAR(mixer.Gain("UI"), 0.1f, 0.001f); // buttons are still heard
    EXPECT_EQ(mixer.Gain("Music"), 1);
    mixer.TransitionToSnapshots({&usual, 1}, {&whole, 1}, 0);
    EXPECT_NEAR(mixer.Gain("Battle"), 0.1f, 0.001f); // the player's own volume has stayed
}

TEST_F(Sound, MusicStepsBackForHeavyOnes)
{
    AudioMixer& mixer = AudioMixer::Main();
    mixer.GiveWay(1);
    const float least = mixer.Gain("Music");
    EXPECT_LT(least, 0.6f);
    EXPECT_EQ(mixer.Gain("Battle"), 1);
    m_world.Step(0.3);
    const float returning = mixer.Gain("Music");
    EXPECT_GT(returning, least);
    mixer.GiveWay(0.1f);
    EXPECT_EQ(mixer.Gain("Music"), returning) << "a light one changes nothing while it returns";
    m_world.Step(0.3);
    EXPECT_EQ(mixer.Gain("Music"), 1);
}

TEST_F(Sound, LongMusicIsUnpackedWhileItPlaysAndGoesRound)
{
    m_source.SetClip(Assets::Load<AudioClip>("Music/night"));
    m_source.SetLooping(true);
    m_source.SetTime(m_source.Clip()->Length() - 0.2f);
    m_source.Play();
    EXPECT_TRUE(m_source.Clip()->IsStreaming());
    EXPECT_TRUE(m_source.Clip()->Frames().empty());
    for (int i = 0; i < 5; ++i) EXPECT_GT(Loudness(), 0.01f) << i;
    EXPECT_NEAR(m_source.Time(), 0.3f, 0.001f);
    m_source.Stop();
    Loudness();
    EXPECT_EQ(Loudness(), 0);
}

TEST_F(Sound, IsHeardAsItIsInTheFile)
{
    constexpr int SOFT_START = 512; // when it begins in the middle
    for (const auto& [name, start] : {std::pair{"press", 0.0f}, {"engine", 1.5f}, {"Music/night", 30.5f}}) {
        const auto clip = Assets::Load<AudioClip>(name);
        const auto count = size_t(clip->FrameCount()), channels = size_t(clip->Channels());
        std::vector<int16_t> frames(count * channels);
        clip->Open()->Read(frames.data(), int(count));
        m_source.SetClip(clip);
        m_source.SetLooping(true);
        m_source.SetTime(start);
        m_source.Play();

        float furthest = 0;
        for (int i = 0; i < 44100; ++i) {
            static std::vector<float> heard;
            if (i % SOFT_START == 0) heard = Hear(SOFT_START);
            if (start > 0 && i < SOFT_START) continue;
            const double at = double(start) * clip->Rate() + i * (clip->Rate() / 44100.0);
            const size_t frame = size_t(at) % count, next = (frame + 1) % count;
            const float wanted = std::lerp(frames[frame * channels], frames[next * channels], float(at - std::floor(at))) / 32768;
            furthest = std::max(furthest, std::abs(heard[size_t(i % SOFT_START) * 2] - wanted));
        }
        EXPECT_LT(furthest, 0.0001f) << name;
        m_source.Stop();
        Hear(SOFT_START);
    }
}

TEST_F(Sound, ManyAtOnceAreRoundedInsteadOfCut)
{
    for (int i = 0; i < 8; ++i) {
        AudioSource& source = m_world.Create("Explosion").Add<AudioSource>();
        source.SetClip(Assets::Load<AudioClip>("explosion"));
        source.Play();
    }
    for (const float value : Hear(8000)) ASSERT_LT(std::abs(value), 1);
}

}
