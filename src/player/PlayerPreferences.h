#pragma once
// The player's volumes, 0 to 1, which this device keeps for each player.
class PlayerPreferences {
public:
    void Init(int playerId); // who is known from now on
    float MusicVolume() const { return m_musicVolume; }
    float SfxVolume() const { return m_sfxVolume; }
    void SetMusicVolume(float volume);
    void SetSfxVolume(float volume);

private:
    float m_musicVolume = 1, m_sfxVolume = 1;
};

namespace PlayerData {
PlayerPreferences* GetPreferences();
}
