#pragma once
// Plays and poses the clips of the clip player beside it by name or by number.
#include "engine/motion/ClipPlayer.h"
#include <memory>
#include <string_view>
#include <vector>

namespace ZT {

class AnimationHelper : public engine::Component {
public:
    std::vector<std::shared_ptr<const engine::Clip>> AnimationClips; // in the player's order; the default clip when it has no others

    // Play one and end the others.
    void PlayClipByIndex(int index);
    void PlayClip(std::string_view name);

    // Pose the object at a moment of one clip, without playing it.
    void SampleClipByIndex(int index, float normalisedT);
    void SampleClip(std::string_view name, float time, bool isNormalisedTime);

    // Go on by some seconds and pose the object. True when the clip has run to its end.
    bool UpdateAndSample(int index, float seconds);
    bool UpdateAndSample(std::string_view name, float seconds);

private:
    void Awake() override;
    std::string_view NameOf(int index) const;
    engine::Ref<engine::ClipPlayer> m_animation;
    static const bool g_described;
};

}
