/*
 * Loads the volumes from storage and writes back those that change.
 */
#include "player/PlayerPreferences.h"
#include "foundation/storage/PerPlayerPrefs.h"

static constexpr const char *MUSIC = "Settings_MusicVolume", *SFX = "Settings_SfxVolume";

void PlayerPreferences::Init(int)
{
    // The present value serves as default, so a volume that was never stored stays as it is.
    m_musicVolume = std::clamp(ZT::PerPlayerPrefs::GetFloat(MUSIC, m_musicVolume), 0.f, 1.f);
    m_sfxVolume = std::clamp(ZT::PerPlayerPrefs::GetFloat(SFX, m_sfxVolume), 0.f, 1.f);
}

static void Store(float& field, float volume, const char* key)
{
    volume = std::clamp(volume, 0.f, 1.f);
    // The exchange yields the former value: setting 0.5 twice writes once.
    if (std::exchange(field, volume) != volume) ZT::PerPlayerPrefs::SetFloat(key, volume);
}

void PlayerPreferences::SetMusicVolume(float volume) { Store(m_musicVolume, volume, MUSIC); }
void PlayerPreferences::SetSfxVolume(float volume) { Store(m_sfxVolume, volume, SFX); }
