// Sounds on a timeline: <ZT.Sound.PlaySoundTrack> <ZT.Sound.PlaySound sound="explosion" start="0.4"/> </ZT.Sound.PlaySoundTrack>
#include "engine/core/Describe.h"
#include "engine/motion/TimelineTrack.h"
#include "sound/SoundManager2D.h"

namespace ZT::Sound {

struct PlaySoundBehaviour : engine::ClipBehaviour {
    PlaySoundBehaviour(std::string soundId, std::shared_ptr<engine::AudioClip> clip)
        : m_soundId(std::move(soundId)), m_clip(std::move(clip))
    {
    }
    void OnBehaviourPlay() override
    {
        const auto manager = SoundManager2D::Instance();
        if (manager) m_clip ? manager->PlaySound(m_clip, m_soundId) : manager->PlaySound(m_soundId, false);
    }
    const std::string m_soundId;
    const std::shared_ptr<engine::AudioClip> m_clip; // in place of the sound's own
};

class PlaySound : public engine::TimelineClip {
    std::unique_ptr<engine::ClipBehaviour> CreatePlayable(const engine::ClipContext&) override
    {
        return std::make_unique<PlaySoundBehaviour>(m_soundId, m_clip);
    }
    double NaturalLength(const engine::ClipContext&) const override { return 0; }
    std::string m_soundId;
    std::shared_ptr<engine::AudioClip> m_clip;
    static const bool g_described;
};
const bool PlaySound::g_described =
    engine::Describe<PlaySound>("ZT.Sound.PlaySound").Set<&PlaySound::m_soundId>("sound").Set<&PlaySound::m_clip>("clip");

class PlaySoundTrack : public engine::TimelineTrack {
    static const bool g_described;
};
const bool PlaySoundTrack::g_described = engine::Describe<PlaySoundTrack>("ZT.Sound.PlaySoundTrack");

}
