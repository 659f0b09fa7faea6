#pragma once
// A component that plays on a source which is not its own, and can tell which.
#include "engine/sound/AudioSource.h"

class IAudioSourceProxy {
public:
    virtual ~IAudioSourceProxy() = default;
    virtual engine::Ref<engine::AudioSource> GetAudioSource() const = 0;
};
