#include "sound/AudioMixerManager.h"
#include "engine/core/Describe.h"
#include "engine/sound/AudioMixer.h"
#include "engine/storage/Preferences.h"
#include "foundation/Debug.h"
#include "sound/AudioUtils.h"

using engine::AudioMixer, engine::Preferences;

static constexpr const char *BOOT_SFX_VOLUME = "AudioMixerManager_BootSFXVolume", *BOOT_MUSIC_VOLUME = "AudioMixerManager_BootMusicVolume";

static void SetVolume(std::string_view parameter, const char* preference, float normalised)
{
    AudioMixer::Main().SetFloat(parameter, AudioUtils::NormalisedToDB(normalised));
    Preferences::Current().SetFloat(preference, normalised);
}

void AudioMixerManager::SetSFXVolume(float normalisedVolume) { SetVolume("SFXVolume", BOOT_SFX_VOLUME, normalisedVolume); }
void AudioMixerManager::SetMusicVolume(float normalisedVolume) { SetVolume("MusicVolume", BOOT_MUSIC_VOLUME, normalisedVolume); }

void AudioMixerManager::Awake()
{
    SceneSingleton::Awake();
    SetSFXVolume(Preferences::Current().GetFloat(BOOT_SFX_VOLUME, 1));
    SetMusicVolume(Preferences::Current().GetFloat(BOOT_MUSIC_VOLUME, 1));
}

void AudioMixerManager::TransitionToSnapshot(std::string_view snapshotName, float time)
{
    const engine::AudioMixerSnapshot* snapshot = AudioMixer::Main().FindSnapshot(snapshotName);
    if (!snapshot) return Debug::LogError(fmt::format("The mixer has no snapshot {}", snapshotName));
    const float whole = 1;
    AudioMixer::Main().TransitionToSnapshots({&snapshot, 1}, {&whole, 1}, time);
}

const bool AudioMixerManager::g_described = engine::Describe<AudioMixerManager>("AudioMixerManager");
