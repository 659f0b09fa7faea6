#pragma once
// The player's two volumes and the mixer's snapshots. The volumes are remembered for the next start, which begins before the player is known.
#include "foundation/scene/SceneSingleton.h"
#include <string_view>

class AudioMixerManager : public ZT::SceneSingleton<AudioMixerManager> {
public:
    void SetSFXVolume(float normalisedVolume); // 0 to 1
    void SetMusicVolume(float normalisedVolume);
    void TransitionToSnapshot(std::string_view snapshotName, float time);
    void Awake() override;

private:
    static const bool g_described;
};
