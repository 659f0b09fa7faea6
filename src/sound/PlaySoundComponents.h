#pragma once
// Small components that play a sound when something happens to their object.
#include "engine/core/Component.h"
#include "engine/sound/AudioClip.h"
#include "engine/ui/pointer/Handlers.h"
#include "sound/IAudioSourceProxy.h"

class PlaySoundOnClick : public engine::Component, public engine::IPointerClickHandler {
    void OnPointerClick(engine::PointerEventData&) override;
    std::string m_soundId;
    bool m_enableRumble = false;
    static const bool g_described;
};

class PlaySoundOnEnable : public engine::Component, public IAudioSourceProxy {
public:
    engine::Ref<engine::AudioSource> GetAudioSource() const override { return m_source; } // of a loop, while it plays
    void OnEnable() override;
    void OnDisable() override;

private:
    engine::Task PlayLater();
    void Play();
    std::string m_soundId;
    std::shared_ptr<engine::AudioClip> m_clip; // in place of the sound's own
    float m_delay = -1;
    bool m_loop = false;
    engine::Ref<engine::AudioSource> m_source;
    static const bool g_described;
};

class PlaySoundOnHover : public engine::Component {
public:
    void OnHover(bool on);

private:
    std::string m_soundId;
    bool m_onHoverIn = false;
    static const bool g_described;
};

class PlaySoundOnPlay : public engine::Component {
public:
    void OnPlay();

private:
    std::string m_soundId;
    static const bool g_described;
};

// When a screen starts to come or to go; they stand on the screen's own object.
class PlaySoundOnTransitionIn : public engine::Component {
    engine::Task OnTransitionInStarted();
    std::string m_soundId;
    float m_delay = -1;
    static const bool g_described;
};
class PlaySoundOnTransitionOut : public engine::Component {
    engine::Task OnTransitionOutStarted();
    std::string m_soundId;
    float m_delay = -1;
    static const bool g_described;
};
