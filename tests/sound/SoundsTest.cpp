#include "engine/core/World.h"
#include "engine/sound/AudioMixer.h"
#include "sound/AudioMixerManager.h"
#include "sound/AudioSourceControl.h"
#include "sound/AudioUtils.h"
#include "sound/MusicManager.h"
#include "sound/SoundManager2D.h"
#include <gtest/gtest.h>
#include <set>

using engine::AudioSource, engine::World;

class Sounds : public testing::Test {
protected:
    Sounds() { m_world.Step(1); } // none plays again within its first moments
    World m_world{{.content = "content"}};
    engine::SceneObject& m_audio = m_world.Instantiate("Management/Audio");
    SoundManager2D& m_sounds = *SoundManager2D::Instance();
    MusicManager& m_music = *MusicManager::Instance();
};

TEST_F(Sounds, VaryAndAreNotDoubled)
{
    std::string last;
    for (int i = 0; i < 20; ++i) {
        m_world.Step(0.06);
        const auto source = m_sounds.PlaySound("metal_hit");
        ASSERT_TRUE(source);
        EXPECT_NE(source->Clip()->Path(), last);
        EXPECT_EQ(source->Group(), "Battle");
        last = source->Clip()->Path();
        EXPECT_FALSE(m_sounds.PlaySound("metal_hit")) << "within its debounce time";
    }
    EXPECT_TRUE(m_sounds.IsPlaying("metal_hit"));
    m_sounds.StopSound("metal_hit");
    EXPECT_FALSE(m_sounds.IsPlaying("metal_hit"));
    EXPECT_FALSE(m_sounds.PlaySound("nothing"));
    EXPECT_FALSE(m_sounds.IsPlaying("nothing"));
}

TEST_F(Sounds, CutTheOldestWhenAllSourcesAreBusy)
{
    std::set<AudioSource*> used;
    const auto first = m_sounds.PlaySound("horn_theme");
    first->SetLooping(true);
    m_world.Step(0.01);
    const auto second = m_sounds.PlaySound("horn_theme");
    for (int i = 0; i < 14; ++i) {
        m_world.Step(0.01);
        EXPECT_TRUE(used.insert(m_sounds.PlaySound("horn_theme")).second);
    }
    EXPECT_EQ(m_sounds.PlaySound("press"), second) << "the first one loops";
}

TEST_F(Sounds, MusicChangesFromOneSourceToTheOther)
{
    const auto sources = m_music.Owner().GetAll<AudioSource>();
    m_music.PlayMusic("night");
    m_world.Step(0.1);
    EXPECT_TRUE(sources[0]->IsPlaying());
    EXPECT_EQ(m_music.GetTrackIndex(), 0);
    m_music.TransitionMusic("mission", "unknown", true);
    m_world.Step(0.75);
    m_world.Step(0.01);
    EXPECT_NEAR(sources[0]->Volume(), 0.25f, 0.02f);
    EXPECT_NEAR(sources[1]->Volume(), 0.25f, 0.02f);
    m_world.Step(1);
    m_world.Step(0.01);
    EXPECT_EQ(sources[1]->Volume(), 1);
    EXPECT_EQ(m_music.GetAlbumName(), "mission");
    m_music.StopMusic("");
    for (int i = 0; i < 3; ++i) m_world.Step(0.6);
    EXPECT_FALSE(sources[1]->IsPlaying());
    EXPECT_EQ(m_music.GetAlbumName(), "");
}

TEST_F(Sounds, MusicThatChangesBackStartsFromWhatIsHeard)
{
    const auto sources = m_music.Owner().GetAll<AudioSource>();
    m_music.PlayMusic("night");
    m_world.Step(0.1);
    m_music.TransitionMusic("mission", "", true);
    m_world.Step(0.75);
    m_world.Step(0.01);
    const float heard = sources[1]->Volume();
    m_music.TransitionMusic("night", "", true);
    m_world.Step(0.01);
    EXPECT_LE(sources[1]->Volume(), heard);
    m_music.StopMusic("");
    EXPECT_FALSE(sources[1]->IsPlaying()) << "nobody would fade it out any more";
}

TEST_F(Sounds, VolumesAreKeptInDecibels)
{
    AudioMixerManager::Instance()->SetSFXVolume(0);
    EXPECT_NEAR(engine::AudioMixer::Main().GetFloat("SFXVolume"), -80, 0.01f);
    AudioMixerManager::Instance()->SetSFXVolume(0.5f);
    EXPECT_NEAR(engine::AudioMixer::Main().GetFloat("SFXVolume"), -6.02f, 0.01f);
    EXPECT_NEAR(AudioUtils::DBToLinear(-20), 0.1f, 1e-6f);
}

TEST_F(Sounds, FadesEndAtTheirTarget)
{
    engine::SceneObject& car = m_world.Create("car");
    AudioSource& source = car.Add<AudioSource>();
    AudioSourceControl& control = car.Add<AudioSourceControl>();
    m_world.Step(0.01); // the first part of a task runs in the frame that starts it
    control.FadeToVolume(0, 0.5f, CurveUtils::CurveType::kSineInOut);
    m_world.Step(0.25);
    EXPECT_GT(source.Volume(), 0);
    EXPECT_LT(source.Volume(), 1);
    m_world.Step(0.3);
    m_world.Step(0.01);
    EXPECT_EQ(source.Volume(), 0);
    EXPECT_FALSE(control.IsBusy());
}
