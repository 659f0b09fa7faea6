#pragma once
// Fades the volume or pitch of one source, or plays it under curves of both:
//
//     <AudioSourceControl> <play id="start" stop_on_end="true"> <volume curve="0:0 1:1" max_x="0.5"/> <pitch .../> </play>
#include "engine/core/Component.h"
#include "engine/sound/AudioSource.h"
#include "foundation/maths/CurveUtils.h"
#include "foundation/maths/NormalisedAnimationCurve.h"
#include <vector>

class AudioSourceControl : public engine::Component {
public:
    struct ControlledPlayParams {
        std::string m_id;
        ZT::NormalisedAnimationCurve m_volume, m_pitch; // by seconds
        float m_playTime = 0;                           // 0: as long as the curves last
        bool m_stopOnEnd = false;
        static const bool g_described;
    };

    engine::Ref<engine::AudioSource> GetAudioSource() const; // its object's own, or the one that another component there plays on
    void FadeToVolume(float volume, float time, CurveUtils::CurveType transitionType);
    void FadeToPitch(float pitch, float time, CurveUtils::CurveType transitionType);
    void ControlledPlay(std::string_view id); // an unknown one plays nothing
    void Stop();
    bool IsBusy() const { return IsVolumeBusy() || IsPitchBusy(); }
    bool IsVolumeBusy() const { return m_volumeCoroutine || m_play; }
    bool IsPitchBusy() const { return m_pitchCoroutine || m_play; }
    void OnDisable() override;

private:
    using Setter = void (engine::AudioSource::*)(float);
    engine::Task Fade(float from, float to, float time, CurveUtils::CurveType type, Setter set);
    engine::Task Play(ControlledPlayParams params);

    std::vector<ControlledPlayParams> m_controlledPlayParams;
    engine::TaskHandle m_volumeCoroutine, m_pitchCoroutine, m_play;
    static const bool g_described;
};
